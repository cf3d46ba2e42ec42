/*
 * Draws the minimap and swaps it for a smaller window when minimized. LoadStage works out the
 * scale, the sight and the fogs, on which the later steps depend. Update turns the stage's objects
 * into markers, drops those out of sight and advances fogs, pings and calls; Render draws what
 * Update has left, from the background up to a spectator's camera frame. In the other direction, a
 * spectator's click becomes a stage position and is sent as a camera command.
 */
#include "gui/stageguimodule/minimap/CMinimapDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/Party.h"
#include "net/protocol/stage/Party.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2, Math::Vector3;

constexpr Vector2 Area{MinimapFog::Width, MinimapFog::Height};

static SpriteGroup LoadSprite(const std::wstring& table, const std::wstring& name) {
    const SpriteInfo* picture = FindOrDefault(GetUiTable<SpriteInfos>(L"ui2/Stage/Minimap/" + table + L".xml"), name);
    if (!picture && table == L"minimapobject")
        Log(Level::Trace, L"GUI:Minimap Object Sprite Load Error, 스프라이트를 찾지 못하였습니다.");
    return picture ? SpriteGroup(*picture) : SpriteGroup();
}

CMinimapDlg::CMinimapDlg(StageGUIBase& gui)
    : StageDialog(gui, L"MainMiniMap",
          {
              {L"/Minimize", On::Click, [this] { SetMinimized(true); }},
              {L"/Draw", On::Click, [this](const Event& event) { OnMapClicked(event.position); }},
          }),
      minimized(L"MainMiniMap2", {{L"/Maxmize", On::Click, [this] { SetMinimized(false); }}}, gui.GetRoot()),
      pingSound(gui.system.audio->CreateSound(L"UISound.MiniMapPing")) {
    Hear(gui.commands[L"ShowMinimap"], [this](const auto&) { SetMinimized(false); });
    Hear(gui.commands[L"HideMinimap"], [this](const auto&) { SetMinimized(true); });
    Hear(gui.commands[L"LoadStage"], [this](const auto&) { LoadStage(); });
    Receive<FromServer::AddMinimapPing>([this](const auto& m) { AddPing(m.pingid, m.type, m.position); });
    Receive<FromServer::RemoveMinimapPing>([this](const auto& m) { pings.Remove(uint32_t(m.pingid)); });
    Hear(state.chat.called, [this](const ChatRules::Call& call) { SetVoiceChat(call.serial, call.minimapAnimation); });
    Hear(gui.draw[StageGUIBase::Hud], [this] { Render(); });
    LoadStage();
    Show();
}

void CMinimapDlg::LoadStage() {
    constexpr float Sight = 200;
    const auto& stage = *state.place.info;
    if (auto* map = stage.MoveMapData) stageSize = map->GetSize();
    // At least 1 each way, because these sizes are divisors here and in StageToMap.
    stageSize = {std::max(stageSize.x, 1.f), std::max(stageSize.y, 1.f)};
    // The smaller of the two scales lets the whole stage fit without distortion, centred in the
    // area. Were the area 200 by 200, a stage of 1000 by 500 would become an image of 200 by 100
    // with its corner at (0,50).
    imageSize = stageSize * std::min(Area.x / stageSize.x, Area.y / stageSize.y);
    imageCorner = GetAnchorPoint(Center, Area - imageSize);
    // The sight of 200 stage units in pixels, by the scale of the stage's longer side and at most
    // 1000. In the same example it is 40.
    sightRadius =
        int(std::min(Sight * (stageSize.x > stageSize.y ? Area.x / stageSize.x : Area.y / stageSize.y), 1000.f));

    const std::wstring& square = state.session.hero.square;
    std::wstring title = Locale::LocalizeText(state.place.IsSquare() && !square.empty() ? square : stage.Title);
    for (View window : {GetRoot(), minimized.GetRoot()}) window.At(L"/MiniMapText").SetText(title);

    const auto& look = MirvoBase::DisplayDatabase::Instance().StageInfo;
    // Loading a stage again starts with new fogs. A spectator gets none.
    fogs.clear();
    const bool fog = !state.place.spectator;
    if (fog && look.MinimapVisionFog == 1) fogs.emplace_back(*gui.system.graphics, MinimapFog::Vision);
    if (fog && look.MinimapMovingFog == 1) fogs.emplace_back(*gui.system.graphics, MinimapFog::Moving);
    background = LoadSprite(L"Map/MapInfo", look.MinimapBackgroundImagePath);
    background.GetQuad(0).size = Area;
}

void CMinimapDlg::SetMinimized(bool on) {
    on ? Hide() : Show();
    on ? minimized.Show() : minimized.Hide();
}

Vector2 CMinimapDlg::StageToMap(Vector3 position) const {
    // Stage z grows up the map but screen y grows downwards, hence the 1 minus. With the image of
    // 200 by 100 at (0,50), the position x 250, z 125 on a stage of 1000 by 500 lands at (50,125).
    Vector2 share{position.x / stageSize.x, 1 - position.z / stageSize.y};
    // Positions outside the stage fall on the image's corner. The test is written as a negation so
    // that NaN, which fails every comparison, ends up here too.
    if (!(share.x >= 0 && share.x <= 1 && share.y >= 0 && share.y <= 1)) return imageCorner;
    return imageCorner + Vector2{std::trunc(share.x * imageSize.x), std::trunc(share.y * imageSize.y)};
}

Vector2 CMinimapDlg::GetCorner() const {
    Math::Rect area = At(L"/Draw").GetArea();
    return {area.left, area.top};
}

void CMinimapDlg::OnMapClicked(Vector2 onScreen) {
    if (!state.place.spectator) return;
    // The reverse of StageToMap: the point is taken relative to the image, and y is turned round
    // again. A click beside the image is clamped to the nearest edge of the stage.
    Vector2 point = onScreen - GetCorner() - imageCorner;
    gui.ProcessCommand(Format(L"SpectatorCamera %f %f", std::clamp(point.x / imageSize.x, 0.f, 1.f) * stageSize.x,
        std::clamp(1 - point.y / imageSize.y, 0.f, 1.f) * stageSize.y));
}

void CMinimapDlg::AddPing(uint32_t serial, uint32_t type, Vector3 position) {
    // Types past the last known one are dropped before the cast to the enum.
    if (type > MinimapPingList::Mark) return;
    // A ping in pixels already carries map coordinates in x and z; the others are converted from
    // the stage.
    pings.Add(serial, MinimapPingList::Type(type),
        type == MinimapPingList::InPixels ? Vector2{position.x, position.z} : StageToMap(position));
    // Pings that arrive while the sound plays don't start it again.
    if (pingSound && !pingSound->IsPlaying()) pingSound->Play();
}

void CMinimapDlg::SetVoiceChat(uint32_t serial, int index) {
    // An index of -1 asks for no animation. Otherwise a new call replaces the one that still runs
    // for the same serial.
    if (index == -1) return;
    const StringInfo* file = Kesk::Find(UiAnimationTables::Instance().minimapVoiceChat, index);
    if (!file) return Log(Level::Info, L"GUI: warning can not found animation file path");
    (calls[serial] = ScreenAnimationList(file->WString)).SetPlay(true);
}

// Decides whether and how an object is marked, and whether it spots others for the player. An
// empty result means no marker.
std::optional<CMinimapDlg::Marker> CMinimapDlg::GetMarker(const ObjectData& object) const {
    constexpr uint32_t BossGauge = 2;
    auto& looks = MirvoBase::DisplayDatabase::Instance().ObjectInfos;
    auto mark = [&](MarkerType type, bool spots) {
        bool dead = state.place.IsPvp() && object.AsPlayer() && object.AsPlayer()->dead;
        return Marker{object.serial, type, StageToMap(gui.scene.GetObjectPosition(object.serial)), spots, dead};
    };
    auto isOurs = [&](const CharacterData& other) {
        // In a square everybody counts as ours. Elsewhere it is the player's own team, and for a
        // spectator nobody.
        return state.place.IsSquare() || (!state.place.spectator && other.team == state.player.team);
    };
    // Tested before the other players, since the local player would otherwise pass as one of them.
    if (state.objects.IsLocal(object.serial)) return mark(Self, true);
    if (const PlayerData* player = object.AsPlayer()) {
        if (player->pvpMode && !state.objects.IsSeen(*player)) return {};
        // Being ours isn't enough in a square, where it holds for all, so there a party member
        // alone is a companion. A party member of another team is a companion too but doesn't
        // spot.
        bool companion = state.party.Find(object.serial) || (isOurs(*player) && !state.place.IsSquare());
        return mark(companion ? Companion : Player, isOurs(*player));
    }
    if (const NpcData* npc = object.AsNpc()) {
        auto* look = looks.NonPlayerInfos.Find(npc->hash);
        if (isOurs(*npc)) return mark(Friend, true);
        return mark(look && look->GaugeType == BossGauge ? Boss : Monster, false);
    }
    auto* look = object.type == Constants::Misc ? looks.MiscInfos.Find(object.hash) : nullptr;
    if (look && look->EnableMinimap) return mark(OwnBuilding, true);
    return {};
}

void CMinimapDlg::Update(float seconds) {
    markers.clear();
    std::vector<Vector2> spotters;
    for (const ObjectData& object : state.objects.All())
        if (auto marker = GetMarker(object)) {
            // A player who is shopping gets no marker but still spots for the others.
            if (!object.AsPlayer() || !object.AsPlayer()->shopping) markers.push_back(*marker);
            if (marker->spots) spotters.push_back(marker->point);
        }
    // A marker stays if a spotter is within the sight radius, compared in squares to save the
    // root. With a radius of 40, an offset of (30,20) is seen, as 1300 <= 1600, and (30,30) with
    // 1800 is not. Spotters see themselves, so ours stay.
    std::erase_if(markers, [&](const Marker& marker) {
        auto sees = [&](Vector2 from) {
            return Math::Dot(from - marker.point, from - marker.point) <= float(sightRadius * sightRadius);
        };
        // Players are exempt for a spectator, who has no team to spot them.
        bool watched = state.place.spectator && state.objects.FindPlayer(marker.serial);
        return !watched && std::ranges::none_of(spotters, sees);
    });
    // Higher types come first and are drawn first, so lower ones lie on top. The stable sort keeps
    // the objects' order among equals.
    std::ranges::stable_sort(markers, std::greater(), &Marker::type);

    for (MinimapFog& fog : fogs) fog.Update(seconds, spotters, sightRadius);
    pings.Update(seconds);
    for (auto& [serial, call] : calls) call.Update(seconds);
    // Calls run out here even if their player has no marker at the moment.
    std::erase_if(calls, [](auto& call) { return !call.second.IsPlaying(); });
}

void CMinimapDlg::Render() {
    if (!IsVisible()) return;
    Vector2 corner = GetCorner();
    background.GetQuad(0).position = corner;
    background.Draw();
    for (MinimapFog& fog : fogs) fog.Render(corner);
    DrawMarkers(corner);
    pings.Render(corner);
    if (state.place.spectator) DrawCameraFrame(corner);
}

void CMinimapDlg::DrawMarkers(Vector2 corner) {
    // Loads the picture of a type at its first use and moves it to the point. Markers of one type
    // share that picture, so it must be drawn before the next one is placed.
    auto place = [&](MarkerType type, Vector2 point) -> SpriteGroup& {
        if (!sprites.contains(type)) sprites[type] = LoadSprite(L"minimapobject", std::to_wstring(type));
        sprites[type].GetQuad(0).Align(Center, corner + point);
        return sprites[type];
    };
    for (const Marker& marker : markers) {
        SpriteGroup& sprite = place(marker.type, marker.point);
        Vector3 facing = gui.scene.GetObjectDirection(marker.serial);
        // The angle is 0 when facing along z and a quarter turn when facing along x.
        marker.type == Self ? sprite.DrawRotated(std::atan2(facing.x, facing.z)) : sprite.Draw();
        if (marker.dead) place(DeathMark, marker.point).Draw();
        if (auto call = calls.find(marker.serial); call != calls.end()) {
            call->second.SetOffset(corner + marker.point);
            call->second.Draw();
        }
    }
}

void CMinimapDlg::DrawCameraFrame(Vector2 corner) const {
    SpriteGroup camera = LoadSprite(L"CameraRectObjectInfo", L"CameraRectObject");
    SpriteRect& frame = camera.GetQuad(0);
    frame.Align(Center, StageToMap(state.match.cameraPosition));
    Vector2 room = Area - frame.size;
    // The frame is kept inside the area before the map's corner is added, because the limits are
    // relative to the map. A frame 20 wide centred at x 5 would start at -5 and is moved to 0. It
    // must not be larger than the area, or the clamp has no valid range.
    frame.position =
        corner + Vector2{std::clamp(frame.position.x, 0.f, room.x), std::clamp(frame.position.y, 0.f, room.y)};
    camera.Draw();
}

}
