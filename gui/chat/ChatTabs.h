#pragma once

#include "gui/chat/ChatTextList.h"
#include "gui/chat/ChattingSettingDlg.h"

#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A chat with a list for each tab. The player chooses what the first one shows. The window has these parts: the tab
// control "/ChattingTab", "/ListboxArea" and "/SettingButton".
//     ChatTabs tabs{At(L"/Window"), L"ChattingTabInfo.xml", L"ChattingSettingDlgInfo.xml"};
class ChatTabs {
public:
    // The files lie in "ui2/origin/Chatting/".
    ChatTabs(View window, const std::wstring& tabFile, const std::wstring& settingFile);
    ChatTabs(const ChatTabs&) = delete;

    // Into every tab that shows its type.
    void AddChatting(const ChatLine& line);
    void Clear();

    void NextTab();
    const ChattingTabPageInfo& GetCurrentPage() const;
    ChatTextList& GetCurrentList() const { return *lists[current]; }

    // See ChatTextList.
    void SetFadeMode(bool on);
    void Update(float seconds);

    void HideSettings() { settings.Hide(); }

private:
    void Select(size_t tab);

    View window, tabs;
    ChattingTabPagesLoader pages;
    std::vector<std::unique_ptr<ChatTextList>> lists;
    ChattingSettingDlg settings;
    size_t current = 0;
};

}
