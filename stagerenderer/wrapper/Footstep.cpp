/*
 * Gives characters a step sound when their action changes, and moves it along with the figure. The
 * sound's name is found in walkInfo by floor, runner and gait: a rare Wolf that runs on floor 2
 * needs the key 2.Wolf.Rare.Run. The floor is read only in ChangeAction, so a runner who crosses
 * to another floor keeps his sound until the next call.
 */
#include "stagerenderer/wrapper/Footstep.h"

#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

static std::wstring GetRunner(const Object& character) {
    static const std::map<int32_t, std::wstring> ranks{{3, L".Rare"}, {5, L".StageBoss"}, {6, L".EpisodeBoss"}};
    if (!character.npcInfo) return Constants::GetClassStr(character.classType);
    return character.npcInfo->TemplateName.text + FindOrEmpty(ranks, character.npcInfo->NpcType);
}

Footstep::Footstep(Scene& scene) : Tracked(scene) {
    Resource::ResourceInstance().TryRecords(L"Display/WalkInfo.xml", [&](Stream& f) { f(L"WalkInfo", walkInfo); });
}

void Footstep::ChangeAction(Object& character, uint32_t action) {
    constexpr uint32_t KeepingTheSound[] = {Hash(L"RunStart"), Hash(L"RunEnd"), Hash(L"GhostRun")};
    bool run = action == Hash(L"Run"), dash = action == Hash(L"Dash");
    // These return before the entry is touched, so a running sound goes on through them.
    if (std::ranges::count(KeepingTheSound, action) || (dash && !character.IsPlayer())) return;

    Steps& steps = Of(character);
    const auto* cell = scene.GetCell(character.position.x, character.position.z);
    int32_t floor = cell ? cell->FloorType : 0;
    // A repeated Run on the same floor doesn't restart the sound. As runningOn is set only when a
    // sound was made, a failed one is tried again.
    if (run && steps.runningOn == floor) return;
    steps = {};
    if (!run && !dash) return;

    const auto& name = FindOrEmpty(walkInfo, Format(L"%d.%s.%s", floor, GetRunner(character), run ? L"Run" : L"Dash"));
    if (name.empty()) return;
    steps.sound = scene.PlaySound(name, run, &character.display->GetPosition());
    if (run && steps.sound) steps.runningOn = floor;
    else if (run) Log(Level::Warning, L"Audio Create Failed Character Step Sound : %s", name);
}

void Footstep::Step(Object& object, Steps& steps, float) {
    if (steps.sound) steps.sound->SetPosition(object.display->GetPosition());
}

}
