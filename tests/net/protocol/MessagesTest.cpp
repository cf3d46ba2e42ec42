/*
 * Pins the wire format of messages byte by byte and sends nested ones through writer and reader. A
 * frame begins with its own length, a fixed marker and the message type, two bytes each, followed
 * by the fields in little-endian order.
 */
#include "base/net/PacketStream.h"
#include "net/protocol/pvp/Channel.h"
#include "net/protocol/pvp/Rooms.h"
#include "net/protocol/stage/CashItems.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Net::Protocol {

using namespace Stage;

template <class Message> std::string Frame(const Message& message) {
    // The buffer has room for the largest frame; the written part is copied to a string before the
    // buffer goes away.
    std::vector<std::byte> buffer(Kesk::Net::Frame::MaxSize);
    return std::string(StringUtil::AsText(Kesk::Net::StreamWriter(buffer).Write(message)));
}

template <class Message> Message Read(const std::string& frame) {
    return Kesk::Net::StreamReader(std::as_bytes(std::span(frame))).Read<Message>();
}

template <class Message> std::string Hex(const Message& message) {
    std::string hex;
    for (unsigned char byte : Frame(message)) hex += Format("%02X", byte);
    return hex;
}

TEST(Messages, HaveTheirBytes) {
    EXPECT_EQ(Hex(FromServer::Way{0x04030201}), "0A00E055715E01020304");
    // Text is a count of characters with the closing zero, then UTF-16. Here that makes 6 + 2 + 4
    // * 2 + 4 = 20 bytes, the 0x14 at the front.
    EXPECT_EQ(Hex(ToServer::Stage{L"abc", 18}), "1400E055607204006100620063000000120000"
                                                "00");
    EXPECT_EQ(Hex(ToServer::Alive{1}), "0A00E0552F4801000000");
    EXPECT_EQ(Hex(ToServer::LoadEnd{1}), "0A00E055B6810000803F");
    EXPECT_EQ(Hex(ToServer::Join{}), "0600E0558BB9");
    EXPECT_EQ(Hex(ToServer::Terminate{}), "0600E05583DD");
    // A list is a four-byte count followed by its elements: 2, then 10 and 11.
    EXPECT_TRUE(Hex(FromServer::Party{5, {10, 11}}).ends_with("3C39020000000A0000000B000000"));
    // The same flag takes four bytes on the way to the server but one on the way back.
    EXPECT_TRUE(Hex(ToServer::QuickSlot{1, 2, true, 3}).ends_with("010002000000010000000300000000000000"));
    EXPECT_TRUE(Hex(FromServer::QuickSlot{1, 2, true, 3}).ends_with("010002000000010300000000000000"));
}

TEST(Messages, CarryNestedLists) {
    TeamMember ana{.CharacterName = L"Ana", .Level = 7, .Equipments = {{1, {0, 2}, 1, -5}}, .Licenses = {{3, 4}}};
    Protocol::Pvp::FromServer::RoomInfo room{{.Title = L"Duel"}, {{}, {ana, ana}}, {ana}};
    auto read = Read<decltype(room)>(Frame(room));
    // Comparing the bytes of both frames covers all written fields without an operator== for the
    // messages. The empty first team checks that a list of length 0 does not shift what follows.
    EXPECT_EQ(Frame(read), Frame(room));
    ASSERT_EQ(read.Teams.size(), 2u);
    ASSERT_EQ(read.Teams[1].size(), 2u);
    EXPECT_EQ(read.Teams[1][1].Equipments[0].Instance, -5);

    FromServer::CashItemStorage::List storage{2, {{4, {1, 2, 3, 4}}, {9, {5, 6, 7, 8}}}};
    auto items = Read<decltype(storage)>(Frame(storage)).Items;
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[1].first, 9);
    EXPECT_EQ(items[1].second.StackedCount, 8);

    Protocol::Pvp::FromServer::GarnoGuild::SetPlayers guilds{{{L"Bo", {2}}, {L"Ana", {1}}}};
    EXPECT_EQ(Read<decltype(guilds)>(Frame(guilds)).GuildInfos.at(L"Bo").GuildOid, 2);
}

}
