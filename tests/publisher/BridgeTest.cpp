/*
 * Tests the bridge between the game and the publisher's service without that service. Calls from
 * GarnoManager reach a Publisher, which decodes the request, lets the test's lambda fill in the
 * reply and encodes it again. Events go the other way: Post stores one and sends the window
 * message that makes the manager fetch it. The fixture is also the listener of the client and the
 * guild, and writes what it is told into heard, so tests can compare whole sequences.
 */
#include "displaydata/DisplayDatabase.h"
#include "publisher/GarnoManager.h"
#include "publisher/Schema.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/support/ShownText.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::GarnoManager {

// Plays the publisher's service from a list of answers.
class Publisher : public GrcoGame::IService {
public:
    // Looks for an answer whose schema has the code asked for. The reply starts with a result of
    // 1, which the answer may overwrite. A function without an answer returns false, as if the
    // service were out of reach, and isn't noted in calls, so calls holds only what was answered.
    bool CallGRFunc(uint32_t code, std::string_view request, std::string& reply) override {
        for (auto& [function, answer] : answers) {
            const Schema& form = FindSchema(function);
            if (form.code != code) continue;
            Record result(function + "Reply");
            result["result"] = 1;
            calls.push_back(function);
            answer(FromBuffer(form, request), result);
            reply = ToBuffer(result);
            return true;
        }
        return false;
    }

    // Hands out an event once; a second fetch gets an empty string.
    std::string TakeEvent(int64_t) override { return std::exchange(event, {}); }

    std::map<std::string, std::function<void(const Record& request, Record& reply)>> answers;
    std::vector<std::string> calls;
    std::string event;
};

static MirvoBase::DisplayDatabase& GetDisplayDatabase() {
    // Loaded on first use and then shared by all tests of the run, so what one test changes in it
    // stays for the next. The search path has to be set before Instance is called, and the
    // temporary folder lasts only as long as the loading.
    static MirvoBase::DisplayDatabase& loaded = []() -> auto& {
        Tests::TemporaryFolder folder;
        Resource::ResourceInstance().AddSearchPath(StringUtil::FromUtf8((Tests::SourceFolder() / "data").string()));
        return MirvoBase::DisplayDatabase::Instance();
    }
    ();
    return loaded;
}

struct BridgeTest : testing::Test, GarnoClient::IMessengerListener, GuildChat::IGuildListener {
    BridgeTest() {
        Config::ConfigInstance().Set(L"Locale", L"Language", L"None"); // texts show their keys
        // The flags are set by hand, so no test has to go through the real start of the service.
        // Listeners are needed before the first event is posted.
        manager.isInitialized = true;
        manager.isLoginOff = false;
        manager.client.session.gameCode = 0x17005;
        manager.client.listener = this;
        manager.client.guild.listener = this;
    }

    void Post(uint32_t message, const Record& event) {
        // The event has to lie ready first, because the window message carries only its code and
        // the manager fetches the contents through TakeEvent.
        publisher->event = ToBuffer(event);
        manager.OnWindowMessage(message, event.schema->code, 1);
    }

    void LogIn() {
        // Only the text passport is let in, and others get 20026. The answers stay in place
        // afterwards, so a test can log in again with another text.
        publisher->answers["LoginAuth"] = [](auto& request, auto& reply) {
            reply["code"] = request.values[2].text == L"passport" ? 0 : 20026;
        };
        publisher->answers["LoginMessenger"] = [](auto&, auto&) {};
        publisher->answers["GetMyInfo"] = [](auto&, auto& reply) {
            reply["user.name"] = std::wstring(L"Ana");
            reply["user.age"] = 17;
            reply["user.status"] = 10;
        };
        manager.authText = L"passport";
        EXPECT_EQ(manager.AttachAuth(), 0);
    }

    void OnFriendRequest(uint32_t, const std::wstring& name, const std::wstring& text) override {
        heard.push_back(name + L": " + text);
    }
    void OnFriendListChanged(bool isLoggedIn) override { heard.push_back(isLoggedIn ? L"friends" : L"nobody"); }
    void OnMessengerLogout() override { heard.push_back(L"logged out"); }
    void OnInviteSucceeded(const std::wstring& text) override { heard.push_back(L"invited: " + text); }
    void OnCustomMessage(const std::wstring& text) override { heard.push_back(L"custom: " + text); }
    void OnServerMessage(const std::wstring& text) override { heard.push_back(L"server: " + text); }
    void OnServerNotice(const std::wstring& text) override { heard.push_back(text); }
    void OnGuildDataChanged() override { heard.push_back(L"guild"); }
    void OnGuildChatMessage(const std::wstring& sender, const std::wstring& text) override {
        heard.push_back(sender + L": " + text);
    }

    // A second way to the object that the manager owns through its unique_ptr, so nothing here may
    // delete it. It must be declared before manager, which is built from it.
    Publisher* publisher = new Publisher;
    GarnoManager manager{std::unique_ptr<GrcoGame::IService>(publisher)};
    std::vector<std::wstring> heard;
};

TEST_F(BridgeTest, LogsIn) {
    // The failures come in order: 20015 while there is no auth text, then 20000 while the service
    // has no answers. Neither leaves a trace in calls, so the list below holds just the three
    // calls of the good login.
    EXPECT_EQ(manager.AttachAuth(), 20015) << "without a passport";
    manager.authText = L"passport";
    EXPECT_EQ(manager.AttachAuth(), 20000) << "without a service";
    LogIn();
    EXPECT_EQ(manager.GetUserAge(), 17);
    EXPECT_EQ(publisher->calls, (std::vector<std::string>{"LoginAuth", "GetMyInfo", "LoginMessenger"}));

    manager.authText = L"old passport";
    EXPECT_EQ(manager.AttachAuth(), 20026);
    EXPECT_EQ(GetLoginFailure(20026), L"$UI.Global.GXErrorMessage.kLoginAuth_WrongPassword$");
    EXPECT_EQ(GetLoginFailure(1), L"Unknown AttachAuth Error.");
}

TEST_F(BridgeTest, StaysOffInPlay) {
    manager.isInitialized = false;
    // Without initialization the manager answers for itself: 30002 for the login, 1 for the
    // logout, and 0 or false for the rest.
    EXPECT_EQ(manager.AttachAuth(), 30002);
    EXPECT_EQ(manager.LogoutVirtual(), 1u);
    EXPECT_EQ(manager.ChangeMyLevel(1, 2, 3, 4), 0u);
    EXPECT_FALSE(manager.SendCustomNotify(1, L"text"));
    EXPECT_FALSE(manager.RemoveMyVirtualUser(5));
    EXPECT_TRUE(publisher->calls.empty());
}

TEST_F(BridgeTest, ReportsLevelsAndNotices) {
    LogIn();
    manager.client.isLoggedIn = true;
    publisher->answers["ChangeMyLevel"] = [](auto& request, auto&) {
        // Each number has its own bits in the packed value, and what is too large must not spill
        // into its neighbour: of 0x101 and 0x302 only the low bytes 0x01 and 0x02 remain, as the
        // 0x0201 in 0xF0201.
        EXPECT_EQ(request.values[3].number, 0xF0201u);
        EXPECT_EQ(request.values[4].number, 0x700u);
    };
    publisher->answers["CustomNotify"] = [](auto& request, auto&) {
        const Record& notify = request.values[1].records.front();
        EXPECT_EQ(notify["type"].number, 5u);
        // A text of 300 characters arrives cut to 255. The kind 1 given by the caller reaches the
        // service as type 5, while the unknown kind 7 is refused.
        EXPECT_EQ(notify["text"].text, std::wstring(255, L'n'));
    };
    EXPECT_EQ(manager.ChangeMyLevel(0xFF, 0x101, 0x302, 14), 1u);
    EXPECT_TRUE(manager.SendCustomNotify(1, std::wstring(300, L'n')));
    EXPECT_FALSE(manager.SendCustomNotify(7, L"text"));
}

TEST_F(BridgeTest, ListsFriends) {
    LogIn();
    manager.client.session.ownNumber = 9;
    GetDisplayDatabase().ClientInfo.GameCode = 0x1F003;
    publisher->answers["GetSupportGameList"] = [](auto&, auto& reply) {
        reply["games"].records = {Record("GameCodeInfo")};
        reply["games"].records[0]["gameCode"] = 77;
    };
    publisher->answers["GetFriendList"] = [](auto&, auto& reply) {
        auto make = [](const wchar_t* name, uint32_t gameCode, uint32_t owner, uint32_t status) {
            Record record("FriendInfo");
            record["name"] = std::wstring(name);
            record["gameCode"] = gameCode;
            record["owner"] = owner;
            record["status"] = status;
            return record;
        };
        Record category("CategoryInfoEx");
        category["name"] = std::wstring(L"Guild");
        // Friends are kept if their game is in the supported list, here 77, or if it is the
        // database's own 0x1F003 and the owner is the user's number 9. So Bo and Di stay, Ali
        // falls out by his game and Cy by his owner. Of those below, Ed's game 78 is unknown,
        // which leaves five.
        category["friends"].records = {make(L"Ali", 0x17005, 9, 1), make(L"Bo", 0x1F003, 9, 1),
            make(L"Cy", 0x1F003, 8, 1), make(L"Di", 77, 0, 13)};
        reply["categories"].records = {category};
        reply["friends"].records = {
            make(L"Ed", 78, 0, 1), make(L"Flo", 77, 0, 0), make(L"Gil", 77, 0, 1), make(L"Hal", 77, 0, 1)};
        // Flag 1 goes to the record at index 2, Gil, who is shown as blocked, and flag 2 to index
        // 3, Hal, who is shown as pending.
        for (uint32_t flag : {1, 2}) reply["friends"].records[flag + 1]["flags"] = flag;
    };
    auto friends = manager.client.GetFriendList();
    ASSERT_EQ(friends.size(), 5u);
    EXPECT_EQ(friends[3].displayName + friends[4].displayName, L"Gil (blocked)Hal (pending)");
    EXPECT_EQ(friends[0].displayName, L"Bo Online");
    EXPECT_EQ(friends[0].categoryName, L"Guild");
    EXPECT_EQ(friends[1].displayName, L"Di Offline");
    EXPECT_EQ(friends[2].relation, 0u);

    publisher->answers["BlockFriend"] = [](auto& request, auto&) {
        EXPECT_EQ(request.values[3].number, 9u);
        EXPECT_EQ(request.values[6].number, 1u);
    };
    EXPECT_TRUE(manager.client.BlockFriend(friends[0], true));
}

TEST_F(BridgeTest, AsksForFriends) {
    // The server's name is put before the character's, so Bo is asked for as Test_Bo. Code 251 has
    // no entry and can't give a prefix.
    GetDisplayDatabase().ServerTable[250].Name = L"Test_";
    publisher->answers["RequestNewFriend"] = [](auto& request, auto&) {
        const Record& wish = request.values[1].records.front();
        EXPECT_EQ(wish["name"].text, L"Test_Bo");
        EXPECT_EQ(wish["message"].text, L"hello");
    };
    GarnoClient& client = manager.client;
    manager.SetSelectServerCode(251);
    EXPECT_FALSE(client.RequestAddFriend(L"Bo", L"hello")) << "an unknown server";
    manager.SetSelectServerCode(250);
    EXPECT_FALSE(client.RequestAddFriend(L"Bo", L"hello")) << "not logged in";
    LogIn();
    EXPECT_TRUE(client.RequestAddFriend(L"Bo", L"hello"));
    publisher->calls.clear();
    // With its prefix the name is too long. It has to be refused before any call is made, since a
    // shortened one might belong to somebody else.
    EXPECT_FALSE(client.RequestAddFriend(std::wstring(40, L'B'), L"hello")) << "it would be another one's name";
    EXPECT_TRUE(publisher->calls.empty());
}

TEST_F(BridgeTest, HearsEvents) {
    Record request("RequestNewFriendEvent"), notice("ServerMessageEvent");
    request["request.name"] = std::wstring(L"Bo");
    request["request.message"] = std::wstring(L"hello");
    request["request.serial"] = 4;
    request["request.gameCode"] = 77;
    notice["message.type"] = 3;
    notice["message.text"] = std::wstring(L"soon closed");
    publisher->answers["GetGameFullName"] = [](auto&, auto& reply) { reply["name"] = std::wstring(L"Mirvo"); };
    publisher->answers["ConfirmNewFriend"] = [](auto& request, auto&) { EXPECT_EQ(request.values[2].number, 3u); };
    Post(MessengerMessage, request);
    Post(MessengerMessage, notice);
    EXPECT_EQ(heard, (std::vector<std::wstring>{L"Bo@Mirvo: hello", L"soon closed"}));

    // A request without a game is not shown to the user but answered at once with 3, so heard does
    // not grow.
    request["request.gameCode"] = 0;
    Post(MessengerMessage, request);
    EXPECT_EQ(publisher->calls.back(), "ConfirmNewFriend");

    for (uint32_t type : {1, 2}) { // the user himself, then his friends
        Record refresh("RefreshEvent");
        refresh["type"] = type;
        Post(MessengerMessage, refresh);
    }
    // Of the two refreshes only the one about friends is passed on. It says nobody because this
    // test never logs in.
    EXPECT_EQ(heard.back(), L"nobody");

    // An empty event would read as "logged on".
    Tests::LogLines log;
    // No event is waiting any more, so TakeEvent returns an empty string for this message.
    manager.OnWindowMessage(MessengerMessage, 0x1001, 1);
    EXPECT_EQ(log.Count(L"logged on"), 0);
    EXPECT_EQ(heard.size(), 3u);
}

TEST_F(BridgeTest, TalksInTheGuild) {
    using namespace std::chrono_literals;
    GuildChat& guild = manager.client.guild;
    // The service's key for a guild has a fixed number in the upper half and the game's own key,
    // here 1000, in the lower one. SetGuildKey is given only the lower part.
    const uint64_t key = uint64_t(0x10000006) << 32 | 1000;
    std::vector<Record> guilds;
    publisher->answers["SendRefreshMessage"] = [](auto&, auto&) {};
    publisher->answers["MonitorGuildOnlineInfoEx"] = [](auto&, auto&) {};
    // Holds guilds by reference, so filling the list later changes what the next refresh finds.
    publisher->answers["GetMyGuildListEx"] = [&](auto&, auto& reply) { reply["list.guilds"].records = guilds; };
    publisher->answers["JoinToChatRoomEx"] = [&](auto& request, auto&) {
        EXPECT_EQ(request.values[1].records[0]["key"].number, key);
    };

    // The service does not know the guild yet.
    guild.SetGuildKey(1000);
    Record refresh("RefreshEvent");
    refresh["type"] = 3;
    Post(MessengerMessage, refresh);
    // The notice comes through OnGuildChatMessage: the word stands in the sender's place and the
    // text is empty.
    EXPECT_EQ(heard, (std::vector<std::wstring>{L"WaitGuildDataFromGarno: "}));
    publisher->calls.clear();
    // Three updates, now, after 11 seconds and after 12, may bring only one new request. Otherwise
    // the service would be asked again at every update while the guild is missing. Passing the
    // time in saves the test from waiting.
    auto later = GuildChat::Clock::now() + 11s;
    guild.UpdateGuildWait();
    guild.UpdateGuildWait(later);
    guild.UpdateGuildWait(later + 1s);
    EXPECT_EQ(publisher->calls, (std::vector<std::string>{"SendRefreshMessage"}));

    guilds = {Record("GuildListEntry")};
    guilds[0]["key"] = key;
    guilds[0]["gameCode"] = 0x17005;
    guilds[0]["name"] = std::wstring(L"Otters");
    Post(MessengerMessage, refresh);
    EXPECT_EQ(publisher->calls.back(), "MonitorGuildOnlineInfoEx");
    EXPECT_EQ(guild.GetGuildName(), L"Otters");

    Record online("GuildOnlineInfoExEvent"), member("GuildMemberInfo");
    online["info.key"] = key;
    online["info.uChatRoomSerialNo"] = 5;
    member["name"] = std::wstring(L"Bo");
    // Level and class come packed in one number: the lowest byte of 0x10203 is the level 3, and
    // the byte from bit 16 is the class 1.
    member["level"] = 0x10203;
    member["isPresent"] = 1;
    // The second record is blank, with neither a name nor isPresent, and must not turn up among
    // the members.
    online["info.members"].records = {member, Record("GuildMemberInfo")};
    Post(MessengerMessage, online);
    EXPECT_EQ(publisher->calls.back(), "JoinToChatRoomEx");
    ASSERT_EQ(guild.GetGuildMembers().size(), 1u);
    EXPECT_EQ(guild.GetGuildMembers()[0].level, 3);
    EXPECT_EQ(guild.GetGuildMembers()[0].classType, 1);

    Record message("CRChatRoomMessageReceivedEvent");
    message["message.text"] = std::wstring(L"hi");
    // What the room itself says under _system_ is dropped; only Bo's line reaches the listener.
    for (auto sender : {L"_system_", L"Bo"}) {
        message["message.sender"] = std::wstring(sender);
        Post(GuildRoomMessage, message);
    }
    EXPECT_EQ(heard, (std::vector<std::wstring>{L"WaitGuildDataFromGarno: ", L"guild", L"Bo: hi"}));
    EXPECT_FALSE(guild.SendGuildChatMessage(L"lost")) << "the service does not answer";
}

TEST_F(BridgeTest, FetchesTheMarksOfGuilds) {
    std::wstring asked;
    publisher->answers["DownloadFile"] = [&](auto& request, auto&) {
        asked = request.values[1].text + L" > " + request.values[2].text;
    };
    GuildChat& guild = manager.client.guild;
    // No storage is configured yet, so there is no address to load from.
    EXPECT_FALSE(guild.DownloadGuildMark(L"marks", 1001)) << "from nowhere";
    Config::ConfigInstance().Set(L"publisher", L"guildMarkStorage", L"http://marks.example");
    // With or without a slash at its end, the folder must give the same target with a single
    // slash. In the address 268435462 is 0x10000006, the upper half of the service's guild keys,
    // and 16777217 is the guild's key 0x1000001.
    for (auto folder : {L"marks", L"marks/"}) {
        EXPECT_TRUE(guild.DownloadGuildMark(folder, 0x1000001));
        EXPECT_EQ(asked, L"http://marks.example/Data02/Mirvo/GuildMark/268435462/1/16777217.jpg > marks/16777217.jpg");
    }
    // The configuration is shared by all tests of the run, so the address is taken out again.
    Config::ConfigInstance().Set(L"publisher", L"guildMarkStorage", L"");
}

struct ChatWindow : ReferenceCounted, ChatSession::IWindow {
    void Notify(uint32_t value) override { lines.push_back(std::to_wstring(value)); }
    void AddMessage(const std::wstring& sender, const std::wstring& text) override {
        lines.push_back(sender + L": " + text);
    }
    void SetTitle(const std::wstring& text) override { title = text; }

    std::vector<std::wstring> lines;
    std::wstring title;
};

TEST_F(BridgeTest, TalksWithFriends) {
    struct Opener : ChatSessionManager::IListener {
        void OnSessionOpened(com_ptr<ChatSession> session) override {
            // The talk shows nothing by itself; it needs a window from the listener before its
            // first message comes.
            session->SetWindow(window);
            ++opened;
        }
        com_ptr<ChatWindow> window = MakeCounted<ChatWindow>();
        int opened = 0;
    } opener;
    LogIn();
    ChatSessionManager& chats = manager.client.chats;
    chats.listener = &opener;
    publisher->answers["GSGetSessionInfo"] = [](auto&, auto&) {};
    publisher->answers["GetGameShortName"] = [](auto&, auto& reply) { reply["name"] = std::wstring(L"Mirvo"); };
    publisher->answers["GSWantClose"] = [](auto& request, auto&) { EXPECT_EQ(request["result"].number, 6u); };
    publisher->answers["GSGetMemberList"] = [](auto&, auto& reply) {
        reply["members"].records = {Record("SessionMemberInfo"), Record("SessionMemberInfo")};
        reply["members"].records[1]["key"] = 2;
        reply["members"].records[1]["name"] = std::wstring(L"Bo");
    };

    Record created("GSSessionCreatedEvent"), joined("GSNewMemberJoinedEvent"), message("CSChatMessageReceivedEvent");
    created["uSerialKey"] = joined["uSerialKey"] = message["uSerialKey"] = 6;
    Post(MessengerMessage, created);
    // Announced twice with the same key, the talk must still be opened only once.
    Post(MessengerMessage, created);
    Post(ChatSessionMessage, joined);
    EXPECT_EQ(opener.opened, 1);
    EXPECT_EQ(opener.window->title, L"Bo@Mirvo");

    // A notice without text leaves no line. The system's message gets a label as its sender, which
    // appears as a key here because the fixture sets the language to None.
    for (auto [sender, text] : {std::pair(L"Bo", L"hi"), {L"_NOTICE_", L""}, {L"_SYSTEM_", L"late"}}) {
        message["message.sender"] = std::wstring(sender);
        message["message.text"] = std::wstring(text);
        Post(ChatSessionMessage, message);
    }
    EXPECT_EQ(opener.window->lines,
        (std::vector<std::wstring>{L"Bo: hi", L"$UI.Global.Label.Community_SystemMsg_Label$: late"}));
    chats.NotifySession(6, 3);
    chats.ShowSessionMessage(6, L"Bo", L"bye");
    EXPECT_EQ(opener.window->lines.at(2) + opener.window->lines.at(3), L"3Bo: bye");
    EXPECT_TRUE(chats.CloseSession(6));
    // The first call has removed the talk, so the same key is not found again.
    EXPECT_FALSE(chats.CloseSession(6));
    EXPECT_EQ(publisher->calls.back(), "GSWantClose");
}

// The numbers and texts of a record that say something, in their order.
static std::string Describe(const Record& record) {
    std::string text;
    for (const Value& value : record.values) {
        // Zeros and empty texts are left out, and each piece starts with a space. A record with 5,
        // 0 and hi becomes 5 "hi", and parts within it stand in brackets, described by the same
        // function.
        if (value.number) text += Format(" %d", value.number);
        if (!value.text.empty()) text += " \"" + StringUtil::ToUtf8(value.text) + "\"";
        for (const Record& part : value.records) text += " (" + Describe(part) + " )";
    }
    return text;
}

TEST_F(BridgeTest, PassesAllThatHappensOn) {
    std::string told;
    LogIn();
    for (const char* function : {"LogoutVirtual", "RemoveMyVirtualUser", "ConfirmNewFriend", "BlockFriend",
             "DeleteFriendFromCategory", "RequestChatSessionEx", "GetMyInfo", "SendRefreshMessage",
             "MonitorGuildOnlineInfoEx", "CRRegisterCallback", "CRClose", "CRGetMemberList", "CRGetMemberInfo",
             "CRSendChatMessage", "GSRegisterCallback", "GSWantClose", "CSSendChatMessage"})
        publisher->answers[function] = [&told, function](const Record& request, Record& reply) {
            told += std::string("    calls ") + function + Describe(request) + "\n";
            if (function == std::string("CRGetMemberList")) {
                reply["members"].records.assign(1, Record("ChatRoomMemberInfo"));
                reply["members"].records[0]["name"] = std::wstring(L"Bo");
            }
        };
    auto note = [&](const std::string& what, auto&& act) {
        heard.clear();
        const size_t start = told.size();
        const bool done = act();
        // Whether the act succeeded is known only afterwards, so its heading is inserted in front
        // of the calls that were written meanwhile. What the listener heard follows, so the calls
        // always stand before it, whatever the real order was.
        told.insert(start, what + (done ? "\n" : ": fails\n"));
        for (const std::wstring& line : heard) told += "    tells " + StringUtil::ToUtf8(line) + "\n";
    };
    const struct {
        const char *event, *field;
        std::vector<uint32_t> numbers;
        uint32_t message = MessengerMessage;
    } events[] = {{"MessengerReplyEvent", "result", {0, 1, 2}}, {"MsgConnectionClosedEvent", "reason", {1}},
        {"ServerMessageEvent", "message.type", {1, 2, 3, 4, 5}}, {"CustomMessageEvent", "message.type", {1, 2, 3}},
        {"RefreshEvent", "type", {1, 2, 3}}, {"CRChatRoomCreatedExEvent", "uSerialKey", {7}, GuildRoomMessage},
        {"CRChatRoomMemberEvent", "changetType", {1, 2, 3, 4, 5}, GuildRoomMessage},
        {"GSSessionCreatedEvent", "uSerialKey", {8}}};
    for (const auto& [name, field, numbers, message] : events)
        for (uint32_t number : numbers) {
            Record event(name);
            event[field] = number;
            // The comparison goes through std::string because field is a plain pointer, and
            // comparing it with a literal would compare addresses.
            if (field == std::string("message.type")) event["message.text"] = std::wstring(L"ahoy");
            note(Format("%s %d", name, number), [&] { return Post(message, event), true; });
        }

    GarnoClient& client = manager.client;
    // Five different numbers make it visible in the transcript where each part of the key ends up
    // in a call.
    const FriendInfo bo{.key = {1, 2, 3, 4, 5}};
    note("delete a friend", [&] { return client.DeleteFriendFromCategory(bo, 6); });
    for (bool blocks : {true, false}) note("block a friend", [&] { return client.BlockFriend(bo, blocks); });
    note("talk to a friend", [&] { return client.RequestChatSession(bo); });
    for (uint32_t answer : {0, 2, 3}) note("answer a friend", [&] { return client.ConfirmNewFriend(9, answer); });
    note("say something in the guild", [&] { return client.guild.SendGuildChatMessage(L"ahoy"); });
    note("leave the guild's room", [&] { return client.guild.CloseGuildChatRoom(); });
    // Done twice, so that the transcript also shows the answer for a key that has just been
    // closed.
    for (int again = 0; again < 2; ++again) note("close a talk", [&] { return client.chats.CloseSession(8); });
    note("remove a character", [&] { return client.RemoveMyVirtualUser(5); });
    note("log out", [&] { return client.LogoutVirtual(); });
    // The whole transcript is compared at the end, so any change in what is called or told, or in
    // its order, shows up here.
    Tests::ExpectShown(told, "publisher");
}

}
