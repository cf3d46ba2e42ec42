/*
 * Runs the dialog in which a player works on items at a smithy, a laboratory or a magic shop. The
 * shop visit opens and closes it; dragged items go to the rules, which hold the mode, the target
 * and the helper items. Confirming starts a gauge, and the request is sent when that gauge is
 * full. The answer comes back through the rules' signals and is told by text, speech, sound and
 * movie. Refresh derives the slots, texts and buttons from the rules, the gauge and the last
 * result, so changes to these are followed by Invalidate.
 */
#include "gui/enchantguimodule/EnchantPopup.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/clientlogic/item/Shop.h"
#include "net/protocol/Errors.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace ClientLogic::Item;
using enum EnchantSystem::Mode;
using enum EnchantSystem::Result::Outcome;

// The name is part of locale keys and of the keeper's file path. The tabs stand in the order of
// the screen, the first one is open at the start, and Open has room for four.
struct Workshop {
    Constants::ShopType type;
    const wchar_t *name, *ambience;
    std::vector<EnchantSystem::Mode> tabs; // None is the help
};

namespace {

// The popup keeps a pointer to one of these entries while the shop is open, so they have to stay
// where they are.
const Workshop Workshops[] = {
    {Constants::Smithy, L"Smithy", L"WeaponShop", {Reinforcement, LightReinforcement, RestoreStrengthen, None}},
    {Constants::Laboratory, L"Laboratory", L"ComponentShop", {Appraisal, Extraction, RestoreAppraisal, None}},
    {Constants::MagicGrant, L"MagicGrant", L"ComponentShop", {Alchemy, None}}};

const std::map<EnchantSystem::Mode, const wchar_t*> HelpTexts = {{Reinforcement, L"ReinforcementTab_Reinforcement"},
    {LightReinforcement, L"RefinementTab_Refinement"}, {RestoreStrengthen, L"RestoreStrengthenTab_Restore"},
    {Alchemy, L"AlchemyTab_Alchemy"}, {Appraisal, L"AppraisalTab_Appraisal"}, {Extraction, L"ExtractionTab_Extraction"},
    {RestoreAppraisal, L"RestoreAppraisalTab_RestoreAppraisal"}};

std::wstring GetHelp(EnchantSystem::Mode mode) {
    // A mode that the map lacks, such as None, has no help and gives an empty text.
    auto* key = Find(HelpTexts, mode);
    return key ? LabelText(Format(L"Enchant_Description_%s_Info", *key)) : L"";
}

// How a result is told.
struct Announcement {
    // The label goes to the info line and the speech to the keeper's balloon; an empty movie means
    // that none is played.
    std::wstring label, speech, movie;
    std::vector<const wchar_t*> sounds;
};

Announcement Announce(const EnchantSystem::Result& result) {
    const bool success = result.outcome == Success;
    const std::wstring end = success ? L"_Success" : L"_Failed", speech = EnchantSystem::GetWords(result.mode).speech;
    // These are the defaults, named by the mode's words and a plain success or failure; the cases
    // below replace what differs.
    Announcement told{L"Enchant_" + (EnchantSystem::GetWords(result.mode).label + end), speech + end,
        success ? L"Success" : L"Failed_Normal", {success ? L"EnchantSuccess" : L"EnchantFailed"}};
    switch (result.mode) {
    case Reinforcement:
    case LightReinforcement: {
        static constexpr struct {
            const wchar_t *speech, *movie, *sound;
        } Outcomes[] = {{L"_Success", L"Success", L"EnchantReinforcementSuccess"},
            {L"_Failed", L"Failed_Normal", L"EnchantReinforcementFailedNormal"},
            {L"_Failed_Down", L"Failed_DownGrade", L"EnchantReinforcemenFailedToDown"},
            {L"_Failed_Destroy", L"Failed_Destroy", L"EnchantReinforcemenFailedToDestroy"}};
        // The outcome is the index, so the rows have to keep the order of its values, and a new
        // outcome needs a row of its own.
        const auto& outcome = Outcomes[result.outcome];
        told.speech = speech + outcome.speech;
        told.movie = outcome.movie;
        // A light reinforcement that succeeds has no sound of its own: it plays EnchantSuccess and
        // EnchantComplete, while Reinforcement plays EnchantReinforcementSuccess between them.
        if (!success || result.mode == Reinforcement) told.sounds.push_back(outcome.sound);
        told.sounds.push_back(L"EnchantComplete");
        break;
    }
    case Extraction:
    case Appraisal:
        if (!success) told.speech = speech + L"_Default";
        told.movie.clear();
        // Replaces the default sounds, so success and failure sound alike here.
        told.sounds = {L"EnchantComplete"};
        if (result.mode == Extraction) told.sounds.push_back(L"EnchantExtraction");
        break;
    case MagicalAttach: told.speech = L"MagicEnchent" + end; break;
    case Alchemy:
        if (!success) told.movie = L"Failed";
        break;
    // The restoring modes share one label but keep their own speech.
    default: told.label = L"Enchant_Restore" + end;
    }
    return told;
}

std::wstring Text(const std::wstring& kind, EnchantSystem::Mode mode) {
    // The mode's speech word also serves as the last part of the key, after a kind such as Tab or
    // Work.
    return Locale::LocalizeText(Format(L"$Shop.%s.%s$", kind, EnchantSystem::GetWords(mode).speech));
}

}

// Yes and No on the dialog itself do the same as its OK and Cancel buttons. Both slots hand their
// drops to Offer, which tells them apart by its flag.
EnchantPopup::EnchantPopup(StageGUIBase& stage)
    : StageDialog(stage, L"Smithy",
          {{L"/ExitButton", On::Click, [this] { Hide(); }}, {L"/Work/OKButton", On::Click, [this] { Confirm(); }},
              {L"", On::Yes, [this] { Confirm(); }}, {L"/Work/CancelButton", On::Click, [this] { CancelWork(); }},
              {L"", On::No, [this] { CancelWork(); }}, {L"/Tabs", On::Change, [this] { SelectTab(); }}}),
      rules(state.shop.enchant),
      targetSlot(At(L"/Work/Anvil/TargetItemSlot"), {}, {.drop = [this](const Drag& drag) { Offer(drag, true); }}),
      helperSlot(At(L"/Work/Anvil/Helper/SubItemSlot"), {}, {.drop = [this](const Drag& drag) { Offer(drag, false); }}),
      resultSlot(At(L"/Work/Anvil/ResultSlot")), gaugeSound(gui.system.audio->CreateSound(L"UISound.EnchantGauge")) {
    Hear(state.shop.visitChanged, [this] { FollowVisit(); });
    // A gauge or a result belongs to the items and the mode it was made with. Once these change,
    // the gauge must not run on to a request, and the result must not offer a next level.
    Hear(rules.changed, [this] {
        StopProgress();
        result.reset();
    });
    Hear(rules.said, [this](const std::wstring& key) { SetNpcChat(key); });
    Hear(rules.informed, [this](const std::wstring& key) { SetInfoText(key); });
    Hear(rules.refused, [this](int32_t error) { ShowRefusal(Errors::ToString(error)); });
    // The link is shared with the rest of the stage, so a timeout is told here only while a
    // workshop is open.
    Hear(state.link.timedOut, [this](auto) {
        if (workshop) ShowRefusal(L"NoResponse");
    });
    Hear(rules.finished, [this](const Result& outcome) { ShowResult(outcome); });
}

// Closing just asks to leave the shop. The dialog goes away in FollowVisit, when the visit has
// really changed.
void EnchantPopup::Hide() { state.shop.RequestLeaveShop(); }

void EnchantPopup::FollowVisit() {
    auto found = std::ranges::find(Workshops, state.shop.GetType(), &Workshop::type);
    // Null stands for no visit or for a shop of another kind; other methods take it as closed.
    workshop = found == std::end(Workshops) ? nullptr : found;
    keeper.reset();
    movie.Clear();
    StopProgress();
    // The base's Hide is called by name, because the popup's own would ask to leave the shop once
    // more.
    workshop ? Open() : StageDialog::Hide();
}

void EnchantPopup::Open() {
    // Without a root view there is nothing to show, so the visit is given up rather than left open
    // unseen.
    if (!GetRoot()) return Hide();
    GetRoot().SetText(Locale::LocalizeText(Format(L"$Shop.%s$", workshop->name)));
    keeper.emplace(At(L"/Keeper"), Format(L"Display/Database/Shop/%s.xml", workshop->name), workshop->ambience);

    std::wstring help;
    // MagicGrant, for instance, has two tabs, so Tab3 and Tab4 are hidden. The help page gathers
    // the texts of the other tabs on the way.
    for (size_t index = 0; index < 4; ++index) {
        View tab = At(Format(L"/Tabs/Tab%d", index + 1));
        tab.SetVisible(index < workshop->tabs.size());
        if (!tab.IsVisible()) continue;
        tab.SetText(Text(L"Tab", workshop->tabs[index]));
        if (workshop->tabs[index] != None) help += GetHelp(workshop->tabs[index]) + L"\n\n";
    }
    At(L"/Help/Text").SetText(help);
    At(L"/Tabs").Choose(0);
    // The mode has to be set before the greeting, whose key begins with the word of that mode.
    rules.SetMode(workshop->tabs.front());
    SetNpcChat(Format(L"%s_Open", EnchantSystem::GetWords(rules.GetMode()).speech));
    Show();
}

void EnchantPopup::SelectTab() {
    size_t index = At(L"/Tabs").GetChoice();
    // Refresh chooses the tab of the current mode by itself; for that one there is nothing to do.
    if (!workshop || index >= workshop->tabs.size() || workshop->tabs[index] == rules.GetMode()) return;
    // Comes before the refusal, so that Refresh moves the tabs back to the mode that still holds
    // when the change is turned down.
    Invalidate();
    if (RefusesWhileWaiting()) return;
    movie.Clear();
    rules.SetMode(workshop->tabs[index]);
    if (rules.GetMode() == None) SetNpcChat({});
}

bool EnchantPopup::RefusesWhileWaiting() {
    if (rules.IsWaiting()) state.notices.Box(L"Enchant_WaitingServerAnswer");
    return rules.IsWaiting();
}

void EnchantPopup::Offer(const Drag& drag, bool asTarget) {
    // The request is made from what the rules hold when the gauge ends, so nothing may be
    // exchanged until then.
    if (progress.IsRunning()) return;
    if (drag.source == Drag::Equipment) return state.notices.Box(L"Stage_Error_WornItem");
    if (drag.source != Drag::Bag) return;
    const HeldItem item{drag.position, drag.stack};
    // Items for restoring are added with the count of the drag; for catalysts the player is asked
    // how many.
    if (!asTarget && rules.IsRestoring()) return rules.AddRestoreItem(item, drag.count);
    if (!asTarget)
        return countInput.Ask(drag, {}, [=, this](int count) {
            // The answer comes later, when the gauge may have been started, so this is checked
            // again. The item is captured by value and outlives the drag.
            if (!progress.IsRunning()) rules.AddCatalystItem(item, count);
        });

    PutOnAnvil(item);
}

void EnchantPopup::PutOnAnvil(const HeldItem& item) {
    rules.SetTagetItem(item);
    const ItemInfo& info = *item.stack.info;
    const auto& classes = MirvoBase::DisplayDatabase::Instance().CharacterInfos;
    // Items that suit all classes borrow the sounds of Dore.
    const auto* wearer = Find(classes, IsForAllClasses(info) ? uint32_t(Constants::Dore) : info.Limits.Class);
    // The sound is played only if the rules hold a target after the call, as they may turn an item
    // down.
    if (wearer && rules.GetTargetItem().stack)
        gui.system.audio->Play(wearer->EquipmentSoundGroupName, GetEquipSound(info));
}

// The piece that has just been worked on, while it can go on to its next level.
std::optional<HeldItem> EnchantPopup::FindNextWork() const {
    // A result counts only on the tab it was made on, and only for modes that take catalysts,
    // which are the ones with levels.
    if (!result || result->mode != rules.GetMode() || !rules.TakesCatalysts()) return {};
    const ItemStack& made = result->items.front();
    if (!made || !(result->mode == Reinforcement ? CanReinforce : CanLightReinforce)(*made.info, made.instance))
        return {};
    // The result doesn't say where the piece lies, so the bag is searched: the hash narrows it
    // down and the comparison finds the very piece.
    for (const auto& [position, stack] : state.inventory.GetItemSlots(made.GetHash()))
        if (stack == made) return HeldItem{position, stack};
    return {};
}

void EnchantPopup::Refresh() {
    const EnchantSystem::Mode mode = rules.GetMode();
    // Needs an open workshop whose tabs include the current mode, as the tab's index is its place
    // in that list.
    At(L"/Tabs").Choose(int(std::ranges::find(workshop->tabs, mode) - workshop->tabs.begin()));
    At(L"/Work").SetVisible(mode != None);
    At(L"/Help").SetVisible(mode == None);
    if (mode == None) return;

    const bool busy = progress.IsRunning() || rules.IsWaiting();
    const EnchantSystem::StuffEntry& helper = rules.GetHelper();
    const ItemStack target = rules.GetTargetItem().stack.WithCount(1);
    const ItemStack made = result && !result->items.empty() ? result->items.front() : ItemStack{};
    targetSlot.Show({.stack = target, .locked = busy});
    helperSlot.Show({.stack = ItemStack{helper.item}.WithCount(helper.GetCount()), .locked = busy});
    resultSlot.Show({.stack = made});
    const bool takesHelper = rules.TakesCatalysts() || rules.IsRestoring();
    At(L"/Work/Anvil/Helper").SetVisible(takesHelper);
    At(L"/Work/Anvil/Arrow").SetPosition(takesHelper ? 162 : 121, 26);
    At(L"/Work/Anvil/Helper/Label")
        .SetText(Locale::LocalizeText(rules.IsRestoring() ? L"$Shop.Restorer$" : L"$Shop.Catalyst$"));
    View name = At(L"/Work/InfoBack/Name"), info = At(L"/Work/InfoBack/InfoText");
    // The target goes before the finished piece, and with neither the name of the work is shown.
    name.SetText(target ? DescribeStack(target) : made ? DescribeStack(made) : Text(L"Tab", mode));
    name.SetSize(name.GetSize().x, name.GetTextHeight() + 3); // for the lower ends of letters
    // The name may take several lines, so this follows its new size: a name at y 10 with 30 of
    // text is 33 high and puts the info at 44.
    info.SetPosition(info.GetPosition().x, name.GetPosition().y + name.GetSize().y + 1);
    fee.Set(rules.GetNeedMoney(), rules.HasMoney() ? MoneyField::Plain : MoneyField::Lack);
    const bool goesOn = FindNextWork().has_value();
    const wchar_t* next = result && result->outcome == Success ? L"$Shop.NextLevel$" : L"$Shop.Again$";
    At(L"/Work/OKButton").SetText(goesOn ? Locale::LocalizeText(next) : Text(L"Work", mode));
    // After a result the button may be pressed without a target, since Confirm then puts the
    // finished piece back on the anvil.
    At(L"/Work/OKButton").SetEnabled((rules.IsReady() || goesOn) && !busy);
    // Being busy doesn't disable this button, because it is what stops a running gauge.
    At(L"/Work/CancelButton").SetEnabled(target || helper.item);
    ShowStuffList();
}

// What the operation takes, or all that alchemy has made; without either, how it works.
void EnchantPopup::ShowStuffList() {
    constexpr size_t RowsInSight = 3;
    const auto& stuff = rules.GetStuffItemList();
    // The products stay listed until the result is dropped, which happens at the next change of
    // the rules.
    const bool showsProducts = result && result->mode == Alchemy;
    const size_t count = showsProducts ? result->items.size() : stuff.size();
    const wchar_t* caption = !count ? L"$Shop.HowItWorks$" : showsProducts ? L"$Shop.Products$" : L"$Shop.Stuff$";
    At(L"/Work/Caption").SetText(Locale::LocalizeText(caption));
    At(L"/Work/Stuff/Hint").SetText(count ? L"" : GetHelp(rules.GetMode()));
    stuffRows.clear();
    for (size_t index = 0; index < count; ++index) {
        // Three rows are 250 wide; a fourth narrows them all to 234.
        ItemRow& row =
            stuffRows.emplace_back(At(L"/Work/Stuff/Rows"), L"SmallItemRow", index, count > RowsInSight ? 234 : 250);
        if (showsProducts) {
            row.Set({.stack = result->items[index]});
            continue;
        }
        const auto& [item, required, packs, owned] = stuff[index];
        // Owning 3 of 5 shows "3/5" in the colour of lack and marks the row as not usable.
        row.Set({.stack = {item, 1}, .usable = owned >= required});
        row.At(L"/Amount").SetText(Format(L"%d/%d", owned, required));
        row.At(L"/Amount").SetColor(owned >= required ? MoneyField::Gain : MoneyField::Lack);
    }
}

void EnchantPopup::Confirm() {
    if (RefusesWhileWaiting() || progress.IsRunning()) return;
    // Going on takes two presses: the first puts the finished piece on the anvil, and the next one
    // starts the gauge if the rules are ready.
    if (auto next = FindNextWork()) PutOnAnvil(*next);
    else if (rules.IsReady()) StartProgress();
}

void EnchantPopup::CancelWork() {
    // The first press during work stops the gauge and keeps the items, as no request has been sent
    // yet; without a gauge the anvil is cleared.
    if (!progress.IsRunning()) return rules.Reset();
    StopProgress();
    SetNpcChat(Format(L"%s_Possible", EnchantSystem::GetWords(rules.GetMode()).speech));
}

void EnchantPopup::StartProgress() {
    const EnchantSystem::Mode mode = rules.GetMode();
    const auto* info = Find(MirvoBase::DisplayDatabase::Instance().EnchantShopDescriptionTable, uint32_t(mode));
    // A mode that the description table lacks has no waiting time, and its work doesn't start.
    if (!info) return;
    const EnchantBitfields bits = rules.GetTargetItem().stack.instance;
    size_t level = 0;
    if (rules.TakesCatalysts())
        level = mode == Reinforcement ? bits.GetReinforcementLevel() : bits.GetLightReinforcementLevel();
    // The list is indexed by the level reached so far: with times of 1, 2 and 3 seconds, level 2
    // takes 3, and level 5, beyond the list, takes half a second. Modes without catalysts use the
    // first entry.
    progress = {0, level < info->CoolDownTimeList.size() ? info->CoolDownTimeList[level] : 0.5f};
    SetNpcChat(Format(L"%s_CoolDown", EnchantSystem::GetWords(mode).speech));
    Invalidate();
    if (!gaugeSound || !progress.IsRunning()) return;
    // The sound loops until StopProgress ends it, whatever the length of the gauge.
    gaugeSound->SetLoop(true);
    gaugeSound->Play();
}

// Cancelling, changes of the rules, a new visit and a full gauge all end here; it may also be
// called while nothing runs.
void EnchantPopup::StopProgress() {
    progress = {};
    if (gaugeSound) gaugeSound->Stop();
    At(L"/Work/ProgressBar").SetProgress(0);
    Invalidate();
}

void EnchantPopup::Update(float seconds) {
    // The last step is held back while the link awaits an answer, so that the request isn't sent
    // in between. With 0.01 seconds left and a frame of 0.016, the gauge stands still until the
    // link is free.
    if (!progress.IsRunning() || (state.link.IsWaiting() && progress.GetRemaining() <= seconds)) return;
    progress.Update(seconds);
    At(L"/Work/ProgressBar").SetProgress(progress.elapsed / progress.total);
    if (progress.IsRunning()) return;
    // The gauge is cleared first, so that whatever the request sets off finds it at rest.
    StopProgress();
    rules.RequestEnchant();
}

void EnchantPopup::ShowResult(const Result& outcome) {
    // An answer may arrive after the player has left; it is dropped then.
    if (!workshop) return;
    // Has to be stored before SetNpcChat, which reads the outcome from it.
    result = outcome;
    const Announcement told = Announce(outcome);
    SetInfoText(told.label);
    SetNpcChat(told.speech);
    for (const wchar_t* sound : told.sounds) state.notices.sound(sound);

    movie.Clear();
    const std::wstring name = L"Enchant_" + told.movie;
    // Without a movie, or when it can't be loaded, text, speech and sounds have already told the
    // result. A downgrade plays Enchant_Failed_DownGrade.swf from the folder of the same name.
    if (told.movie.empty() || !movie.LoadFile(0, Format(L"Flash/Shop/Enchant/%s/%s.swf", name, name),
                                  {.stopped = [this] { movie.HideAll(); }, .event = {}}, At(L"/Movie")))
        return;
    // Set between loading and playing, so that the movie knows the outcome from its first frame.
    movie.SetVariable(0, L"EnchantComplete", outcome.outcome == Success ? L"1" : L"0");
    movie.PlayPassively();
}

void EnchantPopup::ShowRefusal(const std::wstring& message) {
    At(L"/Work/InfoBack/InfoText").SetText(Message(message));
    SetNpcChat({});
    // The slots and buttons depend on whether the rules still wait, which a refusal or a timeout
    // may have changed.
    Invalidate();
}

void EnchantPopup::SetInfoText(const std::wstring& key) { At(L"/Work/InfoBack/InfoText").SetText(LabelText(key)); }

// The balloon grows upwards.
void EnchantPopup::SetNpcChat(const std::wstring& key) {
    constexpr float Bottom = 506, Edge = 8;
    View balloon = At(L"/NpcTextBack"), text = balloon.At(L"/Text");
    balloon.SetVisible(!key.empty());
    if (key.empty()) return;
    // The text comes first, because the height below is measured from it. The value is "1" only
    // while a successful result is held.
    text.SetText(Locale::LocalizeText(L"$Shop.ShopNpcChat." + key + L"$",
        {{L"EnchantComplete", result && result->outcome == Success ? L"1" : L"0"}}));
    const float height = text.GetTextHeight() + 3 * Edge;
    balloon.SetSize(balloon.GetSize().x, height);
    // The lower edge stays at 506: a text 40 high makes a balloon of 64, which begins at 442.
    balloon.SetPosition(balloon.GetPosition().x, Bottom - height);
}

}
