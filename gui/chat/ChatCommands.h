#pragma once

#include "session/ChatLine.h"

#include <functional>
#include <map>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What stands before the first blank, and what behind it.
std::pair<std::wstring, std::wstring> SplitFirstWord(const std::wstring& line);

// The slash commands that all chats have (Help, Whisper, WhisperHelp, Squelch, Unsquelch, SquelchList) and the whispers
// that come. A chat adds its own:
//     ChatCommands commands{[this](const ChatLine& line) { tabs.AddChatting(line); }};
//     commands.handlers[L"Guild"] = [](const std::wstring& text) { ... };
//     if (!commands.Run(line)) Send(line);
class ChatCommands {
public:
    explicit ChatCommands(std::function<void(const ChatLine&)> show);
    ChatCommands(const ChatCommands&) = delete;

    // False when the line is no command of this chat. "!name text" whispers, "@text" is the command Guild.
    bool Run(const std::wstring& line);
    void TellUnknown(); // that nobody knows such a command

    // Shows the whisper, unless the sender is squelched or has a chat window of his own.
    void WhisperReceived(const std::wstring& sender, const std::wstring& text, const wchar_t* font);
    void ShowSent(const std::wstring& name, const std::wstring& text); // the player's own

    // By the names in ChattingCommand.xml; they get the rest of the line.
    std::map<std::wstring, std::function<void(const std::wstring& argument)>> handlers;

    // Gets those without a handler here; false when it knows none of that name either.
    std::function<bool(const std::wstring& name, const std::wstring& argument)> others;

    std::wstring whisperedTo;
    bool unsent = false; // the last line, which should come back to its field

    // For a chat of this type, whose server is away.
    void TellUnsent(Constants::ChatTypes type);

private:
    void Whisper(const std::wstring& argument);
    void Squelch(const std::wstring& name);
    void Unsquelch(const std::wstring& name);
    void ShowSquelchList();
    void Tell(const std::wstring& key, const std::wstring& name = {});

    std::function<void(const ChatLine&)> show;
    std::map<std::wstring, std::wstring> names; // by the word that is typed, in small letters
};

}
