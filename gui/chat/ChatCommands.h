#pragma once

#include "gui/clientlogic/ChatLine.h"

#include <functional>
#include <map>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What stands before the first blank, and what behind it.
std::pair<std::wstring, std::wstring> SplitFirstWord(const std::wstring& line);

// The slash commands that all chats have (Help, Whisper, WhisperHelp, Squelch, Unsquelch, SquelchList) and the whispers
// that come. A chat adds its own:
//     ChatCommands commands{[this](const ChatLine& line) { tabs.AddChatting(line); }, [] { return ownName; }};
//     commands.handlers[L"Guild"] = [](const std::wstring& text) { ... };
//     if (!commands.Run(line)) Send(line);
class ChatCommands {
public:
    ChatCommands(std::function<void(const ChatLine&)> show, std::function<std::wstring()> getOwnName);
    ChatCommands(const ChatCommands&) = delete;

    // False when the line is no command of this chat. "!name text" whispers, "@text" is the command Guild.
    bool Run(const std::wstring& line);
    void TellUnknown(); // that nobody knows such a command

    // False when it doesn't come into the chat: the sender is squelched, or has a window of his own.
    bool WhisperReceived(const std::wstring& sender, const std::wstring& text);

    // By the names in ChattingCommand.xml; they get the rest of the line.
    std::map<std::wstring, std::function<void(const std::wstring& argument)>> handlers;

    std::wstring lastCommand; // that the last line ran; empty for none
    std::wstring whisperedTo;

private:
    void Whisper(const std::wstring& argument);
    void Squelch(const std::wstring& name);
    void Unsquelch(const std::wstring& name);
    void ShowSquelchList();
    void Tell(const std::wstring& key, const std::wstring& name = {});

    std::function<void(const ChatLine&)> show;
    std::function<std::wstring()> getOwnName;
    std::map<std::wstring, std::wstring> names; // by the word that is typed, in small letters
};

}
