// Copies records into another file; the endings of both names tell whether it holds XML or the binary form.
//     MirvoRecords Items.xml Items.b Items
// Or writes the binary caches of all data, which the game reads with <database forceXmlData="0"/>:
//     MirvoRecords data run

#include "Info/InfoDatabase.h"
#include "Info/Loader.h"
#include "base/serializer/RecordFile.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/resource/Resource.h"

#include <algorithm>
#include <cstdio>

using namespace Kesk;
using namespace Vorxen;
using namespace Database::Info;

// Reads one value of type T under the key and writes it under the same key to the other stream. As
// a template it gives each type a plain function of one signature, which the table below can point
// to.
template <class T> static void Copy(Stream& from, Stream& to, Serializer::Key key) { to.Write(key, from.Read<T>(key)); }

// What stands in files under which key.
static const struct {
    // Also the name that the command line is matched against, so it has to be spelled there
    // exactly as in the table, capitals included.
    Serializer::Key key;
    void (*copy)(Stream& from, Stream& to, Serializer::Key key);
} Kinds[] = {
    {L"BasicStatMap", Copy<decltype(StatusInfoManager::BasicStatMap)>},
    {L"Categorys", Copy<decltype(ItemInfoManager::CategoryList)>},
    {L"Items", Copy<decltype(ItemInfoManager::Items)>},
    {L"MISCs", Copy<decltype(MISCInfoManager::MISCs)>},
    {L"Npcs", Copy<decltype(NPCInfoManager::Npcs)>},
    {L"Projectiles", Copy<decltype(ProjectileInfoManager::Projectiles)>},
    {L"SetItemList", Copy<decltype(ItemInfoManager::SetItemList)>},
    {L"SkillCategorys", Copy<decltype(SkillInfoManager::SkillCategorys)>},
    {L"SkillInfoLists", Copy<decltype(SkillInfoManager::SkillInfoLists)>},
    {L"SoundGroups", Copy<std::vector<Locator>>},
    {L"StageGroups", Copy<decltype(StageGroupManager::StageGroups)>},
    {L"UnidentifiedItems", Copy<decltype(ItemInfoManager::UnidentifiedItems)>},
    {L"quests", Copy<decltype(QuestInfoManager::quests)>},
    {L"stateBundles", Copy<decltype(StateBundleInfoManager::stateBundles)>},
};

static void WriteCaches(const std::wstring& data, const std::wstring& folder) {
    Resource::Library& library = Resource::ResourceInstance();
    // Comes first because the sound groups further down are opened by a name relative to the data
    // folder.
    library.AddSearchPath(data);
    Database::Loader load(Database::Loader::Xml);
    Database::InfoDatabase game(load);
    MirvoBase::DisplayDatabase display(load);
    // The folders are made before anything is written; the last one takes SoundGroups.b.
    for (const wchar_t* name : {L"/Database", L"/Display/Database", L"/Sounds"})
        FileIO::CreateDirectories(folder + name);
    game.WriteCaches(folder);
    display.WriteCaches(folder);
    // The sound groups are copied here on their own, from the XML reader straight into the binary
    // file.
    auto sounds = library.OpenReader(L"Sounds/SoundGroups.xml");
    Serializer::SaveRecords(folder + L"/Sounds/SoundGroups.b",
        [&](Stream& to) { Copy<std::vector<Locator>>(*sounds, to, L"SoundGroups"); });
}

// The try spans the whole body, so a std::exception from any step ends in one line on stderr and
// exit code 1. Bad usage gives 2, success 0.
int main(int count, char** arguments) try {
    // The count includes the program's own name, so 3 means two arguments.
    if (count < 3) {
        std::puts("MirvoRecords DATA FOLDER      writes the binary caches of all data below the folder\n"
                  "MirvoRecords FROM TO KEY...   with the keys in the order of the file; known are:");
        for (const auto& kind : Kinds) std::printf("  %ls\n", kind.key.text);
        return 2;
    }
    std::wstring from = StringUtil::FromUtf8(arguments[1]), to = StringUtil::FromUtf8(arguments[2]);
    if (count == 3) {
        WriteCaches(from, to);
        return 0;
    }
    auto reader = Serializer::MakeReader(FileIO::ReadWholeFile(from), from);
    // One reader serves all keys, so they are read in the order of the arguments. With "Items.xml
    // Items.b Items" the count is 4 and the loop runs once, for i = 3.
    Serializer::SaveRecords(to, [&](Stream& writer) {
        for (int i = 3; i < count; ++i) {
            std::wstring name = StringUtil::FromUtf8(arguments[i]);
            auto kind = std::ranges::find_if(Kinds, [&](const auto& kind) { return kind.key.text == name; });
            if (kind == std::end(Kinds)) throw Fail(L"unknown key %s", name);
            kind->copy(*reader, writer, kind->key);
        }
    });
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
