/*
 * Turns a typed chat line into a command and shows the lines that the commands and whispers
 * produce. Run looks the first word up in a table of typed words, which gives a command name, and
 * that name picks a handler here or goes on to the chat's own fallback. Answers go through the
 * callback given at construction, while blocking and open chat windows are asked of the messenger.
 * The handlers capture this object, so it must stay where it was built.
 */
#include "gui/chat/ChatCommands.h"

#include "displaydata/ForbiddenWords.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "gui/drawing/UiTables.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static Hero& GetHero() { return GUIManager::Instance().GetSession().hero; }

// The key "X" is looked up as "$UI.Global.SystemChat.X$", so callers pass just the last part.
static std::wstring GetText(const std::wstring& key) {
    return Locale::LocalizeText(L"$UI.Global.SystemChat." + key + L'$');
}

// Without a blank the whole line is the first word and the rest is empty. A second blank stays in
// the rest: "a  b" gives "a" and " b".
std::pair<std::wstring, std::wstring> SplitFirstWord(const std::wstring& line) {
    size_t blank = line.find(L' ');
    return {line.substr(0, blank), blank == line.npos ? L"" : line.substr(blank + 1)};
}

ChatCommands::ChatCommands(std::function<void(const ChatLine&)> show) : show(std::move(show)) {
    // Words are stored in small letters because Run lowers the typed word before it looks here.
    // The two signs are set after the loop, so they win over the same words in the table.
    for (const auto& [word, name] : GetUiTable<StringMap>(L"ui2/origin/chatting/ChattingCommand.xml"))
        names[StringUtil::ToLower(Locale::LocalizeText(word))] = name.WString;
    names[L"!"] = L"Whisper";
    names[L"@"] = L"Guild";
    handlers = {
        {L"Help", [this](auto&) { Tell(L"ChattingMessage_Help"); }},
        {L"Whisper", [this](auto& argument) { Whisper(argument); }},
        {L"WhisperHelp", [this](auto&) { Whisper({}); }},
        {L"Squelch", [this](auto& name) { Squelch(name); }},
        {L"Unsquelch", [this](auto& name) { Unsquelch(name); }},
        {L"SquelchList", [this](auto&) { ShowSquelchList(); }},
    };
}

bool ChatCommands::Run(const std::wstring& line) {
    bool isSign = line.starts_with(L'!') || line.starts_with(L'@');
    // A sign needs no blank behind it: "!Bob hi" gives "!" and "Bob hi", which Whisper then splits
    // into name and text.
    auto [word, argument] = isSign ? std::pair(line.substr(0, 1), line.substr(1)) : SplitFirstWord(line);
    // When nothing but blanks is left, the first erase empties the argument, and the second then
    // starts at npos + 1, which is 0, and does no harm.
    argument.erase(0, argument.find_first_not_of(L" \t"));
    argument.erase(argument.find_last_not_of(L" \t") + 1);
    // Reset before the handler runs, so that afterwards it tells about this line alone.
    unsent = false;
    const std::wstring name = FindOrEmpty(names, StringUtil::ToLower(word));
    const auto* handler = Find(handlers, name);
    if (handler) (*handler)(argument);
    // An unknown word reaches the fallback with an empty name. A handler that was found counts as
    // success, even if it did nothing or could not send.
    return handler || (others && others(name, argument));
}

void ChatCommands::TellUnknown() { Tell(L"ChattingMessage_UnknownCommand"); }

void ChatCommands::Tell(const std::wstring& key, const std::wstring& name) {
    show({Constants::SystemInfoChat, name + GetText(key), L"Default"});
}

void ChatCommands::TellUnsent(Constants::ChatTypes type) {
    // The flag lets the chat put the line back after Run, since the input box is already empty by
    // then.
    unsent = true;
    show({type, GetText(L"ChattingMessage_Unsent"), L"Default"});
}

void ChatCommands::Whisper(const std::wstring& argument) {
    auto [name, text] = SplitFirstWord(argument);
    // WhisperHelp comes here with an empty argument to get this hint. A name without text is
    // dropped silently.
    if (name.empty()) return Tell(L"Discription_WhisperChat_Origin");
    if (text.empty()) return;
    if (!GetParty().SendPrivate(name, text)) return TellUnsent(Constants::WhisperChat);
    // Kept only after a successful send, so a failed whisper leaves the earlier partner in place.
    whisperedTo = name;
    ShowSent(name, text);
}

void ChatCommands::ShowSent(const std::wstring& name, const std::wstring& text) {
    show({Constants::WhisperChat, name + GetText(L"WisperChat_SendTaget") + MirvoBase::ReplaceForbiddenWords(text),
        L"WhisperChat"});
}

void ChatCommands::WhisperReceived(const std::wstring& sender, const std::wstring& text, const wchar_t* font) {
    if (GetMessenger().IsBlocked(sender)) return;
    // An open chat window takes the whole whisper: no line is shown here and the reply target
    // stays as it was.
    if (GetMessenger().IsChatOpen(sender)) return GetMessenger().AddChatLine(sender, text);
    show({Constants::WhisperChat, sender + GetText(L"WisperChat_RecvTaget") + MirvoBase::ReplaceForbiddenWords(text),
        font, sender});
    GetHero().replyTarget = sender;
}

// Only asks the messenger, whose systemLine tells the outcome.
void ChatCommands::Squelch(const std::wstring& name) {
    if (name.empty()) return;
    // The own name is tested first, whatever its capitals, so the messenger is never asked to
    // block the player.
    if (StringUtil::EqualNoCase(name, GetHero().name)) Tell(L"ChattingMessage_SquelchMe");
    else if (GetMessenger().IsBlocked(name)) Tell(L"ChattingMessage_SquelchAlready");
    else GetMessenger().Block(name);
}

void ChatCommands::Unsquelch(const std::wstring& name) {
    if (name.empty()) return;
    if (StringUtil::EqualNoCase(name, GetHero().name)) Tell(L"ChattingMessage_UnsquelchMe");
    else if (!GetMessenger().IsBlocked(name)) Tell(L"ChattingMessage_UnsquelchAlready", name);
    else GetMessenger().Unblock(name);
}

void ChatCommands::ShowSquelchList() {
    Tell(L"ChattingMessage_SquelchListTitle");
    std::wstring list;
    // The separator goes before each name but the first. With nobody blocked, only the title
    // appears.
    for (const std::wstring& name : GetMessenger().GetBlockedList())
        list += (list.empty() ? L"" : GetText(L"ChattingMessage_SquelchListSection")) + name;
    if (!list.empty()) show({Constants::SystemInfoChat, list, L"Default"});
}

}
