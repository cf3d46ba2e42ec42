/*
 * Loads characters and effects ahead of play, as far as the memory allows. The constructor picks a
 * level, reads the lists for it and adds their lengths to the library's total; Excute then loads
 * what they name and counts done up towards that total. Statistics of the memory used are written
 * on request.
 */
#include "stagerenderer/Preloader.h"

#include "base/DateTime.h"
#include "base/MemProfiler.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

#include <fstream>

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using Resource::ResourceInstance;

constexpr double Megabyte = 1 << 20;

// A failure costs a log line, and counts as a step like the others.
static void PreloadAll(const std::vector<std::wstring>& names, const wchar_t* kind, auto preload) {
    for (const std::wstring& name : names) {
        try {
            preload(name);
        } catch (const Exception&) { Log(Level::Fallback, L"%s preloading failed : %s", kind, name); }
        ++ResourceInstance().done;
        ResourceInstance().NotifyProgress();
    }
}

static void Preload(
    Display::IStage& stage, const std::vector<std::wstring>& characters, const std::vector<std::wstring>& effects) {
    PreloadAll(characters, L"Character", [&](auto& name) { stage.PreloadCharacter(name); });
    PreloadAll(effects, L"Effect", [&](auto& name) { stage.PreloadEffect(name); });
}

Preloader::Preloader(const Database::Info::StageInfo& stageInfo) : stageInfo(stageInfo) {
    if (!ResourceInstance().TryRecords(L"Display/PreloadLevel.xml", [&](Stream& f) { f(L"Levels", levels); })) return;
    bool automatic = Setting(L"StageRenderer", L"Preload", 1);
    level = automatic ? DetectLevel() : Setting(L"StageRenderer", L"PreloadLevel", 0);
    // A detected level of 0 still gets its global lists, while a 0 from the settings means none.
    // The size test also keeps out negative levels, which become huge as size_t.
    global = stageInfo.Id.text != L"square" && (automatic || level) && size_t(level) < levels.size() &&
             Setting(L"Database", L"isDonePreload", 0) != 1;
    if (global && !levels[size_t(level)].File.empty()) ReadGlobalLists(levels[size_t(level)].File);
    ResourceInstance().total += int(characters.size() + jewelEffects.size() + effects.size());
    // The same test stands in Excute; the two must agree, or done won't meet total.
    if (level > 1) ResourceInstance().total += int(stageInfo.PreloadModels.size() + stageInfo.PreloadEffects.size());
}

int Preloader::FindLevel(const std::vector<Level>& levels, double megabytes) {
    // Goes down from the top to the first level whose Memory is below what there is, so Memory
    // must rise with the index. With 0, 512 and 1024, 800 MB give level 1, and exactly 512 give 0.
    // An empty list starts at -1 and ends as 0.
    int found = int(levels.size()) - 1;
    while (found > 0 && levels[size_t(found)].Memory >= megabytes) --found;
    return std::max(found, 0);
}

int Preloader::DetectLevel() const {
    std::map<std::string, double> kilobytes;
    std::ifstream status("/proc/meminfo");
    // A line holds a name, a number and mostly a unit, which ignore skips. The names keep their
    // colon, and one that isn't found reads as 0 below.
    for (std::string key; status >> key; status.ignore(100, '\n')) status >> kilobytes[key];
    int found = FindLevel(levels, kilobytes["MemAvailable:"] / 1024);
    Log(Kesk::Level::Trace, L"Total Memory = %f MB", kilobytes["MemTotal:"] / 1024);
    Log(Kesk::Level::Trace, L"Alive Memory = %f MB", kilobytes["MemAvailable:"] / 1024);
    Log(Kesk::Level::Trace, L"Preloading level = %d", found);
    return found;
}

void Preloader::ReadGlobalLists(const std::wstring& file) try {
    auto reader = ResourceInstance().OpenReader(file);
    (*reader)(L"PreloadEffect", effects);
    (*reader)(L"PreloadCharacter", characters);
    (*reader)(L"JewelEffect", jewelEffects);
} catch (const Exception& error) {
    Log(Kesk::Level::Error, L"%s", error.What());
    Log(Kesk::Level::Data, L"PreLoad File Load Failed %s", file);
}

void Preloader::PreloadGlobal(Display::IStage& stage) {
    Log(Kesk::Level::Trace, L"Global Preloading Start");
    // By the order of its parameters, this takes bit 2 from what has it, so that the call after
    // the loading gives bit 1 to what got bit 2 in between.
    ResourceInstance().GetCacheRegistry().SetFlags(2, 2, 2, 0);
    Preload(stage, characters, effects);
    PreloadAll(jewelEffects, L"Jewel Effect", [&](auto& name) { stage.PreloadEffect(name); });
    // The constructor asks for this, so a later Preloader leaves out the global lists.
    Config::ConfigInstance().Set(L"Database", L"isDonePreload", L"1");
    ResourceInstance().GetCacheRegistry().SetFlags(2, 2, 1, 1);
    Log(Kesk::Level::Trace, L"Global Preloading End");
}

void Preloader::Excute(Display::IStage& stage) {
    auto used = Debugging::MemProfiler::GetUsedPhysicalMemory;
    auto start = std::chrono::steady_clock::now();
    double before = used();
    Log(Kesk::Level::Trace, L"Before MirvoClinet used memory = %d", used());
    if (global) PreloadGlobal(stage);
    // Parts the global share of the memory from that of the stage.
    double between = used();
    if (level > 1) {
        Log(Kesk::Level::Trace, L"Stage Preloading Start");
        Preload(stage, stageInfo.PreloadModels, stageInfo.PreloadEffects);
        Log(Kesk::Level::Trace, L"Stage Preloading End");
    }
    double after = used();
    Log(Kesk::Level::Trace, L"After MirvoClinet used memory = %d", used());
    if (Setting(L"Statistics", L"Preload", 0))
        WriteStatistics(std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count(),
            after / Megabyte, (between - before) / Megabyte, (after - between) / Megabyte);
}

void Preloader::WriteStatistics(float seconds, double total, double globalUsed, double stageUsed) const {
    // Memory may have been freed meanwhile, so a sum of 0.1 MB or less, even a negative one,
    // counts as none.
    double sum = globalUsed + stageUsed, counted = std::max(0.0, sum - 0.1);
    Log(Kesk::Level::Info, L"Mem = %f, size = %d", counted, levels.size());
    int reached = FindLevel(levels, counted);

    // With ate the position starts at the end, so tellp gives 0 just for an empty file, which then
    // gets the heading.
    std::ofstream file("Preload.csv", std::ios::app | std::ios::ate);
    if (file.tellp() == 0) file << "Date,Time,Total Used,Global Used,Stage Used,Preload Used,Preload Level\n";
    file << StringUtil::ToNarrow(DateTime::Now().ToString({})) << ',' << seconds << "s,";
    for (double megabytes : {total, globalUsed, stageUsed, sum}) file << megabytes << "MB,";
    file << (reached ? reached + 1 : 0) << '\n';
}

}
