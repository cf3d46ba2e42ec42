/*
 * Runs text commands given as a name and a value. The two mode switches take only 0 or 1 and
 * answer with a text, as does the camera reload; the other commands act at once and return an
 * empty string. A name that no branch claims goes on to Notify with its value. The test commands
 * act on the player created last, which need not be the local one.
 */
#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/config/Config.h"
#include "runtime/input/IInputSystem.h"
#include "stagerenderer/StageRenderer.h"
#include "stagerenderer/wrapper/WrapperManager.h"

// The renderer's commands for developers.
namespace Kesk::Vorxen::Mirvo::StageRenderer {

static void ReloadObjectInfos() try {
    MirvoBase::DisplayDatabase::Instance().ObjectInfos.ReloadAll(Setting(L"database", L"forceXmlData", 1) == 1);
} catch (const Exception& error) { Log(Level::Error, L"%s", error.What()); }

Display::IStage& StageRenderer::GetScene() const { return *scene->stage; }

std::wstring StageRenderer::Command(const std::wstring& name, const std::wstring& value) {
    constexpr auto CameraKeys = L"KeyInput_Mirvo_Camera.xml";
    bool on = value == L"1";
    // Checked before anything changes, so a value such as "2" leaves both modes as they were.
    if ((name == L"cameramove" || name == L"logicposition") && !on && value != L"0") return L"unknown parameter";
    if (name == L"cameramove") {
        if (on) scene->system.input->LoadLayout(CameraKeys);
        else scene->system.input->UnloadLayout(CameraKeys);
        return on ? L"Camera move mode on" : L"Camera move mode off";
    }
    if (name == L"logicposition") {
        useLogicPosition = on;
        // The three wrappers run opposite to the flag: "1" disables them and "0" enables them
        // again.
        for (auto wrapper : {L"ActionVelocity", L"Gravity", L"PositionRevision"}) wrappers->SetEnable(wrapper, !on);
        return on ? L"Using Logic position on" : L"Using Logic position off";
    }
    if (name == L"c") {
        Notify(L"ReloadCamera", value);
        return L"Reload Camera";
    }

    if (name == L"TestLayer") TestLayer(value);
    else if (name == L"b") ReloadObjectInfos();
    else if (name == L"g") {
        if (const auto* bundle = Database::DatabaseInstance().stateBundleInfoManager.Retrieve(L"WeakenLv1"))
            ChangeState(1000, *bundle, StringUtil::ToInt(value));
    } else if (name == L"p") {
        MirvoBase::DisplayDatabase::Instance().StageInfo.CameraInitialize.Perspective = StringUtil::ToInt(value);
        scene->PlaceCamera(scene->stage->GetCamera().GetTarget());
    } else if (name != L"ShowInfo" && name != L"uc") Notify(name, value);
    return {};
}

void StageRenderer::TestLayer(const std::wstring& what) {
    // Left and right lie on the x axis, up and down on the z axis. With y at 0 the figure turns on
    // the ground plane.
    static const std::map<std::wstring, Vector3> turns{
        {L"TurnLeft", {-1, 0, 0}}, {L"TurnRight", {1, 0, 0}}, {L"TurnUp", {0, 0, 1}}, {L"TurnDown", {0, 0, -1}}};
    // Kept as a serial and looked up each time, so once that player is gone the command does
    // nothing.
    Object* player = scene->Find(lastCreatedPlayer);
    if (!player) return;
    // Both actions share one place and direction. Jump is the Stand action with 10 instead of 0 as
    // its last argument.
    auto act = [&](const wchar_t* action, float up) { ChangeAction(0, Hash(action), {200, 0, 750}, {0, 0, -1}, up); };
    if (const Vector3* direction = Find(turns, what)) player->direction = *direction;
    else if (what == L"Action1") act(L"Stand", 0);
    else if (what == L"Action2") act(L"Run", 0);
    else if (what == L"Jump") act(L"Stand", 10);
    else if (what == L"Pin") ResetCamera(0);
    else if (what == L"Unpin") cameraTarget.reset();
}

}
