#pragma once

#include "gui/core/Dialog.h"

#include <memory>

namespace Kesk::Vorxen::Database::Info {
struct ItemInfo;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A style of texts, as the tables "FontInfoTable" name it by the hash of a key.
struct FontInfo {
    static constexpr auto TypeName = L"FontInfo";
    int32_t FontType = 0; // 1 is bold
    uint32_t Size = 12, Color = 0xFFFAFAFA, DrawType = 0;

    void Fields(auto& f) {
        f.Optional(L"FontType", FontType);
        f(L"Size", Size);
        f(L"Color", Color);
        f(L"DrawType", DrawType);
    }
};

struct ToolTipLine {
    int alignment = 1;      // 1 left, 2 right, 4 centred
    int placement = 0;      // 1 in the left column, 2 in the right one, 0 below both
    std::wstring fontKey;   // of "ui2/TipFont.xml"
    std::wstring text;      // may have line feeds and keys of ours
    bool isOutside = false; // a name or a player's words, which are shown as they are
};
using ToolTipLines = std::vector<ToolTipLine>;

// Leaves out empty texts; true when it added the line.
bool AddToolTipLine(
    ToolTipLines& lines, int alignment, int placement, const std::wstring& fontKey, const std::wstring& text);

// The one tooltip for all that needs more than a text: items and skills.
class ToolTip {
public:
    // Next to the mouse. The owner is any number but 0 by which the caller knows what the tooltip is about.
    void Show(uint64_t owner, const ToolTipLines& lines, int width);

    // Only when it is this owner's; 0 means anybody's.
    void Hide(uint64_t owner = 0);
    uint64_t GetOwner() const { return owner; }

private:
    std::unique_ptr<Dialog> window;
    uint64_t owner = 0;
};

// The font key of an item's name.
std::wstring GetItemlabelFont(const Database::Info::ItemInfo* item);

// "|n" is a line feed, "||" a bar.
std::wstring DecodeToolTipText(const std::wstring& text);

struct Money {
    uint64_t gold;
    int silver, copper;
};
Money SplitMoney(uint64_t amount);

}
