/*
 * Sends one well-filled player message out and in again, with the game's own packet stream and
 * with protobuf, and compares the times. The protobuf message is filled from the game's own, so
 * both carry the same values. Filling happens once, before the measurement; a turn writes and
 * reads the message 20,000 times. Where the generated header is not there, a line of text takes
 * the place of the comparison.
 */
#include "base/net/PacketStream.h"
#include "bench/Bench.h"
#include "net/protocol/stage/Objects.h"

#if __has_include("Player.pb.h")
#include "Player.pb.h"

namespace Kesk::Bench {

void ComparePackets() {
    constexpr int Count = 20000;
    using Vorxen::Net::Protocol::Stage::FromServer::CreatePlayer;
    CreatePlayer player{.playerserial = 1234567,
        .classtype = 3,
        .charactername = L"Anathema",
        .level = 42,
        .pvpLevel = 7,
        .position = {100.5f, 0, -20.25f},
        .direction = {0, 0, 1},
        .hp = 1280,
        .team = 1,
        .PassiveItems = {9031229, 20083512, 31766937},
        .lives = 3,
        .CharacterStateFlags = 5};
    // The bit at 40 makes the instance numbers too large for 32 bits, while the low bits tell them
    // apart.
    for (uint16_t i = 0; i < 10; ++i) player.Equipments.push_back({i, 40000000u + i, 1ll << 40 | i});
    for (int16_t i = 0; i < 6; ++i) player.stateflags.push_back({30000000u + i, i});
    for (uint16_t i = 0; i < 8; ++i) player.stageLicenses.push_back({50000000u + i, i});

    bench::Player other;
    other.set_playerserial(player.playerserial);
    other.set_classtype(player.classtype);
    // Text in protobuf is UTF-8, so the wide string is converted, once and outside the
    // measurement.
    other.set_charactername(StringUtil::ToUtf8(player.charactername));
    other.set_level(player.level);
    other.set_pvplevel(player.pvpLevel);
    auto set = [](bench::Vector* to, Math::Vector3 from) {
        to->set_x(from.x);
        to->set_y(from.y);
        to->set_z(from.z);
    };
    set(other.mutable_position(), player.position);
    set(other.mutable_direction(), player.direction);
    other.set_hp(player.hp);
    other.set_team(player.team);
    for (const auto& from : player.Equipments) {
        // Gives a pointer to a new element within the message, which keeps owning it.
        auto to = other.add_equipments();
        to->set_position(from.Position);
        to->set_itemhash(from.ItemHash);
        to->set_instance(from.Instance);
    }
    for (uint32_t item : player.PassiveItems) other.add_passiveitems(item);
    for (const auto& from : player.stateflags) {
        auto to = other.add_stateflags();
        to->set_id(from.Id);
        to->set_level(from.Level);
    }
    for (const auto& from : player.stageLicenses) {
        auto to = other.add_stagelicenses();
        to->set_stagegrouphash(from.StageGroupHash);
        to->set_level(from.Level);
    }
    other.set_lives(player.lives);
    other.set_characterstateflags(player.CharacterStateFlags);

    // Both sides use the same buffer; nothing in it has to last beyond one round.
    std::byte buffer[Net::Frame::MaxSize];
    auto theirs = [&] {
        for (int i = 0; i < Count; ++i) {
            other.SerializeToArray(buffer, sizeof buffer);
            // A new message in each round, as on the other side, so that neither gains by reusing
            // memory.
            bench::Player read;
            // SerializeToArray has just worked out the size, so the cached one is valid and need
            // not be computed again.
            read.ParseFromArray(buffer, int(other.GetCachedSize()));
            // 3 is what was filled in above: a check that the message came through.
            if (read.lives() != 3) std::abort();
        }
    };
    auto ours = [&] {
        for (int i = 0; i < Count; ++i) {
            auto frame = Net::StreamWriter(buffer).Write(player);
            if (Net::StreamReader(frame).Read<CreatePlayer>().lives != 3) std::abort();
        }
    };
    // Protobuf is the first of the two, so 2 means that it takes twice as long.
    Print("message out and in: protobuf / packet stream", Compare(20, theirs, ours), "at least 2");
}

}
#else
#include <cstdio>

// Defined here too, so that callers link without protobuf.
void Kesk::Bench::ComparePackets() { std::puts("packet stream: needs protobuf-compiler and libprotobuf-dev"); }
#endif
