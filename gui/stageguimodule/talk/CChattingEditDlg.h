#pragma once

#include "gui/chat/ChatCommands.h"
#include "gui/chat/ChatInput.h"
#include "gui/stageguimodule/talk/CChattingDlg.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The line in which the player types, and what becomes of his words. Whispers and the guild's talk come through here.
class CChattingEditDlg : public StageDialog {
public:
    CChattingEditDlg(StageGUIBase& gui, CChattingDlg& chat);
    void Hide() override;

private:
    void AddCommands();
    void HearCommunity();
    void Open(const std::wstring& text = {});
    void OnEnter();
    void OnTab();
    void OnChange();
    void OnBlur();
    void SendChat(const std::wstring& line);

    CChattingDlg& chat;
    ChatInput input{GetRoot(), [this](const std::wstring& line) { SendChat(line); }};
    ChatCommands commands;
    bool isInterrupted = false; // by a cinema, after which the player types on
    std::wstring address;       // what the next line begins with, after a whisper or a word to the guild
    std::wstring begun;         // what this one began with
};

}
