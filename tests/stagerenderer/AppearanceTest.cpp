/*
 * Checks what the renderer shows of people, monsters and items: the parts they wear, how visible
 * they are, the effects and marks on them and the light they give. A test enters a stage, tells
 * the renderer what has happened, lets time pass where something fades or plays, and then asks the
 * figures, counts running effects by file or compares pixels of the drawn picture. Many
 * expectations follow a call without any Run between, which means that the change has to be there
 * at once. The glow's curve is tested alone, without a stage.
 */
#include "displaydata/CharacterRecords.h"
#include "stagerenderer/wrapper/StateGlowEffect.h"
#include "tests/screen/Light.h"
#include "tests/stagerenderer/RendererTest.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// Slots puts each item into the slot that its own EquipParts names. Retrieved items are used
// without a null check, so the ids must exist in the game's data.
struct AppearanceTest : RendererTest {
    const ItemInfo* Item(const wchar_t* id) { return game.itemInfoManager.Retrieve(id); }
    std::vector<ItemSlot> Slots(std::initializer_list<const wchar_t*> ids) {
        std::vector<ItemSlot> slots;
        for (const wchar_t* id : ids) slots.push_back({Hash(id), {0, uint8_t(Item(id)->EquipParts)}, 1, 0});
        return slots;
    }
};

TEST_F(AppearanceTest, PlayersDressOneItemAFrameTheNearestFirst) {
    Enter();
    auto clothes = Slots({L"LanternHelm", L"SteelSword"});
    renderer->CreatePlayer(10, Constants::Duz, 1, L"Far", {900, 0, 400}, East, clothes, false);
    renderer->CreatePlayer(11, Constants::Duz, 1, L"Near", {750, 0, 400}, East, clothes, false);
    // Both came with false as the last argument and are dressed over several frames. The near one,
    // 50 from the middle, gets his sword in the first frame and his helm in the second, while the
    // one 200 away still waits.
    Run(Frame);
    EXPECT_TRUE(Figure(11).HasPart(L"Weapon2"));
    EXPECT_FALSE(Figure(11).HasPart(L"Head3"));
    Run(Frame);
    EXPECT_TRUE(Figure(11).HasPart(L"Head3"));
    EXPECT_FALSE(Figure(10).HasPart(L"Weapon2"));
    renderer->FlushEquipment(10);
    EXPECT_TRUE(Figure(10).HasPart(L"Head3"));
    renderer->CreatePlayer(12, Constants::Duz, 1, L"Dressed", Middle, East, clothes, true);
    EXPECT_TRUE(Figure(12).HasPart(L"Head3") && Figure(12).HasPart(L"Weapon2"));

    renderer->ChangeEquipment(10, Item(L"FoxHood"), nullptr, 11, 0);
    EXPECT_TRUE(Figure(10).HasPart(L"FoxHead"));
    EXPECT_FALSE(Figure(10).HasPart(L"Head3"));
    // The helm was never put on again, so the renderer has to remember what lies under the hood.
    renderer->ChangeEquipment(10, nullptr, Item(L"FoxHood"), 11, 0);
    EXPECT_TRUE(Figure(10).HasPart(L"Head3"));

    // This copy sits in a position of its own, 500, so it can hide the helm only by its OnePiece
    // list and not by taking the same place.
    ItemInfo odd = *Item(L"FoxHood");
    odd.EquipParts = 500;
    odd.OnePiece = {11, 22, 9999};
    renderer->ChangeEquipment(10, &odd, nullptr, 500, 0);
    EXPECT_FALSE(Figure(10).HasPart(L"Head3")) << "covered by a one-piece item";

    // The old and the new item are the same here: taking off the one must not uncover what the
    // other still covers.
    renderer->ChangeEquipment(10, &odd, &odd, 500, 0);
    EXPECT_FALSE(Figure(10).HasPart(L"Head3")) << "by another one";

    MirvoBase::Info::EmoticonChatInfo wave{.AnimationName = L"Greeting"};
    wave.WeaponEquipHide = wave.SupportEquipHide = true;
    EXPECT_TRUE(Figure(11).HasPart(L"Support1"));
    renderer->PlayEmote(11, wave);
    EXPECT_FALSE(Figure(11).HasPart(L"Support1"));
    EXPECT_FALSE(Figure(11).HasPart(L"Weapon2"));
    Run(1.8f);
    EXPECT_TRUE(Figure(11).HasPart(L"Weapon2"));
    EXPECT_TRUE(Figure(11).IsPlaying(L"Stand"));

    renderer->PlayEmote(11, wave);
    Act(11, L"Run");
    Run(1.8f);
    EXPECT_TRUE(Figure(11).IsPlaying(L"Run")) << "the end of what he broke off is no matter";
    // A looping emote has no end of its own: 9 seconds are five times the 1.8 after which the
    // single one was over.
    wave.AnimationLoop = true;
    renderer->PlayEmote(11, wave);
    Run(9);
    EXPECT_TRUE(Figure(11).IsPlaying(L"Greeting"));
    AddMonster(Middle); // a familiar answers
    renderer->PlayNonPlayerEmote(Monster, {.AnimationName = L"AtkA1", .VirePetAnimation = true});
    EXPECT_TRUE(Figure(Monster).IsPlaying(L"AtkA1"));
    Run(3);
    EXPECT_TRUE(Figure(Monster).IsPlaying(L"Stand"));
}

TEST_F(AppearanceTest, IsHiddenUntilTheLastReasonIsGone) {
    Enter();
    EXPECT_EQ(Fire(L"Arrow", Middle).display->GetAlpha(), 1) << "only people fade in";
    AddPlayer(Other, Middle, 2);
    // Fading in takes two seconds: nothing at first, half after one second, all of him after two.
    for (float alpha : {0.0f, 0.5f, 1.0f}) {
        EXPECT_NEAR(Figure(Other).GetAlpha(), alpha, 0.01f);
        Run(1);
    }
    // The same states under another name, so that one reason to be hidden is left when Shadow
    // ends. With the cloak there are three, taken away one by one.
    StateBundleInfo second = *game.stateBundleInfoManager.Retrieve(L"Shadow");
    second.name = L"Deeper";
    ItemInfo cloak = *Item(L"BrassRing");
    cloak.States.resize(1);
    cloak.States[0].type = StateInfo::INVISIBLE;

    renderer->ChangeEquipment(Other, &cloak, nullptr, 8, 0);
    EXPECT_FALSE(Figure(Other).IsVisible());
    Switch(Other, L"Shadow", true);
    renderer->ChangeState(Other, second, true);
    // Given while he is hidden, so its Carrying effect has to wait until he is seen.
    renderer->AddPvpItem(Other, &cloak);
    renderer->ChangeEquipment(Other, nullptr, &cloak, 8, 0);
    EXPECT_FALSE(Figure(Other).IsVisible());
    Switch(Other, L"Shadow", false);
    EXPECT_FALSE(Figure(Other).IsVisible());
    EXPECT_EQ(Effects(L"States.xml|Carrying"), 0);
    renderer->ChangeState(Other, second, false);
    EXPECT_TRUE(Figure(Other).IsVisible());
    // The effect of the carried item goes and comes with its bearer. The first pass switches
    // nothing, as he is visible already.
    for (bool hidden : {false, true, false}) {
        if (hidden != !Figure(Other).IsVisible()) Switch(Other, L"Shadow", hidden);
        EXPECT_EQ(Effects(L"States.xml|Carrying"), !hidden);
    }
    renderer->UsePvpItem(Other);
    EXPECT_EQ(Effects(L"States.xml|Carrying"), 0);

    Switch(Hero, L"Shadow", true);
    Run(Frame);
    EXPECT_TRUE(Figure(Hero).IsVisible());
    EXPECT_EQ(Figure(Hero).GetAlpha(), 0.5f) << "friends see half of him";
    Switch(Hero, L"Shadow", false);
    EXPECT_EQ(Figure(Hero).GetAlpha(), 1);

    renderer->PvpPlayerDie(Other, true, false, false);
    Run(1);
    renderer->HideObject(Other, true);
    // Hiding takes one second and starts from full alpha whatever his death has done: half is left
    // after 0.5 seconds and nothing after 1.1.
    Run(0.5f);
    EXPECT_NEAR(Figure(Other).GetAlpha(), 0.5f, 0.01f) << "from all of him";
    Run(0.6f);
    EXPECT_FALSE(Figure(Other).IsVisible());
    Switch(Other, L"Dazed", true);
    EXPECT_TRUE(AddPlayer(Other, Middle, 2).display->IsVisible()) << "who comes again starts afresh";
    EXPECT_FALSE(renderer->HasReversedControls(Other) || Effects(L"States.xml|Dazed"));
    AddPlayer(10, Middle);
    renderer->HideObject(10, true);
    EXPECT_EQ(Figure(10).GetAlpha(), 0) << "who comes hidden isn't shown first";

    // The two seconds of fading in must be over before the objects are counted. After that he
    // stays in the scene for about three seconds: still there at 2.9, gone at 3.1.
    Run(2.1f);
    size_t objects = Scene().CountObjects();
    renderer->DestroyObject(Other);
    Run(2.9f);
    EXPECT_EQ(Scene().CountObjects(), objects) << "he is still fading";
    Run(0.2f);
    EXPECT_EQ(Scene().CountObjects(), objects - 1);
}

TEST_F(AppearanceTest, BundlesMorphDazeAndShowTheirEffects) {
    Enter();
    renderer->ChangeEquipment(Hero, Item(L"SteelSword"), nullptr, 0, 0);
    float height = Figure(Hero).GetHeight();
    Switch(Hero, L"Hexed", true);
    Switch(Hero, L"Dazed", true);
    Run(3);
    EXPECT_LT(Figure(Hero).GetHeight(), height / 2);
    EXPECT_TRUE(renderer->HasReversedControls(Hero));
    EXPECT_EQ(Effects(L"States.xml|Dazed"), 1);

    // Size, weapon and controls must all be back without a frame between and without equipping
    // again.
    Switch(Hero, L"Hexed", false);
    Switch(Hero, L"Dazed", false);
    EXPECT_EQ(Figure(Hero).GetHeight(), height);
    EXPECT_TRUE(Figure(Hero).HasPart(L"Weapon2"));
    EXPECT_FALSE(renderer->HasReversedControls(Hero));
    EXPECT_EQ(Effects(L"States.xml|Dazed"), 0);
}

TEST_F(AppearanceTest, ACubIsSmallerThanItsMother) {
    Enter();
    NonPlayerInfo cub = *game.npcInfoManager.Retrieve(L"Thornback");
    cub.Scale = Vector3{0.5f, 0.5f, 0.5f};
    renderer->CreateNonPlayer(Thing, cub, Middle, West);
    EXPECT_FLOAT_EQ(AddMonster(Middle).display->GetHeight() / 2, Figure(Thing).GetHeight());
    // cub is a local and dies before the fixture does, so the renderer goes first and can't refer
    // to it afterwards.
    renderer.reset();
}

TEST_F(AppearanceTest, MarksReplaceEachOtherAndGoWithTheirBearer) {
    Enter();
    AddMonster(Middle, L"Herald");
    // The index is the mark. Each of the six files in the middle is counted for each mark, so the
    // former mark must be gone when the next one shows. Marks 4 and 5 share a file, which still
    // may run only once; 0 and 7 show none of them.
    const std::wstring files[] = {L"", L"ExGray", L"ExRed", L"ExGreen", L"QuGray", L"QuGray", L"QuGreen", L""};
    for (uint8_t mark = 0; mark < 8; ++mark) {
        renderer->SetQuestMark(Monster, mark);
        for (const std::wstring& file : std::span(files).subspan(1, 6))
            EXPECT_EQ(Effects(L"Mark/NPC_Mark/" + file + L".xml"), file == files[mark]) << int(mark);
    }
    renderer->SetQuestMark(Hero, 7);
    EXPECT_EQ(Effects(L"Congratulation/Congratulation.xml"), 1);

    renderer->SetQuestMark(Monster, 3);
    renderer->SelectFamiliar(Monster, true);
    EXPECT_EQ(Effects(L"Vire/NpcSelect/NpcSelect.xml"), 1);
    renderer->DestroyObject(Monster);
    EXPECT_EQ(Effects(L"Vire/NpcSelect/NpcSelect.xml") + Effects(L"Mark/NPC_Mark/ExGreen.xml"), 0);
}

TEST_F(AppearanceTest, EachMomentHasItsEffects) {
    Enter();
    const ItemInfo &potion = *Item(L"HealingPotion"), &magic = *Item(L"MagicPotion");
    // The moments build on one another, so their order matters: an item must be carried before it
    // can be used or dropped. The hero's own potion also begins Drink, that of another player only
    // heal.
    const std::pair<std::function<void()>, const char*> moments[] = {
        {[&] { AddPlayer(Other, Middle); }, "joins "},
        {[&] { renderer->ItemUsed(Hero, potion); }, "Drink heal "},
        {[&] { renderer->ItemUsed(Other, potion); }, "heal "},
        {[&] { renderer->ItemUsed(Other, magic); }, "Magic "},
        {[&] { renderer->AddPvpItem(Other, &potion); }, "Carrying taken "},
        {[&] { renderer->UsePvpItem(Other); }, "cast "},
        {[&] { renderer->AddPvpItem(Other, &potion); }, "Carrying taken "},
        {[&] { renderer->DropPvpItem(Other); }, "dust "},
        {[&] { renderer->PvpPlayerDie(Other, true, false, false); }, ""},
        {[&] { renderer->PvpPlayerDie(Other, true, false, true); }, "dies "},
        {[&] { renderer->DestroyObject(Other); }, "leaves "},
        {[&] { AddMonster(Middle); }, "appears "},
        {[&] { renderer->DestroyObject(Monster); }, "dies "},
        {[&] { AddMonster(Middle, L"Herald"); }, ""},
        {[&] { renderer->DestroyObject(Monster); }, ""},
        {[&] { renderer->CreateItem(Thing, potion, Middle, East); }, ""},
        {[&] { renderer->DestroyObject(Thing); }, "taken "},
    };
    std::map<std::wstring, int> playing;
    for (const auto& [name, file] : display.SimpleEffects) playing[file];
    for (const auto& [act, expected] : moments) {
        // Earlier effects may still be running, as no time passes between moments, so an effect
        // has begun only if its count rises. Names come in the map's order by file, cut after the
        // bar; without a bar, npos + 1 is 0 and the whole name stays.
        for (auto& [file, count] : playing) count = Scene().CountEffects(file);
        act();
        std::wstring begun;
        for (const auto& [file, count] : playing)
            if (Scene().CountEffects(file) > count) begun += file.substr(file.find(L'|') + 1) + L' ';
        EXPECT_EQ(StringUtil::ToUtf8(begun), expected);
    }
}

TEST_F(AppearanceTest, OpponentsAreMarked) {
    auto marked = [&] {
        return std::pair(Effects(L"PartySelect/PartySelect.xml"), Effects(L"PartySelect/PartySelect_1.xml"));
    };
    for (bool spectator : {false, true}) {
        Load(L"Tidering", spectator);
        renderer->SetDisplaySettings(0x100);
        // His mark can't be decided yet, as it isn't known who the local player is; SetLocalPlayer
        // has to catch up on it.
        AddPlayer(10, Middle, 2); // before the hero
        AddPlayer(Hero, Middle);
        if (!spectator) renderer->SetLocalPlayer(Hero);
        for (uint16_t team = 1; team <= 3; ++team) AddPlayer(10u + team, Middle, team);
        // Five players stand here, but a spectator sees four marks, two of each kind, and the hero
        // only the two of the second kind.
        EXPECT_EQ(marked(), std::pair(spectator ? 2 : 0, 2));
        renderer->SetTargetSpectator(12, false, 2, false);
        EXPECT_EQ(marked(), spectator ? std::pair(2, 0) : std::pair(0, 2));
        // The number is both the argument and the count expected of each mark. A player's own view
        // must not change by it.
        for (int shown : {0, 2}) {
            renderer->ShowTeamMarkers(shown);
            EXPECT_EQ(marked(), spectator ? std::pair(shown, shown) : std::pair(0, 2));
        }
    }
}

TEST_F(AppearanceTest, TheHurtScreenIsRedAtItsEdgesOnly) {
    Enter();
    uint32_t serial = 10; // the others are there for the picture
    for (const auto& [hash, bundle] : game.stateBundleInfoManager.stateBundles) {
        // Nine columns, 80 apart: serials 10 to 17 stand in one row from x 460 to 1020, and 18
        // opens the next at 380.
        AddPlayer(serial, {380 + 80.0f * float(serial % 9), 0, serial < 18 ? 540.0f : 230.0f});
        renderer->ChangeState(serial++, bundle, true);
    }
    renderer->SetDisplaySettings(0x100);
    AddPlayer(Other, {600, 0, 400}, 2);
    renderer->AddPvpItem(Other, Item(L"BrassRing"));
    AddMonster({800, 0, 400}, L"Herald");
    renderer->SetQuestMark(Monster, 6);
    auto pointer = renderer->CreateEffect(L"Display/Effect/StorePoint/StorePoint.xml", {920, 0, 400});
    // Those who came are fully faded in after this, so the fade can't explain a difference between
    // the two pictures.
    Run(2.1f);
    Draw();
    uint32_t corner = screen.GetPixel(2, 765), middle = screen.GetPixel(512, 470);
    Hit(Hero, Monster, L"AtkA1");
    Draw();
    screen.Save(L"stage-states");
    EXPECT_GT(screen.GetPixel(2, 765) >> 16 & 255, (corner >> 16 & 255) + 30);
    EXPECT_EQ(screen.GetPixel(512, 470), middle);
}

TEST_F(AppearanceTest, AStrengthenedWeaponGlowsAndAVeilIsThin) {
    Enter();
    auto getLight = [&] {
        // The figure is held still, so that a change of light doesn't come from its pose. It stays
        // paused until Resume.
        Figure(Hero).Pause(9);
        for (int frame = 0; frame < 3; ++frame) Run(Frame), Draw();
        return Tests::GetLight(screen);
    };
    auto getGain = [&](const std::function<void()>& change) {
        const int before = getLight();
        change();
        return getLight() - before;
    };
    const ItemInfo* sword = Item(L"SteelSword");
    renderer->ChangeEquipment(Hero, sword, nullptr, 0, 0);
    // The sword replaces itself and only the last argument differs, so the gain is that of the
    // strengthening alone.
    EXPECT_GT(getGain([&] { renderer->ChangeEquipment(Hero, sword, sword, 0, 10 << 25); }), 12'000);

    auto getGainOf = [&](const wchar_t* file) {
        // Declared outside the change, so that the effect is still held when the light is measured
        // again.
        Held<Display::IEffect> effect;
        return getGain([&] { effect = renderer->CreateEffect(file, Middle); });
    };
    EXPECT_LT(getGainOf(L"Display/Effect/States.xml|Ward"), getGainOf(L"Scene/effects/effects.xml|halo"));

    Figure(Hero).Resume();
    Act(Hero, L"AtkA1");
    Run(0.2f);
    Draw();
    const int withTrail = Tests::GetLight(screen);
    // No time passes between the two pictures: the pose is the same and only the trail is missing.
    Figure(Hero).SetTrail(false);
    Draw();
    EXPECT_GT(withTrail, Tests::GetLight(screen) + 500) << "a blow leaves one behind its blade";
}

TEST(Glow, SwellsHoldsAndFallsBack) {
    MirvoBase::Info::GlowEffect effect;
    effect.Interval = 1, effect.Alpha = 0, effect.AlphaTo = 1;
    Wrapper::Glow glow{&effect};
    // Read every half second: it rises for one second, holds until 1.5, is back at 0 at 2.5 and
    // then swells again.
    for (float alpha : {0.5f, 1.0f, 1.0f, 0.5f, 0.0f, 0.5f}) EXPECT_FLOAT_EQ(glow.Advance(0.5f).w, alpha);

    // The glow reads effect through its pointer, so the change reaches it. Without an interval it
    // stays at AlphaTo.
    effect.Interval = 0;
    for (int frame = 0; frame < 5; ++frame) EXPECT_EQ(glow.Advance(0.3f).w, 1);
}

}
