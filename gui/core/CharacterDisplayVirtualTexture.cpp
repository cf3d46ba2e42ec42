/*
 * Draws a 3D character into a texture for the GUI, with its own scene and camera. SetCharacter or
 * LoadRenderInfo creates the character; after that, animations, rotation and equipment can be
 * applied to it. Animations wait in animationQueue, and Update moves on to the next when the
 * current one's time is over. The last one loops until a new list is set.
 */
#include "gui/core/CharacterDisplayVirtualTexture.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "graphics/IGraphics.h"
#include "net/protocol/Constants.h"
#include "runtime/resource/Resource.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <numbers>
#include <set>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

CharacterDisplayVirtualTexture::CharacterDisplayVirtualTexture(
    Framework::System& system, const std::wstring& name, Math::Vector2 size)
    : VirtualTexture(MakeName(name), size * MirvoCEGUI::MirvoCEGUIInstance().GetScale()),
      scene(Display::IStage::Create(system)) {
    // The unscaled size will do, as both sides are scaled alike.
    scene->GetCamera().SetAspectRatio(size.x / size.y);
    SetCamera({0, 11, 0}, 0.25f, 0.4f);
}

void CharacterDisplayVirtualTexture::SetCharacter(int32_t type, float speed) {
    const auto* info = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(type));
    // Returns before anything is changed, so an unknown type leaves the former character in place.
    if (!info) return Log(Level::Data, L"Create Character Failed, can not found character info : %d", type);
    classType = type;
    character = scene->CreateObject(info->Character3DFIle);
    PlayAnimations({info->LobbyCharacterDefaultStandAnimationName}, speed);
    Log(Level::Info, L"CharacterDisplay VirtualTexture: SetCharacter [%s]->%s ( %d ) ", info->Character3DFIle,
        info->LobbyCharacterDefaultStandAnimationName, animationQueue.size());
}

void CharacterDisplayVirtualTexture::LoadRenderInfo(const std::wstring& file) {
    CharacterRenderData data;
    data.Fields(*Resource::ResourceInstance().OpenReader(file));
    const CharacterRenderData::Info& info = data.RenderingInfo;
    animations = std::move(data.AnimationTable);
    character = scene->CreateObject(info.CharacterPath);
    character->SetPosition(info.CharacterPosition);
    // Must be set before MoveCamera, which uses the height and zoom of the file.
    fileHeight = info.HeightCurrent;
    fileZoom = info.ZoomCurrent;
    MoveCamera(info.CameraPosition, info.CameraTaget);
    listPosition = 0;
    PlayAnimations({animations.contains(-1) ? animations[-1].Animaiton : L"Stand"});
    // Must come after PlayAnimations, which turns the character to rotation 0 and would overwrite
    // the file's direction.
    character->SetDirection(info.CharacterDirection);
}

void CharacterDisplayVirtualTexture::MoveCamera(Math::Vector3 focus, Math::Vector3 target) {
    SetCamera(focus, fileHeight, fileZoom);
    // A zero vector means that no target is given, and the view stays as SetCamera left it.
    if (Display::ICamera& camera = scene->GetCamera(); target != Math::Vector3())
        camera.Place(camera.GetPosition(), target);
}

void CharacterDisplayVirtualTexture::SetRotation(float degrees) {
    rotation = degrees;
    // The half turn makes 0 degrees look along -z: the direction is (0, 0, -1), and at 90 degrees
    // (-1, 0, 0).
    float radians = (degrees + 180) * std::numbers::pi_v<float> / 180;
    if (character) character->SetDirection({std::sin(radians), 0, std::cos(radians)});
}

void CharacterDisplayVirtualTexture::PlayAnimations(const std::vector<std::wstring>& names, float speed) {
    animationQueue.clear();
    for (const std::wstring& name : names) animationQueue.push_back({name});
    animationSpeed = speed;
    SetRotation(0);
    ChangeAnimation();
}

void CharacterDisplayVirtualTexture::PlayAnimationList(int key) {
    animationQueue.clear();
    if (key == -1) key = listPosition;
    // With entries -1, 0, 1 and 2, key 1 plays 1, 2 and then the idle entry -1. A missing key 5
    // starts at 0, the first after -1.
    auto first = animations.contains(key) ? animations.find(key) : animations.upper_bound(-1);
    for (auto entry = first; entry != animations.end(); ++entry)
        animationQueue.push_back({entry->second.Animaiton, entry->second.Delay, entry->second.Show != 0, entry->first});
    // Has no key, so listPosition keeps the last real entry, where a call with -1 resumes.
    if (const auto* idle = Find(animations, -1)) animationQueue.push_back({idle->Animaiton, 0, idle->Show != 0});
    animationSpeed = 1;
    ChangeAnimation();
}

void CharacterDisplayVirtualTexture::ChangeAnimation() {
    // With nothing left in the queue the current animation simply goes on, as it was started
    // looping.
    if (!character || animationQueue.empty()) return;
    Step step = animationQueue.front();
    animationQueue.pop_front();
    listPosition = step.key.value_or(listPosition);
    // A step with a set time repeats until that time is over; one without plays once for its own
    // length, unless it is the last.
    const bool loops = animationQueue.empty() || step.seconds > 0;
    character->PlayAnimationEx(step.animation, loops, animationSpeed);
    Log(Level::Info, L"CharacterDisplay VirtualTexture: AnimationChanged[%s]( Speed : %f / Looping : %s) ",
        step.animation, animationSpeed, loops ? L"True" : L"False");
    character->SetVisible(step.shown);
    animationTime = 0;
    animationEnd = step.seconds > 0 ? step.seconds : character->GetAnimationLength();
}

void CharacterDisplayVirtualTexture::Update(float seconds) {
    animationTime += seconds;
    if (animationTime > animationEnd) ChangeAnimation();
    // turnSpeed is in radians per second, while rotation is in degrees.
    if (turnSpeed != 0) SetRotation(rotation + turnSpeed * seconds * 180 / std::numbers::pi_v<float>);
    scene->Update(seconds);
}

void CharacterDisplayVirtualTexture::Equip(const std::vector<uint32_t>& items) {
    using namespace Constants;
    if (!character) return;
    std::map<int, const Database::Info::ItemInfo*> worn; // by position
    std::set<int> covered;
    for (uint32_t id : items) {
        const auto* item = Database::DatabaseInstance().itemInfoManager.Retrieve(id);
        if (!item) {
            Log(Level::Data, L"Cannot Find ItemInfo( %d )to set character 3d display in lobby", id);
            continue;
        }
        // The first item for a position wins; a later one for the same position isn't worn, but
        // still covers its parts.
        worn.try_emplace(item->EquipParts, item);
        covered.insert(item->OnePiece.begin(), item->OnePiece.end());
        if (item->EquipParts >= CashWeapon && item->EquipParts <= CashSupport)
            covered.insert(item->EquipParts - CashWeapon);
    }
    // Goes through a copy, so that the loop doesn't visit the parts it adds. A covered cash part
    // hides the normal part beneath it too.
    for (int part : std::set(covered))
        if (part >= CashWeapon && part <= CashSupport) covered.insert(part - CashWeapon);

    character->ClearParts();
    for (int part : covered) character->SetPart(GetDefaultPartName(classType, part), false);
    for (auto [part, item] : worn) {
        character->SetPart(GetDefaultPartName(classType, part), false);
        // Default parts give way to any worn or covering item, but a covered item's own mesh isn't
        // shown: under a cash weapon the normal weapon stays hidden.
        if (!covered.contains(part)) character->SetPart(item->MeshName, true);
    }
}

}
