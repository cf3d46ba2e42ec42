#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/Sprite.h"
#include "gui/drawing/Text.h"
#include "gui/stageguimodule/hud/Overlay.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Short notices at the top of the screen, the newest below.
class CommonMsg : public Overlay {
public:
    struct CommonItem {
        int kind;
        std::wstring text;
        Label label;
        Fade fade{4, 128};
    };

    explicit CommonMsg(StageGUIBase& gui);
    void Update(float seconds) override;

    std::deque<CommonItem> items;

private:
    void BuildCommonTextList();
    CommonItem MakeItem(int kind, const std::wstring& text) const;
    void SetMsg(int kind, const std::wstring& text);
    void DisplayText(uint32_t kind, const std::wstring& text);
    void DrawContent(Math::Vector2 corner) override;

    SpriteGroup back{GetUiTable<UiTableEntry>(L"ui2/Stage/CommonTextBack.xml")};
    std::vector<CommonItem> commonTexts;
};

// Large words in the middle: the name of the stage, or what its events announce.
class StageCenterMsg : public Overlay {
public:
    explicit StageCenterMsg(StageGUIBase& gui);
    void Update(float seconds) override { fade.Update(seconds); }

private:
    void SetMessage(const std::wstring& key, const std::wstring& font);
    void DrawContent(Math::Vector2 corner) override;

    Label label;
    Fade fade;
};

// At the campfire it reminds who plays in a PC room of his bonus.
class PCRoomExpOutput : public StageDialog {
public:
    explicit PCRoomExpOutput(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    Fade time;
};

}
