/*
 * Builds one text list per tab from a table, all in the same area with just the current one
 * visible, and hands each chat line to the lists whose page accepts its type. The settings dialog
 * holds a reference to the first page and rewrites its accepted types, so the pages are loaded
 * before it and must not move afterwards. A changed choice affects later lines only, as the lists
 * aren't filtered again.
 */
#include "gui/chat/ChatTabs.h"

#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static const std::wstring Folder = L"ui2/origin/Chatting/";

ChatTabs::ChatTabs(View window, const std::wstring& tabFile, const std::wstring& settingFile)
    : window(window), tabs(window.At(L"/ChattingTab")), pages(LoadUiTable<ChattingTabPagesLoader>(Folder + tabFile)),
      settings(Folder + settingFile, pages.at(0)) {
    for (const ChattingTabPageInfo& page : pages) {
        // The index of the list doubles as the value of the tab's choice, and as the index of its
        // page.
        int tab = int(lists.size());
        tabs.AddChoice(Locale::LocalizeText(page.DisplayName), tab);
        tabs.GetTabButton(tab).SetTooltip(Locale::LocalizeText(page.ToolTip));
        lists.push_back(std::make_unique<ChatTextList>(window.At(L"/ListboxArea")));
    }
    Select(0);
    tabs.Bind(On::Change, [this] { Select(size_t(tabs.GetChoiceIndex())); });
    window.At(L"/SettingButton").Bind(On::Click, [this] {
        settings.IsVisible() ? settings.Hide() : settings.ShowAbove(this->window);
    });
}

void ChatTabs::Select(size_t tab) {
    // A negative index, cast to size_t, becomes huge and is ignored here too.
    if (tab >= lists.size()) return;
    current = tab;
    for (size_t i = 0; i < lists.size(); ++i) lists[i]->GetRoot().SetVisible(i == tab);
}

// Changes only the tab control; the current tab follows through its Change event, which calls
// Select. After the last tab comes the first: with three, (2 + 1) % 3 is 0.
void ChatTabs::NextTab() { tabs.ChooseIndex(int((current + 1) % lists.size())); }
const ChattingTabPageInfo& ChatTabs::GetCurrentPage() const { return pages[current]; }

void ChatTabs::AddChatting(const ChatLine& line) {
    for (size_t i = 0; i < pages.size(); ++i)
        if (pages[i].Messages.contains(line.type)) lists[i]->AddLine(line);
}

void ChatTabs::Clear() {
    for (auto& list : lists) list->Clear();
}

void ChatTabs::SetFadeMode(bool on) {
    for (auto& list : lists) list->SetFadeMode(on);
    if (on) settings.Hide();
}

void ChatTabs::Update(float seconds) {
    // Hidden lists are updated as well, so their lines go on ageing.
    for (auto& list : lists) list->Update(seconds);
}

}
