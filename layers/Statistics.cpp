/*
 * Counts what the server reports in a stage and writes it as tab-separated lines, both to a text
 * file and to the program's log. The constructor opens the file and binds the handlers only when a
 * setting names a file, so code that runs later can rely on the file being there. A Stage message
 * empties the tables by StartStage, the object and item messages fill them, and MissionClear has
 * EndStage write the totals from them. NPCs are counted by the hash of their kind, and a second
 * table leads from an object's serial to that hash.
 */
#include "layers/Statistics.h"

#include "Framework/Profiler.h"
#include "Info/InfoDatabase.h"
#include "base/DateTime.h"
#include "base/Find.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Objects.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Mirvo::Layers {

namespace FromServer = Net::Protocol::Stage::FromServer;

// The heading of the file, written once before any other line. Adjacent literals are joined, so
// the stage row, which is split over two of them, still makes one line: its first half has no line
// break.
constexpr const wchar_t* Columns =
    L"[Time]\t[Log]\t[NPCs]\t[Created]\t[Hash]\t[ID]\t[DisplayName]\t[LocationX]\t[LocationY]\t[LocationZ]\n"
    L"[Time]\t[Log]\t[NPCs]\t[Destroyed]\t[Hash]\t[ID]\t[DisplayName]\n"
    L"[Time]\t[Log]\t[NPCs]\t[GetExp]\t[GainedExp]\n"
    L"[Time]\t[Log]\t[Items]\t[Created]\t[Hash]\t[ID]\t[DisplayName]\t[Owner]\n"
    L"[Time]\t[Log]\t[Items]\t[Acquired]\t[Hash]\t[ID]\t[DisplayName]\n"
    L"[Time]\t[Statistics]\t[Stages]\t[StageGroupHash]\t[StageLevel]\t[Title]\t[ElapsedTime]\t[TotalGainedExp]\t"
    L"[PlayerLevel]\t[PlayerCount]\t[IsSuccess]\n"
    L"[Time]\t[Statistics]\t[NPCs]\t[Hash]\t[ID]\t[DisplayName]\t[CreatedCount]\t[DestroydCount]\n"
    L"[Time]\t[Statistics]\t[Items]\t[Hash]\t[ID]\t[DisplayName]\t[CreatedCount]\t[AcquiredCount]\n";

// What the game's data call an object; empty for what they don't know.
struct Names {
    // Two different fields feed `name`: an NPC's Name, but an item's Id.
    std::wstring name, displayName;

    // A hash that the database doesn't know gives two empty texts instead of a failure, so the
    // line is still written and keeps its columns.
    static Names OfNpc(uint32_t hash) {
        const auto* info = Database::DatabaseInstance().npcInfoManager.Retrieve(hash);
        return info ? Names{info->Name.text, info->DisplayName} : Names();
    }

    static Names OfItem(uint32_t hash) {
        const auto* info = Database::DatabaseInstance().itemInfoManager.Retrieve(hash);
        return info ? Names{info->Id.text, info->DisplayName} : Names();
    }
};

Statistics::Statistics(Kesk::Net::DynamicParser& parser) : bindings(parser) {
    Locator wanted(Setting(L"logging", L"stage", L""));
    // Without a name nothing is bound and `file` stays null. No handler can then reach WriteLine,
    // which uses `file` unchecked.
    if (wanted.empty()) return;
    // The time goes between name and extension. Opening a file for output empties one of the same
    // name, so this is what keeps the files of earlier runs.
    std::wstring name = wanted.GetFilenameNoExtension() + L"_" + DateTime::Now().ToString(DateTime::Format::Compact) +
                        wanted.GetExtension();
    // Binary, because text mode on Windows puts a 0x0D before each 0x0A byte, which would shift
    // the two-byte units of UTF-16 that follow.
    file = std::make_shared<std::ofstream>(StringUtil::ToUtf8(name), std::ios::binary);
    // The byte order mark must be the very first thing in the file. So this comes before the
    // profiler gets the stream and could write to it.
    Profile::WriteUtf16(*file, std::wstring(1, wchar_t(0xFEFF)) + Columns);
    Profile::Profiler::Instance().AddWriter(file);
    // Last, so that a handler finds the file open and its heading written.
    Bind();
}

// The line is put together once, so that the log and the file show the same time. Needs an open
// `file`; the line break is added here, not by callers.
void Statistics::WriteLine(const std::wstring& line) {
    std::wstring whole = DateTime::Now().ToString(DateTime::Format::Readable) + L"\t" + line;
    // The text is passed as an argument and not as the format, since a name in it may contain a
    // percent sign.
    Log(Level::Info, L"%s", whole);
    Profile::WriteUtf16(*file, whole + L"\n");
}

// The handlers capture `this`. That is sound because `bindings` is a member and unbinds them when
// this object goes.
void Statistics::Bind() {
    bindings.On<FromServer::MissionClear>([this](const auto& m) { EndStage(m.success, m.elapstime); });
    bindings.On<FromServer::Stage>([this](const auto& m) { StartStage(m.targetStage); });
    bindings.On<FromServer::CreatePlayer>([this](const auto& m) {
        ++playerCount;
        playerLevel = m.level;
    });

    bindings.On<FromServer::CreateNonPlayer>([this](const auto& m) {
        ++npcs[m.charactername].created;
        // DestroyObject is looked up by its serial, so the kind must be remembered here. A serial
        // that is used again simply gets the new kind.
        npcBySerial[m.objectserial] = m.charactername;
        auto [name, shown] = Names::OfNpc(m.charactername);
        Write(L"Log\tNPCs\tCreated\t%d\t%s\t%s\t%f\t%f\t%f", m.charactername, name, shown, m.position.x, m.position.y,
            m.position.z);
    });

    bindings.On<FromServer::DestroyObject>([this](const auto& m) {
        constexpr uint32_t NonPlayer = 1;
        // Points into `npcBySerial`, which stays unchanged in this handler, so it can be used down
        // to the end.
        const uint32_t* npc = Find(npcBySerial, m.Serial);
        // An NPC from before the last StartStage isn't found either, as the serials were cleared,
        // and so doesn't count for the new stage.
        if (m.Type != NonPlayer || !npc) return;
        auto [name, shown] = Names::OfNpc(*npc);
        Write(L"Log\tNPCs\tDestroyed\t%d\t%s\t%s", *npc, name, shown);
        ++npcs[*npc].destroyed;
        // Experience is expected before the death that earned it. A death without it is only
        // traced, and counts all the same.
        if (!pendingExp) {
            Log(Level::Trace, L"Destroy called before gain exp");
            Log(Level::Trace, L"Npc died, but exp gain failed");
        }
        // The gain now has its death, so the next one is written to the file again.
        pendingExp.reset();
    });

    // A gain is written only if none is waiting for a death, but it is added to the total in
    // either case. Gains of 50 and 30 with no death between them give one GetExp line, with 50,
    // while `totalExp` grows by 80. As `pendingExp` is an optional, even a gain of 0 counts as
    // waiting.
    bindings.On<FromServer::XpGain>([this](const auto& m) {
        if (pendingExp) Log(Level::Trace, L"Exp gained without reason");
        else Write(L"Log\tNPCs\tGetExp\t%d", m.storyXp);
        pendingExp = m.storyXp;
        totalExp += m.storyXp;
    });

    bindings.On<FromServer::CreateItem>([this](const auto& m) {
        auto [name, shown] = Names::OfItem(m.itemname);
        ItemStat& item = items[m.itemname];
        // Replaces the whole entry, so both counts are carried over: {2 created, 1 acquired}
        // becomes {3, 1}. The names are kept for EndStage, which then needn't look them up.
        item = {name, shown, item.created + 1, item.acquired};
        Write(L"Log\tItems\tCreated\t%d\t%s\t%s\t%s", m.itemname, name, shown, m.owner);
    });

    bindings.On<FromServer::AcquireItem>([this](const auto& m) {
        ++items[m.itemid].acquired;
        auto [name, shown] = Names::OfItem(m.itemid);
        Write(L"Log\tItems\tAcquired\t%d\t%s\t%s", m.itemid, name, shown);
    });
}

void Statistics::StartStage(const StageLocation& location) {
    stage = location;
    // Null for a stage that the database doesn't have; its title is then empty.
    const auto* info = Database::DatabaseInstance().stageGroupManager.FindStage(stage);
    title = info ? info->Title : L"";
    // These tables are per stage. The serials go with the counts, or a late DestroyObject would be
    // counted for an NPC of the stage before.
    npcs.clear();
    npcBySerial.clear();
    items.clear();
    Write(L"StageStarted\t%d\t%d\t%s", stage.StageGroupHash, stage.Level, title);
}

// Only reads the tables; they stay as they are until the next StartStage.
void Statistics::EndStage(bool success, float elapsed) {
    Write(L"Statistics\tStages\tStageCleared\t%d\t%d\t%s\t%f\t%d\t%d\t%d\t%s", stage.StageGroupHash, stage.Level, title,
        elapsed, totalExp, playerLevel, playerCount - 1, success ? L"MissionSuccess" : L"MissionFailed");
    // The map is ordered by hash, and so are the lines. NpcStat holds no names, so they are looked
    // up again here.
    for (const auto& [hash, npc] : npcs) {
        auto [name, shown] = Names::OfNpc(hash);
        Write(L"Statistics\tNPCs\t%d\t%s\t%s\t%d\t%d", hash, name, shown, npc.created, npc.destroyed);
    }
    for (const auto& [hash, item] : items)
        Write(L"Statistics\tItems\t%d\t%s\t%s\t%d\t%d", hash, item.name, item.displayName, item.created, item.acquired);
    Write(L"StageEnded\t%d\t%d\t%s", stage.StageGroupHash, stage.Level, title);
}

}
