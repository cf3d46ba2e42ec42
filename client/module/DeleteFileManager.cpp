/*
 * Deletes listed data files and folders from the working directory. Run decides which lists apply,
 * RemoveFolders and RemoveByEnding work through them, and Remove does each deletion. Look stands
 * behind the tests for existence, so a link on the way to a path makes that path count as missing.
 * A failed deletion is logged and does not stop the others.
 */
#include "client/module/DeleteFileManager.h"

#include "base/Log.h"

#include <algorithm>
#include <filesystem>
#include <span>

namespace Kesk::Vorxen::Mirvo {

namespace fs = std::filesystem;

namespace {

// Each pass runs when its first entry exists.
constexpr const char* Folders[] = {"Cinema/Ending", "Cinema/StageTitle", "Cinema/Tutorial", "Cinema/Campfire",
    "Cinema/License", "Flash/Stage/Result", "Flash/_Lobby", "Flash/Lobby", "Display/Textures/ItemIcon",
    "Display/Textures/CharacterIcon", "Display/Textures/DungeonImage", "Display/Textures/EnchantDiscription",
    "Display/Textures/PvpMap", "Display/Textures/QuestIcon", "Display/Textures/SkillDeActiveIcon",
    "Display/Textures/SkillIcon", "Display/Textures/StateBundleIcon", "Animation/AlliedNPC", "Animation/Animal",
    "Animation/Arrow", "Animation/Boss", "Animation/Cobolt", "Animation/DarkElf", "Animation/Demon", "Animation/Dragon",
    "Animation/Human", "Animation/Instrument", "Animation/Items", "Animation/Kobold", "Animation/MapObject",
    "Animation/Misc", "Animation/Monster", "Animation/NewLobby", "Animation/NewTombStone", "Animation/Orc",
    "Animation/Plant", "Animation/Player", "Animation/Projectiles", "Animation/Question", "Animation/Summoned",
    "Animation/TombStone", "Animation/Undead", "Display/Database/EmoticonInfos", "Display/Database/Enchant",
    "Display/Database/GlowEffect", "Display/Database/Item", "Display/Database/Misc", "Display/Database/Npc",
    "Display/Database/Projectile", "Display/Database/PvpStage", "Display/Database/RuntimeEffect",
    "Display/Database/ServerCommand", "Display/Database/Tutorial", "Display/Database/TextureInfos",
    "Database/Stages/Hell", "Database/Stages/Nightmare", "Database/Stages/Normal", "Database/Stages/test",
    "Database/Stages/Training", "Database/Items", "Database/Actions", "Database/MISC", "Database/NPC",
    "Database/Projectiles", "Database/Skills", "Database/StateBundles", "Database/States"};

// The first entry lies outside everything that RemoveFolders deletes, so the folder pass can't
// change the test for this list.
constexpr const char* Files[] = {"Database/PoolInfo.xml", "Database/Status/BasicResist.xml",
    "Database/Status/BasicStat.xml", "Database/Status/ExpTable.xml", "Display/Database/CameraEffect.xml",
    "Database/FilteringDictionary.xml", "Database/GeneralInfos.xml", "Database/ReverseHash.xml",
    "Database/StageGroups.xml", "ConnectInfo.xml", "Database/Stages/Sc_Template.as", "Database/Stages/StageList.xml"};

// Files with these endings go, too, when the folders above are removed.
constexpr struct {
    // The ending is the part of a file name from its first dot on, and must match exactly.
    const char *folder, *ending;
} Endings[] = {{"Database/Stages", ".as"}, {"Database/Stages", ".xml"}, {"Database/Stages", ".MirvoMap"},
    {"Database", ".scc"}, {"Display", ".scc"}};

// If one of these exists, both passes run.
constexpr const char* Critical[] = {"Database/Stages/Hell", "Database/Stages/Nightmare", "Database/Stages/Normal",
    "Database/Stages/test", "Database/Stages/Training"};

// What lies behind a link belongs to somebody else, and counts as missing.
fs::file_status Look(const fs::path& path) {
    std::error_code error;
    // For "Database/Stages/Hell" this asks about "Database/Stages" and, through it, "Database". If
    // that is a link, symlink_status reports the link and not a directory, and the empty
    // file_status makes everything below count as missing. Paths must be relative: the parent of
    // "/" is "/" itself, and the recursion would not end.
    fs::path parent = path.parent_path();
    return parent.empty() || fs::is_directory(Look(parent)) ? fs::symlink_status(path, error) : fs::file_status();
}

bool Exists(const fs::path& path) { return fs::exists(Look(path)); }

// Returns true only if something was there and was deleted, which Run relies on when it counts. If
// the path itself is a link, remove_all deletes the link and not its target.
bool Remove(const fs::path& path) {
    std::error_code error;
    if (!Exists(path)) return false;
    fs::remove_all(path, error);
    if (error)
        Log(Level::Trace, L"Delete Tree Failed :File:%s,Error:%s", StringUtil::FromUtf8(path.string()),
            StringUtil::FromUtf8(error.message()));
    return !error;
}

void RemoveByEnding(const fs::path& folder, std::string_view ending) {
    std::error_code error;
    if (!fs::is_directory(Look(folder))) return;
    // The paths are collected first, because deleting files during the walk could disturb the
    // iterator.
    std::vector<fs::path> found;
    for (fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
         entry != end(entry); entry.increment(error)) {
        std::string name = entry->path().filename();
        // "Map.xml" ends in ".xml", but "Map.old.xml" in ".old.xml", and so it stays. For a name
        // without a dot, min turns npos into the size, and substr returns an empty string instead
        // of throwing.
        if (entry->is_regular_file(error) && name.substr(std::min(name.find('.'), name.size())) == ending)
            found.push_back(entry->path());
    }
    std::ranges::for_each(found, Remove);
}

void RemoveFolders() {
    for (auto [folder, ending] : Endings) RemoveByEnding(folder, ending);
    std::ranges::for_each(Folders, Remove);
}

}

void DeleteFileManager::Run() {
    // The shipped data hold the settings too, but are no run folder.
    if (!Exists("SystemConfig.xml") || Exists("Scene")) return;
    if (Exists(Folders[0])) RemoveFolders();
    if (Exists(Files[0])) std::ranges::for_each(Files, Remove);
    // count_if calls Remove for each entry, where any_of would stop at the first success. Folders
    // that a pass above has deleted no longer count here.
    if (std::ranges::count_if(Critical, Remove)) {
        RemoveFolders();
        std::ranges::for_each(Files, Remove);
    }
}

}
