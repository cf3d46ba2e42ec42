// Copies records into another file; the endings of both names tell whether it holds XML or the binary form.
//     MirvoRecords Items.xml Items.b Items

#include "Info/InfoManagers.h"
#include "base/serializer/RecordFile.h"

#include <algorithm>
#include <cstdio>

using namespace Kesk;
using namespace Vorxen::Database::Info;

template <class T> static void Copy(Stream& from, Stream& to, Serializer::Key key) { to.Write(key, from.Read<T>(key)); }

// What stands in files under which key.
static const struct {
    Serializer::Key key;
    void (*copy)(Stream& from, Stream& to, Serializer::Key key);
} Kinds[] = {
    {L"BasicStatMap", Copy<decltype(StatusInfoManager::BasicStatMap)>},
    {L"Items", Copy<decltype(ItemInfoManager::Items)>},
    {L"MISCs", Copy<decltype(MISCInfoManager::MISCs)>},
    {L"Npcs", Copy<decltype(NPCInfoManager::Npcs)>},
    {L"Projectiles", Copy<decltype(ProjectileInfoManager::Projectiles)>},
    {L"StageGroups", Copy<decltype(StageGroupManager::StageGroups)>},
    {L"UnidentifiedItems", Copy<decltype(ItemInfoManager::UnidentifiedItems)>},
    {L"quests", Copy<decltype(QuestInfoManager::quests)>},
    {L"stateBundles", Copy<decltype(StateBundleInfoManager::stateBundles)>},
};

int main(int count, char** arguments) try {
    if (count < 4) {
        std::puts("MirvoRecords FROM TO KEY...   with the keys in the order of the file; known are:");
        for (const auto& kind : Kinds) std::printf("  %ls\n", kind.key.text);
        return 2;
    }
    std::wstring from = StringUtil::FromUtf8(arguments[1]), to = StringUtil::FromUtf8(arguments[2]);
    auto reader = Serializer::MakeReader(FileIO::ReadWholeFile(from), from);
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
