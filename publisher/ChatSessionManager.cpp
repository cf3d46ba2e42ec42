/*
 * Links the chat sessions of the publisher's service to chat windows. OnSessionCreated files a
 * session under its serial, and later events find it there through the handlers: changes in state
 * or members lead to Refresh, messages to TakeMessage and on to the window. The listener supplies
 * the window; without one, messages and notices are dropped, while titles are kept in the session.
 */
#include "publisher/ChatSessionManager.h"

#include "base/Find.h"
#include "displaydata/ForbiddenWords.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::GarnoManager {

using Locale::LocalizeText;

ChatSession::ChatSession(GRClientSession& session, const Record& event)
    : session(session), serial(event["uSerialKey"].GetU32()) {
    session.Request("GSRegisterCallback", {0, ChatSessionMessage}, serial);
    const std::vector<Record>& members = event["members"].records;
    // Only a first title from the event; Refresh works out the real one.
    title = members.empty() ? LocalizeText(L"$UI.Global.Label.Community_ManToManChatPopup_Label$")
                            : members.front()["name"].text;
}

// Runs when the last owner lets go. Erasing a session from the manager doesn't close it at the
// service while its window still holds it.
ChatSession::~ChatSession() { session.Request("GSWantClose", {}, serial); }

bool ChatSession::SendChatMessage(const std::wstring& sender, const std::wstring& text) {
    Record message("ChatMessage");
    message["sender"] = sender;
    message["text"] = CutText(text, 1023);
    // Without a reply the result is 0, so that counts as not sent.
    return session.Request("CSSendChatMessage", {message}, serial) == 1;
}

void ChatSession::Refresh() {
    Record info = session.CallGRFunc("GSGetSessionInfo", {}, serial)["info"].records.front();
    myName = FindMyName(info);
    title = MakeTitle(info);
    // SetWindow passes no title on, so a window that comes later must ask GetTitle.
    if (window) window->SetTitle(title);
}

std::wstring ChatSession::AddGame(const std::wstring& name, const Record& info) {
    Record game = session.CallGRFunc("GetGameShortName", {info["gameCode"]});
    return game["result"].number ? name + L"@" + game["name"].text : name;
}

std::wstring ChatSession::FindMyName(const Record& info) {
    constexpr int AsVirtualUser = 3;
    std::wstring name = session.user["name"].text;
    // Other states use the account's own name. A virtual user is looked up by game and number, and
    // the account's name stands if none matches.
    if (info["state"].number != AsVirtualUser) return AddGame(name, info);
    Record list = session.CallGRFunc("GetMyVirtualUserList", {info["gameCode"]});
    for (const Record& user : list["users"].records)
        if (user["gameCode"].number == info["gameCode"].number && user["number"].number == info["number"].number)
            name = user["name"].text;
    return AddGame(name, info);
}

std::wstring ChatSession::MakeTitle(const Record& info) {
    enum { Waiting = 2, NotFound = 7 };
    std::vector<Record> members = session.CallGRFunc("GSGetMemberList", {}, serial)["members"].records;
    // Tested before the count, or a waiting session with fewer than two members would be titled as
    // not found.
    if (info["state"].number == Waiting) return LocalizeText(L"$UI.Global.Label.Community_WaitChatSession$");
    if (info["state"].number == NotFound || members.size() < 2)
        return LocalizeText(L"$UI.Global.Label.Community_ChatSession_Error_CannotFoundUser$");
    // Three members give the label, a colon, 3 and the unit.
    if (members.size() > 2)
        return Format(L"%s:%d%s", LocalizeText(L"$UI.Global.Label.Community_ChatSession_User_Label$"),
            int(members.size()), LocalizeText(L"$UI.Global.Label.Community_ChatSession_UserCountUnit_Label$"));
    // Used as an index: if the first of the two is the user, true picks member 1, otherwise false
    // picks member 0.
    bool isFirstMe = members[0]["key"].number == session.user["key"].number;
    return AddGame(members[isFirstMe]["name"].text, info);
}

void ChatSession::Notify(uint32_t value) {
    if (window) window->Notify(value);
}

void ChatSession::OnMessage(const std::wstring& sender, const std::wstring& text) {
    // A sender without the mark keeps the whole name, since find then gives npos. Forbidden words
    // are replaced here, for display, and not in SendChatMessage.
    if (!window) return;
    // Users of this game carry a mark behind their name, which nobody needs to see.
    window->AddMessage(sender.substr(0, sender.find(LocalizeText(L"$UI.Global.Label.Community_FromMirvoUserChat$"))),
        MirvoBase::ReplaceForbiddenWords(text));
}

ChatSessionManager::ChatSessionManager(GRClientSession& session) : session(session) {
    // These six events share one handler, which asks the service for the current state instead of
    // reading the change from the event. The handlers capture this, so the manager must stay where
    // it is.
    for (auto name : {"GSSessionEstablishedEvent", "GSSessionFailedEvent", "GSSessionInfoChangedEvent",
             "GSNewMemberJoinedEvent", "GSMemberLeavedEvent", "GSMemberInfoChangedEvent"})
        handlers[name] = [this](const Record& event) {
            if (ChatSession* changed = FindShown(event["uSerialKey"].GetU32())) changed->Refresh();
        };
    handlers["GSSessionClosedEvent"] = [this](const Record& event) { sessions.erase(event["uSerialKey"].GetU32()); };
    handlers["CSChatMessageReceivedEvent"] = [this](const Record& event) { TakeMessage(event); };
}

void ChatSessionManager::OnSessionCreated(const Record& event) {
    uint32_t serial = event["uSerialKey"].GetU32();
    // A repeated event must not make a second session for the serial, as its end would ask the
    // service to close the first.
    if (sessions.contains(serial)) return;
    auto created = MakeCounted<ChatSession>(session, event);
    // Filed before the listener hears of it, so that calls made from there already find the
    // serial.
    sessions.emplace(serial, created);
    listener->OnSessionOpened(created);
}

ChatSession* ChatSessionManager::FindShown(uint32_t serial) {
    com_ptr<ChatSession>* found = Find(sessions, serial);
    if (!found) return nullptr;
    // Asks again for a window when there is none. The listener must not close the session during
    // this call, because found points into the map.
    if (!(*found)->HasWindow()) listener->OnSessionOpened(*found);
    return found->Get();
}

bool ChatSessionManager::CloseSession(uint32_t serial) {
    // Looks it up without FindShown, so that no window opens just for the farewell, which has to
    // be shown before the session is erased.
    com_ptr<ChatSession>* found = Find(sessions, serial);
    if (!found) return false;
    (*found)->OnMessage({}, LocalizeText(L"$UI.Global.Label.Community_DeletChatSession_Warning_Msg$"));
    sessions.erase(serial);
    return true;
}

void ChatSessionManager::NotifySession(uint32_t serial, uint32_t value) {
    if (ChatSession* shown = FindShown(serial)) shown->Notify(value);
}

void ChatSessionManager::ShowSessionMessage(uint32_t serial, const std::wstring& sender, const std::wstring& text) {
    if (ChatSession* shown = FindShown(serial)) shown->OnMessage(sender, text);
}

void ChatSessionManager::TakeMessage(const Record& event) {
    // Opens no window either, unlike ShowSessionMessage.
    com_ptr<ChatSession>* found = Find(sessions, event["uSerialKey"].GetU32());
    if (!found) {
        Log(Level::Warning, L"can not found chatting session");
        return;
    }
    std::wstring sender = event["message.sender"].text;
    const std::wstring& text = event["message.text"].text;
    // Both are settled before sender is replaced by a label. Only system messages and notices are
    // dropped when empty; a user's empty text goes on.
    bool isSystem = sender == L"_SYSTEM_", isNotice = sender == L"_NOTICE_";
    if ((isSystem || isNotice) && text.empty()) return;
    if (isSystem) sender = LocalizeText(L"$UI.Global.Label.Community_SystemMsg_Label$");
    if (isNotice) sender = LocalizeText(L"$UI.Global.Label.Community_NoticeMsg_Label$");
    (*found)->OnMessage(sender, text);
}

}
