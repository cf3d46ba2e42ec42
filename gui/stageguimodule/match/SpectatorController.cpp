/*
 * Steers a spectator's camera in two modes, told apart by the match's spectatorTarget: a serial
 * means that this player is followed, 0 that the camera is free. SetTarget enters the first mode
 * and MoveCamera the second. Both keep the match's cameraPosition up to date, which the minimap
 * reads too. Players are listed as they are added, so that the previous or next one can be found,
 * and a newcomer is followed at once if the camera has no target.
 */
#include "gui/stageguimodule/match/SpectatorController.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "net/protocol/Formulas.h"
#include "net/protocol/stage/Objects.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector3;

constexpr float Margin = 100; // that the free camera keeps from the stage's edges
constexpr float Speed = 120;

SpectatorController::SpectatorController(StageGUIBase& gui) : Feature(gui.state), scene(gui.scene) {
    if (auto* map = state.place.info->MoveMapData) bounds = map->GetSize();
    state.match.cameraPosition = state.place.info->CameraPosition;
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (object.AsPlayer()) AddTargetPlayer(object.serial);
    });
    Receive<FromServer::CreatePlayer>([this](const auto& m) {
        if (!std::ranges::count(players, m.playerserial)) return;
        state.objects.figureWanted(m.playerserial); // a new one, which the camera doesn't follow yet
        const uint32_t target = state.match.spectatorTarget;
        // A new figure of the target has to be pinned to the camera again; for another player it
        // is enough to renew the marks.
        m.playerserial == target ? SetTarget(target) : MarkOpponents(target);
    });
    Hear(state.match.spectatorChanged, [this](uint32_t serial) { state.party.Watch(serial); });
    Hear(state.objects.removed, [this](const ObjectData& object) { RemoveTargetPlayer(object.serial); });
    Hear(gui.clicked, [this](const WorldClick& click) {
        if (click.player && click.button == Event::LeftButton) SetTarget(click.player);
    });
    Hear(gui.commands[L"SpectatorMove"],
        [this](const auto& digit) { heading = GetDirection(StringUtil::ToInt(digit)); });
    Hear(gui.commands[L"SpectatorStop"], [this](const auto&) { heading.reset(); });
    Hear(gui.commands[L"SpectatorView"], [this](const auto&) { scene.ShowTeamMarkers(teamMarkers = !teamMarkers); });
    Hear(gui.commands[L"SpectatorCamera"], [this](const std::wstring& point) {
        auto numbers = StringUtil::Split(point, L' ');
        MoveCamera({StringUtil::ToFloat(numbers.front()), 0, StringUtil::ToFloat(numbers.back())});
    });
    Log(Level::Info, L"SpectatorController Created");
}

SpectatorController::~SpectatorController() { Log(Level::Info, L"SpectatorController Destroyed"); }

void SpectatorController::Update(float seconds) {
    // A held key wins over a target, and MoveCamera then drops that target. The step grows with
    // the frame time: a heading of length 1 goes 6 units in 0.05 seconds.
    if (heading) MoveCamera(state.match.cameraPosition + *heading * (Speed * seconds));
    else if (state.match.spectatorTarget)
        state.match.cameraPosition = scene.GetObjectPosition(state.match.spectatorTarget);
}

void SpectatorController::AddTargetPlayer(uint32_t serial) {
    players.push_back(serial);
    if (!state.match.spectatorTarget) return SetTarget(serial);
    state.party.Watch(state.match.spectatorTarget); // the newcomer may be a team mate
    MarkOpponents(state.match.spectatorTarget);
}

void SpectatorController::RemoveTargetPlayer(uint32_t serial) {
    // The replacement is chosen before the player is erased, because GetNext starts from his place
    // in the list. If the first of three leaves, the camera goes to the third.
    if (serial == state.match.spectatorTarget) SetTarget(GetNext(-1)); // the same one, if nobody else is left
    std::erase(players, serial);
}

uint32_t SpectatorController::GetNext(int direction) const {
    int count = int(players.size()),
        now = int(std::ranges::find(players, state.match.spectatorTarget) - players.begin());
    if (now < count) return players[(now + direction + count) % count];
    return !count ? 0 : direction < 0 ? players.front() : players.back();
}

void SpectatorController::SetTarget(uint32_t serial) {
    const PlayerData* player = state.objects.FindPlayer(serial);
    // A serial without a player or without a figure frees the camera where it stands. That is also
    // how 0 works as a choice.
    if (!player || !scene.HasObject(serial)) return MoveCamera(state.match.cameraPosition);
    MarkOpponents(serial);
    scene.SetCameraTargetAndPin(serial);
    state.match.cameraPosition = scene.GetCameraPosition();
    state.match.SetSpectatorTarget(serial);
}

void SpectatorController::MarkOpponents(uint32_t of) {
    const PlayerData* player = state.objects.FindPlayer(of);
    if (player) scene.SetTargetSpectator(of, player->dead, player->team, !player->dead && !player->GetHp());
    else scene.SetTargetSpectator(0, true, 0, false);
}

void SpectatorController::MoveCamera(Vector3 to) {
    // A followed player may have led the camera into the margin, so the way back from there is open.
    Vector3 from = state.match.cameraPosition;
    // A move is accepted if it goes no deeper into the margin than the camera already is. On a
    // stage 1000 wide, from x 950 a step to 940 is taken and one to 960 refused; a jump from the
    // middle to x 20 is refused too. A refusal keeps x and z but still takes the new height.
    state.match.cameraPosition = GetOverstep(to) <= GetOverstep(from) ? to : Vector3{from.x, to.y, from.z};
    if (state.match.spectatorTarget) MarkOpponents(0);
    scene.FreeCamera(state.match.cameraPosition);
    state.match.SetSpectatorTarget(0);
}

float SpectatorController::GetOverstep(Vector3 position) const {
    // For a bound of 1000 this gives 50 at both 50 and 950, and 0 between 100 and 900. The second
    // bound is the stage's extent along z.
    auto over = [](float value, float bound) { return std::max({0.f, Margin - value, value - (bound - Margin)}); };
    return over(position.x, bounds.x) + over(position.z, bounds.y);
}

}
