/*
 * Holds what describes a stage, the groups stages are played in, the item drops of PvP stages and
 * the grid one can walk on. The records pass their stored members through Fields, while members
 * such as the centres, the script bytes and the pointers between records are filled in separately.
 * On reading, StageInfo derives its centres and ItemStageInfoContainer builds its index at once;
 * scripts and move maps are read by calls of their own. The pointers own nothing, so what they
 * point to must outlive them and stay in place.
 */
#pragma once

#include "Info/Name.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Database::Info {

// Where one can walk in a map.
struct MoveMap {
    // Load checks the length of the file with sizeof(Cell), so the struct has to stay as large as
    // the two numbers stored for a cell.
    struct Cell {
        int32_t WalkLevel = 0, FloorType = 0; // level 0 can't be walked on
    };

    std::wstring Name; // of its file
    // In cells of the loaded grid, twice what the file states.
    int32_t Width = 0, Height = 0;
    // The cell at a row and column has the index row * Width + column. Load fills the highest row
    // first, as the file begins with it.
    std::vector<Cell> Cells; // row by row
    // Set at the end of Load, so a failed check of the length leaves it false. FindCell doesn't
    // load the map: with Width and Height still 0 it returns null everywhere.
    bool Loaded = false;

    void Load();
    // A cell measures 3.2 by 4.525, so a file that states 10 x 10 gives a grid of 20 x 20 and a
    // size of 64 by 90.5.
    Math::Vector2 GetSize(); // loads it if need be

    // Null outside the map, and within so many cells of its first row and column.
    const Cell* FindCell(float x, float z, int border = 0) const;
};

struct StageInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StageInfo";

    struct Placement {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StageInfo::Placement";
        // Without a stored direction a placement faces along negative z.
        Math::Vector3 Position, Direction{0, 0, -1};

        void Fields(auto& f) {
            f.Optional(L"Position", Position);
            f.Optional(L"Direction", Direction);
        }
    };

    struct Timer {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StageInfo::Timer";
        bool Countdown = false;

        // Goes through f as a 32-bit number, though the member is a bool.
        void Fields(auto& f) { As<int32_t>(f, L"Countdown", Countdown); }
    };

    Name Id;
    std::wstring Title;
    uint16_t Episode = 0;
    std::wstring MoveMapName, ScriptName, MapPath, Description, MissionDescription;
    std::vector<Math::Vector4> Locations; // x and z of one corner, then of the other
    // One for each of Locations, in the same order, with y at 0. Call FindCenters again after
    // changing Locations.
    std::vector<Math::Vector3> LocationCenters;
    std::vector<std::vector<Placement>> CampfirePoint, PlayerStartingPoints;
    std::map<uint16_t, Placement> SquareStartingPoints;
    std::vector<std::vector<Math::Vector3>> RespawnPoints;
    std::vector<std::vector<std::vector<Math::Vector2>>> PathGroups;
    std::map<std::wstring, int32_t> values;
    std::vector<Timer> Timers;
    std::map<std::wstring, StageEvent> Events;
    std::map<std::wstring, ActivePoint> ActivePoints;
    Math::Vector3 CameraPosition;
    std::wstring StartingCinematic, EndingCinematic, BGM;
    std::vector<std::wstring> PreloadModels, PreloadEffects;
    int32_t ProprietyMinLevel = 0, ProprietyMaxLevel = 0; // recommended; 0 for none

    // Not handed to f and neither set nor freed by this struct; copies of a stage share the same
    // map.
    MoveMap* MoveMapData = nullptr;
    std::vector<std::byte> ScriptData;
    // Tells a script that was read and is empty from one that wasn't read yet, as ScriptData is
    // empty in both cases.
    bool IsScriptLoaded = false;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Title", Title);
        f.Optional(L"Episode", Episode);
        f(L"MoveMapName", MoveMapName);
        f(L"ScriptName", ScriptName);
        f(L"MapPath", MapPath);
        f(L"Description", Description);
        f(L"MissionDescription", MissionDescription);
        f(L"Locations", Locations);
        // Has to come after Locations was read, and is skipped on writing, when the centres
        // needn't change.
        if (f.reading) FindCenters();
        f.Optional(L"CampfirePoint", CampfirePoint);
        f.Optional(L"PlayerStartingPoints", PlayerStartingPoints);
        f.Optional(L"SquareStartingPoints", SquareStartingPoints);
        f.Optional(L"RespawnPoints", RespawnPoints);
        f(L"PathGroups", PathGroups);
        f(L"values", values);
        f(L"Timers", Timers);
        f.Optional(L"Events", Events);
        f.Optional(L"ActivePoints", ActivePoints);
        f(L"CameraPosition", CameraPosition);
        f(L"StartingCinematic", StartingCinematic);
        f(L"EndingCinematic", EndingCinematic);
        f.Optional(L"BGM", BGM);
        f.Optional(L"PreloadModels", PreloadModels);
        f.Optional(L"PreloadEffects", PreloadEffects);
        f.Optional(L"ProprietyMinLevel", ProprietyMinLevel);
        f.Optional(L"ProprietyMaxLevel", ProprietyMaxLevel);
    }

    void FindCenters();
    // Replaces ScriptData with the bytes of the file ScriptName, so calling it again doesn't
    // append.
    void LoadScript();
};

// Stages that are played as one, by level.
struct StageGroup {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StageGroup";

    // Where, or when, the fallen come back.
    enum Revival : int32_t { WhereTheyFell, AfterCount, Anywhere, AfterLongCount };

    Info::Name Name;
    std::vector<uint32_t> StageHashes;
    uint16_t InitailLife = 0;
    bool SharedLife = false;
    uint16_t Capacity = 0, MaxPlayerStore = 0;
    float AirDamage = 1;
    bool Looping = false;
    // GhostRule takes the values of Revival but is kept as a plain number, which is how it goes
    // through f.
    int32_t GameType = 1, GhostRule = WhereTheyFell;
    bool UseItem = false;
    // Reading fills StageHashes but leaves this alone; the pointers have to be looked up from the
    // hashes afterwards.
    std::vector<const StageInfo*> Stages; // null where there is none of that hash

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"StageHashes", StageHashes);
        f(L"InitailLife", InitailLife);
        f(L"SharedLife", SharedLife);
        f(L"Capacity", Capacity);
        f.Optional(L"MaxPlayerStore", MaxPlayerStore);
        f.Optional(L"AirDamage", AirDamage);
        f(L"Looping", Looping);
        f.Optional(L"GameType", GameType);
        f.Optional(L"GhostRule", GhostRule);
        f.Optional(L"UseItem", UseItem);
    }
};

// Where and what items drop in a PvP stage.
struct ItemStageInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemStageInfo";

    struct DropTable {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemStageInfo::DropTable";
        Info::Name Name;
        std::vector<std::vector<uint32_t>> Table;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"Table", Table);
        }
    };

    struct DropProbability {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::ItemStageInfo::DropProbability";
        Info::Name Name;
        std::vector<std::vector<std::vector<float>>> Probability;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"Probability", Probability);
        }
    };

    Info::Name Name;
    std::vector<Math::Vector3> DropPosition;
    // The hashes of the names of a DropTable and a DropProbability in the container;
    // ItemStageInfoContainer resolves them into its Index.
    uint32_t DropTableHash = 0, DropProbabilityHash = 0;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"DropPosition", DropPosition);
        f(L"DropTableHash", DropTableHash);
        f(L"DropProbabilityHash", DropProbabilityHash);
    }
};

struct ItemStageInfoContainer {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::StageInfoManager::ItemStageInfoContainer";

    // An item stage with what its hashes name, or null.
    struct Entry {
        // Points into ItemStagesInfos, as the other two point into DropTables and
        // DropProbabilities. Growing one of these vectors, or copying the container, calls for a
        // new Index.
        const ItemStageInfo* Info = nullptr;
        const ItemStageInfo::DropTable* DropTableInfo = nullptr;
        const ItemStageInfo::DropProbability* DropProbabilityInfo = nullptr;
    };

    std::vector<ItemStageInfo::DropTable> DropTables;
    std::vector<ItemStageInfo::DropProbability> DropProbabilities;
    std::vector<ItemStageInfo> ItemStagesInfos;
    // Has one entry for each of ItemStagesInfos, in the same order, even where a hash finds
    // nothing.
    std::vector<Entry> Index;

    void Fields(auto& f) {
        f(L"DropTables", DropTables);
        f(L"DropProbabilities", DropProbabilities);
        f(L"ItemStagesInfos", ItemStagesInfos);
        // The index isn't stored, so writing is done here. On reading, the three vectors are
        // complete by now and their elements stay where they are.
        if (!f.reading) return;
        // Reading into a container that was used before would otherwise keep entries that point to
        // former elements.
        Index.clear();
        for (const ItemStageInfo& info : ItemStagesInfos)
            Index.push_back({&info, FindNamed(DropTables, info.DropTableHash),
                FindNamed(DropProbabilities, info.DropProbabilityHash)});
    }
};

}
