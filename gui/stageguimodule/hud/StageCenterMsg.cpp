/*
 * Puts one fading message in the middle of the layout, fed by raised events and by the mission's
 * title signal. SetMessage replaces what is showing and restarts the fade, so the latest message
 * wins.
 */
#include "gui/stageguimodule/hud/StageCenterMsg.h"

#include "gui/clientlogic/Mission.h"
#include "gui/drawing/Sprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

StageCenterMsg::StageCenterMsg(StageGUIBase& gui) : Overlay(gui, L"MirvoStageLicenceOutput") {
    Hear(gui.eventRaised, [this](const auto& event) {
        constexpr int CentreText = 4;
        // The event also picks its font: a DisplayType of 2 gives StageCenterMsgType2.
        if (event.Type == CentreText) SetMessage(event.DataPath, Format(L"StageCenterMsgType%d", event.DisplayType));
    });
    Hear(state.mission.title, [this](bool campfire) {
        if (!state.place.IsSquare())
            SetMessage(campfire ? L"$UI.Global.Label.Campfire_Title$" : state.place.info->Title, L"StageCenterMsg");
    });
}

void StageCenterMsg::SetMessage(const std::wstring& key, const std::wstring& font) {
    label = MakeLabel(font, Locale::LocalizeText(key));
    fade = {4, 255};
}

void StageCenterMsg::DrawContent(Vector2 corner) {
    if (fade.IsOver()) return;
    label.SetAlpha(fade.GetAlpha());
    label.Draw(corner + GetAnchorPoint(Center, GetRoot().GetSize()));
}

}
