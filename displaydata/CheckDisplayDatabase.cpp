/*
 * Cross-checks the display database against the game database and the resource files, and returns
 * the problems found as texts. Checker loads both databases as it is constructed, and its Check
 * methods then walk the tables. Before looking at a record they call At to set the place that
 * problems are reported under, then one of the Need methods to test a reference. Names inside XML
 * files and sound groups are read on first use and kept, so the checks share these caches but
 * don't depend on each other's order.
 */
#include "displaydata/CheckDisplayDatabase.h"

#include "Info/InfoDatabase.h"
#include "Info/ReferenceChecker.h"
#include "base/xml/Parser.h"
#include "displaydata/DisplayDatabase.h"
#include "displaydata/EventManager.h"

#include <algorithm>

namespace Kesk::Vorxen::MirvoBase {

using Database::InfoDatabase;
using Resource::ResourceInstance;

namespace {

// What can't be read of the game database is the business of its own check.
std::unique_ptr<InfoDatabase> LoadGame(Loader& load) {
    // A throwaway list catches the problems of this load. The pointer has to be cleared before
    // returning, because the list dies with the function while the loader lives on.
    std::vector<std::wstring> problems;
    load.problems = &problems;
    auto game = std::make_unique<InfoDatabase>(load);
    load.problems = nullptr;
    return game;
}

// Gathers names from the whole tree into one flat set. The depth and kind of the element are lost,
// so a reference is satisfied by a matching name anywhere in the file.
void CollectNames(const Xml::Element& element, std::set<std::wstring>& names) {
    for (const wchar_t* attribute : {L"name", L"Name", L"key"}) names.insert(element.Get(attribute));
    for (const Xml::Element& child : element) CollectNames(child, names);
}

class Checker : public Database::ReferenceChecker {
public:
    // First compares four tables in both directions, then follows the references inside the
    // records. Actions are checked one way only: a displayed action must exist in the game, but
    // not the reverse.
    void CheckObjects() {
        using namespace Database::Info;
        const ObjectInfoManager& objects = display.ObjectInfos;
        CheckTable(L"Display/NonPlayerInfo.xml", objects.NonPlayerInfos, game->npcInfoManager.Npcs,
            &NonPlayerInfo::Name, L"non-player");
        CheckTable(L"Display/MISCInfoList.xml", objects.MiscInfos, game->miscInfoManager.MISCs, &MiscInfo::Name,
            L"misc object");
        CheckTable(L"Display/ProjectileInfo.xml", objects.ProjectileInfos, game->projectileInfoManager.Projectiles,
            &ProjectileInfo::Name, L"projectile");
        CheckTable(L"Display/StateBundleInfo.xml", objects.StateBundles, game->stateBundleInfoManager.stateBundles,
            &StateBundleInfo::name, L"state bundle");

        for (const auto& [key, action] : objects.ActionInfos) {
            At(L"Display/ActionInfo.xml", action.Name);
            NeedKey(key, action.Name);
            NeedAction(action.Name);
        }
        for (const auto& [key, npc] : objects.NonPlayerInfos) {
            At(L"Display/NonPlayerInfo.xml", npc.Name);
            // Jewels are looked up in the display data itself, not in the game database.
            for (const auto& jewels : npc.Jewels)
                Need(objects.JewelInfos.contains(jewels.Type), L"jewel", uint32_t(jewels.Type));
        }
        for (const auto& [key, bundle] : objects.StateBundles) {
            At(L"Display/StateBundleInfo.xml", bundle.Name);
            NeedPicture(bundle.IconName);
            NeedEffect(bundle.EffectPath);
        }
        for (const auto& [name, familiar] : display.FamiliarNpcInfos) {
            At(L"Display/Database/Familiar/FamiliarNpc.xml", name);
            Need(game->npcInfoManager.Retrieve(name), L"non-player", name);
            NeedPicture(familiar.IconPath);
        }
        for (const auto& [key, jewel] : objects.JewelInfos) {
            At(L"Display/JewelInfo.xml", std::to_wstring(key));
            // A jewel's Name doubles as the path of its effect.
            NeedEffect(jewel.Name);
        }
    }

    void CheckStages() {
        const ObjectInfoManager& objects = display.ObjectInfos;
        for (const auto& [key, stage] : objects.StageInfos) {
            At(L"Display/StageInfo.xml", stage.StageID);
            NeedKey(key, stage.StageID);
            Need(game->stageInfoManager.Retrieve(key), L"stage", stage.StageID);
            // The events are read only to find out whether the file can be parsed, and the result
            // is dropped. A stage without an event file is fine.
            if (!stage.EventFile.empty())
                load.ReadXml(stage.EventFile,
                    [](Stream& f) { f.Read<std::map<int32_t, std::vector<EventManager::EventInfo>>>(L"EventInfo"); });
            // The scene exists only inside the callback, so it has to be checked there. CheckScene
            // moves the reporting place to the stage file, and the next round of the loop sets it
            // again.
            load.ReadXml(stage.StageFile, [&](Stream& f) {
                auto scene = f.Read<Info::StageSceneInfo>(L"StageInfo");
                CheckScene(stage.StageFile, scene);
            });
        }
        // The opposite direction: each stage of the game needs a display record, and the assets it
        // names must exist too.
        for (const auto& [key, stage] : game->stageInfoManager.stages) {
            At(L"Display/StageInfo.xml", L"StageInfos");
            Need(objects.StageInfos.Find(key), L"display record for stage", stage.Id);
            for (const std::wstring& model : stage.PreloadModels) NeedFile(model);
            for (const std::wstring& effect : stage.PreloadEffects) NeedEffect(effect);
            At(L"Database/Stages", stage.Id.text);
            NeedSound(stage.BGM);
        }
        for (const auto& [key, group] : objects.StageGroups) {
            At(L"Display/StageGroups.xml", L"StageGroups");
            NeedStageGroup(key);
        }
        for (const auto& [place, stage] : objects.PvpStageInfoTable) {
            At(load.sources[&stage], stage.Title);
            // A hash of 0 means that the place belongs to no stage group, so there is nothing to
            // look up.
            if (place.StageGroupHash) NeedStageGroup(place.StageGroupHash);
            NeedPicture(stage.MapImage);
        }
        for (const auto& [id, group] : display.SelectStageGroupInfoList) {
            At(L"Display/Database/SelectStage/SelectStageGroupInfos.xml", group.StageGroupName);
            NeedStageGroup(group.StageGroupHash);
            // Groups must be numbered from 0 without gaps. With the ids 0, 1 and 3, the entry 3 is
            // reported because 2 is missing, and 0 needs nothing in front of it.
            Need(!id || display.SelectStageGroupInfoList.contains(id - 1), L"group in front, with number", id - 1);
            NeedPicture(group.TabButtonEnableIcon);
            NeedPicture(group.TabButtonDisableIcon);
        }
        for (const auto& [name, dungeon] : display.DungeonInfos) {
            At(L"Display/Database/Dungeon/DungeonInfo.xml", name);
            for (uint32_t group : dungeon.StageGroupHashList) NeedStageGroup(group);
        }
    }

    void CheckEffects() {
        for (const auto& [key, effect] : display.ReactionEffects) {
            // Sources are found by the address of the record, so these loops must bind by
            // reference. A copy would have an address the loader never noted.
            At(load.sources[&effect], key.Actor + key.Target + key.Action);
            NeedEffect(effect.Resource.ToWString());
        }
        for (const auto& [name, effect] : display.SimpleEffects) {
            At(L"Display/Database/RuntimeEffect/SimpleEffects.xml", name);
            NeedEffect(effect);
        }
        At(L"Display/Database/CameraEffect.xml", L"ControlCommands");
        // Only the action names are checked here, not the camera moves listed under them.
        for (const auto& [action, moves] : display.CameraEffectInfo.ControlCommands) NeedAction(action);
        CheckGlows(L"Display/Database/Misc/MiscGlow.xml", display.GlowInfos.MiscInfos);
        CheckGlows(L"Display/Database/Npc/NpcGlow.xml", display.GlowInfos.NonPlayerInfos);
        CheckGlows(L"Display/Database/Projectile/ProjectileGlow.xml", display.GlowInfos.ProjectileInfos);
        CheckGlows(L"Display/Database/Item/ItemGlow.xml", display.GlowInfos.ItemInfos);
    }

    void CheckCharacters() {
        // Walks the class numbers rather than the table, because a loop over the table could never
        // notice a class without a record. ClassCount itself is excluded.
        for (uint32_t type = Constants::Duz; type < Constants::ClassCount; ++type) {
            At(L"Display/Database/Character/Characters.xml", std::to_wstring(type));
            const Info::CharacterInfo* character = Find(display.CharacterInfos, type);
            Need(character, L"record of class", type);
            // Need has only noted the gap, so the missing record must be skipped before it is
            // dereferenced below.
            if (!character) continue;
            // Pointers to members let one loop test many fields of the same record. A new file or
            // picture field of CharacterInfo has to be added to the matching list to be checked.
            for (auto file : {&Info::CharacterInfo::SkillCategoryFile, &Info::CharacterInfo::SkillSlptPositionFile,
                     &Info::CharacterInfo::VoiceChatTableFile, &Info::CharacterInfo::VoiceChatIndexTableFile,
                     &Info::CharacterInfo::MissionClearSuccessAnimationFile,
                     &Info::CharacterInfo::MissionClearFailedAnimationFile, &Info::CharacterInfo::Character3DFIle,
                     &Info::CharacterInfo::QuickSkillMainTableFile2})
                NeedFile(character->*file);
            for (auto picture : {&Info::CharacterInfo::CharacterFaceImage, &Info::CharacterInfo::PartyRoomCharacterIcon,
                     &Info::CharacterInfo::CharacterSmallFaceImage,
                     &Info::CharacterInfo::CharacterSmallFaceImageDisabled})
                NeedPicture(character->*picture);
            NeedAnimation(character->LobbyCharacterDefaultStandAnimationName);
            for (const auto& list : character->LobbyActionLists)
                for (const std::wstring& animation : list) NeedAnimation(animation);
        }
        for (const auto& [type, menus] : display.QuickSkillTable)
            for (const auto& [number, menu] : menus.QuickMainTable)
                for (const auto& [place, skill] : menu.QuickSubTable) {
                    At(load.sources[&menus], menu.Id);
                    // The skill group is sought under the hash of the menu's own class, so a group
                    // that belongs only to another class doesn't satisfy it.
                    Need(game->skillInfoManager.FindSkillGroup(Constants::GetClassHash(type), skill.Id), L"skill group",
                        skill.Id);
                }
        for (const Info::EmoticonChatInfo& emote : display.EmoticonChatTable) {
            At(L"Display/Database/EmoticonInfos/EmoticonInfos.xml", emote.Command);
            NeedAnimation(emote.AnimationName);
            NeedEffect(emote.EffectPath);
        }
        At(L"Display/Database/LoadingImage/LoadingImageInfos.xml", L"LoadingImageInfos");
        for (const auto& image : display.LoadingImageInfos.CharacterImages) {
            NeedPicture(image.UpperImage);
            NeedPicture(image.LowerImage);
        }
        for (const std::wstring& image : display.LoadingImageInfos.BackgroundImages) NeedPicture(image);
    }

    void CheckTrade() {
        for (const auto& [key, quest] : display.Quests) {
            At(L"Display/Database/Quest/QuestInfos.xml", quest.DisplayName);
            NeedQuest(key);
        }
        At(L"Display/Database/Quest/QuestInfos.xml", L"QuestObjectList");
        // Each quest of the game needs a display record and some way to begin it: either the
        // non-player it is accepted from lists it, or an item starts it.
        for (const auto& [key, quest] : game->questInfoManager.quests) {
            Need(display.Quests.Find(key), L"display record for quest", key);
            // Null when that source has no list at all, hence the test before counting.
            auto* offered = display.QuestObjectList.Find(quest.AcceptSourceHash);
            // The list is tried first because IsBegunByItem goes through the items of the whole
            // game and is worth calling only when the list fails.
            Need((offered && std::ranges::count(*offered, key)) || IsBegunByItem(key), L"non-player who offers quest",
                key);
        }
        // The reverse direction: a non-player in the list must exist, and so must each quest
        // offered.
        for (const auto& [npc, quests] : display.QuestObjectList) {
            Need(game->npcInfoManager.Retrieve(npc), L"non-player", npc);
            for (uint32_t quest : quests) NeedQuest(quest);
        }
        for (const auto& [type, shop] : LoadShopItems(load)) {
            At(load.sources[&shop], std::to_wstring(type));
            for (uint32_t item : shop.Items) Need(game->itemInfoManager.Retrieve(item), L"item", item);
        }
        At(L"ConnectInfo.xml", L"ServerTable");
        // The table key repeats the server's own code, and the two must agree for a lookup by key
        // to find the right server.
        for (const auto& [code, server] : display.ServerTable) Need(code == server.Code, L"server of code", code);
    }

    // What the records of the game database show.
    void CheckGamePictures() {
        // These records were read through gameLoad, so their sources are in its map and not in
        // that of load.
        for (const auto& [key, item] : game->itemInfoManager.Items) {
            At(gameLoad.sources[&item], item.Id.text);
            NeedPicture(item.IconName);
            NeedEffect(item.EffectPath);
            // Meshes of CASH items are sought in one common costume file, whatever the class.
            // Those of other items are sought in the files of the classes that may wear them.
            if (item.Attributes[Database::Info::ItemInfo::Attribute::CASH])
                NeedPart(L"mesh", item.MeshName, L"Scene/figures/costumes.xml", item.MeshName);
            else NeedMesh(item.MeshName, item.Limits.Class);
        }
        for (const auto& [name, actions] : game->actionInfoManager.actionMap)
            for (const auto& [key, action] : actions.actions) {
                At(gameLoad.sources[&actions], name + L"/" + key);
                NeedAnimation(action.animationName);
                NeedEffect(action.EffectPath.ToWString());
            }
        for (const auto& [key, projectile] : game->projectileInfoManager.Projectiles) {
            At(gameLoad.sources[&projectile], projectile.Name.text);
            NeedEffect(projectile.EffectPath.ToWString());
            NeedEffect(projectile.DestroyEffectPath.ToWString());
        }
    }

private:
    // Each record has a counterpart in the game database, and the other way round.
    template <class Shown, class Played> void CheckTable(const wchar_t* file, const Table<uint32_t, Shown>& shown,
        const Table<uint32_t, Played>& played, Database::Info::Name Played::*name, const wchar_t* what) {
        // Shown to played: each display record must be stored under the key of its own name and
        // have a counterpart in the game.
        for (const auto& [key, record] : shown) {
            // Not every record need have a noted source, so this uses Find and falls back on the
            // file given by the caller.
            const std::wstring* listed = Find(load.sources, &record);
            At(listed ? *listed : file, record.Name);
            NeedKey(key, record.Name);
            Need(played.Find(key), what, record.Name);
        }
        // Played to shown. There is no display record to point at here, so the place is the
        // display file where one is expected. The pointer to member is needed because the game's
        // records don't agree on what their name field is called.
        for (const auto& [key, record] : played) {
            At(file, what);
            Need(shown.Find(key), L"display record for", record.*name);
        }
    }

    // Checks what a stage's scene file refers to. Models, effects and sounds are resources, client
    // objects must be known to the game, and cinemas must be defined in the scene itself.
    void CheckScene(const std::wstring& file, const Info::StageSceneInfo& scene) {
        At(file, L"StageInfo");
        for (const std::wstring& model : scene.PreloadModels) NeedFile(model);
        for (const std::wstring& effect : scene.PreloadEffects) NeedEffect(effect);
        NeedSound(scene.BGM);
        NeedPart(L"minimap ground", scene.MinimapBackgroundImagePath, L"ui2/Stage/Minimap/Map/MapInfo.xml",
            scene.MinimapBackgroundImagePath);
        for (const auto& [name, sound] : scene.AmbienceSound) NeedSound(name);
        for (const auto& [name, thing] : scene.MapObject) {
            NeedFile(thing.AnimationPath);
            NeedEffect(thing.EffectPath);
        }
        for (const auto& [name, thing] : scene.ClientObject)
            Need(game->miscInfoManager.Retrieve(thing.Hash), L"misc object for", name);
        for (const auto& [name, fog] : scene.FogObject) NeedEffect(fog.FogPath);
        for (const auto& [name, light] : scene.LightObject) NeedEffect(light.DataPath);
        for (const auto& [name, cinema] : scene.FlashObject) {
            NeedCinema(cinema);
            // A cinema may have variants for classes, and each brings a film and music of its own.
            for (const auto& variant : cinema.FlashForClass) NeedCinema(variant);
        }
        // The single campfire cinema is wrapped in a list so that one loop serves the three. Each
        // name must be a key of FlashObject, and an empty one means no cinema.
        for (const auto& names : {scene.OpeningCinemas, scene.EndingCinemas, {scene.CampfireCinema}})
            for (const std::wstring& name : names)
                Need(name.empty() || scene.FlashObject.contains(name), L"cinema", name);
    }

    void NeedCinema(const Info::CinemaInfo& cinema) {
        NeedFile(cinema.FlashFile);
        NeedSound(cinema.BGMId);
    }

    // "Bgm.Quay" is a sound of the group "Bgm".
    void NeedSound(const std::wstring& sound) {
        // An empty set doubles as "not loaded yet", so the sound files are read at the first call
        // and not again once any sound is known.
        if (sounds.empty())
            for (const std::wstring& file : load.Names(L"Sounds/SoundGroups.xml", L"SoundGroups"))
                load.Try(file, [&] {
                    Xml::Parser document(ResourceInstance().Read(file), file);
                    for (const Xml::Element* group : document.FindElements(L"sounds"))
                        for (const Xml::Element& one : *group)
                            sounds.insert(group->Get(L"name") + L'.' + one.Get(L"name"));
                });
        // An empty name means silence and is accepted.
        Need(sound.empty() || sounds.contains(sound), L"sound", sound);
    }

    void CheckGlows(const wchar_t* file, const Table<uint32_t, Info::ItemDisplayInfo>& table) {
        for (const auto& [key, info] : table) {
            At(file, info.Name);
            NeedKey(key, info.Name);
            // The lookup uses the whole Glow value as its key, though the message mentions only
            // the light level.
            Need(display.GlowEffects.contains(info.Glow), L"glow effect of light", info.Glow.LightLevel);
        }
    }

    // True if a state of any item carries the quest's hash as its QuestHash parameter. The search
    // is linear and stops at the first match.
    bool IsBegunByItem(uint32_t quest) const {
        for (const auto& [key, item] : game->itemInfoManager.Items)
            for (const auto& state : item.States)
                if (StringUtil::ToUInt(state.params.text(L"QuestHash")) == quest) return true;
        return false;
    }

    // It is enough that one actor has the action, since the display data doesn't say here whose
    // action it is.
    void NeedAction(const std::wstring& action) {
        auto hasIt = [&](const auto& actor) { return actor.second.Retrieve(action); };
        Need(std::ranges::any_of(game->actionInfoManager.actionMap, hasIt), L"action", action);
    }
    void NeedStageGroup(uint32_t hash) { Need(game->stageGroupManager.Retrieve(hash), L"stage group", hash); }
    void NeedQuest(uint32_t hash) { Need(game->questInfoManager.Retrieve(hash), L"quest", hash); }

    // "Mirvo/item-sword" is an image of ui2/Images/Mirvo.imageset.
    void NeedPicture(const std::wstring& picture) {
        // For "Mirvo/item-sword" the slash is at 5, so the file is Mirvo.imageset and the name
        // starts at 6. Without a slash, min picks the last character, and the name becomes empty
        // instead of substr being given a start beyond the end. An empty text also gets through,
        // as size() - 1 wraps round and the + 1 brings it back to 0.
        size_t slash = picture.find(L'/');
        NeedPart(L"picture", picture, L"ui2/Images/" + picture.substr(0, slash) + L".imageset",
            picture.substr(std::min(slash, picture.size() - 1) + 1));
    }

    void NeedEffect(const std::wstring& effect) {
        // Locator splits the text into the file and the path inside it, and only that inner path
        // is sought among the file's names.
        Locator place(effect);
        NeedPart(L"effect", effect, place.GetFilePath(), place.GetInnerPath());
    }

    void NeedAnimation(const std::wstring& animation) {
        NeedPart(L"animation", animation, L"Scene/figures/motions/humanoid.xml", animation);
    }

    // Each class that may wear the item needs the mesh.
    void NeedMesh(const std::wstring& mesh, uint32_t wearer) {
        const auto& characters = game->generalInfoManager.GeneralInfos.CharacterInfos;
        // A limit equal to a class number means that class alone. One above the number of records
        // means no particular class, so the mesh must exist for each class that can be created.
        // With 5 records, a limit of 2 checks class 2, and 99 checks the creatable ones.
        for (uint32_t type = 0; type < characters.size(); ++type)
            if (wearer == type || (wearer > characters.size() && Constants::IsCreatableClass(int(type))))
                NeedPart(L"mesh", mesh, characters[type].Resource, mesh);
    }

    void NeedPart(const wchar_t* what, const std::wstring& text, const std::wstring& file, const std::wstring& name) {
        // The set is created before the file is read, so each file is parsed at most once, even if
        // it is missing or broken. In that case the set stays empty, and the references into that
        // file are reported one by one.
        auto [names, isNew] = namesIn.try_emplace(file);
        if (isNew && ResourceInstance().Exists(file)) {
            load.Try(file, [&] { CollectNames(Xml::Parser(ResourceInstance().Read(file)).GetRoot(), names->second); });
        }
        // An empty text is no reference and passes, which is why callers don't test for it.
        Need(text.empty() || names->second.contains(name), what, text);
    }

    // Members are initialized in the order of declaration: game is loaded through gameLoad, so it
    // has to stay below it. The two databases use separate loaders, which keeps their problems and
    // sources apart.
    Loader gameLoad{Loader::Xml};
    std::unique_ptr<InfoDatabase> game = LoadGame(gameLoad);
    DisplayDatabase display{load};
    std::map<std::wstring, std::set<std::wstring>> namesIn; // by XML file
    std::set<std::wstring> sounds;
};

}

// The order of the calls only decides the order in which problems are listed. The result is a
// copy, as the checker and both databases are released on return.
std::vector<std::wstring> CheckDisplayDatabase() {
    Checker checker;
    checker.CheckObjects();
    checker.CheckStages();
    checker.CheckEffects();
    checker.CheckCharacters();
    checker.CheckTrade();
    checker.CheckGamePictures();
    return checker.problems;
}

}
