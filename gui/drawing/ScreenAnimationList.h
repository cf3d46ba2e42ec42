#pragma once

#include "gui/drawing/ScreenSprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Animated pictures that play together, the last one on top:
//     ScreenAnimationList light(L"ui2/Animations/VoiceChat/Call.xml");
//     light.SetOffset(head);
//     light.SetPlay(true);
class ScreenAnimationList {
public:
    ScreenAnimationList() = default;
    explicit ScreenAnimationList(const std::vector<UiTableRecord>& records);

    // The animations of a "StringIndexTable", which is read once. Their ways may be stretched from 1024 x 768 to the
    // screen.
    explicit ScreenAnimationList(const std::wstring& listFile, bool scaleToScreen = false);

    // The same with all pictures from one place of their sheet.
    ScreenAnimationList(const std::wstring& listFile, const SpriteRegion& picture);

    // From the first step on, or ends them.
    void SetPlay(bool play);
    bool IsPlaying() const;
    void SetVisible(bool visible);

    // The steps may change the position, but not the offset, which is added to it.
    void SetPosition(Math::Vector2 to);
    void SetOffset(Math::Vector2 to);

    void Update(float seconds);
    void Draw() const;

private:
    std::vector<AnimatedScreenSprite> animations;
};

}
