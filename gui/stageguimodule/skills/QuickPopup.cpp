/*
 * Shows a list of voice phrases, motions or skills from which the player picks by mouse or digit.
 * A command calls Toggle, which has the matching List method build the entries and opens them in
 * main. Choose then either runs an entry's pick or, for a group, opens its entries in sub beside
 * main. The pointer open tells which kind is shown; it and state.doing.quickPopup are set in
 * Toggle and cleared in Close, so the popup should be closed through Close and not by hiding main.
 */
#include "gui/stageguimodule/skills/QuickPopup.h"

#include "base/Random.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/drawing/UiTables.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, MirvoBase::DisplayDatabase;

// A kind without a refusal text may be opened in the square too. Motions aren't numbered, so
// digits don't pick them.
const QuickPopup::Kind QuickPopup::Kinds[] = {
    {L"VoiceChat", L"$Adventure.QuickVoice$", L"Square_VoiceChat_Impossible", &QuickPopup::ListVoices, true},
    {L"QuickMotion", L"$Adventure.QuickMotions$", nullptr, &QuickPopup::ListMotions, false},
    {L"QuickMagic", L"$Adventure.QuickSkills$", L"Square_QuickSkill_Impossible", &QuickPopup::ListSkills, true},
};

QuickPopup::List::List(View parent, std::function<void(size_t)> choose, std::function<void()> close)
    : Dialog(L"QuickPopup", {{L"/Close", On::Click, close}, {L"", On::Escape, close}}, parent),
      rows(At(L"/List"), L"TListBox/QuickPopupListInfoItem", {{L"", On::Click, std::move(choose)}}) {
    GetRoot().SetTurn(Turn::Question);
}

void QuickPopup::List::Open(const std::wstring& title, std::vector<Entry> shown, bool numbered) {
    constexpr float RowHeight = 24, Frame = 40, Margins = 44, LeastWidth = 160;
    entries = std::move(shown);
    At(L"/Title").SetText(title);
    float width = LeastWidth;
    // The widest label sets the width, but never below LeastWidth.
    for (const Entry& entry : entries) width = std::max(width, At(L"/List").GetTextWidth(entry.label) + Margins);
    rows.Show(std::views::iota(size_t(0), entries.size()), std::identity(), [this, numbered](View row, size_t i) {
        // The first ten rows carry the digit that picks them: row 0 shows 1, row 9 shows 10 % 10 =
        // 0, and later rows show none.
        row.At(L"/Number").SetText(numbered && i < 10 ? std::to_wstring((i + 1) % 10) : L"");
        row.At(L"/Label").SetText(entries[i].label);
    });
    rows.Unselect();
    // Three entries make a height of 40 + 24 * 3 = 112.
    GetRoot().SetSize(width, Frame + RowHeight * float(entries.size()));
    Show();
}

// Closing main ends the whole popup, while closing sub leads back to main.
QuickPopup::QuickPopup(StageGUIBase& gui)
    : Feature(gui.state), gui(gui), main(
                                        gui.GetRoot(), [this](size_t i) { Choose(main, i); }, [this] { Close(); }),
      sub(
          gui.GetRoot(), [this](size_t i) { Choose(sub, i); }, [this] { sub.Hide(); }) {
    // The handler and open keep the address of the kind, which stays valid because Kinds is
    // static.
    for (const Kind& kind : Kinds) Hear(gui.commands[kind.command], [this, &kind](const auto&) { Toggle(kind); });
    Hear(gui.commands[L"QuickSlot"], [this](const std::wstring& digit) { SelectByKey(StringUtil::ToInt(digit)); });
}

std::vector<QuickPopup::Entry> QuickPopup::ListSkills() {
    std::vector<Entry> groups;
    const auto& menus = FindOrEmpty(DisplayDatabase::Instance().QuickSkillTable, uint32_t(state.player.classType));
    for (const auto& [key, menu] : menus.QuickMainTable) {
        Entry& group = groups.emplace_back(Entry{.label = LocalizeText(menu.Output), .title = LocalizeText(menu.Id)});
        // Only skills that the player has are listed; a group left without any still gets its row.
        // The hash goes along so that Update can find the cool-down.
        for (const auto& [key, entry] : menu.QuickSubTable)
            if (uint32_t hash = StringUtil::Hash(entry.Id); state.skills.Find(hash))
                group.entries.push_back(
                    {LocalizeText(entry.Output), [this, hash] { state.skills.CheckUseSkill(hash); }, hash});
    }
    return groups;
}

std::vector<QuickPopup::Entry> QuickPopup::ListMotions() {
    std::vector<Entry> motions;
    for (const auto& emote : DisplayDatabase::Instance().EmoticonChatTable) {
        std::wstring command = LocalizeText(emote.Command);
        // Selling is checked when the motion is picked, not when the list is built. The motion
        // itself goes out as a chat command with a slash.
        auto play = [this, command] {
            if (state.doing.selling) state.notices.Box(L"Store_EmoticonChat_Impossible");
            else state.chat.Say(L'/' + command);
        };
        if (emote.IsListed) motions.push_back({L'[' + LocalizeText(emote.Description) + L']' + command, play});
    }
    return motions;
}

std::vector<QuickPopup::Entry> QuickPopup::ListVoices() {
    std::vector<Entry> groups;
    for (const auto& [key, menu] : DisplayDatabase::Instance().QuickMainTable) {
        Entry& group = groups.emplace_back(Entry{.label = LocalizeText(menu.Output), .title = LocalizeText(menu.Id)});
        for (const auto& [key, entry] : menu.QuickSubTable)
            group.entries.push_back(
                {LocalizeText(entry.Output), [this, id = StringUtil::ToInt(entry.Id)] { SendVoiceChat(id); }});
    }
    return groups;
}

// Any one of the category's phrases.
void QuickPopup::SendVoiceChat(int category) {
    // One cool-down of three seconds covers all categories.
    if (voiceCoolDown.IsRunning())
        return state.notices.Info(SystemChatText(L"Stage_VoiceChat_Failed_DoNotCoolDownComplete"), L"ErrorMessage");
    voiceCoolDown.Start(3);
    // Phrases are sorted by class and then by category; a gap in either gives an empty list, and
    // nothing is said.
    const auto& groups = FindOrEmpty(GUIDatabase::Instance().voiceChatIndexGroups, int(state.player.classType));
    const auto& phrases = FindOrEmpty(groups, category).GroupList;
    if (!phrases.empty()) state.chat.Voice(uint16_t(phrases[Random::GlobalNext(0, uint32_t(phrases.size()))].Number));
}

void QuickPopup::Toggle(const Kind& kind) {
    if (kind.squareRefusal && state.place.IsSquare()) return state.notices.Box(kind.squareRefusal);
    // Must be read before Close, which clears open. The same command again just closes the popup;
    // another one replaces it.
    bool wasOpen = open == &kind;
    Close();
    if (wasOpen) return;
    open = &kind;
    state.doing.quickPopup = true;
    // Built anew at each opening, so it matches the skills and class of the moment.
    main.Open(LocalizeText(kind.title), (this->*kind.list)(), kind.numbered);
    // Should main not have opened, this takes back open and the flag set above.
    if (!main.IsVisible()) Close();
}

void QuickPopup::Close() {
    main.Hide();
    sub.Hide();
    open = nullptr;
    state.doing.quickPopup = false;
}

void QuickPopup::SelectByKey(int digit) {
    // With Shift or Ctrl held the digit isn't meant for the popup.
    if (!open || !open->numbered || gui.IsHeld(L"LShift") || gui.IsHeld(L"LCtrl")) return;
    // The digits follow the row numbers: 1 picks index 0, and 0 picks index 9. Choose ignores a
    // digit beyond the last row.
    Choose(sub.IsVisible() ? sub : main, size_t(digit ? digit - 1 : 9));
}

void QuickPopup::Choose(List& list, size_t index) {
    if (index >= list.entries.size() || !IsEnabled(list.entries[index])) return;
    // A copy, because list may be sub itself, whose entries are replaced when sub opens below.
    Entry entry = list.entries[index];
    if (entry.pick) {
        // Closed first, so that the popup is out of the way before the pick acts.
        Close();
        return entry.pick();
    }
    list.rows.Select(index);
    sub.Open(entry.title, entry.entries, true);
    Math::Rect beside = main.GetRoot().GetArea();
    // Stands 2 to the right with the lower edges level: if main ends at 500 and sub is 112 high,
    // sub starts at 388.
    sub.GetRoot().PlaceOnScreen({beside.right + 2, beside.bottom - sub.GetRoot().GetSize().y});
}

void QuickPopup::Update(float seconds) {
    voiceCoolDown.Update(seconds);
    for (List* list : {&main, &sub})
        for (size_t i = 0; list->IsVisible() && i < list->entries.size(); ++i) {
            // Rows are found by index, the key that List::Open gave them.
            View row = list->rows.Find(i), bar = row.At(L"/Cooling");
            CoolDown coolDown = state.skills.GetCoolDown(list->entries[i].skill);
            row.SetAlpha(IsEnabled(list->entries[i]) ? 1 : 0.4f);
            bar.SetVisible(coolDown.IsRunning());
            // The bar shrinks with the time left: 2 of 8 seconds in a row 200 wide make 50.
            if (bar.IsVisible())
                bar.SetSize(row.GetSize().x * coolDown.GetRemaining() / coolDown.total, bar.GetSize().y);
        }
}

}
