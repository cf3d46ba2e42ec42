/*
 * Builds the tooltip out of styled lines, in two columns or across the full width, and puts it
 * near the mouse. Callers gather lines with AddToolTipLine and hand them to Show, which makes a
 * fresh dialog, measures label after label to stack them, and places the window once its size is
 * known. The owner's number is kept so that Hide can tell whose tooltip is open. The remaining
 * functions prepare what goes into the lines: font keys, coded text and money.
 */
#include "gui/core/ToolTip.h"

#include "Info/ItemInfo.h"
#include "base/Find.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

bool AddToolTipLine(
    ToolTipLines& lines, int alignment, int placement, const std::wstring& fontKey, const std::wstring& text) {
    if (text.empty()) return false;
    lines.push_back({alignment, placement, fontKey, text});
    return true;
}

// The style of a font key, or the ordinary one.
static const FontInfo& GetStyle(const std::wstring& fontKey) {
    // Read at the first call and kept until the program ends. Both it and the ordinary style are
    // static, which is why a reference to either may be returned.
    static const auto table =
        Resource::ResourceInstance().TryRecord<std::map<uint32_t, FontInfo>>(L"ui2/TipFont.xml", L"FontInfoTable");
    static const FontInfo ordinary;
    const FontInfo* style = Find(table, StringUtil::Hash(fontKey));
    return style ? *style : ordinary;
}

// A layout whose texts are read with its items' tooltips has them to its left: its user string "ToolTips" is "Beside".
static const CEGUI::Window* FindUncovered() {
    // Climbs from the window under the mouse to the nearest one that has the string, or to null.
    // Its presence is what counts here; its value isn't read.
    const CEGUI::Window* window = CEGUI::System::getSingleton().getDefaultGUIContext().getWindowContainingMouse();
    while (window && !window->isUserStringDefined("ToolTips")) window = window->getParent();
    return window;
}

static View AddLabel(View to, const ToolTipLine& line, float width) {
    constexpr const wchar_t* formats[] = {L"WordWrapLeftAligned", L"WordWrapRightAligned", L"WordWrapCentreAligned"};
    const FontInfo& style = GetStyle(line.fontKey);
    View label = to.Add(L"Template/Text");
    label.SetProperty(L"Font", Format(L"White%d%sFont", style.Size, style.FontType ? L"Bold" : L""));
    // Alignment is tested bit by bit, right before centred; whatever has neither bit is
    // left-aligned.
    label.SetProperty(L"HorzFormatting", formats[line.alignment & 2 ? 1 : line.alignment & 4 ? 2 : 0]);
    label.SetProperty(L"VertFormatting", L"TopAligned");
    label.SetColor(style.Color);
    label.SetText(line.isOutside ? line.text : Locale::LocalizeText(line.text));
    // The width must stand before Show measures the text, since it decides where lines break. The
    // height is provisional.
    label.SetSize(width, 10);
    return label;
}

// Below the mouse, or above it where there is no room.
static void PlaceAtMouse(View window) {
    constexpr float Distance = 18, Gap = 4;
    const Math::Vector2 mouse = GetMousePosition(), size = window.GetSize();
    // With the mouse at 700, a height of 100 and a screen of 768, 818 is too low, so the top goes
    // to 700 - 100 - 4 = 596.
    const bool fitsBelow = mouse.y + Distance + size.y < GetScreen().GetSize().y;
    const CEGUI::Window* covered = FindUncovered();
    const float x = covered ? covered->getUnclippedOuterRect().get().left() - size.x - Gap : mouse.x + Distance;
    window.PlaceOnScreen({x, fitsBelow ? mouse.y + Distance : mouse.y - size.y - Gap});
}

void ToolTip::Show(uint64_t newOwner, const ToolTipLines& lines, int width) {
    constexpr float Edge = 10;
    window = std::make_unique<Dialog>(L"ToolTip");
    owner = newOwner;
    // A width of 300 leaves 280 inside the edges, and 140 for either column.
    float inner = float(width) - 2 * Edge, bottoms[] = {Edge, Edge, Edge}; // of both columns, then of all
    for (const ToolTipLine& line : lines) {
        const bool isColumn = line.placement == 1 || line.placement == 2;
        const float room = isColumn ? inner / 2 : inner;
        View label = AddLabel(window->GetRoot(), line, room);
        const float height = label.GetTextHeight();
        float& top = isColumn ? bottoms[line.placement - 1] : bottoms[2];
        if (!isColumn) top = std::ranges::max(bottoms);
        label.SetPosition(line.placement == 2 ? Edge + inner / 2 : Edge, top);
        label.SetSize(room, height + 3); // for the lower ends of letters
        top += height;
        if (!isColumn) bottoms[0] = bottoms[1] = top;
    }
    window->GetRoot().SetSize(float(width), std::ranges::max(bottoms) + Edge);
    PlaceAtMouse(window->GetRoot());
    window->Show();
}

void ToolTip::Hide(uint64_t whose) {
    // An owner whose tooltip has already been replaced can't close the one that took its place.
    if (whose && whose != owner) return;
    window.reset();
    owner = 0;
}

std::wstring GetItemlabelFont(const Database::Info::ItemInfo* item) {
    if (!item) {
        Log(Level::Info, L"GUI:Error can not found item info to label font, tool tip");
        return L"Item_Name";
    }
    constexpr const wchar_t* grades[] = {
        L"Normal", L"Rare", L"Unique", L"Enchant", L"Avata", L"ActionMaster", L"Competition"};
    constexpr const wchar_t* types[] = {
        L"", L"_Instant", L"_Quest", L"_Reagent", L"_Misc", L"_Jewel", L"_UnIdentified"};
    std::wstring name = L"Item_Name";
    bool isEquipment = item->ItemType == Database::Info::ItemInfo::Equipment;
    // The cast turns a negative grade into a huge number, so one comparison guards both ends of
    // the table. Equipment of grade 1 gets "Item_Name_EquipRare" before the type's ending is
    // added.
    if (isEquipment && size_t(item->EquipLv) < std::size(grades))
        name += std::wstring(L"_Equip") + grades[item->EquipLv];
    if (size_t(item->ItemType) < std::size(types)) name += types[item->ItemType];
    return name;
}

// Reads a bar together with the character after it. A pair it doesn't know is dropped whole, and
// so is a bar at the very end: "a|nb||c|x" becomes a, line feed, "b|c".
std::wstring DecodeToolTipText(const std::wstring& text) {
    std::wstring result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != L'|') result += text[i];
        else if (++i < text.size() && text[i] == L'n') result += L'\n';
        else if (i < text.size() && text[i] == L'|') result += L'|';
    }
    return result;
}

// 100 copper make a silver and 100 silver a gold: 123456 is 12 gold, 34 silver and 56 copper.
Money SplitMoney(uint64_t amount) { return {amount / 10000, int(amount / 100 % 100), int(amount % 100)}; }

}
