/*
 * Shows the party's members as a column of entries, one page at a time. The constructor takes the
 * number of entries and the page buttons from an XML record and listens to commands that turn the
 * page or switch the buffs. Refresh keeps the page within the party's size and fills the entries,
 * while Update renews health and icons from the objects of the stage. Both reach a member through
 * GetMember, so an entry's data and its live player belong to the same person.
 */
#include "gui/stageguimodule/social/PartyDisplay.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using MirvoBase::DisplayDatabase;

namespace {

struct ButtonInfo {
    static constexpr auto TypeName = L"ButtonInfo";
    std::wstring RadioButtonWindowName, NormalImage, HoverImage, PushedImage, DisableImage, SelectedImage,
        SelectedHoverImage, SelectedPushedImage, SelectedDisableImage;

    void Fields(auto& f) {
        f(L"RadioButtonWindowName", RadioButtonWindowName);
        Images(f);
    }

    // The keys are also the names of the button's properties.
    void Images(auto&& f) {
        f(L"NormalImage", NormalImage);
        f(L"HoverImage", HoverImage);
        f(L"PushedImage", PushedImage);
        f(L"DisableImage", DisableImage);
        f(L"SelectedImage", SelectedImage);
        f(L"SelectedHoverImage", SelectedHoverImage);
        f(L"SelectedPushedImage", SelectedPushedImage);
        f(L"SelectedDisableImage", SelectedDisableImage);
    }
};

struct GroupButtonInfo {
    static constexpr auto TypeName = L"GroupButtonInfo";
    std::vector<ButtonInfo> RadioButtonList;
    int32_t ItemCountInOneGroup = 8;

    void Fields(auto& f) {
        f(L"RadioButtonList", RadioButtonList);
        f.Optional(L"ItemCountInOneGroup", ItemCountInOneGroup);
    }
};

}

PartyObject::PartyObject(View list) : Dialog(L"MainPartyListEntry", {}, list) {
    constexpr uint8_t Urgent = 2;
    // Sort 2 goes to one row and the rest to the other, so no bundle is taken by both.
    urgentIcons.takes = [](const auto& bundle) { return bundle.sort == Urgent; };
    buffIcons.takes = [](const auto& bundle) { return bundle.sort != Urgent; };
}

void PartyObject::Set(const Party::Member& member, const PlayerData* player, const Place& place) {
    constexpr uint32_t Grey = 0xFFB4B4B4;
    const auto& look = FindOrEmpty(DisplayDatabase::Instance().CharacterInfos, member.classType);
    // Dead with no lives left, outside PvP and squares. A member whose player is not here is never
    // shown as waiting.
    bool waiting = player && player->dead && !player->lives && !place.IsPvp() && !place.IsSquare();
    premium = member.pcRoom;

    View face = panel.At(L"/Face");
    face.SetImage(waiting ? look.CharacterSmallFaceImageDisabled : look.CharacterSmallFaceImage);
    face.SetColor(waiting ? 0xFF707070 : 0xFFFFFFFF);
    panel.At(L"/Name").SetText(member.name);
    panel.At(L"/Name").SetColor(waiting ? Grey : 0xFFFFFFFF);
    panel.At(L"/Level").SetText(std::to_wstring(member.level));
    panel.At(L"/Level").SetColor(waiting ? Grey : 0xFFFFFF00);
    panel.At(L"/Lives").SetText(place.IsBattleGround() ? L"?" : std::to_wstring(member.lives));
    panel.At(L"/Resurrection").SetVisible(waiting);
    for (View part : {health, panel.At(L"/Life"), panel.At(L"/Lives")}) part.SetVisible(!waiting);
    // The life bonus wins over the PC room text, and without a player only the latter can appear.
    panel.At(L"/Premium")
        .SetText(player && player->HasLifeBonus() ? LabelText(L"MainPartyList_LifePlusText")
                 : premium                        ? LabelText(L"MainPartyList_PCRoomPremiumText")
                                                  : L"");
}

void PartyObject::Update(const PlayerData* player, bool showBuffs, bool explainPremium) {
    // Without a player the bar is full, and a dead one's is empty whatever hpRatio says.
    health.SetProgress(!player ? 1 : player->dead ? 0 : player->hpRatio);
    explanation.SetVisible(premium && explainPremium);
    urgentIcons.Show(player);
    const Math::Vector2 mouse = GetMousePosition(); // it may go on from the panel to the icons
    // While the buffs are open their right edge counts instead of the panel's, so they stay open
    // when the mouse moves onto them.
    const bool isHovered = GetRoot().Contains(mouse) && mouse.x < (buffs.IsVisible() ? buffs : panel).GetArea().right;
    buffIcons.Show(showBuffs || isHovered ? player : nullptr);
    buffs.SetVisible(buffIcons.GetCount());
    // Counted after both Show calls: two urgent icons move the buffs 52 to the right, and three
    // buffs make them 72 wide.
    buffs.SetPosition(urgent.GetPosition().x + 26 * float(urgentIcons.GetCount()), buffs.GetPosition().y);
    buffs.SetSize(20 * float(buffIcons.GetCount()) + 12, buffs.GetSize().y);
}

PartyDisplay::PartyDisplay(StageGUIBase& gui) : StageDialog(gui, L"MainPartyList") {
    auto info = Resource::ResourceInstance().TryRecord<GroupButtonInfo>(
        L"Display/PartyDisplay/GroupButtonInfo.xml", L"GroupButtonInfo");
    // At least one entry, since CountPages divides by their number.
    for (int i = 0; i < std::max(info.ItemCountInOneGroup, 1); ++i) {
        View entry = entries.emplace_back(At(L"/PlayerList.TListBox")).GetRoot();
        entry.SetPosition(0, entry.GetSize().y * float(i));
    }
    for (ButtonInfo& button : info.RadioButtonList) {
        View view = GetRoot().Find(button.RadioButtonWindowName);
        // A button missing from the layout is skipped without using up a page number, as own is
        // the count of buttons found before it.
        if (!view) continue;
        button.Images([&](const wchar_t* state, const std::wstring& image) { view.SetProperty(state, image); });
        view.Bind(On::Click, [this, own = int(pageButtons.size())] { SelectPage(own); });
        pageButtons.push_back(view);
    }

    Watch(state.party.changed);
    Hear(gui.commands[L"SwitchBuffDisplay"], [this](const auto&) { showBuffs = !showBuffs; });
    Hear(gui.commands[L"PartyPage"], [this](const std::wstring& key) {
        int number = StringUtil::ToInt(key);
        // Key 1 is page 0, and 0 stands for the tenth page, 9.
        SelectPage(number > 0 ? number - 1 : 9);
    });
    Hear(state.mission.cleared, [this](bool) {
        state.notices.sound(L"PremiumPCInfo");
        explaining.Begin(5);
    });
    Show();
}

// Rounds up: with 8 entries, 9 members give 16 / 8 = 2 pages, and none give 7 / 8 = 0.
int PartyDisplay::CountPages() const { return int((state.party.members.size() + entries.size() - 1) / entries.size()); }

const Party::Member* PartyDisplay::GetMember(size_t entry) const {
    // With 8 entries a page, entry 2 of page 1 is index 10. Past the last member the result is
    // null.
    size_t index = size_t(page) * entries.size() + entry;
    return index < state.party.members.size() ? &state.party.members[index] : nullptr;
}

// A page beyond the last is ignored. The wanted page must not be negative, which both callers see
// to.
void PartyDisplay::SelectPage(int wanted) {
    if (wanted < CountPages()) page = wanted;
    Invalidate();
}

void PartyDisplay::Refresh() {
    int pages = CountPages();
    // The party may have shrunk: page 2 becomes 0 when one page is left, and an empty party also
    // gives 0.
    page = std::min(page, std::max(pages - 1, 0));
    for (int i = 0; View button : pageButtons) {
        button.SetVisible(pages > 1 && i < pages);
        button.SetSelected(i++ == page);
    }
    for (size_t i = 0; i < entries.size(); ++i) {
        const Party::Member* member = GetMember(i);
        entries[i].GetRoot().SetVisible(member);
        if (member) entries[i].Set(*member, state.objects.FindPlayer(member->serial), state.place);
    }
}

void PartyDisplay::Update(float seconds) {
    explaining.Update(seconds);
    for (size_t i = 0; i < entries.size(); ++i)
        if (const Party::Member* member = GetMember(i))
            entries[i].Update(state.objects.FindPlayer(member->serial), showBuffs, explaining.IsOn());
}

}
