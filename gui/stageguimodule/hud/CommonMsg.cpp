/*
 * Keeps a short queue of notices and draws them from the top down, each on its own strip. Texts
 * from the server pass through DisplayText, which raises state.notices.message, and the handler of
 * that event puts them into the queue, as it does with notices raised elsewhere. Update ages the
 * queue and removes what has faded, and DrawContent lays out the rest anew each time.
 */
#include "gui/stageguimodule/hud/CommonMsg.h"

#include "displaydata/DisplayDatabase.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Math::Vector2;

CommonMsg::CommonMsg(StageGUIBase& gui) : Overlay(gui, L"MirvoStageSystemMessegeOutput") {
    back.SetVisible(true);
    BuildCommonTextList();
    Hear(state.notices.message, [this](int kind, const std::wstring& text) { SetMsg(kind, text); });
    Receive<FromServer::DisplayText>([this](const auto& m) { DisplayText(m.type, Locale::LocalizeText(m.message)); });
    Receive<FromServer::DisplayTextEvent>([this](const auto& m) {
        std::wstring text =
            Locale::LocalizeText(Format(L"$Stage.Script.%s.Text%03d$", state.place.info->Id.text, m.textId));
        // The parameter loses its fraction, so 2.9 becomes 2. Adding zero turns the -0 that trunc
        // makes of -0.4 into 0, which would otherwise be printed as "-0".
        DisplayText(m.type, StringUtil::Replace(text, L"%d", Format(L"%.0f", std::trunc(m.param) + 0.f)));
    });
}

// Doesn't queue the text itself. Raising the message does that through SetMsg, so calling both
// would show it twice.
void CommonMsg::DisplayText(uint32_t kind, const std::wstring& text) {
    if (kind == FromServer::DisplayText::Mission) state.notices.Info(text, L"MissionChat");
    if (kind == FromServer::DisplayText::SystemNotice) state.notices.Chat(Constants::SystemInfoChat, text);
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
    return {kind, text, MakeLabel(size_t(kind) < std::size(Names) ? Names[kind] : L"CommonDefaultFont", text)};
}

void CommonMsg::SetMsg(int kind, const std::wstring& text) {
    if (text.empty()) return;
    // A text that is already prepared is copied with its label and kind, and the kind passed in is
    // then ignored. The fade in commonTexts is not advanced, so each copy starts fresh.
    auto ready = std::ranges::find(commonTexts, text, &CommonItem::text);
    items.push_back(ready != commonTexts.end() ? *ready : MakeItem(kind, text));
    if (items.size() > 8) items.pop_front(); // more would hide the hero
}

void CommonMsg::Update(float seconds) {
    // All fades are made alike and the oldest item is in front, so it is enough to look for
    // finished ones there.
    for (CommonItem& item : items) item.fade.Update(seconds);
    while (!items.empty() && items.front().fade.IsOver()) items.pop_front();
}

float CommonMsg::GetHeight() const {
    float height = 0;
    for (const CommonItem& item : items) height += item.GetHeight();
    return height;
}

// Few end beside the hero's status. Many reach further down, never up to the clock or to the health of who must stay
// alive.
void CommonMsg::DrawContent(Vector2 corner) {
    const float gauge = gui.GetRoot().Find(L"/MainNpcGauge").IsOnScreen() ? 32 : 0;
    // Two lines of 20 start at 80 - 40 = 40 and end at 80. Five would start at -20, so they are
    // held at 0, or at 32 under the gauge.
    Vector2 top = corner + Vector2{GetRoot().GetSize().x / 2, std::max(80 - GetHeight(), gauge)};
    for (CommonItem& item : items) {
        // One quad serves all the items, so it has to be drawn before the next item changes it.
        SpriteRect& strip = back.GetQuad(0);
        strip.size = {item.label.GetSize().x * 1.2f + 60, item.GetHeight()};
        strip.Align(Top, top);
        back.SetAlpha(uint8_t(item.fade.GetAlpha() * 255));
        back.Draw();
        item.label.SetAlpha(item.fade.GetAlpha());
        item.label.Draw({top.x, top.y + strip.size.y / 2});
        top.y += strip.size.y;
    }
}

}
