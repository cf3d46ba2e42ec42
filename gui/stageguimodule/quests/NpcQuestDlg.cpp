/*
 * Lists the quests of the figure that was clicked and hands a chosen one to the details window. A
 * left click within reach goes through ShowNpcQuestList, which keeps the figure's serial and hash;
 * Refresh then rebuilds the rows from that hash whenever the quests or the filter change. Update
 * measures the distance to the kept serial and closes the windows once the player has gone too
 * far.
 */
#include "gui/stageguimodule/quests/NpcQuestDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/stageguimodule/quests/QuestGlobal.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

constexpr float TalkingDistance = 100;
constexpr float SeenDepth = 0.5f; // figures that touch in the picture stand far behind each other
enum Filter { All = 99, UnderWay = 0, Ready = 4, Failed };

// States 0 to 2 are looked up in the table, so state 1 passes under Ready; a state beyond the
// table counts as Ready too.
static bool Passes(int filter, uint8_t state) {
    constexpr Filter ByState[] = {UnderWay, Ready, Failed};
    return filter == All || filter == (state < std::size(ByState) ? ByState[state] : Ready);
}

CNpcQuestDlg::CNpcQuestDlg(StageGUIBase& gui, CDetailQuestDlg& details)
    : StageDialog(gui, L"NpcQuestListWindow", {{L"/List.ComboBox", On::Change, [this] { Invalidate(); }}}),
      details(details), rows(At(L"/QuestList.ItemListBox"), L"TListBox/NpcQuestListInfoItem",
                            {{L"", On::DoubleClick, [&details](uint32_t quest) {
                                  details.OpenQuestDetail(quest, CDetailQuestDlg::FromNpc);
                              }}}) {
    View filters = At(L"/List.ComboBox");
    // The labels count from 1 in this order, and GetQuestStateText uses the same ones as state +
    // 2, so the order must stay.
    for (int number = 0; int filter : {All, UnderWay, Ready, Failed})
        filters.AddChoice(LabelText(Format(L"CNpcQuestDlg_ComboText%d", ++number)), filter);
    filters.Choose(All);

    Hear(gui.clicked, [this](const WorldClick& click) {
        const NpcData* npc = state.objects.FindNpc(click.npc);
        if (npc && click.button == Event::LeftButton && state.quests.HasNpc(npc->hash)) ShowNpcQuestList(*npc);
    });
    Hear(state.quests.completed, [this](const auto& quest) { Completed(quest); });
    Watch(state.quests.changed);
}

// Depth counts half: 150 apart in z alone measures 75 and is near, while 110 sideways is too far.
bool CNpcQuestDlg::IsNear(uint32_t serial) const {
    Math::Vector3 way = gui.scene.GetObjectPosition(serial) - gui.scene.GetObjectPosition(state.player.serial);
    way.z *= SeenDepth;
    return state.objects.Find(serial) && Math::Length(way) <= TalkingDistance;
}

void CNpcQuestDlg::ShowNpcQuestList(const ObjectData& npc) {
    if (!IsNear(npc.serial)) return state.notices.SystemMessage(LocalizeText(L"$Adventure.TooFar$"));
    // Compared before npcHash is overwritten below; the rows and the guide command depend on it.
    bool npcChanged = npcHash != npc.hash;
    if (ListQuests(npc.hash).empty()) {
        Hide();
        if (npcChanged) gui.ProcessCommand(Format(L"QuestGuide %d", int(QuestSystem::NoMark)));
        return;
    }
    if (!IsVisible()) gui.system.audio->Play(L"Quest", L"Quest_NpcChoice");
    npcHash = npc.hash;
    npcSerial = npc.serial;
    const auto* look = MirvoBase::DisplayDatabase::Instance().ObjectInfos.NonPlayerInfos.Find(npcHash);
    GetRoot().SetText(look && !look->DisplayName.empty() ? LocalizeText(look->DisplayName) : GetObjectName({npcHash}));
    if (npcChanged || !IsVisible()) rows.Clear();
    Show();
    if (npcChanged) gui.ProcessCommand(Format(L"QuestGuide %d", int(state.quests.CalculateQuestMark(npcHash))));
}

std::vector<QuestSystem::QuestInfo> CNpcQuestDlg::ListQuests(uint32_t hash) const {
    std::vector<QuestSystem::QuestInfo> list;
    for (uint32_t listed : state.quests.GetNpcQuests(hash)) {
        auto quest = state.quests.Describe(listed);
        // An offered quest is listed only at the one who gives it, but in other states wherever
        // GetNpcQuests names it.
        if (!quest) state.notices.box(SystemChatText(L"Stage_WrongQuestInfo"));
        else if (quest->state != QuestSystem::Offered || quest->info->AcceptSourceHash == hash) list.push_back(*quest);
    }
    return list;
}

void CNpcQuestDlg::Refresh() {
    auto quests = ListQuests(npcHash);
    // Tested before the filter is applied, so a filter that nothing passes leaves an empty list
    // open instead of closing the window.
    if (quests.empty()) return Hide();
    std::erase_if(quests, [&](const auto& quest) { return !Passes(At(L"/List.ComboBox").GetChoice(), quest.state); });
    rows.Show(quests, &QuestSystem::QuestInfo::hash, [this](View row, const QuestSystem::QuestInfo& quest) {
        QuestHeading{
            row.At(L"/Icon"), row.At(L"/MainTopic"), row.At(L"/SubTopic"), row.At(L"/State"), row.At(L"/Repeatable")}
            .Show(quest, state.quests.IsEnableQuest(quest.hash));
        row.SetTooltip(LocalizeText(L"$Adventure.ReadQuest$"));
    });
}

void CNpcQuestDlg::Completed(const QuestSystem::QuestInfo& quest) {
    auto next = quest.displayInfo->ShowNextQuest ? state.quests.GetNextQuestHash(quest.hash) : 0;
    // NextQuest is read only once a next hash is known. The next quest opens by itself only if the
    // same figure gives it.
    if (next && quest.info->NextQuest->AcceptSourceHash == npcHash) details.OpenSoon(next);
}

// The details may stay open without the list, but also close when the player walks away.
void CNpcQuestDlg::Update(float) {
    // Hide leaves npcSerial set, so the distance still counts while only the details are open.
    // Clearing it below makes the leaving happen once, and OpenSoon(0) calls off a waiting next
    // quest.
    if (!npcSerial || IsNear(npcSerial)) return;
    if (IsVisible() || details.IsFromNpc()) details.Hide();
    Hide();
    npcSerial = 0;
    details.OpenSoon(0);
}

}
