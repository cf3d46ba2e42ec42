#pragma once

#include "runtime/display/IStage.h"
#include "runtime/mirvocegui/VirtualTexture.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A character in a window of its own: turned, animated, and dressed in items. Without one it is empty.
class CharacterDisplayVirtualTexture : public MirvoCEGUI::VirtualTexture {
public:
    // The size is that of its window, in the widgets' space.
    CharacterDisplayVirtualTexture(Framework::System& system, const std::wstring& name, Math::Vector2 size);

    // In the clothes of its class, looking at the viewer.
    void SetCharacter(int32_t classType, float speed = 1);
    void ClearCharacter() { character.Reset(); }
    bool HasCharacter() const { return bool(character); }

    // In degrees; at 0 it looks at the viewer.
    void SetRotation(float degrees);
    void SetCamera(Math::Vector3 focus, float height, float zoom) { scene->SetFocus(focus, height, zoom); }

    // One after the other; the last one goes on.
    void PlayAnimations(const std::vector<std::wstring>& names, float speed = 1);

    // Wears these items and nothing else. Costumes lie over what is worn below them, and one-piece items over more.
    void Equip(const std::vector<uint32_t>& items);

    void Update(float seconds) override;
    void DrawContent() override { scene->Draw(); }

private:
    void ChangeAnimation();

    com_ptr<Display::IStage> scene;
    com_ptr<Display::ICharacter> character;
    int32_t classType = 0;

    std::deque<std::wstring> animationQueue;
    float animationTime = 0, animationSpeed = 1;
};

}
