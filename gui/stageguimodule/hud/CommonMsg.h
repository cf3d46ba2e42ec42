/*
 * Declares the queue of notices and what one notice carries. An item owns its text, label and
 * fade, so it can be copied from the prepared ones and then age by itself.
 */
#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/Sprite.h"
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

        // Rounded up to whole units and at least 20: a label of 23.4 takes 24.
        float GetHeight() const { return std::max(std::ceil(label.GetSize().y), 20.f); }
    };

    explicit CommonMsg(StageGUIBase& gui);
    void Update(float seconds) override;

    // The oldest is in front, where items leave.
    std::deque<CommonItem> items;

private:
    void BuildCommonTextList();
    CommonItem MakeItem(int kind, const std::wstring& text) const;
    void SetMsg(int kind, const std::wstring& text);
    void DisplayText(uint32_t kind, const std::wstring& text);
    float GetHeight() const;
    void DrawContent(Math::Vector2 corner) override;

    SpriteGroup back{GetUiTable<UiTableEntry>(L"ui2/Stage/CommonTextBack.xml")};
    // Patterns to copy from, looked up by their text.
    std::vector<CommonItem> commonTexts;
};

}
