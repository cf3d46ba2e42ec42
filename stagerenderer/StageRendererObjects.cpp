/*
 * Creates, removes and looks up the objects that the scene keeps by serial. Each Create method has
 * Spawn make the entry and its figure, fills in what its kind needs, and only then announces the
 * object to the wrappers. Removal runs the other way: DestroyObject plays a parting effect, then
 * Erase clears references, tells the wrappers and drops the entry last. The queries accept unknown
 * serials and answer with a neutral value.
 */
#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "stagerenderer/StageRenderer.h"
#include "stagerenderer/wrapper/WrapperManager.h"

// The renderer's objects: how they come and go, and where they are.
namespace Kesk::Vorxen::Mirvo::StageRenderer {

using MirvoBase::DisplayDatabase;
using Wrapper::IWrapper;

// No display entry means that nothing was switched off, so null counts as having the effects.
static bool HasSimpleEffects(const auto* displayInfo) { return !displayInfo || !displayInfo->DisableSimpleEffect; }

static bool HasSimpleEffects(const NonPlayerInfo& info) {
    return HasSimpleEffects(DisplayDatabase::Instance().ObjectInfos.NonPlayerInfos.Find(info.Name.hash));
}

// The caller fills in what belongs to the kind, then tells the wrappers.
Object& StageRenderer::Spawn(uint32_t serial, Constants::ObjectType type, Vector3 position, Vector3 direction,
    const std::wstring& model, Vector3 scale) {
    // A serial in use is replaced, not updated. Without this, the lookup below would return the
    // old entry, and fields that the new kind doesn't set would keep their old values.
    if (Object* old = scene->Find(serial)) Erase(*old);
    Object& object = scene->objects[serial];
    object.type = type;
    object.serial = serial;
    object.position = position;
    object.direction = direction;
    object.display = scene->stage->CreateObject(model);
    object.display->SetPosition(position);
    object.display->SetDirection(direction);
    object.display->SetScale(scale);
    return object;
}

// The wrappers must see the object while its entry and figure still exist, so the entry goes last.
// The caller's reference is dangling afterwards.
void StageRenderer::Erase(Object& object) {
    // Copied because the serial is still needed while everything tied to the object is taken
    // apart.
    uint32_t serial = object.serial;
    for (auto& [each, other] : scene->objects)
        if (other.target == serial) other.target = 0;
    wrappers->Remove(object);
    if (serial == localPlayer) localPlayer = 0;
    // Equipment still waiting would otherwise be meant for whatever object gets this serial next.
    std::erase_if(pendingEquipment, [&](const EquipmentJob& job) { return job.serial == serial; });
    scene->objects.erase(serial);
}

void StageRenderer::CreatePlayer(uint32_t serial, Constants::ClassType type, uint16_t team, const std::wstring& name,
    Vector3 position, Vector3 direction, const std::vector<ItemSlot>& equipment, bool equipNow) {
    // Both checks come before Spawn, which would already have erased an object with the same
    // serial.
    if (type < Constants::Duz || type >= Constants::ClassCount) {
        Log(Level::Data, L"Not Exsist Character Class %d", type);
        throw Exception(L"Not Exsist Character Class");
    }
    const auto& classes = Database::DatabaseInstance().generalInfoManager.GeneralInfos.CharacterInfos;
    // A class can be valid as a constant and still have no row in the loaded table, which is
    // indexed by it further down.
    if (size_t(type) >= classes.size())
        throw Fail(L"GeneralInfos cannot found character info %s", Constants::GetClassStr(type));

    Object& player = Spawn(serial, Constants::Player, position, direction, classes[type].Resource);
    player.name = name;
    player.team = team;
    player.classType = type;
    player.radius = classes[type].Radius;
    player.Perform(Hash(DefaultAnimation));
    // A bit in the second byte of the settings is enough: 0x0100 asks for markers, 0x00FF doesn't.
    if (displaySettings & 0xFF00) MarkIfOpponent(player);
    // Team, class and radius are set by now, so the wrappers meet a complete player. Equipment
    // comes after they know him.
    wrappers->Add(player);
    if (!equipNow) QueueEquipment(player, equipment);
    else
        for (const ItemSlot& slot : equipment) PutOn(serial, slot);
    PlayEffect(serial, L"Join");
    lastCreatedPlayer = serial;
}

// A spectator has no side, so everybody is marked. Otherwise the local player gets no marker, and
// the others get one only if their team differs from his. Without a local player there is nothing
// to compare, and only a log line is written.
void StageRenderer::MarkIfOpponent(Object& player) {
    if (scene->spectatorMode) return SetPartySelect(player, true);
    if (player.serial == localSerial) return;
    const Object* own = scene->FindSomebody(localPlayer);
    if (!own)
        return Log(Level::Data, L"StageRenderer::CreatePlayer() - LocalPlayer is NULL!![Player: %s/Team%d]",
            player.name, player.team);
    Log(Level::Info, L"StageRenderer::CreatePlayer() - LocalPlayer Team [LocalPlayer: %s/Team%d] /[Player: %s/Team%d] ",
        own->name, own->team, player.name, player.team);
    SetPartySelect(player, own->team != player.team);
}

void StageRenderer::SetPartySelect(Object& player, bool on) {
    static const wchar_t* const markers[] = {
        L"", L"Display/Effect/PartySelect/PartySelect.xml", L"Display/Effect/PartySelect/PartySelect_1.xml"};
    // The team number picks the file: team 1 takes the first, team 2 the second. Switched off, or
    // with team 3 and above, entry 0 is used. The assignment replaces the marker held before.
    player.teamMarker = scene->PlayOn(markers[on && player.team < std::size(markers) ? player.team : 0], player);
}

void StageRenderer::ShowTeamMarkers(bool show) {
    if (!scene->spectatorMode) return;
    for (auto& [serial, object] : scene->objects) SetPartySelect(object, show);
}

// The object keeps a pointer to the info, as projectiles, items and misc objects do with theirs,
// so the info must outlive it.
void StageRenderer::CreateNonPlayer(uint32_t serial, const NonPlayerInfo& info, Vector3 position, Vector3 direction) {
    Object& npc = Spawn(serial, Constants::NonPlayer, position, direction, info.AnimationPath, info.Scale);
    npc.npcInfo = &info;
    npc.radius = info.Radius;
    // A hash of 0 stands for no start action.
    npc.Perform(info.StartAction.hash ? info.StartAction.hash : Hash(DefaultAnimation));
    if (HasSimpleEffects(info)) PlayEffect(serial, L"MonsterPop");
    wrappers->Add(npc);
}

void StageRenderer::CreateProjectile(uint32_t serial, const ProjectileInfo& info, Vector3 position, Vector3 direction,
    Vector3 launchVelocity, uint32_t target) {
    Object& shot = Spawn(serial, Constants::Projectile, position, direction, info.AnimationPath, info.Scale);
    shot.projectileInfo = &info;
    shot.radius = info.Radius;
    shot.launchVelocity = launchVelocity;
    // A target must exist at launch. If it goes later, Erase sets this back to 0, so the serial
    // can't come to mean another object.
    shot.target = HasObject(target) ? target : 0;
    if (const auto* look = DisplayDatabase::Instance().ObjectInfos.ProjectileInfos.Find(info.Name.hash))
        shot.flyHeight = look->FlyHeight;
    // Spawn placed the figure at the plain position. Only the picture is raised: with a fly height
    // of 50 and y at 0 it is drawn at 50, while the object's position stays at 0.
    shot.display->SetPosition(position + Vector3{0, shot.flyHeight, 0});
    wrappers->Add(shot);
}

void StageRenderer::CreateItem(uint32_t serial, const ItemInfo& info, Vector3 position, Vector3 direction) {
    Object& item = Spawn(serial, Constants::Item, position, direction, info.AnimationPath, info.Scale);
    item.itemInfo = &info;
    wrappers->Add(item);
}

void StageRenderer::CreateMisc(uint32_t serial, const MiscInfo& info, Vector3 position, Vector3 direction) {
    Object& thing = Spawn(serial, Constants::Misc, position, direction, info.AnimationPath, info.Scale);
    thing.miscInfo = &info;
    wrappers->Add(thing);
}

// The given type only chooses the model. The object is stored as a tombstone in either case, which
// Pick and GetObjectPointPosition take into account.
void StageRenderer::CreateTombstone(uint32_t serial, Constants::ObjectType type, Vector3 position, Vector3 direction) {
    const wchar_t* model = type == Constants::Tombstone ? L"Animation/NewTombStone/tombstone.xml" : L"";
    wrappers->Add(Spawn(serial, Constants::Tombstone, position, direction, model));
}

// The effects come before Erase because PlayEffect finds the object by its serial. An unknown
// serial is ignored.
void StageRenderer::DestroyObject(uint32_t serial) {
    Object* object = scene->Find(serial);
    if (!object) return;
    if (object->IsPlayer()) PlayEffect(serial, L"Leave");
    if (object->npcInfo && HasSimpleEffects(*object->npcInfo)) PlayEffect(serial, L"MonsterDie");
    // An item without a glow entry still gets its effect, as null passes the check.
    if (object->itemInfo && HasSimpleEffects(DisplayDatabase::Instance().GlowInfos.Find(object->itemInfo->Id.hash)))
        PlayEffect(serial, L"GetItem");
    Erase(*object);
}

const Object* StageRenderer::FindObject(uint32_t serial) const { return scene->Find(serial); }

bool StageRenderer::HasReversedControls(uint32_t serial) const {
    const Object* object = FindObject(serial);
    return object && object->states.Has(StateInfo::REVERSECMD);
}

Vector3 StageRenderer::GetObjectPosition(uint32_t serial) const {
    const Object* object = FindObject(serial);
    return object ? object->position : Vector3();
}

// An unknown object faces along negative z rather than nowhere, so callers get a direction of
// length 1.
Vector3 StageRenderer::GetObjectDirection(uint32_t serial) const {
    const Object* object = FindObject(serial);
    return object ? object->direction : Vector3{0, 0, -1};
}

// The test uses the object's own radius, so a point can be open to a small object and closed to a
// large one. An unknown object can walk nowhere.
bool StageRenderer::IsWalkable(uint32_t serial, Vector3 point) const {
    const Object* object = FindObject(serial);
    return object && scene->IsWalkable(point, object->radius);
}

Vector3 StageRenderer::ProjectToScreen(Vector3 point) const { return scene->stage->ProjectToScreen(point); }

Vector3 StageRenderer::GetObjectPointPosition(uint32_t serial, std::wstring_view point, Vector3 offset) const {
    const Object* object = FindObject(serial);
    // Tombstones are turned away before their figure is asked for a point, and get the same zero
    // vector as unknown serials.
    if (!object || object->type == Constants::Tombstone) return {};
    return scene->stage->GetPointPosition(*object->display, point, offset);
}

uint32_t StageRenderer::Pick(Vector2 onScreen, Constants::ObjectType type) const {
    // The local player's own figure doesn't cover one that he has walked up to.
    const Object* own = type == Constants::Player ? nullptr : FindObject(localPlayer);
    // The stage names a single figure. If that one is of another type the result is 0, and what
    // lies behind it isn't tried.
    const Display::ICharacter* picked = scene->stage->PickObject(onScreen, own ? own->display.Get() : nullptr);
    // The figure is traced back to its serial by comparing displays. Tombstones answer as Misc, so
    // a search for Misc finds them and one for Tombstone finds nothing.
    for (const auto& [serial, object] : scene->objects)
        if (object.display == picked && (object.type == Constants::Tombstone ? Constants::Misc : object.type) == type)
            return serial;
    return 0;
}

void StageRenderer::SetQuestMark(uint32_t serial, uint8_t mark) {
    wrappers->About(serial, &IWrapper::SetQuestMark, mark);
}

void StageRenderer::SelectFamiliar(uint32_t serial, bool selected) {
    wrappers->About(serial, &IWrapper::SelectFamiliar, selected);
}

void StageRenderer::PlayEffect(uint32_t serial, const std::wstring& name) {
    if (const Object* object = FindObject(serial)) scene->PlayAt(Scene::GetSimpleEffect(name), *object);
}

Held<Display::IEffect> StageRenderer::CreateEffect(const std::wstring& file, Vector3 position, Vector3 direction) {
    return scene->PlayAt(file, position, direction);
}

// Null comes back for an unknown serial, so the caller must be ready for it.
Held<Display::IEffect> StageRenderer::CreateEffectOn(const std::wstring& file, uint32_t serial) {
    const Object* object = FindObject(serial);
    return object ? scene->PlayOn(file, *object) : nullptr;
}

}
