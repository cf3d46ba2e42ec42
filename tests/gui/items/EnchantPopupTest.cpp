/*
 * Works the smith's window for all its trades: strengthening, appraising, undoing, melting and
 * brewing. A test visits the shop, puts things from the bags on the anvil, starts the work and
 * compares the outcome with what the window says, shows and sounds. The server decides by tables
 * of chances, so the tests overwrite those tables to force an outcome, and the fixture puts them
 * back afterwards. Work goes through the button and its bar; where a test calls RequestEnchant
 * itself, the request doesn't wait for the bar.
 */
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/slots/MoneyField.h"
#include "net/protocol/stage/Enchant.h"
#include "practice/world/World.h"
#include "runtime/audio/IAudio.h"
#include "tests/gui/items/ItemWindowsTest.h"
#include "tests/support/Shown.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Gives the tests a hold on the practice server's own tables. They are shared data, so whatever a
// test changes in them would reach later tests if the destructor didn't restore them.
struct EnchantPopupTest : ItemWindowsTest {
    View Part(const std::wstring& path) const { return At(L"Smithy/Work/" + path); }
    std::wstring GetSpeech() const { return At(L"Smithy/NpcTextBack/Text").GetText(); }
    static std::wstring Speech(const std::wstring& key) {
        return Locale::LocalizeText(L"$Shop.ShopNpcChat." + key + L"$");
    }

    // Hides the Put of ItemWindowsTest that takes two views and an amount; here the place in the
    // first bag is enough.
    void Put(int place, const wchar_t* slot = L"Anvil/TargetItemSlot") {
        Key(L"LShift Pressed");
        Drag(Bag(place), Part(slot));
    }

    // Runs also after an assertion has ended the test early, and while the copy is still alive.
    ~EnchantPopupTest() override { tables = shipped; }

    // The server's smith can come to no other end.
    void Foretell(int outcome) {
        using enum EnchantSystem::Result::Outcome;
        // The comparisons give 1 or 0, so the wanted end becomes certain and the others
        // impossible. For a plain failure all three tables are 0. Melting and brewing have tables
        // of their own, which this leaves alone.
        for (auto* sets : {&tables.Reinforcement.Probability, &tables.LightReinforcement.Probability})
            for (auto& chances : *sets) {
                std::ranges::fill(chances.SuccessTable, outcome == Success);
                std::ranges::fill(chances.GradeDownTable, outcome == Lowered);
                std::ranges::fill(chances.DestroyTable, outcome == Destroyed);
            }
    }

    // Those of the results name themselves in the log.
    static void SpoilFilms() {
        for (const char* end : {"Success", "Failed", "Failed_Normal", "Failed_DownGrade", "Failed_Destroy"})
            Tests::WriteFile(Format("Flash/Shop/Enchant/Enchant_%s/Enchant_%s.swf", end, end), "");
    }

    // Does one work from the button to the server's answer; the anvil has to be filled before. The
    // sounds are cleared first, so that GetEndSounds tells of this work alone. A text that still
    // begins with a dollar sign is a key for which no translation was found. If no answer comes,
    // value() throws.
    EnchantSystem::Result Work() {
        std::optional<EnchantSystem::Result> result;
        sounds.clear();
        auto heard = state->shop.enchant.finished.Connect([&](const auto& finished) { result = finished; });
        Click(Part(L"OKButton"));
        EXPECT_TRUE(Comes([&] { return result.has_value(); }));
        Run();
        EXPECT_FALSE(GetSpeech().starts_with(L'$') || Part(L"InfoBack/InfoText").GetText().starts_with(L'$'));
        return result.value();
    }

    // How the last work ended for the ear.
    std::wstring GetEndSounds() const {
        std::wstring heard;
        // Cuts the 7 letters of Enchant off and keeps the order of playing: EnchantComplete
        // followed by EnchantExtraction gives "Complete Extraction ", with a space at the end.
        for (const std::wstring& sound : sounds)
            if (sound.starts_with(L"Enchant")) heard += sound.substr(7) + L' ';
        return heard;
    }

    Database::Enchant::EnchantTableManager& tables =
        const_cast<Database::Enchant::EnchantTableManager&>(Practice::GetData().enchantTableManager);
    // Copied through the reference above, so it has to be declared after it.
    const Database::Enchant::EnchantTableManager shipped = tables;
};

TEST_F(EnchantPopupTest, StrengthensWithEveryOutcome) {
    for (const wchar_t* group : {L"Sounds/Interface.xml", L"Sounds/Stage.xml"})
        screen.system.audio->LoadSoundGroup(group);
    Begin({Goods(L"SteelSword", {1, 0}), Goods(L"RosyMeltGrit", {1, 1}, 99), Goods(L"SmithsOil", {1, 2}, 5),
        Goods(L"BrassRing", {1, 3}), Goods(L"SleepyDragonCrystal3", {1, 4}, 99), Goods(L"SmithsPutty", {1, 5}, 2)});
    Visit(Constants::Smithy);
    EXPECT_EQ(At(L"Smithy/Tabs/Tab1").GetText(), Locale::LocalizeText(L"$Shop.Tab.Reinforcement$"));
    EXPECT_EQ(GetSpeech(), Speech(L"Reinforcement_Open"));
    Foretell(EnchantSystem::Result::Success);
    auto isHeard = [this](const wchar_t* sound) { return screen.system.audio->CountPlaying(sound) > 0; };
    Put(3);
    EXPECT_EQ(GetSpeech(), Speech(L"Reinforcement_Taget_Added_Failed_ImpossibleItem"));
    Put(0);
    EXPECT_TRUE(isHeard(L"Equip.EquipWeapon") && !isHeard(L"Equip.EquipJewellery")) << "only what lies on the anvil";
    Put(2, L"Anvil/Helper/SubItemSlot");
    View name = Part(L"InfoBack/Name");
    EXPECT_GE(name.GetSize().y, name.GetTextHeight());
    EXPECT_GE(Part(L"InfoBack/InfoText").GetArea().top, name.GetArea().bottom);
    Hover(Part(L"OKButton"));
    Press(Event::F1);
    Run(0.3f);
    Save(L"enchant");
    ExpectShown(At(L"Smithy"), "enchant");
    // Lets a minute pass for the sounds alone, while the bar stands still. Sounds that don't
    // repeat would be over by then.
    screen.system.audio->Update(60);
    EXPECT_TRUE(isHeard(L"UISound.EnchantGauge") && isHeard(L"Ambience.WeaponShop")) << "they go on";
    Press(Event::F2); // stops the bar
    EXPECT_FALSE(isHeard(L"UISound.EnchantGauge"));
    Run(2);
    // Longer than the work needs if it went on: a stopped bar must not cost him anything.
    EXPECT_EQ(hero.Money, 500'000u);
    Press(Event::F1);
    Click(At(L"Smithy/Tabs/Tab2"));
    EXPECT_FALSE(isHeard(L"UISound.EnchantGauge")) << "it is given up";
    Click(At(L"Smithy/Tabs/Tab1"));
    Put(0);
    Put(2, L"Anvil/Helper/SubItemSlot");
    EXPECT_EQ(Work().outcome, EnchantSystem::Result::Success);
    // Of 5 oils 3 are gone, for the one work that was finished. The two that were broken off have
    // taken none.
    EXPECT_EQ(In({1, 2}), "SmithsOil x2 0");
    Click(Part(L"OKButton")); // on to the next level
    EXPECT_EQ(state->shop.enchant.GetTargetItem().position, (ItemPosition{1, 0}));
    Click(Part(L"CancelButton"));
    EXPECT_FALSE(state->shop.enchant.GetTargetItem().stack);
    // One film is there after the success, and none once he has changed the tab.
    for (size_t films : {1, 0}) {
        EXPECT_EQ(At(L"Smithy/Movie").Get()->getChildCount(), films);
        Click(At(L"Smithy/Tabs/Tab2")); // the success doesn't follow him there
    }

    // All three are indexed by the number of the outcome, from 0 for success to 3 for destruction.
    constexpr const wchar_t *Ends[] = {L"_Success", L"_Failed", L"_Failed_Down", L"_Failed_Destroy"},
                            *Films[] = {L"Success", L"Failed_Normal", L"Failed_DownGrade", L"Failed_Destroy"},
                            *Sounds[] = {L"EnchantReinforcementSuccess", L"EnchantReinforcementFailedNormal",
                                L"EnchantReinforcemenFailedToDown", L"EnchantReinforcemenFailedToDestroy"};
    for (auto [tab, work, instance] :
        {std::tuple{L"Tab1", L"Reinforcement", 7 << 25}, {L"Tab2", L"LightReinforcement", 2 << 22}}) {
        Click(At(L"Smithy/Tabs").At(tab));
        const bool isSeen = instance == 7 << 25;
        Tests::LogLines log; // of films that can't be played
        // The films of the first tab have to play for its pictures, so they are spoilt only when
        // the second one begins.
        if (!isSeen) SpoilFilms();
        for (int wanted = 0; wanted < 4; ++wanted) {
            Foretell(wanted);
            // The last outcome may have changed or destroyed the sword, so each round begins with
            // a fresh one in the same place.
            Me().Give(Goods(L"IronSword", {1, 0}, 1, instance));
            Run();
            Put(0);
            lines.clear();
            sounds.clear();
            Click(Part(L"OKButton"));
            state->shop.enchant.RequestEnchant(); // without waiting for the bar
            // Success is 0, so -1 has to stand for no answer yet.
            int outcome = -1;
            auto heard = state->shop.enchant.finished.Connect([&](const auto& result) { outcome = result.outcome; });
            ASSERT_TRUE(Comes([&] { return outcome >= 0; }));
            EXPECT_EQ(outcome, wanted) << StringUtil::ToNarrow(work);
            EXPECT_EQ(lines, std::vector<std::wstring>()) << "nothing new has come";
            EXPECT_EQ(GetSpeech(), Speech(work + std::wstring(Ends[outcome])));
            EXPECT_TRUE(std::ranges::count(sounds, L"EnchantComplete") &&
                        std::ranges::count(sounds, outcome ? L"EnchantFailed" : L"EnchantSuccess"));
            // One sound at most belongs to the outcome. Success has one in the first tab alone,
            // hence the second condition; the three failures sound alike in both tabs.
            for (int end = 0; end < 4; ++end)
                EXPECT_EQ(std::ranges::count(sounds, Sounds[end]), end == wanted && (wanted || isSeen));
            // The log is kept for all four rounds of a tab, so the lines add up: after round 2
            // films 0, 1 and 2 have been missed once each and film 3 not yet. In the first tab
            // nothing may be missing.
            for (int end = 0; end < 4; ++end)
                EXPECT_EQ(log.Count(Format(L"no movie Flash/Shop/Enchant/Enchant_%s/", Films[end])),
                    !isSeen && end <= wanted);
            if (!isSeen) continue;
            Run(0.3f);
            Save(L"enchant" + std::wstring(Ends[outcome]));
            ExpectShown(At(L"Smithy"), StringUtil::ToNarrow(L"enchant" + std::wstring(Ends[outcome])));
        }
    }

    Me().Give(Goods(L"IronSword", {1, 0}, 1, 1ll << 47));
    Click(At(L"Smithy/Tabs/Tab3"));
    Put(0);
    // This work needs the putty as well as the sword, and uses up one of the two.
    EXPECT_FALSE(Part(L"OKButton").IsEnabled());
    Put(5, L"Anvil/Helper/SubItemSlot");
    Work();
    EXPECT_EQ(In({1, 0}), "IronSword x1 0");
    EXPECT_EQ(In({1, 5}), "SmithsPutty x1 0");
    Click(At(L"Smithy/Tabs/Tab4"));
    Save(L"enchant-help");
    ExpectShown(At(L"Smithy"), "enchant-help");
    Click(At(L"Smithy/ExitButton"));
    EXPECT_FALSE(isHeard(L"Ambience.WeaponShop"));
}

TEST_F(EnchantPopupTest, AppraisesUndoesMeltsAndBrews) {
    Begin({Goods(L"SteelSword", {1, 0}), Goods(L"SmithsPutty", {1, 1}), Goods(L"MurkleJelly", {1, 2}, 3),
        Goods(L"MurkleJelly", {1, 3}, 4), Goods(L"BrassRing", {1, 4})});
    screen.system.audio->LoadSoundGroup(L"Sounds/Interface.xml");
    Visit(Constants::Laboratory);
    Put(4);
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Equip.EquipJewellery"), 1) << "though it is for all classes";
    // Takes the ring's place on the anvil. The sword is then appraised, set back and melted, in
    // this order, because melting leaves no sword for the others.
    Put(0);
    EXPECT_TRUE(Database::Enchant::EnchantBitfields(Work().items.at(0).instance).IsAppraised());
    EXPECT_EQ(GetEndSounds(), L"Complete ");
    Hover(Part(L"Anvil/ResultSlot"));
    Save(L"enchant-appraised");
    ExpectShown(At(L"Smithy"), "enchant-appraised");
    Click(At(L"Smithy/Tabs/Tab3"));
    Put(1, L"Anvil/Helper/SubItemSlot");
    Put(0);
    Work();
    EXPECT_EQ(GetEndSounds(), L"Success ");
    EXPECT_EQ(In({1, 0}), "SteelSword x1 0");
    Click(At(L"Smithy/Tabs/Tab2"));
    Put(0);
    Work();
    EXPECT_EQ(GetEndSounds(), L"Complete Extraction ");
    // Something that came out of the sword may lie here now, so the place need not be empty.
    EXPECT_FALSE(In({1, 0}).starts_with("SteelSword"));
    Click(At(L"Smithy/ExitButton"));

    Visit(Constants::MagicGrant);
    Put(3);
    Work();
    Save(L"enchant-alchemy");
    ExpectShown(At(L"Smithy"), "enchant-alchemy");
    // A brew takes 5 jellies from both stacks together: 3 + 4 - 5 = 2. That isn't enough for
    // another, so the amount below reads 2/5 and the button is disabled.
    EXPECT_EQ(In({1, 3}), "MurkleJelly x2 0");
    Put(3);
    EXPECT_EQ(Part(L"Stuff/Rows/Row1/Amount").GetText(), L"2/5");
    EXPECT_EQ(GetColor(Part(L"Stuff/Rows/Row1/Amount")), MoneyField::Lack);
    EXPECT_FALSE(Part(L"OKButton").IsEnabled());
    Click(At(L"Smithy/ExitButton"));
    EXPECT_TRUE(state->inventory.IsAvailable({1, 3}));
}

TEST_F(EnchantPopupTest, MeltingBrewingAndAppraisingCanFail) {
    using Result = EnchantSystem::Result;
    Begin({Goods(L"SteelSword", {1, 0}), Goods(L"IronSword", {1, 1}), Goods(L"MurkleJelly", {1, 2}, 10)});
    Visit(Constants::MagicGrant);
    for (bool succeeds : {false, true}) {
        // The bool becomes a rate of 0 or 1. Ten jellies are enough for both rounds.
        tables.alchemy.at(StringUtil::Hash(L"MurkleJelly")).SuccessRate = succeeds;
        Put(2);
        const Result result = Work();
        EXPECT_EQ(result.outcome, succeeds ? Result::Success : Result::Failed);
        EXPECT_EQ(GetSpeech(), Speech(succeeds ? L"Alchemy_Success" : L"Alchemy_Failed"));
        EXPECT_EQ(GetEndSounds(), succeeds ? L"Success " : L"Failed ");
        if (!succeeds) continue;
        EXPECT_EQ(
            Part(L"Stuff/Rows/Row1/Name").GetText(), ClientLogic::Item::GetItemDisplayName(*result.items.at(0).info));
    }
    Click(At(L"Smithy/ExitButton"));

    Visit(Constants::Laboratory);
    Click(At(L"Smithy/Tabs/Tab2"));
    std::ranges::fill(tables.Extraction.Probability, 0);
    Put(0);
    EXPECT_EQ(Work().outcome, Result::Failed);
    EXPECT_EQ(GetSpeech(), Speech(L"Extraction_Default"));
    // The sword is lost although nothing was gained from it.
    EXPECT_FALSE(state->inventory.At({1, 0}));
    EXPECT_EQ(state->player.money, hero.Money);

    // The server's appraiser always finds something, so the test answers before it.
    Click(At(L"Smithy/Tabs/Tab1"));
    Put(1);
    Click(Part(L"OKButton"));
    state->shop.enchant.RequestEnchant();
    // The same sword comes back with 0 for its properties, which the window has to take for a
    // failed appraisal.
    Tell(FromServer::Identify{{{1, 1}, StringUtil::Hash(L"IronSword"), 0}});
    EXPECT_EQ(
        Part(L"InfoBack/InfoText").GetText(), Locale::LocalizeText(L"$UI.Global.Label.Enchant_Appraisal_Failed$"));
    EXPECT_EQ(GetSpeech(), Speech(L"Appraisal_Default"));
    Me().Give(Goods(L"IronSword", {1, 1}));
    Run();
}

TEST_F(EnchantPopupTest, ARefusalStandsInTheWindow) {
    std::vector<ItemSlot> full{Goods(L"MurkleJelly", {1, 0}, 10)};
    // Starts at 1 because the jelly has place 0. After a brew 5 of its 10 would remain, so the
    // work itself frees no place for what it makes.
    for (uint8_t place = 1; place < 2 * BagSize; ++place)
        full.push_back(Goods(L"BrassRing", {uint8_t(1 + place / BagSize), uint8_t(place % BagSize)}));
    Begin(full);
    Visit(Constants::MagicGrant);
    Put(0);
    Click(Part(L"OKButton"));
    EXPECT_TRUE(Comes([&] { return Part(L"InfoBack/InfoText").GetText() == Message(L"InventoryFull"); }));
    Save(L"enchant-refused");
    ExpectShown(At(L"Smithy"), "enchant-refused");
    // Raised by hand, as if the server had kept silent; the text in the window has to change and a
    // box has to come as well.
    state->link.timedOut(StageLink::Ordinary);
    EXPECT_EQ(Part(L"InfoBack/InfoText").GetText(), Message(L"NoResponse"));
    ExpectBox(L"NoResponse");
    Me().Take({1, 1});
    tables.alchemy.at(StringUtil::Hash(L"MurkleJelly")).SuccessRate = 1;
    // The jelly is still on the anvil after the refusal, so nothing has to be put there again.
    EXPECT_EQ(Work().outcome, EnchantSystem::Result::Success) << "one place is enough";
}

}
