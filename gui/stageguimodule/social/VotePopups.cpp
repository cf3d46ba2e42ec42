#include "gui/stageguimodule/social/VotePopups.h"

#include "gui/clientlogic/Party.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr float VoteSeconds = 15;

VoteProgressPopup::VoteProgressPopup(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoVoteApplicationPrograssPopup",
          {{L"/OkButton", On::Click, [this] { Answer(true); }}, {L"/Nobutton", On::Click, [this] { Answer(false); }}}) {
    Hear(state.party.voteStarted, [this](const Party::Ballot& ballot) {
        GUIManager::Instance().HideMsgBox();
        timer = {VoteSeconds};
        ballot.isOwn ? ShowVoteWait() : Ask(ballot.question);
    });
    Hear(state.party.voteEnded, [this] { Hide(); });
    for (auto [key, yes] : {std::pair(L"MsgBoxOk", true), {L"MsgBoxCancel", false}})
        Hear(gui.commands[key], [this, yes](const auto&) {
            if (!Boxes().GetActiveMessageBoxCount()) Answer(yes);
        });
}

void VoteProgressPopup::Update(float seconds) {
    if (!IsVisible() || !timer.Update(seconds)) return;
    At(L"/TimePrograssBar").SetProgress(timer.GetRatio());
    At(L"/TimeText").SetText(std::to_wstring(int(timer.GetRemaining() + 1)));
    if (timer.GetRemaining() > 0) return;
    Answer(false);
    Hide();
}

void VoteProgressPopup::Ask(const std::wstring& question) {
    asking = true;
    SetText(question);
}

void VoteProgressPopup::Answer(bool yes) {
    if (!IsVisible() || !asking) return;
    state.party.Vote(yes);
    ShowVoteWait();
}

void VoteProgressPopup::ShowVoteWait() {
    asking = false;
    SetText(Locale::LocalizeText(L"$UI.Global.Vote.Vote_OtherPlayerVoteWaiting$"));
}

void VoteProgressPopup::SetText(const std::wstring& text) {
    constexpr float Top = 16, Gap = 10, BarHeight = 16, ButtonsHeight = 40, Bottom = 14;
    View words = At(L"/Textbox");
    words.SetText(text);
    float height = words.GetTextHeight(), barTop = Top + height + Gap;
    words.SetSize(words.GetSize().x, height);
    At(L"/TimePrograssBar").SetPosition(At(L"/TimePrograssBar").GetPosition().x, barTop + 2);
    At(L"/TimeText").SetPosition(At(L"/TimeText").GetPosition().x, barTop);
    for (auto button : {L"/OkButton", L"/Nobutton"}) At(button).SetVisible(asking);
    GetRoot().SetSize(GetRoot().GetSize().x, barTop + BarHeight + (asking ? ButtonsHeight : 0) + Bottom);
    Show();
}

VoteApplicationPopup::VoteApplicationPopup(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoVoteApplicationPopup",
          {{L"/LeftBotton", On::Click, [this] { Choose(); }}, {L"/RightBotton", On::Click, [this] { Hide(); }}}) {
    Hear(gui.commands[L"VoteKick"], [this](const auto&) {
        if (state.place.IsSquare()) return state.notices.Box(L"Vote_KickPlayer_Error_IsSquare");
        users.Unselect();
        Show();
    });
    Watch(state.party.changed);
    CloseOnEsc();
}

void VoteApplicationPopup::Refresh() {
    users.Show(state.party.members, &Party::Member::name, [](View row, const auto& user) { row.SetText(user.name); });
}

void VoteApplicationPopup::Choose() {
    auto name = users.GetSelected();
    if (!name) return;
    Hide();
    state.party.RequestVoteKick(*name);
}

}
