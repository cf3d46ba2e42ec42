/*
 * Keeps a row of buttons for the local player's familiars and sends his orders to the selected
 * one. Familiars come and go with the tamed and removed events; the first one opens the panel, and
 * the loss of the last hides it. Clicks and key commands end in the same three methods, for
 * selection, formation and order, and these do nothing while the list is empty. Update draws the
 * state of the list afresh on each frame, and Render puts the sign of the last order over its
 * familiar. While there are familiars, selected is a valid index.
 */
#include "gui/stageguimodule/skills/FamiliarDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "net/protocol/stage/Familiars.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// By command.
constexpr const wchar_t* Keys[] = {
    L"FamiliarAttack", L"FamiliarCome", L"FamiliarGuard", L"FamiliarPraise", L"FamiliarSacrifice"};
using Order = ToServer::Familiar::Command::Order;
constexpr float LeastWidth = 224; // for three of them

// Commands count from 0, the windows from 1: command 0 is /Command1.
static View GetCommandButton(View root, int command) { return root.At(Format(L"/Command%d", command + 1)); }

CFamiliarDlg::CFamiliarDlg(StageGUIBase& gui)
    : StageDialog(gui, L"VireControl", {{L"/FormationButton", On::Click, [this] { SetFormation(formation + 1); }}}) {
    for (int command = 0; command < Commands; ++command) {
        View button = GetCommandButton(GetRoot(), command);
        button.Bind(On::Click, [this, command] { SelectCommand(command); });
        // The place in Keys is the number sent to the server, so to reorder the keys is to change
        // what they order.
        Hear(gui.commands[Keys[command]], [this, command](const auto&) { SelectCommand(command); });
    }
    Hear(gui.commands[L"FamiliarFormation"], [this](const auto&) { SetFormation(formation + 1); });
    Hear(gui.commands[L"ChangeFamiliar"], [this](const auto&) { SetFamiliarTargetChange(selected + 1); });
    Hear(state.objects.tamed, [this](const NpcData& familiar) {
        // The event comes for other players' familiars too.
        if (state.objects.IsLocal(familiar.owner) && state.player.classType == Constants::Vire) AddFamiliar(familiar);
    });
    // Comes for all kinds of objects; RemoveFamiliar passes over those not in its list.
    Hear(state.objects.removed, [this](const ObjectData& object) { RemoveFamiliar(object.serial); });
    Hear(gui.windowShown, [this](const std::wstring& window, bool shown) {
        if (window == L"MirvoInventory") // covers the corner; the tips stay free
            GetRoot().SetProperty(L"Position", shown ? L"{{0,-288},{0,-100}}" : L"{{0,-12},{0,-84}}");
    });
    Hear(gui.draw[StageGUIBase::Balloons], [this] { Render(); });
}

size_t CFamiliarDlg::GetIndex(uint32_t serial) const {
    // Gives familiars.size() for a serial that isn't in the list, which callers must check before
    // they use it as an index.
    return size_t(std::ranges::find(familiars, serial, &FamiliarEntry::serial) - familiars.begin());
}

void CFamiliarDlg::AddFamiliar(const NpcData& familiar) {
    uint32_t serial = familiar.serial;
    // A familiar that is reported twice keeps its one button.
    if (GetIndex(serial) < familiars.size()) return;
    View button = GetRoot().Add(L"FamiliarButton.layout");
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().FamiliarNpcInfos, familiar.info->TemplateName.text);
    button.At(L"/Picture").SetImage(look ? look->IconPath : L"AdventureBackdrop/paw");
    if (look) button.SetTooltip(Locale::LocalizeText(look->Description));
    // Holds the serial, not the index, because indexes shift when an earlier familiar is removed.
    button.Bind(On::Click, [this, serial] {
        if (GetIndex(serial) != selected) SetFamiliarTargetChange(GetIndex(serial));
    });
    button.Bind(On::DoubleClick, [this] { SelectCommand(Order::Come); });
    familiars.push_back({serial, button});
    // The rest opens the panel and is needed for the first familiar only.
    if (familiars.size() > 1) return;

    // Gauges outlive the familiars: after all were lost and one is tamed again, there are already
    // five and the loop adds none. Update counts on all five.
    for (int command = int(gauges.size()); command < Commands; ++command) {
        auto& gauge = gauges.emplace_back(SlotCoolDown::MakeName(L"FamiliarCommandCoolDown"));
        if (View cooling = GetCommandButton(GetRoot(), command).At(L"/Cooling")) gauge.ShowIn(*cooling.Get());
    }
    state.notices.sound(L"DollWindowPopup");
    fade = {};
    Show();
    // Tells the server the formation chosen before. Both calls need the familiar in the list
    // already, or they would return without effect.
    SetFormation(formation);
    SetFamiliarTargetChange(0);
}

void CFamiliarDlg::RemoveFamiliar(uint32_t serial) {
    size_t index = GetIndex(serial);
    if (index == familiars.size()) return;
    familiars[index].button.Destroy();
    familiars.erase(familiars.begin() + index);
    // Falls back to the first, since the old index may now mean another familiar or lie past the
    // end. With an empty list selected keeps its value, and nobody reads it until the next taming.
    SetFamiliarTargetChange(0);
    if (familiars.empty()) Hide();
}

void CFamiliarDlg::SetFamiliarTargetChange(size_t target) {
    if (familiars.empty()) return;
    // Wraps round: with three familiars, the one after index 2 is 3 % 3 = 0.
    selected = target % familiars.size();
    state.notices.sound(L"DollChange");
    gui.scene.SelectFamiliar(familiars[selected].serial, true);
}

void CFamiliarDlg::SetFormation(int value) {
    if (familiars.empty()) return;
    // Wraps likewise: after formation 3 comes 4 % 4 = 0, whose picture is formation-1.
    formation = value % Formations;
    At(L"/FormationButton").SetImage(Format(L"AdventureBackdrop/formation-%d", formation + 1));
    state.link.Send(ToServer::Familiar::ChangeFormation{uint32_t(formation)});
}

void CFamiliarDlg::SelectCommand(int command) {
    // Each familiar has its own four seconds, so another can be selected and ordered meanwhile.
    if (familiars.empty() || familiars[selected].coolDown.IsRunning()) return;
    FamiliarEntry& familiar = familiars[selected];
    familiar.command = command;
    familiar.coolDown.Start(4);
    // Names the familiar by its place in the list, so the list must never be sorted otherwise than
    // by taming.
    state.link.Send(ToServer::Familiar::Command{uint16_t(selected), uint32_t(command)});

    std::wstring glyph = GetCommandButton(GetRoot(), command).GetProperty(L"Icon");
    if (command != Order::Vanish) familiar.button.At(L"/Order").SetImage(glyph);
    CreateCommandAnimation(command);
    animationTarget = familiar.serial;
}

void CFamiliarDlg::CreateCommandAnimation(int command) {
    const std::wstring folder = L"ui2/Animations/VoiceChat/QuickDlg/";
    const SpriteInfo* sign = Find(GetUiTable<SpriteInfos>(folder + L"CommandInfo.xml"), std::to_wstring(command));
    // An order without a sign gets an empty animation, which also takes away the sign of the order
    // before.
    commandAnimation = sign ? ScreenAnimationList(folder + L"CommandAnis.xml", *sign) : ScreenAnimationList();
    commandAnimation.SetPlay(true);
}

void CFamiliarDlg::Update(float seconds) {
    // Before the check for an empty list, so that the animation goes on even when the last
    // familiar is gone.
    commandAnimation.Update(seconds);
    if (familiars.empty()) return;
    for (size_t i = 0; auto& [serial, button, command, coolDown] : familiars) {
        coolDown.Update(seconds);
        // If the object can't be found, the bar keeps its last value.
        if (const NpcData* npc = state.objects.FindNpc(serial)) button.At(L"/Health").SetProgress(npc->hpRatio);
        button.At(L"/Chosen").SetVisible(i == selected);
        // Buttons stand at 48, 105, 162 and so on. The index goes up here, so anything that needs
        // it must come before.
        button.SetPosition(float(48 + 57 * i++), 34);
    }
    // Three familiars need 53 + 57 * 3 = 224, the least width; a fourth widens the panel to 281.
    GetRoot().SetSize(std::max(LeastWidth, 53 + 57 * float(familiars.size())), GetRoot().GetSize().y);
    const auto& [serial, button, given, coolDown] = familiars[selected];
    for (int command = 0; command < Commands; ++command) {
        View commandButton = GetCommandButton(GetRoot(), command);
        commandButton.At(L"/Chosen").SetVisible(command == given);
        commandButton.At(L"/Cooling").SetVisible(coolDown.IsRunning());
        // While the familiar cools down, only the button of the order it was given stays enabled.
        commandButton.SetEnabled(command == given || !coolDown.IsRunning());
        gauges[command].SetActive(coolDown.IsRunning());
        // One of four seconds gone makes 90 degrees.
        if (coolDown.IsRunning()) gauges[command].SetAngle(coolDown.elapsed / coolDown.total * 360);
    }
    fade.Update(GetRoot(), seconds);
}

void CFamiliarDlg::Render() {
    // The familiar may have gone since the order, and then there is no head to draw over.
    if (!commandAnimation.IsPlaying() || !state.objects.Find(animationTarget)) return;
    commandAnimation.SetOffset(gui.ToScreen(animationTarget, L"Head") - Math::Vector2{0, 30});
    commandAnimation.Draw();
}

}
