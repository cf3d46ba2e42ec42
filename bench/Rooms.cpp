/*
 * Puts 500 rooms into the PvP page of a real client and measures listing and sorting them. The
 * list goes straight into the parser of the client's PvP connection, so no server is needed. The
 * sorting is set off by the click events of the column headers.
 */
#include "net/protocol/pvp/Rooms.h"
#include "bench/Bench.h"
#include "bench/Game.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/PvpClient.h"
#include "net/protocol/pvp/Channel.h"

#include <CEGUI/Window.h>

namespace Kesk::Bench {

// A crowded PvP channel, in frames of a sixtieth of a second.
static void ListRooms() {
    using namespace Vorxen;
    using RoomList = Vorxen::Net::Protocol::Pvp::FromServer::RoomList;
    Client client;
    RoomList list;
    // The titles are all different and not in order: room 10 is "Room 370", room 500 is "Room 0".
    for (uint32_t id = 1; id <= 500; ++id) {
        list.Rooms.push_back({.Id = id, .Title = Format(L"Room %d", id * 37 % 500), .GameType = 256});
        list.Counts.push_back({id % 8, id % 20});
    }
    std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
    auto& parser = Vorxen::Net::ClientHolder::Instance().GetPvpClient().GetParser();
    Print("500 rooms listed: frames", 60 * Time([&] { parser.Parse(Kesk::Net::StreamWriter(frame).Write(list)); }),
        "at most 6");

    CEGUI::Window& window = *MirvoCEGUI::MirvoCEGUIInstance().GetRoot().getChild("PvPRoot/Page/PvPBase/PvPRoomList");
    double slowest = 0;
    for (const char* column : {"Number", "RoomName", "Stage", "PersonCount"}) {
        CEGUI::WindowEventArgs click(window.getChild(column));
        // The best of several turns for each column, and then the worst of the columns.
        slowest = std::max(slowest, GetBestTime([&] { click.window->fireEvent("Clicked", click); }));
    }
    Print("500 rooms sorted, the slowest column: frames", 60 * slowest, "at most 1");
}

void MeasureRooms() { RunApart(ListRooms); }

}
