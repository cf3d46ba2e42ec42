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
constexpr int ComeHere = 1, Disappear = 4;

static View GetCommandButton(View root, int command) { return root.At(Format(L"/Command%d", command + 1)); }

CFamiliarDlg::CFamiliarDlg(StageGUIBase& gui)
    : StageDialog(gui, L"VireControl", {{L"/FormationButton", On::Click, [this] { SetFormation(formation + 1); }}}),
      order(L"FamiliarOrder", {}, gui.GetRoot()) {
    for (int command = 0; command < Commands; ++command) {
        View button = GetCommandButton(GetRoot(), command);
        button.Bind(On::Click, [this, command] { SelectCommand(command); });
        Hear(gui.commands[Keys[command]], [this, command](const auto&) { SelectCommand(command); });
    }
    Hear(gui.commands[L"FamiliarFormation"], [this](const auto&) { SetFormation(formation + 1); });
    Hear(gui.commands[L"ChangeFamiliar"], [this](const auto&) { SetFamiliarTargetChange(selected + 1); });
    Hear(state.objects.tamed, [this](const NpcData& familiar) {
        if (state.objects.IsLocal(familiar.owner) && state.player.classType == Constants::Vire) AddFamiliar(familiar);
    });
    Hear(state.objects.removed, [this](const ObjectData& object) { RemoveFamiliar(object.serial); });
}

size_t CFamiliarDlg::GetIndex(uint32_t serial) const {
    return size_t(std::ranges::find(familiars, serial, &FamiliarEntry::serial) - familiars.begin());
}

void CFamiliarDlg::AddFamiliar(const NpcData& familiar) {
    uint32_t serial = familiar.serial;
    if (GetIndex(serial) < familiars.size()) return;
    View button = GetRoot().Add(L"FamiliarButton.layout");
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().FamiliarNpcInfos, familiar.info->TemplateName.text);
    button.At(L"/Picture").SetImage(look ? look->IconPath : L"AdventureBackdrop/paw");
    if (look) button.SetTooltip(Locale::LocalizeText(look->Description));
    button.Bind(On::Click, [this, serial] { SetFamiliarTargetChange(GetIndex(serial)); });
    button.Bind(On::DoubleClick, [this] { SelectCommand(ComeHere); });
    familiars.push_back({serial, button});
    if (familiars.size() > 1) return;

    for (int command = int(gauges.size()); command < Commands; ++command)
        gauges.emplace_back(SlotCoolDown::MakeName(L"FamiliarCommandCoolDown"))
            .ShowIn(*GetCommandButton(GetRoot(), command).At(L"/Cooling").Get());
    state.notices.sound(L"DollWindowPopup");
    fade = {};
    Show();
    SetFormation(formation);
    SetFamiliarTargetChange(0);
}

void CFamiliarDlg::RemoveFamiliar(uint32_t serial) {
    size_t index = GetIndex(serial);
    if (index == familiars.size()) return;
    familiars[index].button.Destroy();
    familiars.erase(familiars.begin() + index);
    SetFamiliarTargetChange(0);
    if (familiars.empty()) Hide();
}

void CFamiliarDlg::SetFamiliarTargetChange(size_t target) {
    if (familiars.empty()) return;
    target %= familiars.size();
    if (std::exchange(selected, target) != target) state.notices.sound(L"DollChange");
    gui.scene.SelectFamiliar(familiars[selected].serial, true);
}

void CFamiliarDlg::SetFormation(int value) {
    if (familiars.empty()) return;
    formation = value % Formations;
    At(L"/FormationButton").SetImage(Format(L"AdventureBackdrop/formation-%d", formation + 1));
    state.link.Send(ToServer::Familiar::ChangeFormation{uint32_t(formation)});
}

void CFamiliarDlg::SelectCommand(int command) {
    if (familiars.empty() || familiars[selected].coolDown.IsRunning()) return;
    FamiliarEntry& familiar = familiars[selected];
    familiar.command = command;
    familiar.coolDown.Start(4);
    state.link.Send(ToServer::Familiar::Command{uint16_t(selected), uint32_t(command)});

    std::wstring glyph = GetCommandButton(GetRoot(), command).GetProperty(L"Icon");
    if (command != Disappear) familiar.button.At(L"/Order").SetImage(glyph);
    order.At(L"/Glyph").SetImage(glyph);
    ordered = familiar.serial;
    orderTime = {0, 1.5f};
}

void CFamiliarDlg::Update(float seconds) {
    UpdateOrder(seconds);
    if (familiars.empty()) return;
    for (size_t i = 0; auto& [serial, button, command, coolDown] : familiars) {
        coolDown.Update(seconds);
        if (const NpcData* npc = state.objects.FindNpc(serial)) button.At(L"/Health").SetProgress(npc->hpRatio);
        button.At(L"/Chosen").SetVisible(i == selected);
        button.SetPosition(float(48 + 57 * i++), 34);
    }
    const auto& [serial, button, given, coolDown] = familiars[selected];
    for (int command = 0; command < Commands; ++command) {
        View commandButton = GetCommandButton(GetRoot(), command);
        commandButton.At(L"/Chosen").SetVisible(command == given);
        commandButton.At(L"/Cooling").SetVisible(coolDown.IsRunning());
        commandButton.SetEnabled(command == given || !coolDown.IsRunning());
        gauges[command].SetActive(coolDown.IsRunning());
        if (coolDown.IsRunning()) gauges[command].SetAngle(coolDown.elapsed / coolDown.total * 360);
    }
    fade.Update(GetRoot(), seconds);
}

// It rises from the head and fades.
void CFamiliarDlg::UpdateOrder(float seconds) {
    orderTime.Update(seconds);
    View mark = order.GetRoot();
    mark.SetVisible(orderTime.IsRunning() && state.objects.Find(ordered));
    if (!mark.IsVisible()) return;
    Math::Vector2 head = gui.ToScreen(ordered, L"Head"), size = mark.GetSize();
    mark.SetPosition(head.x - size.x / 2, head.y - size.y - 30 * std::min(orderTime.elapsed * 5, 1.f));
    mark.SetAlpha(std::min(orderTime.GetRemaining() * 3, 1.f));
}

}
