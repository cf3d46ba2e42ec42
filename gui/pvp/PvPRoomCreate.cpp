#include "gui/pvp/PvPRoomCreate.h"

#include "base/Log.h"
#include "base/Random.h"
#include "base/Trim.h"
#include "displaydata/ForbiddenWords.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

static std::wstring MakeRoomTitle() {
    std::wstring title = LocalizeText(L"$UI.PvP.RoomTitle.Format$");
    for (auto [marker, key] :
        {std::pair{L"[r]", L"$UI.PvP.RoomTitle.Prefix$"}, {L"[o]", L"$UI.PvP.RoomTitle.Postfix$"}}) {
        auto words = StringUtil::Split(LocalizeText(key), L',');
        std::wstring word = words[Random::GlobalNext(0, uint32_t(words.size()))];
        Trim(word);
        if (size_t place = title.find(marker); place != title.npos) title.replace(place, 3, word);
    }
    return title;
}

PvPRoomCreate::PvPRoomCreate(IPvPGUI::IEventListener& listener)
    : Dialog(L"PvPRoomCreate",
          {
              {L"", On::Accept, [this] { Create(); }},
              {L"/Create", On::Click, [this] { Create(); }},
              {L"/Cancel", On::Click, [this] { Hide(); }},
              {L"/Clear", On::Click, [this] { Reset(); }},
              {L"/Map/Left", On::Click, [this] { ChooseMap(&PvpStageTable::Previous); }},
              {L"/Map/Right", On::Click, [this] { ChooseMap(&PvpStageTable::Next); }},
              {L"/MapMode/Left", On::Click, [this] { ToggleMode(); }},
              {L"/MapMode/Right", On::Click, [this] { ToggleMode(); }},
              {L"/Private", On::Change, [this] { OnPrivateChanged(); }},
              {L"/Password", On::Change, [this] { ShowHint(); }},
          }),
      listener(listener) {}

void PvPRoomCreate::Open(const Room* ownRoom) {
    room = ownRoom;
    maps.SetPvpStage(listener.GetMyPlayerInfo().Licenses);
    for (const wchar_t* part : {L"/RoomTitle", L"/Private", L"/RandomTeam", L"/Limit", L"/Map", L"/MapMode"})
        At(part).SetEnabled(maps.GetCurrent());
    ShowModal();
    OnStageChanged();
    Reset();
    if (room) ShowRoomsOwnRules();
}

void PvPRoomCreate::Reset() {
    isPrivate.SetSelected(false);
    randomTeam.SetSelected(false);
    OnPrivateChanged();
    limit.ChooseIndex(limit.CountChoices() - 1);
    SetTitle(MakeRoomTitle());
}

void PvPRoomCreate::ShowRoomsOwnRules() {
    const PvpRoomInfo& info = room->info;
    randomTeam.SetSelected(info.IsRandomTeam);
    isPrivate.SetSelected(info.IsPrivateRoom);
    SetTitle(info.Title);
    maps.SetSelected(info.Map);
    OnStageChanged();
    limit.Choose(int(info.MaxNumberOfMembersPerTeam));
    if (!room->IsBattleGround()) return;
    killCount.SetText(std::to_wstring(info.BattleGroundInfo.GoalKillCount));
    timeLimit.SetText(std::to_wstring(std::max(0, int(info.BattleGroundInfo.LimitPlayTime))));
}

void PvPRoomCreate::SetTitle(const std::wstring& text) {
    title.SetText(text);
    title.Focus();
    title.SelectText();
}

void PvPRoomCreate::ChooseMap(void (PvpStageTable::*step)()) {
    (maps.*step)();
    OnStageChanged();
}

void PvPRoomCreate::ToggleMode() {
    ChooseMap(&PvpStageTable::ToggleMode);
    if (room && room->info.GameType == maps.GetCurrent()->gameType) ShowRoomsOwnRules();
}

void PvPRoomCreate::OnStageChanged() {
    const PvpStageTable::Entry* map = maps.GetCurrent();
    bool isAvailable = map && (!room || room->IsThisMapAvailableForChange(map->stage->License));
    At(L"/Map/Text").SetText(map ? LocalizeText(map->stage->Title) : L"");
    At(L"/MapImage").SetImage(map ? map->stage->MapImage : L"");
    At(L"/MapImage").SetTooltip(map ? LocalizeText(map->stage->Description) : L"");
    At(L"/MapMode/Text").SetText(GetModeLabel(map ? map->gameType : uint32_t(DeathMatch)));
    At(L"/DisableMask").SetVisible(map && !isAvailable);
    At(L"/Create").SetEnabled(isAvailable);
    At(L"/Clear").SetEnabled(isAvailable);
    At(L"/BattleGround").SetVisible(map && map->gameType == BattleGround);
    killCount.SetText(L"10");
    timeLimit.SetText(L"600");
    if (isAvailable) SetRoomLimit(*map->stage);
}

void PvPRoomCreate::SetRoomLimit(const MirvoBase::Info::PvpStageInfo& stage) {
    constexpr int MostOnRandomMap = 8;
    int least = std::max(1, stage.Min / 2), most = (stage.License.StageGroupHash ? stage.Max : MostOnRandomMap) / 2;
    if (most < least)
        Log(Level::Error, L"PvpRoomCreate::SetRoomLimit() - Invalid Min / Max [PvpStage:%d]",
            stage.License.StageGroupHash);
    most = std::max(least, most);
    limit.ClearChoices();
    for (int players = least; players <= most; ++players)
        limit.AddChoice(Format(L"%d vs %d", players, players), players);
    limit.Choose(most);
}

void PvPRoomCreate::OnPrivateChanged() {
    password.SetText({});
    password.SetVisible(isPrivate.IsSelected());
    if (isPrivate.IsSelected()) password.Focus();
    ShowHint();
}

bool PvPRoomCreate::KeepsPassword() const {
    return room && room->info.IsPrivateRoom && isPrivate.IsSelected() && password.GetText().empty();
}

void PvPRoomCreate::ShowHint() { At(L"/PasswordHint").SetVisible(KeepsPassword()); }

void PvPRoomCreate::Create() {
    using namespace MirvoBase;
    if (!At(L"/Create").IsEnabled()) return;
    PvpRoomInfo info{.Title = title.GetText(),
        .GameType = maps.GetCurrent()->gameType,
        .Map = maps.GetCurrent()->stage->License,
        .IsPrivateRoom = isPrivate.IsSelected(),
        .IsRandomTeam = randomTeam.IsSelected(),
        .MaxNumberOfMembersPerTeam = uint32_t(std::max(1, limit.GetChoice())),
        .MaxNumberOfSpectator = 20};
    uint32_t kills = StringUtil::ToUInt(killCount.GetText());
    float seconds = StringUtil::ToFloat(timeLimit.GetText());
    bool isBattleGround = info.GameType & BattleGround, hasLimit = seconds >= 1 && std::isfinite(seconds);
    if (isBattleGround) info.BattleGroundInfo = {uint8_t(kills), hasLimit ? seconds : -1};

    std::wstring key = password.GetText();
    if (!IsAllowedName(info.Title) || info.Title.find_first_not_of(Blanks) == info.Title.npos)
        Ask({.text = LocalizeText(L"$UI.PvP.Label.PvPRoomCreate_InvalidRoomTitle$")});
    else if (info.IsPrivateRoom && !KeepsPassword() &&
             (key.empty() || !IsAllowedCharacters(key, Digits | Latin | Ideographs)))
        Ask({.text = LocalizeText(L"$UI.PvP.Label.PvPRoomCreate_InvalidPassword$")});
    else if (isBattleGround && (kills > UINT8_MAX || (!kills && !hasLimit)))
        Ask({.text = LocalizeText(L"$UI.PvP.Label.PvPRoomCreate_InvalidBattleGroundInfo$")});
    else if (!room) listener.CreateRoom(info, key); // the answer closes the window
    else {
        listener.ChangeRoomInfo(info, key);
        Hide();
    }
}

}
