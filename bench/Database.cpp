/*
 * Writes a made-up world into a scratch folder and times how long the game database takes to load
 * from XML, from caches and from indexes. Then it times look-ups by hash in the databases loaded
 * the last two ways. The working directory is the scratch folder throughout, and is put back
 * before the folder is deleted.
 */
#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "bench/Bench.h"
#include "tests/Info/World.h"

#include <filesystem>

namespace Kesk::Bench {

using namespace Vorxen::Database;

void CompareDatabases() {
    constexpr int Items = 20000, Npcs = 2000, Actions = 5000, Turns = 100;
    std::filesystem::path former = std::filesystem::current_path(), folder = former / "build/bench-world";
    std::filesystem::create_directories(folder);
    std::filesystem::current_path(folder);
    Tests::WriteWorld(Items, Npcs, Actions);

    auto read = [](Loader::Mode mode) {
        Loader load(mode);
        return std::make_unique<InfoDatabase>(load);
    };
    // The caches have to exist before the first turn that reads them.
    read(Loader::Xml)->WriteCaches(L".");
    // The mode is captured by value, because the parameter is gone when the returned function
    // runs.
    auto from = [&](Loader::Mode mode) { return [&read, mode] { read(mode); }; };
    Print("game database: XML / caches", Compare(3, from(Loader::Xml), from(Loader::Cache)), "at least 5");
    Print("game database: caches / indexes", Compare(3, from(Loader::Cache), from(Loader::Index)), "at least 5");

    for (Loader::Mode mode : {Loader::Cache, Loader::Index}) {
        auto database = read(mode);
        std::vector<uint32_t> items, npcs, actions;
        // 7 shares no divisor with the three counts, so each number comes up once, but not in the
        // order of writing: 0, 7, 14 and, at i = 2858, 6.
        for (int i = 0; i < Items; ++i) items.push_back(NameHash(L"Item" + std::to_wstring(i * 7 % Items)).value);
        for (int i = 0; i < Npcs; ++i) npcs.push_back(NameHash(L"Npc" + std::to_wstring(i * 7 % Npcs)).value);
        for (int i = 0; i < Actions; ++i)
            actions.push_back(NameHash(L"Action" + std::to_wstring(i * 7 % Actions)).value);
        uint32_t monster = NameHash(L"Monster").value;
        auto lookUp = [&] {
            size_t found = 0;
            for (uint32_t item : items) found += database->itemInfoManager.Retrieve(item) != nullptr;
            for (uint32_t npc : npcs) found += database->npcInfoManager.Retrieve(npc) != nullptr;
            for (uint32_t action : actions) found += database->actionInfoManager.Retrieve(monster, action) != nullptr;
            // Every name was written, so a single miss means that the database is wrong and its
            // time worthless.
            if (found != Items + Npcs + Actions) std::abort();
        };
        // One pass outside the measurement keeps the cost of first touches out of the figure.
        lookUp();
        double seconds = Time([&] {
            for (int turn = 0; turn < Turns; ++turn) lookUp();
        });
        // A pass has 27,000 look-ups, so 100 turns make 2.7 million: 0.27 seconds would be 100
        // nanoseconds each.
        Print(mode == Loader::Cache ? "look-up by hash, from caches: nanoseconds" : "the same from indexes",
            seconds * 1e9 / Turns / (Items + Npcs + Actions), "at most 100");
    }
    std::filesystem::current_path(former);
    std::filesystem::remove_all(folder);
}

}
