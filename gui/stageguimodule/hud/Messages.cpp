/*
 * Holds three ways to tell the player something: a stack of notices, one large text in the centre,
 * and a panel that stands for a few seconds. CommonMsg leads server texts through
 * state.notices.message into its own queue and draws that queue from the bottom up. StageCenterMsg
 * keeps a single label that each new text replaces. PCRoomExpOutput is shown by the same title
 * event that sets the centre text, and its Update hides it again.
 */
#include "gui/stageguimodule/hud/Messages.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

static const std::wstring Fonts = L"ui2/KeskFont/New/CommonFont.xml|";

CommonMsg::CommonMsg(StageGUIBase& gui) : Overlay(gui, L"MirvoStageSystemMessegeOutput") {
    back.SetVisible(true);
    BuildCommonTextList();
    Hear(state.notices.message, [this](int kind, const std::wstring& text) { SetMsg(kind, text); });
    Receive<FromServer::DisplayText>([this](const auto& m) { DisplayText(m.type, Locale::LocalizeText(m.message)); });
    Receive<FromServer::DisplayTextEvent>([this](const auto& m) {
        std::wstring text =
            Locale::LocalizeText(Format(L"$Stage.Script.%s.Text%03d$", state.place.info->Id.text, m.textId));
        // Trunc cuts 2.9 to 2 and makes -0 of -0.4, and the added zero turns that into a plain 0
        // before it is printed.
        DisplayText(m.type, StringUtil::Replace(text, L"%d", Format(L"%.0f", std::trunc(m.param) + 0.f)));
    });
}

// Two kinds also leave a line in the chat. Each kind then raises the message event, and the
// handler from the constructor calls SetMsg.
void CommonMsg::DisplayText(uint32_t kind, const std::wstring& text) {
    enum { SystemNotice = 0, MissionText = 3 };
    if (kind == MissionText) state.notices.Info(text, L"MissionChat");
    if (kind == SystemNotice) state.notices.Chat(Constants::SystemInfoChat, text);
    state.notices.message(int(kind), text);
}

// What the stage's file lists is set before the fight, and keeps the kind that it has there.
void CommonMsg::BuildCommonTextList() {
    for (const auto& entry : MirvoBase::DisplayDatabase::Instance().StageInfo.DisplayText)
        commonTexts.push_back(MakeItem(entry.Type, Locale::LocalizeText(entry.Text)));
}

CommonMsg::CommonItem CommonMsg::MakeItem(int kind, const std::wstring& text) const {
    constexpr const wchar_t* Names[] = {
        L"SystemNotice", L"ChatNotice", L"Chat", L"Mission", L"Quest", L"QuestSuccess", L"Debug"};
    // The label is as wide as the root and centred both ways, which is why DrawContent can give it
    // the middle of its strip. Kinds outside the list, negative ones included, take the default
    // font.
    return {kind, text,
        Label(Fonts + (size_t(kind) < std::size(Names) ? Names[kind] : L"CommonDefaultFont"), text,
            Graphics::AlignCenter | Graphics::AlignMiddle, int(GetRoot().GetSize().x))};
}

void CommonMsg::SetMsg(int kind, const std::wstring& text) {
    constexpr size_t MostLines = 10; // the others would be above the screen
    if (text.empty()) return;
    // The search goes by text alone. A hit is copied, so the prepared item keeps its unused fade
    // and can serve again, even twice at once.
    auto ready = std::ranges::find(commonTexts, text, &CommonItem::text);
    items.push_back(ready != commonTexts.end() ? *ready : MakeItem(kind, text));
    // With the eleventh line the oldest goes, even if it hasn't faded yet.
    if (items.size() > MostLines) items.pop_front();
}

void CommonMsg::Update(float seconds) {
    // Items enter in order and their fades are made the same way, so the finished ones are at the
    // front.
    for (CommonItem& item : items) item.fade.Update(seconds);
    while (!items.empty() && items.front().fade.IsOver()) items.pop_front();
}

void CommonMsg::DrawContent(Vector2 corner) {
    Vector2 foot = corner + GetAnchorPoint(Bottom, GetRoot().GetSize());
    // Backwards, so the newest stands at the foot and pushes the older ones up. If it is 20 high
    // and the next 30, the third ends 50 above the foot.
    for (CommonItem& item : items | std::views::reverse) {
        SpriteRect& strip = back.GetQuad(0);
        // The strip is wider than its text: a label of 100 gets 100 * 1.2 + 60 = 180.
        strip.size = {item.label.GetSize().x * 1.2f + 60, std::max(std::ceil(item.label.GetSize().y), 20.f)};
        strip.Align(Bottom, foot);
        // The strip takes its alpha as a byte, the label as a fraction.
        back.SetAlpha(uint8_t(item.fade.GetAlpha() * 255));
        back.Draw();
        item.label.SetAlpha(item.fade.GetAlpha());
        item.label.Draw({foot.x, foot.y - strip.size.y / 2});
        foot.y -= strip.size.y;
    }
}

StageCenterMsg::StageCenterMsg(StageGUIBase& gui) : Overlay(gui, L"MirvoStageLicenceOutput") {
    Hear(gui.eventRaised, [this](const auto& event) {
        constexpr int CentreText = 4;
        // Other types of event are passed over. DataPath serves as the key of the text, and
        // DisplayType chooses the font by number.
        if (event.Type == CentreText) SetMessage(event.DataPath, Format(L"StageCenterMsgType%d", event.DisplayType));
    });
    Hear(state.mission.title, [this](bool campfire) {
        // A square gets no title. A campfire has one fixed title, other places use the one from
        // their own info.
        if (!state.place.IsSquare())
            SetMessage(campfire ? L"$UI.Global.Label.Campfire_Title$" : state.place.info->Title, L"StageCenterMsg");
    });
}

void StageCenterMsg::SetMessage(const std::wstring& key, const std::wstring& font) {
    label = {Fonts + font, Locale::LocalizeText(key), Graphics::AlignCenter | Graphics::AlignMiddle,
        int(GetRoot().GetSize().x)};
    // A new fade starts the time again, so a text that follows quickly is shown for its full
    // length.
    fade = {4, 255};
}

void StageCenterMsg::DrawContent(Vector2 corner) {
    if (fade.IsOver()) return;
    label.SetAlpha(fade.GetAlpha());
    label.Draw(corner + GetAnchorPoint(Center, GetRoot().GetSize()));
}

PCRoomExpOutput::PCRoomExpOutput(StageGUIBase& gui) : StageDialog(gui, L"MainPCRoomExpOutput") {
    Hear(state.mission.title, [this](bool campfire) {
        // Both must hold: the title is that of a campfire, and the player has pcRoom set.
        if (!campfire || !state.player.pcRoom) return;
        // Set anew with each title, so a second one while the panel is up prolongs it.
        time = {5};
        Show();
    });
}

void PCRoomExpOutput::Update(float seconds) {
    time.Update(seconds);
    // The time runs on while the panel is hidden, so visibility is checked first and Hide is
    // called once per showing.
    if (IsVisible() && time.IsOver()) Hide();
}

}
