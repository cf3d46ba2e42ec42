#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/LineBoxes.h"
#include "gui/drawing/ScreenSprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A small picture in a balloon over a head.
class IconBalloon {
public:
    explicit IconBalloon(int iconNumber);
    void Draw(Math::Vector2 head);

protected:
    FrameSprite frame{UiResourceTables::Instance().chatSkyColorBalloon};
    SpriteGroup icon;
};

// The icon of a call. When the caller is out of sight it stands at the edge of the screen, with an arrow.
class VoiceChatObjectDisplay : public IconBalloon {
public:
    VoiceChatObjectDisplay(int iconNumber, bool overHead, bool atScreenEdge)
        : IconBalloon(iconNumber), overHead(overHead), atScreenEdge(atScreenEdge) {}

    void Render(Math::Vector2 head, Math::Vector2 viewer);

    // Degrees run clockwise from straight up; each edge has ninety.
    static Math::Vector2 GetEdgePoint(float degrees, Math::Vector2 screen);

    Fade time{3};

private:
    bool overHead, atScreenEdge;
    SpriteGroup arrow{UiResourceTables::Instance().arrow};
};

// The name and number of a companion who is out of sight, on his side of the screen.
class ObjectDirectionDisplay {
public:
    ObjectDirectionDisplay(const std::wstring& name, int number);

    // For all: the name, the number, both, nothing.
    static void CycleMode() { mode = Mode((mode + 1) % Modes); }
    void Render(Math::Vector2 feet);

    const int number;

private:
    enum Mode { NameOnly, NumberOnly, Both, Nothing, Modes };
    static inline Mode mode = NameOnly;

    Label name;
    SpriteGroup nameBack, numberBack;
    ScreenSprite digits;
};

// The sign of a player's store. That of a large one also bears the keeper's name.
class CPlayerStoreBalloonObject {
public:
    CPlayerStoreBalloonObject(const std::wstring& title, const std::wstring& specialTitle);

    void SetAnchor(Math::Vector2 point) { balloon.SetAnchor(point); }
    bool Contains(Math::Vector2 point) const;
    void SetHighlighted(bool on);
    float Render(); // gives its upper edge

private:
    ChatBalloon balloon;
    SpriteGroup awning;
    Label keeper;
    bool highlighted = false;
};

}
