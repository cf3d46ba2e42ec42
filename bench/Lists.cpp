/*
 * Measures how long the client stalls when lists of 3000 entries are opened, filtered, sorted or
 * changed: parties, PvP users and guild members. One client in a process of its own serves all
 * three, one after the other. Each measured turn does the work and then steps the application
 * once, so that the layout and drawing it causes count as well.
 */
#include "bench/Bench.h"
#include "bench/Game.h"
#include "gui/core/Community.h"
#include "gui/guild/GuildGUI.h"
#include "gui/partyguimodule/PartyGUI.h"
#include "gui/pvp/Channel.h"
#include "gui/pvp/PvpTabPage.h"

namespace Kesk::Bench {

using namespace Vorxen;
using namespace Vorxen::VorxenUIForCEGUI::GUI;
using VorxenUIForCEGUI::GetScreen, VorxenUIForCEGUI::GetParty, VorxenUIForCEGUI::GetGuild;

constexpr int Length = 3000;

// 37 and 3000 share no divisor, so each name comes up once and the list does not arrive sorted:
// number 100 gives "Wren 700".
static std::wstring Name(int number) { return Format(L"Wren %d", number * 37 % Length); }

// With the frame in which it happens, in frames of a sixtieth of a second.
struct ListFrames {
    Client& client;

    void Print(const char* what, const char* asked, const std::function<void()>& work) const {
        double seconds = GetBestTime([&] {
            work();
            client.application->Step();
        });
        // 0.05 seconds are 3 frames. Bench:: is needed, because the member of the same name hides
        // the function.
        Bench::Print(what, 60 * seconds, asked);
    }
};

static void ListParties(const ListFrames& frames) {
    std::vector<CommunityRoomInfo> rooms;
    for (int i = 0; i < Length; ++i)
        rooms.push_back({.channel = Format(L"#%d", i), .title = Name(i), .category = i % 5, .userCount = i % 4});
    auto& party = dynamic_cast<PartyGUI&>(GetParty());
    // Optional, so that each turn can throw the last window away and build a new one. The one from
    // the last turn serves the measurements below.
    std::optional<PartyListWindow> window;
    frames.Print("3000 parties opened: frames", "at most 6", [&] {
        window.emplace(party);
        window->SetRooms(rooms);
        window->Show();
    });
    // The counter lives in the lambda and goes on from turn to turn: 1, 2, 3, 4, 0. Each turn thus
    // chooses another tab than the one before.
    frames.Print("3000 parties filtered: frames", "at most 6",
        [&, tab = 0]() mutable { window->At(L"/Body/TabControl").ChooseIndex(++tab % 5); });
    // The count rises in each turn, so there is something new to show each time.
    frames.Print("one of 3000 parties changed: frames", "at most 1", [&, users = 0]() mutable {
        rooms[4].userCount = ++users;
        window->AddOrUpdateRoom(rooms[4]);
    });
    window->Hide();
    frames.Print("the same while the list is closed: frames", "at most 1", [&] { window->AddOrUpdateRoom(rooms[4]); });
}

static void ListPvpUsers(const ListFrames& frames) {
    std::vector<TeamMember> users;
    for (int i = 0; i < Length; ++i)
        users.push_back({.CharacterName = Name(i), .ClassType = i % 7, .Equipments = std::vector<ItemSlot>(12)});
    // A window is seen only if its parents are visible, so both are switched on by hand.
    for (const wchar_t* path : {L"PvPRoot", L"PvPRoot/Page"}) GetScreen().At(path).SetVisible(true);
    std::optional<PvpUserListTab> tab;
    frames.Print("3000 PvP users opened: frames", "at most 6", [&] {
        tab.emplace(GetScreen().At(L"PvPRoot/Page/PvPBase/InfoTabControl"), L"PvpUserListTab", [](const auto&) {});
        tab->SetUsers(users);
        tab->Show();
    });
    constexpr uint32_t Room = 1;
    Channel channel;
    channel.SetUsers(Room, users);
    frames.Print("one of 3000 PvP users changed: frames", "at most 1", [&] {
        channel.AddUser(users[4], Room);
        tab->SetUsers(channel.GetUsers(Room));
    });
    // Out of the way, so that the guild's figures do not include drawing it.
    GetScreen().At(L"PvPRoot").SetVisible(false);
}

static void ListGuildMembers(const ListFrames& frames) {
    std::vector<OwnGuild::Member> members;
    for (int i = 0; i < Length; ++i) members.push_back({.CharacterName = Name(i), .Level = uint16_t(i % 60)});
    auto& gui = dynamic_cast<GuildGUI&>(GetGuild());
    gui.guild.info.Grade.resize(1);
    // No stage has been entered here, so the windows that belong to one are shown by hand.
    VorxenUIForCEGUI::GetStageWindows().SetVisible(true);
    // Declared before the window that is built with it, and so outlives it.
    GuildGradeWindow grades(gui);
    std::optional<GuildInfoWindow> window;
    frames.Print("3000 guild members opened: frames", "at most 6", [&] {
        window.emplace(gui, grades);
        gui.guild.SetMembers(members);
        window->Refresh();
        window->Show();
    });
    frames.Print("3000 guild members sorted: frames", "at most 6", [&] {
        gui.guild.SortMembers(OwnGuild::ByName);
        window->Refresh();
    });
    frames.Print("one of 3000 guild members changed: frames", "at most 1", [&] {
        ++gui.guild.members[4].Level;
        window->Refresh();
    });
}

void MeasureLists() {
    RunApart([] {
        Client client;
        const ListFrames frames{client};
        ListParties(frames);
        ListPvpUsers(frames);
        ListGuildMembers(frames);
    });
}

}
