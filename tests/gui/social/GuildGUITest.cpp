/*
 * Plays the guild windows through clicks and keys against a practice server, from founding a guild
 * to dissolving, leaving or handing it over. A test brings a hero into a stage with Arrive, works
 * the windows by name, and then checks the boxes that open, the client's state and often the
 * server's as well. Lines of the guild chat are gathered in chat, which the tests share as their
 * record of what was announced. Some tests write straight into the client's guild data or feed it
 * replies, to reach cases that the practice server would not bring about by itself.
 */
#include "base/cryption/Encrypt.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Guild.h"
#include "tests/community/ChatTest.h"
#include "tests/gui/social/SocialTest.h"
#include "tests/support/Shown.h"
#include "tests/support/Support.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {
namespace {

const std::wstring Info = L"GuildInfo_Kesk", Member = L"GuildMemberInfo_Kesk", Create = L"GuildCreate_Kesk";

struct GuildGUITest : SocialTest {
    void OpenOffice() {
        gui->clicked({.button = Event::LeftButton, .guildOffice = true});
        Run();
    }

    // Waits for a whole line, written as sender, colon and text; announcements have no sender and
    // so begin with the colon. Old lines stay in chat and satisfy it too, so a test that expects a
    // line a second time must clear chat first.
    bool Reads(Text line) {
        return Comes([&] { return std::ranges::count(chat, line); });
    }

    // Leaves the outcome open: the caller has to confirm the box that follows before it can go on.
    void Invite(Text name) {
        Click(At(Info + L"/Invite.Button"));
        Answer(name);
    }

    std::vector<std::wstring> chat;
    // Declared after chat and so destroyed before it: the handle of the connection goes before the
    // vector that the lambda writes to.
    std::shared_ptr<void> heard =
        guild->chatLine.Connect([this](Text sender, Text text) { chat.push_back(sender + L':' + text); });
};

TEST_F(GuildGUITest, AGuildIsFoundedLedAndDissolved) {
    Arrive(L"square", 1);
    Key(L"GuildInfo");
    Confirm(L"Guild_OpenGuildPopup_Error");
    // The right button must not open the office; OpenOffice below uses the left one.
    gui->clicked({.button = Event::RightButton, .guildOffice = true});
    EXPECT_FALSE(At(L"GuildOffice_Kesk").IsVisible());
    OpenOffice();
    Save(L"guild-office");
    ExpectShown(At(L"GuildOffice_Kesk"), "guild-office");
    Click(At(L"GuildOffice_Kesk/Create.Button"));
    Answer(L"Lanterns");
    Confirm(L"Guild_CreateGuildNameCheck_Impossible_Used");
    // Three ways to fail: three letters, a punctuation mark, and a word that the chat masks as
    // well.
    for (auto name : {L"Gul", L"Gull!", L"damn"}) {
        At(Create + L"/GuildName.Editbox").SetText(name);
        Click(At(Create + L"/GuildNameCheck.Button"));
        Confirm(L"Guild_CreateGuild_Failed_WrongGuildName");
    }
    At(Create + L"/GuildName.Editbox").SetText(L"Gulls");
    Click(At(Create + L"/GuildCreate.Button"));
    Confirm(L"Guild_CreateGuild_Failed_HaveNotCheckGuildName");
    Click(At(Create + L"/GuildNameCheck.Button"));
    Confirm(L"Guild_CreateGuildNameCheck_Possible");
    // Cancelling empties the box and also drops the passed check, so the same name has to be
    // checked once more.
    Click(At(Create + L"/Cancel.Button"));
    Click(At(L"GuildOffice_Kesk/Create.Button"));
    EXPECT_EQ(At(Create + L"/GuildName.Editbox").GetText(), L"");
    Type(L"Gulls");
    Click(At(Create + L"/GuildCreate.Button"));
    Confirm(L"Guild_CreateGuild_Failed_HaveNotCheckGuildName"); // it may have been taken meanwhile
    Click(At(Create + L"/GuildNameCheck.Button"));
    Confirm(L"Guild_CreateGuildNameCheck_Possible");
    Click(At(Create + L"/GuildIntro.MultiEditbox"));
    Type(L"Damn!");
    Click(At(Create + L"/GuildCreate.Button"));
    Confirm(L"Guild_CreateGuild_Failed_WrongIntroduceGuild");
    // The passed name check outlives the refused introduction: the next click founds the guild
    // without another check.
    At(Create + L"/GuildIntro.MultiEditbox").SetText(L"We keep an eye on the harbour.");
    Save(L"guild-create");
    Click(At(Create + L"/GuildCreate.Button"));
    Agree(L"5 gold");
    Confirm(L"Guild_CreatedGuild");
    EXPECT_FALSE(gui->GetRoot().Find(Question)) << "nobody waits any more";
    // The 5 gold are 50'000 in the smallest coin, taken from 500'000. Both the client's purse and
    // the server's record must show it.
    EXPECT_EQ(state->player.money, 450'000);
    EXPECT_EQ(Me().character.Money, 450'000);
    ExpectShown(At(L"GuildOffice_Kesk"), "guild-office-master");
    Press(Event::Escape);

    Key(L"GuildInfo");
    ASSERT_TRUE(Reads(L":You have joined the guild chat."));
    Invite(L"");
    Confirm(L"Guild_Invite_Failed_NonInputPlayerName");
    Answer(L"tova"); // he is asked again
    Confirm(L"TargetAlreadyJoinedGuild");
    Invite(L"Nils");
    // Nils declines and Bram accepts, so the count below rises to two for Bram alone.
    Confirm(L"Guild_DenyInvite", {{L"Runtime.InvitePlayer", L"Nils"}});
    Invite(L"Bram");
    Confirm(L"Guild_InvitedGuild", {{L"Runtime.InvitePlayer", L"Bram"}});
    AwaitText(Info, L"Members(2/2)");
    guild->SendGuildChat(L"damn, welcome");
    // The swear word is masked in the hero's own line as well as in the one that comes under
    // Bram's name.
    EXPECT_TRUE(Reads(L"Borga:****, welcome") && Reads(L"Bram:****, welcome"));

    Click(At(Info + L"/ModifyAuthority.Button"));
    Press(Event::F2); // as its button says
    EXPECT_FALSE(At(L"GuildGrade_Kesk").IsVisible());
    Click(At(Info + L"/ModifyAuthority.Button"));
    EXPECT_FALSE(At(L"GuildGrade_Kesk/KickOutMember.Check").IsEnabled()) << "a master may do everything";
    Choose(At(L"GuildGrade_Kesk/Grade.ComboBox"), 4);
    Type(L"s"); // behind its name
    // The window works on its own copy: guild.info still holds the old name here, so the expected
    // one is that name with the typed letter behind it.
    const std::wstring lowest = guild->guild.info.Grade[4].GradeName + L's';
    Click(At(L"GuildGrade_Kesk/SetMemberGrade.Check"));
    // Changing to another rank keeps the edits of the first. One click on the left button then
    // sends both, and each rank is announced under its new name.
    Choose(At(L"GuildGrade_Kesk/Grade.ComboBox"), 2);
    At(L"GuildGrade_Kesk/GradeName.EditBox").SetText(L"Gull");
    Click(At(L"GuildGrade_Kesk/KickOutMember.Check"));
    Save(L"guild-grades");
    ExpectShown(At(L"GuildGrade_Kesk"), "guild-grades");
    Click(At(L"GuildGrade_Kesk/LeftButton"));
    EXPECT_TRUE(Reads(L":Borga has changed the permissions of the rank " + lowest + L'.'));
    EXPECT_TRUE(Reads(L":Borga has changed the permissions of the rank Gull."));
    Click(FindText(At(Info), L"Bram"));
    Choose(At(Member + L"/SelectGrade.ComboBox"), 2);
    Confirm(L"Guild_Ask_ChangeAuthority", {{L"Runtime.GradeName", L"Gull"}});
    EXPECT_TRUE(Reads(L":Borga has given Bram the rank Gull."));
    // Asks the server, not the client: Bram may send members away because KickOutMember was ticked
    // for rank 2 before he was given it.
    EXPECT_TRUE(server.characters.FindGuild(L"Bram")->Allows(L"Bram", KeskGuildInfo::Kick));
    Click(FindText(At(Info), L"Bram"));
    // Entry 0 is the master's rank, which cannot be given away through this list; that takes the
    // ChangeMaster button.
    Choose(At(Member + L"/SelectGrade.ComboBox"), 0);
    Confirm(L"Guild_ChangeGrade_Failed_ToMasterGrade");
    Save(L"guild-master");
    ExpectShown(At(Info), "guild-master");

    // A guild with another member in it cannot be dissolved, so the first try is refused and Bram
    // has to go first.
    OpenOffice();
    Click(At(L"GuildOffice_Kesk/Destroy.Button"));
    Confirm(L"Guild_RequestLockOut_Failed_HaveGuildUser");
    Click(FindText(At(Info), L"Bram"));
    Click(At(Member + L"/KickOut.Button"));
    Agree(L"[Bram]");
    AwaitText(Info, L"Members(1/1)");
    // The player standing in the stage must lose his guild too, not just his row in the list.
    EXPECT_FALSE(state->objects.FindPlayer(L"Bram")->guild);
    Click(At(L"GuildOffice_Kesk/Destroy.Button"));
    Agree(L"Dissolve");
    Confirm(L"Guild_LockOutGuild", {{L"Runtime.GuildName", L"Gulls"}});
    EXPECT_FALSE(state->player.guild || At(Info).IsVisible() || server.characters.FindGuild(L"Borga"));
}

TEST_F(GuildGUITest, AMemberSeesMarkAndMatesChangesTheMessageAndLeaves) {
    // Dunya is added on the server before the hero arrives, so she comes with the first list. She
    // raises only the second number of the count, to 2/3.
    server.characters.GetGuilds()[0].Members[L"Dunya"] = {3, 1};
    Arrive();
    Key(L"GuildInfo");
    AwaitText(Info, L"Members(2/3)");
    EXPECT_TRUE(
        Comes([&] { return At(Info + L"/GuildMark.Image").GetProperty(L"Image").starts_with(L"GuildMark/1.jpg"); }));
    // A file that is there but holds no picture must give an empty image name, not one that fails
    // when drawn.
    Tests::WriteFile("GuildMark/9.jpg", "no picture");
    EXPECT_EQ(guild->GetGuildMarkImage(9), L"");
    Click(FindText(At(Info), L"Tova"));
    Save(L"guild");
    ExpectShown(At(Member), "guild-member");
    const PlayerData& tova = *state->objects.FindPlayer(L"Tova");
    // Tova belongs to guild 1. The news of guild 2 comes first, while her guild is still at level
    // 3, so a mix-up would show as 5 at once.
    for (auto [id, level] : {std::pair(2, 3), {1, 5}}) {
        party->guildLevelUp(L"Tova", id, 5);
        EXPECT_EQ(tova.guild->GuildLevel, level) << "only her own guild has grown";
    }
    guild->guild.levelChanged(6); // as a mate elsewhere tells in the guild's chat
    EXPECT_EQ(tova.guild->GuildLevel, 6);
    for (auto [level, width] : {std::pair(4, 82), {3, 51}}) { // the marks of large guilds are wider
        guild->guild.info.GuildLevel = level;
        // Writing to info redraws nothing; changed has to be called before the width of the mark
        // is read.
        guild->guild.changed();
        EXPECT_EQ(At(Info + L"/GuildMark.Image").GetSize().x, width);
    }
    guild->guild.FindMember(L"Aldric")->Level = 19;
    // Aldric's entry starts at 19. Tova's rise must leave it there, and his own then brings it to
    // 20.
    for (auto [name, level] : {std::pair(L"Tova", 19), {L"Aldric", 20}}) {
        state->objects.levelUp(*state->objects.FindPlayer(name), true);
        EXPECT_EQ(guild->guild.FindMember(L"Aldric")->Level, level);
    }
    Click(At(Member + L"/KickOut.Button"));
    Confirm(L"Guild_MemberEjectCheck_Error_EqualMyCharacterName");
    Click(At(Member + L"/__auto_closebutton__"));

    Click(At(Info + L"/ChangeIntroduce.Button"));
    EXPECT_TRUE(At(L"MultiLineMsgBox/Input.EditBox").GetText().starts_with(guild->guild.info.Message));
    // The text between dollar signs has the form of a key for localized text. In a message it must
    // come back as it was typed, not replaced.
    Type(L"$Guild.Title$ at nine");
    Save(L"guild-message");
    ExpectShown(At(L"MultiLineMsgBox"), "guild-message");
    Click(At(L"MultiLineMsgBox/OKButton"));
    EXPECT_FALSE(At(L"MultiLineMsgBox").IsVisible());
    EXPECT_TRUE(Reads(L":Message: $Guild.Title$ at nine"));

    for (int click = 0; click < 2; ++click) Click(At(Info + L"/Leave.Button"));
    Agree(L"Leave the guild?");
    Confirm(L"Guild_LeavedGuild");
    EXPECT_FALSE(gui->GetRoot().Find(Question)) << "he is asked once";
    Say(L".ask guild");
    Agree(L"[Lanterns]");
    Confirm(L"Guild_Joined");
    // Whoever joins anew starts in a rank that may not invite.
    EXPECT_TRUE(guild->HasGuild() && !guild->CanInvite());
}

TEST_F(GuildGUITest, AMasterOpensThePageForMarksAndHandsTheGuildOver) {
    server.characters.GetGuilds().push_back(Practice::MakeGuild(7, L"Gulls", L"Borga", L""));
    Practice::Guild& gulls = server.characters.GetGuilds().back();
    gulls.Members[L"Bram"] = {};
    // Takes the browser's place and keeps the address it is given. The file is written under
    // another name and then moved, so AwaitFile cannot pick up half an address.
    Tests::WriteScript("browser", "printf %s \"$1\" > part && mv part address");
    for (auto [key, value] :
        {std::pair(L"browser", L"browser"), {L"guildPage", L"http://guilds.example/"}, {L"queryKey", L"twelve marks"}})
        Config::ConfigInstance().Set(L"web", key, value);
    const uint32_t charter = StringUtil::Hash(L"GuildCharter");
    // Two charters: the first lifts the guild to level 2 and is used up, the second is refused and
    // must stay in the bag.
    Veteran(1).Items.slots = {{charter, {1, 0}, 1}, {charter, {1, 1}, 1}};
    screen.session = {.account = "wren", .passwordDigest = "digest", .serverCode = 1};
    // Opened before the hero arrives, so that the count at the end covers the whole visit.
    Tests::LogLines log;
    Arrive(L"square", 1);
    Key(L"GuildInfo");
    AwaitText(Info, L"Members(2/2)");

    auto upload = [&] {
        Click(At(Info + L"/ChangeIntroduce.Button"));
        Click(At(L"MultiLineMsgBox/GuildMarkUploadButton"));
    };
    // The guild is still at level 1 here, which is too low for a mark; the same click gets further
    // after the charter.
    upload();
    Confirm(L"Guild_GuildMarkUpload_Failed_LowLevel");
    // Aldric is needed twice: this session hears what is told to the community, and entering the
    // stage lets the hero see him as a player.
    Community::Forger aldric(server.partyRooms, "_Aldric"); // a stranger who stands by
    Me().stage.Enter(Me().stage.Join(Veteran()));
    ASSERT_TRUE(Comes([&] { return state->objects.FindPlayer(L"Aldric"); }));
    state->inventory.Use({1, 0});
    EXPECT_TRUE(Comes([&] { return !guild->GetGuildMarkFile(7).empty(); }));
    // The call names guild 7 and its new level 2.
    EXPECT_TRUE(Comes([&] { return aldric.heard.find("!GUILDLEVELUP!7!2") != std::string::npos; }));
    EXPECT_TRUE(Reads(L":The guild has reached level 2!"));
    // This news is about guild 1, Aldric's, while the hero leads guild 7. It must reach the player
    // in sight and not be taken for the hero's own guild.
    Tell(FromServer::KeskGuild::LevelUp{0, 1, 5});
    EXPECT_EQ(state->objects.FindPlayer(L"Aldric")->guild->GuildLevel, 5) << "his guild grows, too";
    state->inventory.Use({1, 1}); // another one for level 2
    Confirm(L"Guild_LevelUp_Failed_GuildLevelMismatched");
    EXPECT_EQ(state->inventory.GetItemCount(charter), 1);
    // The page is read from the settings at each upload, so emptying it takes effect at once and
    // setting it again lets the next try through.
    Config::ConfigInstance().Set(L"web", L"guildPage", L"");
    upload();
    Confirm(L"Guild_GuildMarkUpload_Failed_NoPage");
    Config::ConfigInstance().Set(L"web", L"guildPage", L"http://guilds.example/");
    upload();
    std::wstring address = StringUtil::FromUtf8(Tests::AwaitFile("address"));
    EXPECT_TRUE(address.starts_with(L"http://guilds.example/guild.asp?"));
    // The query is encrypted with queryKey and carries the session and the hero's name; userip is
    // sent without a value.
    EXPECT_EQ(Cryption::Decrypt(address.substr(address.find(L'?') + 1), "twelve marks"),
        "accountname=wren&passwd=digest&servercode=1&charactername=Borga&userip=");
    // The address holds the account and the password digest, so no line of the log may show it.
    EXPECT_EQ(log.Count(L"guilds.example"), 0);

    Click(FindText(At(Info), L"Borga"));
    const Math::Rect list = At(Member + L"/SelectGrade.ComboBox").GetArea();
    // Clicks the box itself by its place. The refusal comes from this click, before any rank is
    // chosen.
    Click({list.left + 40, list.top + 12});
    Confirm(L"Guild_ChangeGrade_Failed_MasterGrade");
    Click(At(Member + L"/__auto_closebutton__"));

    // A refused name stays in its box.
    Click(At(Info + L"/ChangeMaster.Button"));
    Answer(L"Bra");
    Confirm(L"Guild_ChangeMaster_Failed_NotMember");
    // Part of a name is no match, but case is ignored: "bram" finds the member, and the question
    // shows his name as the list has it.
    Answer(L"bram");
    Confirm(L"Guild_Ask_ChangeGuildMaster", {{L"Runtime.GuildMaster", L"Bram"}});
    EXPECT_TRUE(Reads(L":Borga has handed the guild over to Bram."));
    EXPECT_FALSE(guild->IsGuildMaster());
    EXPECT_EQ(GetBoxText(), L"");
}

TEST_F(GuildGUITest, AMateIsMetFromTheListOfMembers) {
    Arrive();
    Key(L"GuildInfo");
    Click(AwaitText(Info, L"Tova"));
    std::wstring addressed;
    // The handle is kept in a local, so the connection lasts through the click below.
    auto whisper = GetMessenger().startWhisper.Connect([&](Text name) { addressed = name; });
    Click(At(Member + L"/WhisperChat.Button"));
    EXPECT_EQ(addressed, L"Tova");
    Click(At(Member + L"/AddFriend.Button"));
    EXPECT_TRUE(Comes([&] { return party->party.friends.Find(L"Tova"); }));
    Click(At(Member + L"/InviteParty.Button"));
    EXPECT_TRUE(Comes([&] { return state->party.Find(L"Tova"); }));
    Click(At(Member + L"/Profile.Button"));
    EXPECT_TRUE(At(L"PartnerInfo").GetText().starts_with(L"Tova"));
    gui->ProcessCommand(L"PartnerInfo Borga");
    Confirm(L"Guild_ShowGuildMemberInfo_Error_NonExistPlayer", {{L"Runtime.GuildPlayer", L"Borga"}});

    // Guild and hero are the same in the next stage, but Nils is not there to be invited.
    Enter(L"000101");
    ASSERT_TRUE(Comes([&] { return guild->HasGuild(); }));
    gui->ProcessCommand(L"InviteGuild Nils");
    Confirm(L"Guild_InviteGuild_Failed_NonExistPlayer");
    // The same command for the same absent Nils now gives another refusal: a full guild is noticed
    // before a missing player.
    guild->guild.info.MemberCount = 200;
    gui->ProcessCommand(L"InviteGuild Nils");
    Confirm(L"GuildOutOfMembers");
}

TEST_F(GuildGUITest, WhoJoinsAGuildFoundsNoneAnyMore) {
    Arrive(L"square", 1);
    OpenOffice();
    Click(At(L"GuildOffice_Kesk/Create.Button"));
    ASSERT_TRUE(At(Create).IsVisible());
    // Starts at -1, a value that no rank sent could leave behind, so a request that was not heard
    // fails the check.
    int grade = -1;
    Kesk::Net::Bindings heard(Me().GetRequests());
    heard.On<ToServer::KeskGuild::Join>([&](const auto& m) { grade = m.Grade; });
    Say(L".ask guild");
    Agree(L"[Lanterns]");
    ASSERT_TRUE(Comes([&] { return guild->HasGuild(); }));
    EXPECT_EQ(grade, 255) << "the server gives the lowest";
    // The window for founding was left open on purpose: joining has to close it, as a member
    // cannot found a guild.
    EXPECT_FALSE(At(Create).IsVisible());
}

TEST_F(GuildGUITest, AMateAndFriendOfAnUnknownClassIsListed) {
    // No class has this number. The row must appear all the same, both among the guild's members
    // and among the friends.
    Veteran(3).Info.ClassType = 99;
    const std::wstring name = Veteran(3).Info.CharacterName;
    Veteran().Friends = {name};
    server.characters.GetGuilds()[0].Members[name] = {3, 1};
    Arrive();
    Key(L"GuildInfo");
    AwaitText(Info, name);
    Key(L"Community");
    AwaitText(L"MirvoMessenger", name);
}

TEST_F(GuildGUITest, AColumnIsSortedByItsHead) {
    Arrive(L"square", 1);
    // The friends have to come from the server first; arriving later, they would overwrite the
    // ones set below.
    ASSERT_TRUE(Comes([&] { return party->party.friends.HasCome(); }));
    guild->guild.info = Practice::MakeGuild(7, L"Gulls", L"Borga", L"").Info;
    guild->guild.SetMembers({{1, L"A", 1, 2, 3, L"2"}, {2, L"B", 3, 1, 1, L"3"}, {3, L"C", 2, 3, 2, L"1"}});
    party->party.friends.friends = {{L"A", false, 1, 2}, {L"B", false, 3, 1}, {L"C", false, 2, 3}, {L"D", true}};
    const struct {
        const wchar_t *window, *key;
        // Each click turns the direction, even when the column changes. For the guild, Name falls
        // (CBA), Grade rises through 1, 2, 3 (ACB), Level falls through 3, 2, 1 (CAB), Class rises
        // (BCA) and LastLogin falls (BAC).
        std::vector<std::pair<const wchar_t*, const wchar_t*>> orders; // down and up in turn
    } lists[] = {
        {L"GuildInfo_Kesk", L"GuildInfo",
            {{L"Name", L"CBA"}, {L"Grade", L"ACB"}, {L"Level", L"CAB"}, {L"Class", L"BCA"}, {L"LastLogin", L"BAC"}}},
        {L"MirvoMessenger", L"Community",
            {{L"Name", L"DCBA"}, {L"Class", L"DACB"}, {L"Level", L"DCAB"}, {L"Login", L"DCAB"}, {L"Login", L"CABD"}}},
    };
    for (const auto& [window, key, orders] : lists) {
        Key(key);
        for (auto [column, order] : orders) {
            Click(At(Format(L"%s/%s.Button", window, column)));
            Draw();
            // Keyed by the top edge of each row, so walking the map gives the names as they stand
            // on the screen, from top to bottom. The window must be drawn first for the rows to
            // have their new places.
            std::map<float, std::wstring> names;
            for (auto name : {L"A", L"B", L"C", L"D"})
                if (View row = FindText(At(window), name)) names[row.GetArea().top] = name;
            std::wstring shown;
            for (const auto& [_, name] : names) shown += name;
            EXPECT_EQ(shown, order) << StringUtil::ToUtf8(column);
        }
    }
}

TEST_F(GuildGUITest, TheNextStageBringsALostChatAndTheMarksAnew) {
    const std::wstring joined = Locale::LocalizeText(L":$UI.Global.Label.Guild_StartChat_Msg$");
    Arrive();
    ASSERT_TRUE(Reads(joined));
    auto hasMark = [&] { return !guild->GetGuildMarkFile(1).empty(); };
    ASSERT_TRUE(Comes(hasMark));
    // The stored mark is deleted, so the next stage has to bring it again.
    std::filesystem::remove("GuildMark/1.jpg");
    Key(L"GuildInfo");
    Click(AwaitText(Info, L"Tova"));
    Click(At(Info + L"/ModifyAuthority.Button"));
    Click(At(Info + L"/ChangeIntroduce.Button"));
    // Ends the chat from the server's side; the client must say so, unlike when it leaves by
    // itself further down.
    server.guildChat.GetSessions().clear();
    EXPECT_TRUE(Reads(L":The guild chat was disconnected. Your next line to the guild connects it again."));
    // The line about joining is already in chat from the first stage. Without this, the wait for
    // it after Enter would succeed at once and prove nothing.
    chat.clear();
    Enter();
    for (const std::wstring& window :
        {Info, Member, std::wstring(L"GuildGrade_Kesk"), std::wstring(L"MultiLineMsgBox")})
        EXPECT_FALSE(At(window).IsVisible()) << StringUtil::ToUtf8(window);
    EXPECT_TRUE(Reads(joined));
    EXPECT_TRUE(Comes(hasMark)) << "it may have changed meanwhile";
    chat.clear();
    guild->DisconnectGuildChat();
    EXPECT_TRUE(chat.empty()) << "who leaves needs no reason";
    // Veteran 1 has no guild, so whatever the last hero's guild left in the client would show
    // here.
    Enter(L"square", Veteran(1));
    EXPECT_FALSE(guild->HasGuild()) << "nor does another hero inherit it";
}

TEST_F(GuildGUITest, WhoLacksTheRightReadsSo) {
    Arrive();
    Key(L"GuildInfo");
    AwaitText(Info, L"Members(2/2)");
    // The rank is lowered in the client alone, and the server still grants the old rights. The
    // refusals below therefore come from the client's own checks.
    guild->guild.info.MyGrade = 4;
    guild->guild.changed();
    auto refuse = [&](Text button, const wchar_t* refusal) {
        Click(At(button));
        Confirm(refusal);
    };
    refuse(Info + L"/Invite.Button", L"Guild_Invite_Failed_NonAuthority");
    refuse(Info + L"/ChangeIntroduce.Button", L"Guild_ChangeGuildMsg_Failed_NonAuthority");
    refuse(Info + L"/ChangeMaster.Button", L"Guild_ChangeMaster_Failed_NoMaster");
    Click(FindText(At(Info), L"Aldric"));
    refuse(Member + L"/KickOut.Button", L"Guild_KickUser_Failed_NonAuthority");
    Choose(At(Member + L"/SelectGrade.ComboBox"), 2);
    Confirm(L"Guild_ChangeGrade_Failed_NonAuthority");
    Click(At(Info + L"/ModifyAuthority.Button"));
    // The window of ranks opens for everyone, but its boxes are locked for those who are not
    // master.
    EXPECT_FALSE(At(L"GuildGrade_Kesk/KickOutMember.Check").IsEnabled());
    refuse(L"GuildGrade_Kesk/LeftButton", L"Guild_ModifyAuthority_Failed_NoMaster");
    OpenOffice();
    refuse(L"GuildOffice_Kesk/Destroy.Button", L"Guild_RequestLockOut_Failed_NonMaster");
    // The hero is Aldric, so this makes him master, who may not leave while others remain.
    guild->guild.info.MasterName = L"Aldric";
    refuse(Info + L"/Leave.Button", L"Guild_RequestLeave_Failed_Master");
    // With one member left the reason changes although he is still master: the count is looked at
    // before the office.
    guild->guild.info.MemberCount = 1;
    refuse(Info + L"/Leave.Button", L"Guild_RequestLeave_Failed_OnlyMember");
    EXPECT_TRUE(guild->HasGuild());
}

TEST_F(GuildGUITest, TheLastVisitIsToldInItsLargestUnit) {
    // Whole units, rounded down: 1439 minutes are 23 h, and one more makes a day.
    for (auto [minutes, label] : {std::pair(L"59", L"59 min"), {L"60", L"1 h"}, {L"1439", L"23 h"}, {L"1440", L"1 d"}})
        EXPECT_EQ(GetLastLoginLabel(minutes), label);
}

TEST_F(GuildGUITest, FoundingAsksForMoneyBeforeLevel) {
    Arrive(L"square", 1);
    // The first case lacks both money and level, and the money is named. With exactly 50'000 the
    // fee is met, and level 9 becomes the reason.
    for (auto [money, level, text] : {std::tuple(49'999, 9, Message(L"Guild_CreateGuild_Error_HaveNotMoney")),
             {50'000, 9, Message(L"Guild_CreateGuild_Error_LimitLevel")}}) {
        state->player.money = uint32_t(money);
        state->player.level = uint16_t(level);
        EXPECT_FALSE(guild->listener->RequestCreateGuild(L"Gulls", L""));
        ConfirmText(text);
    }
    OpenOffice();
    Click(At(L"GuildOffice_Kesk/Create.Button"));
    // Level 10 is enough, with the 50'000 still there from the last case.
    state->player.level = 10;
    EXPECT_TRUE(guild->listener->RequestCreateGuild(L"Gulls", L""));
    // The end of the stage has to close both windows, even with the request to found a guild under
    // way.
    layer->StageEnd();
    for (const std::wstring& window : {Create, std::wstring(L"GuildOffice_Kesk")})
        EXPECT_FALSE(GetStageWindows().At(window).IsVisible()) << "it stays in the square";
}

TEST_F(GuildGUITest, EveryRefusalEndsTheWaitAndSaysWhy) {
    namespace Replies = FromServer::KeskGuild;
    Arrive();
    // Each entry wraps a code in the reply to one kind of request, so the loop below can refuse
    // them all alike.
    const std::pair<const char*, std::function<void(uint32_t)>> requests[] = {
        {"found", [&](uint32_t code) { Tell(Replies::Create{code}); }},
        {"name", [&](uint32_t code) { Tell(Replies::ValidateName{{code}}); }},
        {"invite", [&](uint32_t code) { Tell(Replies::Invite{{code}}); }},
        {"join", [&](uint32_t code) { Tell(Replies::Join{code}); }},
        {"list",
            [&](uint32_t code) {
                Tell(Replies::ListMembers{code, {}});
            }},
        {"send away", [&](uint32_t code) { Tell(Replies::Kick{{code}}); }},
        {"sent away",
            [&](uint32_t code) {
                Tell(Replies::Leave{code, 0, true});
            }},
        {"leave", [&](uint32_t code) { Tell(Replies::Leave{code}); }},
        {"dissolve", [&](uint32_t code) { Tell(Replies::Remove{{code}}); }},
    };
    std::string told;
    for (const auto& [request, refuse] : requests)
        for (uint32_t code = 1; code < 8; ++code) {
            // Puts the link into waiting. Without an open request, IsWaiting would be false from
            // the start and the check after the refusal would prove nothing.
            state->link.Request(ToServer::Alive{});
            refuse(code);
            EXPECT_FALSE(state->link.IsWaiting()) << request << ' ' << code;
            const std::wstring reason = GetBoxText();
            // Some codes open no box. They are left out of the text, but their wait has been
            // checked already.
            if (reason.empty()) continue;
            told += Format("%s %d: %s\n", request, code, StringUtil::ToUtf8(reason));
            // Closes the box, or the next code that says nothing would be given this reason.
            Press(Event::F1);
        }
    // The reasons are compared in one piece, so a changed text or a box that is new or missing
    // shows in the same place.
    ExpectShown(told, "guild-refusals");
    Tell(Replies::InviteReply{ToServer::KeskGuild::InviteReply::Unanswered, L"Nils"});
    Confirm(L"Guild_TimeOutInvite", {{L"Runtime.InvitePlayer", L"Nils"}});
    // A refused leaving, dissolving or sending away must not cost the hero his guild.
    EXPECT_TRUE(guild->HasGuild());
}

}
}
