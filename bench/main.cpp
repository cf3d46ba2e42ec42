#include "Info/ItemInfo.h"
#include "base/net/PacketStream.h"
#include "base/serializer/BinaryStream.h"
#include "base/serializer/XmlStream.h"
#include "net/protocol/stage/Objects.h"

#include <cstdio>
#include <ctime>
#include <expat.h>

#if __has_include("Player.pb.h")
#include "Player.pb.h"
#endif

using namespace Kesk;

// Seconds of processor time.
static double Time(const std::function<void()>& work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return time.tv_sec + 1e-9 * time.tv_nsec;
    };
    double begin = now();
    work();
    return now() - begin;
}

// How many times as long as the second the first takes. They run in turns, and the best turn of each counts.
static double Compare(int turns, const std::function<void()>& first, const std::function<void()>& second) {
    double best[2] = {1e9, 1e9};
    for (int turn = 0; turn < turns; ++turn) {
        best[0] = std::min(best[0], Time(first));
        best[1] = std::min(best[1], Time(second));
    }
    return best[0] / best[1];
}

static void Print(const char* name, double ratio, const char* asked) {
    std::printf("%-52s %6.2f   asked: %s\n", name, ratio, asked);
}

#if __has_include("Player.pb.h")
static void ComparePackets() {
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
    for (uint16_t i = 0; i < 10; ++i) player.Equipments.push_back({i, 40000000u + i, 1ll << 40 | i});
    for (int16_t i = 0; i < 6; ++i) player.stateflags.push_back({30000000u + i, i});
    for (uint16_t i = 0; i < 8; ++i) player.stageLicenses.push_back({50000000u + i, i});

    bench::Player other;
    other.set_playerserial(player.playerserial);
    other.set_classtype(player.classtype);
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

    std::byte buffer[Net::Frame::MaxSize];
    auto theirs = [&] {
        for (int i = 0; i < Count; ++i) {
            other.SerializeToArray(buffer, sizeof buffer);
            bench::Player read;
            read.ParseFromArray(buffer, int(other.GetCachedSize()));
            if (read.lives() != 3) std::abort();
        }
    };
    auto ours = [&] {
        for (int i = 0; i < Count; ++i) {
            auto frame = Net::StreamWriter(buffer).Write(player);
            if (Net::StreamReader(frame).Read<CreatePlayer>().lives != 3) std::abort();
        }
    };
    Print("message out and in: protobuf / packet stream", Compare(20, theirs, ours), "at least 2");
}
#else
static void ComparePackets() { std::puts("message out and in: install protobuf-compiler and libprotobuf-dev"); }
#endif

static void CompareFiles() {
    using Vorxen::Database::Info::ItemInfo;
    std::vector<ItemInfo> items(20000);
    for (size_t i = 0; i < items.size(); ++i) {
        ItemInfo& item = items[i];
        std::wstring number = std::to_wstring(i);
        item.Id = L"IronSword" + number;
        item.Sellers = {L"Smith", L"Merchant"};
        item.Price = uint32_t(7 * i);
        item.Attributes.bits = uint16_t(i & 0xFFF);
        item.Cooldown = 0.5f;
        item.AnimationPath = L"Scene/figures/props/sword.xml";
        item.DisplayName = L"$Item.IronSword" + number + L"$";
        item.IconName = L"Mirvo/item-sword";
        item.Description = L"$Item.IronSword" + number + L".Description$";
    }
    Serializer::XmlStreamWriter xmlWriter;
    xmlWriter.Write(L"Items", items);
    std::string xml = xmlWriter.Text();
    Serializer::BinaryStreamWriter binaryWriter;
    binaryWriter.Write(L"Items", items);

    auto bare = [&] {
        constexpr size_t PieceSize = 65536; // faster than all at once
        XML_Parser parser = XML_ParserCreate(nullptr);
        for (size_t i = 0; i < xml.size(); i += PieceSize)
            if (!XML_Parse(parser, &xml[i], int(std::min(PieceSize, xml.size() - i)), i + PieceSize >= xml.size()))
                std::abort();
        XML_ParserFree(parser);
    };
    auto read = [&](Stream&& reader) {
        if (reader.Read<std::vector<ItemInfo>>(L"Items").size() != items.size()) std::abort();
    };
    auto fromXml = [&] { read(Serializer::XmlStreamReader(xml)); };
    auto fromBinary = [&] { read(Serializer::BinaryStreamReader(binaryWriter.Bytes())); };
    Print("20,000 items: XML records / bare expat", Compare(10, fromXml, bare), "at most 2");
    Print("20,000 items: XML records / binary records", Compare(10, fromXml, fromBinary), "at least 10");
}

int main() {
    ComparePackets();
    CompareFiles();
}
