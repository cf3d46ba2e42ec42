#pragma once

#include "net/protocol/Bindings.h"
#include "net/protocol/StageRecords.h"

#include <fstream>
#include <map>
#include <memory>
#include <optional>

namespace Kesk::Vorxen::Mirvo::Layers {

// Keeps a text file of what happens in stages while it lives, when the settings name one: objects, items and experience
// as they come, and a summary at each stage's end. The profiler writes into the same file.
class Statistics {
public:
    explicit Statistics(Kesk::Net::DynamicParser& parser);

private:
    struct NpcStat {
        int created = 0, destroyed = 0;
    };

    struct ItemStat {
        std::wstring name, displayName;
        int created = 0, acquired = 0;
    };

    void Bind();
    void StartStage(const StageLocation& stage);
    void EndStage(bool success, float elapsed);

    // A line with the time before it, also in the program's log.
    template <class... Args> void Write(const wchar_t* format, const Args&... args) {
        WriteLine(Format(format, args...));
    }
    void WriteLine(const std::wstring& line);

    Kesk::Net::Bindings bindings;
    std::shared_ptr<std::ofstream> file;
    StageLocation stage;
    std::wstring title;
    int playerCount = 0, playerLevel = 0, totalExp = 0;
    std::optional<int> pendingExp; // gained, and no death seen for it yet
    std::map<uint32_t, NpcStat> npcs;
    std::map<uint32_t, uint32_t> npcBySerial;
    std::map<uint32_t, ItemStat> items;
};

}
