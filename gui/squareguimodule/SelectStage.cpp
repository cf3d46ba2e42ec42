/*
 * Lets the player pick a stage by its button and leave for it, alone or with the party. The
 * constructor ties each button to its stages, and Refresh sets locks, tabs and party rows from the
 * current licenses. ShowStageSelect checks the store and the party room, picks the mode and locks
 * input, which Hide undoes. A click goes through StageSelect to the dungeon list or the stage
 * menu, whose choices come from MakeChoices. Update keeps the pointer on the button last focused
 * or clicked.
 */
#include "gui/squareguimodule/SelectStage.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/Party.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"
#include "gui/squareguimodule/Departure.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::DatabaseInstance, Locale::LocalizeText;

// Levels count from zero through the whole group: level 23 lies in episode 2, at place 3, and is
// displayed as 3 and 4.
constexpr int StagesPerEpisode = 10;

// Shifts the pointer from the middle of a button; both values are optional and start at zero.
struct SelectFlashPosInfo {
    static constexpr auto TypeName = L"SelectFlashPosInfo";
    float xPos = 0, yPos = 0;

    void Fields(auto& f) {
        f.Optional(L"xPos", xPos);
        f.Optional(L"yPos", yPos);
    }
};

SelectStage::SelectStage(StageGUIBase& gui)
    : StageDialog(gui, L"MirvoStageSelectBase",
          {
              {L"/CloseButton", On::Click, [this] { Hide(); }},
              {L"/PasswordJoinButton", On::Click, [this] { JoinWithPassword(); }},
          }),
      menu(gui, MakeChoices()), dungeons(gui, MakeChoices()),
      createRoom(gui, L"SecretRoomCreateWindow", L"/Create.Button"),
      joinRoom(gui, L"SecretRoomJoinWindow", L"/Connect.Button") {
    auto [x, y] = Resource::ResourceInstance().TryRecord<SelectFlashPosInfo>(
        L"ui2/SelectFlashPosInfo.xml", L"SelectFlashPosInfo");
    pointerOffset = {x, y};
    InitStageButtons();
    InitGroupTabs();
    Hear(gui.commands[L"SelectStage"], [this](const auto&) { ShowStageSelect(); });
    // Locks and tabs depend on licenses, and the party rows on the members, so both signals are
    // watched.
    Watch(state.player.licenseAcquired);
    Watch(state.party.changed);
}

void SelectStage::InitStageButtons() {
    for (const auto& [hash, group] : DatabaseInstance().stageGroupManager.StageGroups)
        for (uint16_t level = 0; level < group.StageHashes.size(); ++level) {
            const auto* stage = display.ObjectInfos.StageInfos.Find(group.StageHashes[level]);
            // A stage without display data or a button name can't be picked here.
            if (!stage || stage->UIStageID.empty()) continue;
            StageButton& button = buttons[stage->UIStageID];
            // Several stages can share one button, for example in different groups. The first sets
            // up the window; later ones just join the list, so that a click is bound once.
            button.stages.push_back({hash, level});
            if (button.stages.size() > 1) continue;
            View window = At(stage->UIStageID);
            window.Bind(On::Click, [this, path = stage->UIStageID] { StageSelect(path); });
            if (!window) continue;
            // The overlay goes into the button's parent, the path up to the last slash, and covers
            // the same area. It takes over the tooltip, and UpdateLicenses shows it only while the
            // stage is locked.
            button.toolTip = At(stage->UIStageID.substr(0, stage->UIStageID.rfind(L'/'))).Add(L"Image/Picture");
            button.toolTip.SetProperty(L"Area", window.GetProperty(L"Area"));
            button.toolTip.SetProperty(L"MousePassThroughEnabled", L"false");
            button.toolTip.SetTooltip(window.GetProperty(L"TooltipText"));
            window.SetTooltip(L"");
        }
}

void SelectStage::InitGroupTabs() {
    for (const auto& [index, tab] : display.SelectStageGroupInfoList) {
        View icon = At(display.GroupTabID).GetTabButton(int(index)).Add(L"Image/Picture");
        icon.SetImage(tab.TabButtonEnableIcon);
        icon.SetPosition(8, 7);
        icon.SetSize(16, 16);
        // The group is copied, since the click comes after the loop is over. Hiding first releases
        // the input lock before the credits are asked for.
        At(tab.EndingButtonName).Bind(On::Click, [this, group = tab.StageGroupHash] {
            Hide();
            gui.ProcessCommand(Format(L"EndingCredits %d", group));
        });
    }
}

// Each of them closes the selection. A party room starts only while its master is choosing.
StageChoices SelectStage::MakeChoices() {
    auto closing = [this](auto depart) {
        return [this, depart](const StageLocation& stage) {
            depart(gui, stage);
            Hide();
        };
    };
    // The key arrives later, so the stage is copied into the answer. Without a valid key no room
    // is created, but the selection closes all the same.
    auto createPrivate = [this](const StageLocation& stage) {
        createRoom.Open([this, stage](const auto& key) {
            if (key) CreatePrivateStage(gui, stage, *key);
            Hide();
        });
    };
    return {closing(QuickJoinStage), closing(ChangeStage), createPrivate};
}

// Refusals come before the input lock is taken, so that none of them leaves the player locked.
void SelectStage::ShowStageSelect() {
    if (IsVisible()) return;
    if (!GetRoot()) return state.notices.Box(L"SelectStage_InitFail");
    if (state.doing.shopping || state.store.IsOwn()) return state.notices.Box(L"Shop_GameStart_JoinedStore");
    mode = state.mission.ended ? menu.Change : menu.Join;
    if (IPartyGUI& room = GetParty(); state.place.IsSquare() && room.IsJoined()) {
        // Only a joined room in a square gets here. The room is asked whether it can start before
        // it is told to prepare, and a refusal at this point adds no message of its own.
        if (!room.CanStartGame(true)) return;
        if (!room.PrepareStart(true)) return state.notices.Box(L"ShowStageSelectPopup_Error_ImpossibleStartGame");
        mode = menu.Start;
    }
    inputLock = gui.LockInput();
    SetFocusForLastStage();
    Show();
}

void SelectStage::Hide() {
    // Besides saving work, this keeps a call on a closed selection from touching the party room
    // below.
    if (!IsVisible()) return;
    for (StageDialog* popup : std::initializer_list<StageDialog*>{&menu, &dungeons, &createRoom, &joinRoom})
        popup->Hide();
    pointer.Stop();
    // Gives back the input taken in ShowStageSelect.
    inputLock.reset();
    StageDialog::Hide();
    // Any way of closing brings the room window back and withdraws the preparation, so a departure
    // has to be made before Hide.
    if (IPartyGUI& room = GetParty(); room.IsJoined()) {
        room.ShowRoomWindow(true);
        room.PrepareStart(false);
    }
}

bool SelectStage::IsOpen(const StageLocation& stage) const {
    // A group without a license gives an empty value, which compares as less than any level, even
    // 0.
    return state.player.GetLicenseLevel(stage.StageGroupHash) >= stage.Level;
}

// The first open stage in the button's list wins, in the order InitStageButtons added them.
std::optional<StageLocation> SelectStage::FindPossibleStage(const StageButton& button) const {
    for (const StageLocation& stage : button.stages)
        if (IsOpen(stage)) return stage;
    return {};
}

void SelectStage::Refresh() {
    UpdateLicenses();
    UpdateTabs();
    UpdatePartyList();
}

void SelectStage::UpdateLicenses() {
    for (const auto& [path, button] : buttons) {
        auto open = FindPossibleStage(button);
        // With nothing open, the first stage still supplies the parts to disable. There is one, as
        // a button enters the map together with its first stage.
        const auto& stage = *FindStageDisplay(open.value_or(button.stages.front()));
        for (const std::wstring& part : stage.EnableUIList) At(part).SetEnabled(bool(open));
        if (!stage.UIStageExplain.empty()) At(stage.UIStageExplain).SetEnabled(bool(open));
        At(path).SetEnabled(bool(open));
        At(path).Find(L"/Number").SetVisible(bool(open));
        At(path).Find(L"/Lock").SetVisible(!open);
        button.toolTip.SetVisible(!open);
    }
}

// Groups and episodes without an open stage have no tab.
void SelectStage::UpdateTabs() {
    for (const auto& [index, tab] : display.SelectStageGroupInfoList) {
        auto license = state.player.GetLicenseLevel(tab.StageGroupHash);
        At(display.GroupTabID).GetTabButton(int(index)).SetVisible(bool(license));
        View episodes = At(tab.EpisodeTabID);
        // A license of 10 shows episodes 0 and 1, because 10 >= 1 * 10, but not episode 2. Without
        // a license even episode 0 stays hidden.
        for (int episode = 0; episode < episodes.CountChoices(); ++episode)
            episodes.GetTabButton(episode).SetVisible(license >= episode * StagesPerEpisode);
        // The level must go beyond the condition; reaching it is not enough.
        At(tab.EndingButtonName).SetVisible(license > tab.EndingButtonShowCondition);
    }
}

void SelectStage::UpdatePartyList() {
    // The player is put in front of the other members, so the list has a row even without a party.
    std::vector<Party::Member> shown(state.party.members.begin(), state.party.members.end());
    shown.insert(shown.begin(),
        {.name = state.player.name, .level = state.player.level, .licenses = state.player.stageLicenses});
    party.Show(shown, &Party::Member::name, [this](View row, const Party::Member& member) {
        std::wstring group;
        int reached = 0;
        // Later tabs overwrite earlier ones, so the row tells of the last group the member has a
        // license for. Without any, it keeps the first tab's name and level 0.
        for (const auto& [index, tab] : display.SelectStageGroupInfoList) {
            auto license = std::ranges::find(member.licenses, tab.StageGroupHash, &StageLocation::StageGroupHash);
            const auto* stages = Database::DatabaseInstance().stageGroupManager.Retrieve(tab.StageGroupHash);
            // A license may exceed the group, so it is cut to the last stage: level 12 in a group
            // of 10 counts as 9, displayed as episode 1, stage 10.
            if (stages && license != member.licenses.end())
                reached = std::min<int>(license->Level, int(stages->StageHashes.size()) - 1);
            if (license != member.licenses.end() || group.empty()) group = tab.StageGroupName;
        }
        row.At(L"/Name").SetText(member.name);
        row.At(L"/Level").SetText(Format(L"Lv.%d", member.level));
        row.At(L"/Group").SetText(LocalizeText(group));
        row.At(L"/License")
            .SetText(LabelText(L"SelectStage_PartyPlayer_License",
                {{L"Runtime.EpisodeLevel", std::to_wstring(reached / StagesPerEpisode + 1)},
                    {L"Runtime.StageLevel", std::to_wstring(reached % StagesPerEpisode + 1)}}));
    });
}

// The stage that is being played, or the one after a cleared one; in a square the farthest that is open.
void SelectStage::SetFocusForLastStage() {
    // Every licensed group gets its own episode chosen, so switching tabs later lands in the right
    // place. The last such group stays in front unless the current stage takes over below.
    for (const auto& [index, tab] : display.SelectStageGroupInfoList) {
        const auto* group = DatabaseInstance().stageGroupManager.Retrieve(tab.StageGroupHash);
        auto license = state.player.GetLicenseLevel(tab.StageGroupHash);
        if (!group) Log(Level::Data, L"can not found StageGroup info from Database %d", tab.StageGroupHash);
        else if (license && !group->StageHashes.empty())
            Focus({tab.StageGroupHash, std::min(*license, uint16_t(group->StageHashes.size() - 1))});
    }
    StageLocation current = state.place.location;
    if (state.mission.success && state.mission.HasNextStage()) ++current.Level;
    // The next stage may still be locked; then the focus from the loop stands.
    if (!state.place.IsSquare() && IsOpen(current)) Focus(current);
}

void SelectStage::Focus(const StageLocation& stage) {
    int index = display.FindIdByStageGroupHash(stage.StageGroupHash), episode = stage.Level / StagesPerEpisode;
    const auto* group = display.ObjectInfos.StageGroups.Find(stage.StageGroupHash);
    // Side stages find their tab by difficulty and their episode by its number, counted from one:
    // episode 3 becomes index 2, and 0 stays at 0.
    if (group && group->GameType == Constants::SideStages)
        index = group->Difficulty, episode = std::max(group->Episode - 1, 0);
    if (const auto* tab = Find(display.SelectStageGroupInfoList, uint32_t(index))) {
        At(display.GroupTabID).ChooseIndex(index);
        At(tab->EpisodeTabID).ChooseIndex(episode);
    }
    const auto* info = FindStageDisplay(stage);
    if (info && !info->UIStageID.empty()) pointedAt = At(info->UIStageID);
}

void SelectStage::Update(float) {
    if (!IsVisible()) return;
    // Another tab may hide the button; the pointer stops then and plays again once the button is
    // back.
    if (!pointedAt.IsOnScreen()) return pointer.Stop();
    if (!pointerWindow.IsVisible()) pointer.Play();
    // Both areas share one origin, so the window's corner is taken off: a button at 300, 40 wide,
    // in a window at 100 gives 300 + 20 - 100 = 220, plus the offset.
    Math::Rect button = pointedAt.GetArea(), window = GetRoot().GetArea();
    pointerWindow.SetPosition(button.left + button.Width() / 2 - window.left + pointerOffset.x,
        button.top + button.Height() / 2 - window.top + pointerOffset.y);
    pointer.Update();
}

// Stages that share their lives can only be begun at the first.
std::vector<StageLocation> SelectStage::ListDungeonStages(const MirvoBase::Info::DungeonInfo& dungeon) const {
    std::vector<StageLocation> open;
    for (uint32_t hash : dungeon.StageGroupHashList) {
        const auto* group = DatabaseInstance().stageGroupManager.Retrieve(hash);
        if (!group) Log(Level::Data, L"can not found StageGroup info from Database %d", hash);
        size_t count = !group ? 0 : group->SharedLife ? 1 : group->StageHashes.size();
        // Stops at the first closed stage: a license of 4 in a group of ten without shared lives
        // gives levels 0 to 4. An unknown group counts zero and adds nothing.
        for (uint16_t level = 0; level < count && IsOpen({hash, level}); ++level) open.push_back({hash, level});
    }
    return open;
}

void SelectStage::StageSelect(const std::wstring& button) {
    auto stage = FindPossibleStage(buttons.at(button));
    if (!stage) return;
    state.notices.sound(L"MapSelect");
    pointedAt = At(button);
    // A dungeon takes precedence over the single stage. If it is unknown or has no open stage, the
    // click falls through to the stage menu.
    if (const std::wstring& id = FindStageDisplay(*stage)->DungeonID; !id.empty()) {
        const auto* dungeon = Find(display.DungeonInfos, id);
        if (!dungeon) Log(Level::Data, L"can not found dungeon info from mirvobase %s", id);
        else if (auto open = ListDungeonStages(*dungeon); !open.empty()) return dungeons.Open(*dungeon, open);
    }
    menu.Open(*stage, pointedAt, mode);
}

bool SelectStage::MayJoinWithPassword() {
    bool alone = state.party.members.empty() && !GetParty().IsJoined();
    if (!alone) state.notices.Box(L"JoinPrivateStage_Error_Party");
    return alone;
}

void SelectStage::JoinWithPassword() {
    if (!MayJoinWithPassword()) return;
    joinRoom.Open([this](const auto& key) {
        Hide();
        // The party is checked a second time, because the player may have joined one while typing
        // the key.
        if (key && MayJoinWithPassword()) gui.listener.GoTo({Destination::OpenStage, *key});
    });
}

}
