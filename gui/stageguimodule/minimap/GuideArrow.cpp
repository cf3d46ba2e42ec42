/*
 * Keeps at most one goal, set and cleared by server messages or text commands, and points to it
 * with an animated arrow and a sound. Update runs the goal's interval, and when that is over Point
 * judges the way anew. Drawing is separate: the Balloons pass shows whatever arrow Point left.
 */
#include "gui/stageguimodule/minimap/GuideArrow.h"

#include "gui/clientlogic/LocalPlayerData.h"
#include "net/protocol/stage/Party.h"
#include "stagerenderer/StageRenderer.h"

#include <numbers>
#include <sstream>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

GuideArrow::GuideArrow(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Receive<FromServer::AddMinimapPing>([this](const auto& m) { Start(m.pingid, m.type, m.position); });
    Receive<FromServer::RemoveMinimapPing>([this](const auto& m) { Stop(uint32_t(m.pingid)); });
    Hear(gui.commands[L"ShowGuide"], [this](const std::wstring& text) {
        uint32_t id, type;
        // Text such as "7 2 100 250" gives id, type, x and z. There is no height in it, and Point
        // measures only x and z.
        if (Math::Vector3 at; std::wistringstream(text) >> id >> type >> at.x >> at.z) Start(id, type, at);
    });
    Hear(gui.commands[L"RemoveGuide"], [this](const std::wstring& id) { Stop(uint32_t(StringUtil::ToInt(id))); });
    Hear(gui.draw[StageGUIBase::Balloons], [this] {
        if (!arrow) return;
        uint32_t me = state.player.serial;
        arrow->SetOffset((this->gui.ToScreen(me, L"root") + this->gui.ToScreen(me, L"Head")) * 0.5f);
        arrow->Draw();
    });
}

void GuideArrow::Start(uint32_t id, uint32_t pingType, Math::Vector3 position) {
    using enum FromServer::AddMinimapPing::Kind;
    if (pingType == Arrow || pingType == ArrowOnce) goal = {id, position, pingType == ArrowOnce};
}

void GuideArrow::Stop(uint32_t id) {
    // The removal of a goal that has since been replaced carries another id, so it leaves the
    // current one alone.
    if (goal && goal->id == id) goal.reset(), arrow.reset(), sound = {};
}

int GuideArrow::GetDirection(Math::Vector3 way) {
    // With x = 1, z = 0 the angle is a quarter turn, so 2; with x = -1 it is -2, which the mask
    // turns into 6.
    float eighths = std::atan2(way.x, way.z) * 4 / std::numbers::pi_v<float>;
    return int(std::lround(eighths) & 7);
}

void GuideArrow::Update(float seconds) {
    if (!goal || !state.player.IsCreated()) return;
    goal->interval.Update(seconds);
    if (goal->interval.IsOver()) Point();
    if (arrow) arrow->Update(seconds);
}

void GuideArrow::Point() {
    constexpr float Near = 90;
    goal->interval = {4.51f};
    arrow.reset();
    sound = {};
    Math::Vector3 way = goal->position - gui.scene.GetObjectPosition(state.player.serial);
    float distance = std::hypot(way.x, way.z);
    // A one-shot goal gets its arrow once; the next call finds pointed set and leaves it off. For
    // the others a distance under 90 hides the arrow, but the goal stays, so it returns when the
    // player walks away.
    if (goal->oneShot ? std::exchange(goal->pointed, true) || distance == 0 : distance < Near) return;

    sound = gui.system.audio->CreateSound(L"UISound.Go_Arrow");
    if (sound) sound->Play();
    if (auto* file =
            Find(GetUiTable<StringIndexTable>(L"ui2/Animations/MovingArrow/ArrowTable.xml"), GetDirection(way)))
        arrow.emplace(GetUiTable<UiTableRecord>(file->WString)).SetLoop(true);
}

}
