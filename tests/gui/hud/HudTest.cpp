/*
 * Plays short scenes on a practice stage with the whole HUD in place and checks what the player
 * sees, reads and hears. A test enters a stage, adds players or monsters, passes on messages as
 * the server would send them or presses keys, lets time run, and then looks at windows, at the
 * state or at the pixels. Many checks compare the screen before and after an action, so whatever
 * else moves there has to be gone first, which is why some tests wait several seconds at the
 * start. Players and monsters are told apart by serials, and a serial is freed before it is used
 * for another object. The last tests need no stage and check single functions by their numbers.
 */
#include "tests/gui/hud/HudTest.h"
#include "gui/clientlogic/LocalPlayerData.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/QuickSlots.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/GUIManager.h"
#include "gui/core/NormalMsgBox.h"
#include "gui/slots/CharacterStatus.h"
#include "gui/slots/Cursor.h"
#include "gui/slots/StateBundleIconDisplay.h"
#include "gui/stageguimodule/hud/ChatReports.h"
#include "gui/stageguimodule/hud/ComboDisplay.h"
#include "gui/stageguimodule/hud/CommonMsg.h"
#include "gui/stageguimodule/hud/FrameRateText.h"
#include "gui/stageguimodule/hud/PCRoomExpOutput.h"
#include "gui/stageguimodule/hud/StageCenterMsg.h"
#include "gui/stageguimodule/objects/NumberAnimationManager.h"
#include "gui/stageguimodule/objects/ObjectIcons.h"
#include "gui/stageguimodule/objects/ScreenObjects.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/PlayerStore.h"
#include "practice/stage/Match.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/screen/Drawn.h"
#include "tests/screen/Pixels.h"
#include "tests/support/Language.h"
#include "tests/support/Shown.h"

#include <fstream>
#include <malloc.h>
#include <numeric>

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::Hash, Tests::ExpectDrawn;
using Numbers = NumberAnimationManager;

// A base of its own, since the first texts are read before a test begins.
struct InLanguage {
    explicit InLanguage(const wchar_t* language) { Tests::SetLanguage(language); }
    ~InLanguage() { Tests::SetLanguage(former); }

    // Members are initialised before the body of the constructor, so this is read before the new
    // language is set. The destructor puts it back for the tests that follow.
    const std::wstring former = Setting(L"Locale", L"Language", L"Korean");
};

// The order of the bases matters: the language is set before HudTest is built and restored after
// it is gone, as bases are destroyed in reverse. The parameters are the width of the screen and
// whether the language is Korean.
struct HudOnScreen : testing::WithParamInterface<std::tuple<int, bool>>, InLanguage, HudTest {
    static int GetWidth() { return std::get<0>(GetParam()); }
    static const wchar_t* GetLanguage() { return std::get<1>(GetParam()) ? L"Korean" : L"English"; }

    HudOnScreen()
        : InLanguage(GetLanguage()),
          HudTest({AddObjects, AddHud, AddMinimap, AddTalk}, GetWidth(), GetWidth() > 1024 ? 1080 : 768) {}
    void Keep(const wchar_t* name) { Save(Format(L"hud-%s-%d-%s", name, GetWidth(), GetLanguage())); }
    // The GUI is measured in units of a screen 768 high. 1920 by 1080 pixels are therefore 1920 *
    // 768 / 1080 = 1365 units wide, while 1024 by 768 stays as it is. The distances from the edges
    // are the same in both cases.
    void ExpectAtEdges() {
        Math::Vector2 size = GetScreen().GetSize();
        EXPECT_NEAR(size.x, GetWidth() > 1024 ? 1365 : 1024, 1) << "the window is full from the start";
        EXPECT_NEAR(At(L"MainMiniMap").GetArea().right, size.x - 12, 1);
        EXPECT_NEAR(At(L"ChattingDlg").GetArea().bottom, size.y - 64, 1);
        EXPECT_GE(At(L"ChattingDlg").GetArea().top, size.y - 224) << "below the windows above it";
        EXPECT_NEAR(At(L"MainQuickSlot").GetArea().left, size.x / 2 - 188, 1);
    }
};
// Two widths by two languages give four runs of each HudOnScreen test.
INSTANTIATE_TEST_SUITE_P(Screens, HudOnScreen, testing::Combine(testing::Values(1024, 1920), testing::Bool()));

TEST_P(HudOnScreen, ShowsTheSquare) {
    Enter();
    AddPlayer(L"Pim", Beside(160));
    state->objects.SetPlayerGuild(
        state->player.serial, KeskGuildInfo{.GuildId = 1, .GuildName = L"Lamplighters", .GuildLevel = 5});
    Tell(FromServer::PlayerStore::Open{
        Other, Hash(GetWidth() > 1024 ? L"MarketPermit" : L"StallPermit"), L"Potions, cheaper than at the stall"});
    const auto bundles = {L"Might", L"Ward", L"Slow"};
    for (const wchar_t* bundle : bundles) Tell(FromServer::ChangeStage{state->player.serial, Hash(bundle), 1});
    state->chat.Say(L"Meet at the fountain, 좋아 갑시다!");
    // Opens the character's window, so that its button has the selected look while that of the
    // closed inventory has the normal one.
    Key(L"StateInfo");
    Run(1);
    Keep(L"square");
    ExpectAtEdges();
    EXPECT_EQ(At(L"MainRightButton/InfoButton").GetProperty(L"NormalImage"), L"Mirvo/button-selected") << "it is open";
    EXPECT_EQ(At(L"MainRightButton/InvenButton").GetProperty(L"NormalImage"), L"Mirvo/button-normal");
    // The details are compared for one size and language only; the other runs check the edges and
    // the texts.
    if (GetParam() == std::tuple(1024, false))
        for (auto [window, name] : {std::pair(L"MainCharacterInfo", "status"), {L"CharacterInfo", "hero"},
                 {L"MainQuickSlot", "quick-slots"}, {L"MainXpGauge", "experience"}, {L"BuffIconDisplay", "buffs"}})
            ExpectShown(At(window), name);
    auto getIcon = [this](size_t i) { return View(At(L"BuffIconDisplay/Buffs").Get()->getChildAtIdx(i)).GetArea(); };
    // The second icon has to begin where the first one ends or further right, so the icons don't
    // overlap.
    EXPECT_GE(getIcon(1).left, getIcon(0).right);
    for (const wchar_t* bundle : bundles)
        EXPECT_TRUE(state->player.stateBundles.contains(Hash(bundle))) << "one buff doesn't end another";
    EXPECT_EQ(At(L"MainCharacterInfo/Name").GetText(), state->player.name);
    EXPECT_EQ(At(L"MainCharacterInfo/BonusInfoText").GetText(), L"") << "he has none";
    EXPECT_EQ(At(L"CharacterInfo/InfoTab/BasicInfo/CharacterStatus/HP/Value").GetText(),
        Locale::LocaleInstance().GetNumberText(int(state->player.maxHp)));
}

TEST_F(HudTest, WhatHappensIsHeard) {
    for (auto group : {L"Interface", L"Stage", L"Music"})
        screen.system.audio->LoadSoundGroup(Format(L"Sounds/%s.xml", group));
    Enter(L"000101");
    AddPlayer(L"Pim", Beside(100));
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Bgm.Steps"), 1);
    // The festival has to stay last, because it replaces the island's music and the checks after
    // the loop rely on that.
    const std::pair<const wchar_t*, std::function<void()>> cases[] = {
        {L"UISound.SystemMessage", [&] { state->notices.SystemMessage(L"A storm comes"); }},
        {L"UISound.MiniMapPing",
            [&] {
                Tell(FromServer::AddMinimapPing{1, Beside(300)});
            }},
        {L"UISound.Go_Arrow",
            [&] {
                Tell(FromServer::AddMinimapPing{2, Beside(300), FromServer::AddMinimapPing::Arrow});
            }},
        {L"Voice.Sage.Help",
            [&] {
                Tell(FromServer::Voice{Other, 0, 3});
            }},
        {L"Quest.Quest_Success",
            [&] {
                Tell(FromServer::Chat{0, Constants::SystemChat, L"Festival"});
            }},
    };
    for (const auto& [sound, happens] : cases) {
        // Counts the difference, since the same sound may be playing already.
        const int before = screen.system.audio->CountPlaying(sound);
        happens();
        EXPECT_EQ(screen.system.audio->CountPlaying(sound), before + 1) << StringUtil::ToUtf8(sound);
    }
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Bgm.Steps"), 0) << "the festival has its own";
    // Each try moves the sound on by a tenth of a second itself, so the festival's music comes to
    // its end while Comes is waiting.
    auto isBack = [&] {
        screen.system.audio->Update(0.1f);
        return screen.system.audio->CountPlaying(L"Bgm.Steps") == 1;
    };
    EXPECT_TRUE(Comes(isBack, 60)) << "but no longer";
    GUIManager& page = GUIManager::Instance();
    page.SetPvpTeams({{TeamMember{.CharacterName = L"Pim"}}});
    page.SetLoadingPvp(true);
    page.ShowLoading(LoadingPage::PageType::Stage);
    EXPECT_EQ(screen.system.audio->CountPlaying(L"Bgm.PvPLoading"), 1);
    page.HideLoading();
}

TEST_F(HudTest, TheSignOfALargeStoreIsLarger) {
    Enter();
    // Measures a sign by asking it point by point. Each hit on a horizontal line of 400 points
    // adds one to the width, and each hit on a vertical line one to the height. The sign stands
    // above its anchor, so the horizontal line lies 20 pixels higher.
    auto measure = [](const std::wstring& keeper) {
        CPlayerStoreBalloonObject sign(L"-", keeper);
        sign.SetAnchor({500, 500});
        Math::Vector2 size;
        for (int i = 0; i < 400; ++i) {
            size.x += sign.Contains({300 + float(i), 480});
            size.y += sign.Contains({500, 200 + float(i)});
        }
        return size;
    };
    // The keeper's name makes the sign 30 pixels wider and 14 higher. Only the difference is
    // checked, so the size of the plain sign doesn't matter.
    const Math::Vector2 more = measure(L"Tova") - measure(L"");
    EXPECT_EQ(std::pair(more.x, more.y), std::pair(30.f, 14.f));
}

TEST_F(HudTest, ABuffCountsDownAndOneWithoutAPictureIsLeftOut) {
    Enter();
    const Database::Info::StateBundleInfo might{.name = L"Might", .duration = 130}, unheard{.name = L"Unheard"};
    for (const auto* bundle : {&unheard, &might}) state->player.SetStateBundle(*bundle, true);
    StateBundleIconDisplay row(At(L"BuffIconDisplay/Debuffs"), 24);
    // Of 130 seconds 130, 61 and 59 are left. From a minute on whole minutes are shown, so the
    // first two read 2 and 1, and below that the seconds, 59. The bundle without a picture was set
    // first and must not take a place in the row.
    for (auto [elapsed, text] : {std::pair(0.f, L"2"), {69.f, L"1"}, {71.f, L"59"}}) {
        state->player.stateBundles.at(Hash(L"Might")).elapsed = elapsed;
        row.Show(&state->player);
        ASSERT_EQ(row.GetCount(), 1u);
        EXPECT_EQ(View(At(L"BuffIconDisplay/Debuffs").Get()->getChildAtIdx(0)->getChildAtIdx(0)).GetText(), text);
    }
    const Database::Info::StateBundleInfo ward{.name = L"Ward", .duration = 130};
    state->player.SetStateBundle(ward, true);
    // Ward has run for 100 seconds and Might for 71, so Ward moves to the front although it was
    // added later, and 130 - 100 = 30 seconds are shown.
    state->player.stateBundles.at(Hash(L"Ward")).elapsed = 100;
    row.Show(&state->player);
    EXPECT_EQ(View(At(L"BuffIconDisplay/Debuffs").Get()->getChildAtIdx(0)->getChildAtIdx(0)).GetText(), L"30")
        << "the oldest comes first";
    state->player.stateBundles.at(Hash(L"Ward")).elapsed = 130;
    row.Show(&state->player);
    EXPECT_EQ(row.GetCount(), 1u) << "its time is over";
    // Neither bundle is a debuff, so a row restricted to debuffs stays empty.
    StateBundleIconDisplay debuffs(At(L"BuffIconDisplay/Buffs"), 24, StateBundleIconDisplay::Debuff);
    debuffs.Show(&state->player);
    EXPECT_EQ(debuffs.GetCount(), 0u);
    state->player.stateBundles.clear();
    row.Show(&state->player);
    // The icon's window is kept for later use and only hidden, so it can still be reached by its
    // index.
    EXPECT_FALSE(At(L"BuffIconDisplay/Debuffs").Get()->getChildAtIdx(0)->isVisible());
}

TEST_P(HudOnScreen, ShowsABossFight) {
    Enter(L"000102");
    state->objects.RemoveNonPlayers();
    AddMonster(L"Colossus", Beside(170, 20));
    AddMonster(L"Thornback", Beside(60, -90), Monster + 2);
    Me().stage.peaceful = true;
    AddPlayer(L"Ysolde", Beside(-110, 40));
    EXPECT_FALSE(At(L"MainBossGauge").IsVisible());
    gui->EventRaised({.Type = 10, .DisplayType = 1});
    gui->EventRaised({.Type = 4, .DataPath = L"$Stage.Kiln.Boss$"});
    Tell(FromServer::AddMinimapPing{7, Beside(-300), FromServer::AddMinimapPing::Arrow});
    Tell(FromServer::Voice{Other, 0, 3});
    // Eleven blows a tenth of a second apart stay within the three seconds that a combo lasts, so
    // they count as one.
    for (int blow = 0; blow < 11; ++blow) Hurt(Monster, 20), Run(0.1f);
    Run(0.6f);
    Hurt(Monster, 284, Hit::Critical | 0x1000, 6);
    Hurt(Monster + 2, 26);
    Hurt(state->player.serial, 190, 0x200);
    Run(0.15f);
    // Has to come soon after the blows, while their numbers and signs are still on the screen. The
    // items are dropped only afterwards and so don't belong to this comparison.
    if (GetParam() == std::tuple(1024, false)) ExpectDrawn(ReadDrawn(), "fight");
    Tell(FromServer::CreateItem{Monster + 3, Hash(L"TideChest"), Beside(-60, -90), {}, L"Ysolde"});
    // The chest has taken Monster + 3, so the two items get + 4 and + 5. They lie at one point,
    // and their names have to be moved apart.
    for (uint32_t item = 4; const wchar_t* name : {L"HealingPotion", L"IronSword"}) // on one heap, but legible
        Tell(FromServer::CreateItem{Monster + item++, Hash(name), Beside(-70, -85)});
    Keep(L"fight");
    EXPECT_TRUE(At(L"MainBossGauge").IsVisible());
    EXPECT_EQ(At(L"MainBossGauge/Name").GetText(), Locale::LocalizeText(L"$Npc.Colossus$"));
    EXPECT_NEAR(StringUtil::ToFloat(At(L"MainBossGauge/ProgressBar").GetProperty(L"CurrentProgress")),
        state->objects.FindNpc(Monster)->hpRatio, 0.01f);
    EXPECT_EQ(
        At(L"MainCharacterInfo/Hp/Number").GetText(), Format(L"%d/%d ", state->player.GetHp(), state->player.maxHp));
}

TEST_F(HudTest, WhatIsDrawnOverTheSceneGoesAgain) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    AddMonster(L"Colossus", Beside(300));
    AddPlayer(L"Pim", Beside(-110));
    Tell(FromServer::DisplayTimer{}); // no clock, which would go on
    Run(13);                          // what the island began with is gone
    const Math::Vector2 head = gui->ToScreen(Other, L"Head");
    const Math::Rect overPim{head.x - 120, head.y - 160, head.x + 120, head.y - 20};
    auto within = [&](const wchar_t* layout) { return At(layout).GetArea(); };
    const struct {
        const char* what;
        Math::Rect place;
        std::function<void()> happens;
        float seconds;
    } cases[] = {
        {"a notice", within(L"MirvoStageSystemMessegeOutput"), [&] { state->notices.message(0, L"The gate"); }, 6.3f},
        {"a place's name", within(L"MirvoStageLicenceOutput"), [&] { state->mission.title(false); }, 8.5f},
        {"the fire of a blow", within(L"PropertyWindow"), [&] { Hurt(state->player.serial, 9, 0x200); }, 3},
        {"a new level", overPim,
            [&] {
                Tell(FromServer::LevelUp{Other, 13, true});
            },
            4},
        {"a call", overPim,
            [&] {
                Tell(FromServer::Voice{Other, 0, 3});
            },
            8},
        {"words", overPim,
            [&] {
                Tell(FromServer::Chat{Other, Constants::NormalChat, L"Look out!"});
            },
            8},
        {"a combo with its praise", within(L"ComboDisplayWindow"),
            [&] {
                for (int blow = 0; blow < 5; ++blow) Hurt(Monster, 1);
            },
            8},
        {"blows in the air", within(L"AirComboDisplayWindow"), [&] { Hurt(Monster, 1, 0, 5); }, 8},
    };
    for (const auto& [what, place, happens, seconds] : cases) {
        SCOPED_TRACE(what);
        int shown = 0;
        // Two comparisons are nested. The inner one ends 0.3 seconds after the event and has to
        // find a clear change; the outer one begins before the event and ends after the waiting
        // time, and has to find the place as it was, apart from fewer than 50 pixels.
        const int left = CountChanges(place, [&] {
            shown = CountChanges(place, [&] { happens(), Run(0.3f); });
            Save(Format(L"hud-over-%s", StringUtil::ToWide(what)));
            Run(seconds);
        });
        EXPECT_GT(shown, 500);
        EXPECT_LT(left, 50);
    }
}

TEST_F(HudTest, AnIslandAndItsCampfireAreNamedInLargeWords) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    const Math::Rect middle = At(L"MirvoStageLicenceOutput").GetArea();
    for (auto [campfire, words] :
        {std::pair(false, state->place.info->Title.c_str()), {true, L"$UI.Global.Label.Campfire_Title$"}}) {
        state->mission.title(campfire);
        // The title is already on the screen, and no time runs while the event is raised. If the
        // event draws the same words in the same look and place, not one pixel differs.
        EXPECT_EQ(CountChanges(middle, [&] { gui->EventRaised({.Type = 4, .DisplayType = 1, .DataPath = words}); }), 0)
            << "as an event would say it";
        EXPECT_GT(CountChanges(middle, [&] { Run(6); }), 500) << "they fade";
    }
}

TEST_F(HudTest, WordsToTheTeamStandInABalloonOfTheirOwnColour) {
    Enter(L"000101");
    AddPlayer(L"Pim", Beside(-110));
    const Math::Vector2 head = gui->ToScreen(Other, L"Head");
    for (uint16_t type : {Constants::NormalChat, Constants::TeamChat}) {
        Tell(FromServer::Chat{Other, type, L"Look out!"});
        Save(Format(L"hud-words-%d", type));
        // Reads the area above the head and counts pixels of exactly the colour that belongs to
        // the kind of chat. More than 300 of them mean a filled balloon and not just a few edges
        // that happen to match.
        const auto balloon = Tests::ReadPixels(screen, {head.x - 60, head.y - 100, head.x + 60, head.y - 20});
        EXPECT_GT(std::ranges::count(balloon, type == Constants::TeamChat ? 0xFFD9F0F5 : 0xFFF6EEDA), 300) << type;
    }
}

TEST_F(HudTest, NumbersTellWhatABlowDid) {
    Enter(L"000101");
    auto& shown = gui->Add<Numbers>();
    AddMonster(L"Colossus", Beside(100));
    AddPlayer(L"Pim", Beside(-100));
    uint32_t me = state->player.serial;
    // Each case gives the target, the loss, the flags, the kind of number expected and the count
    // of words beside it. A negative loss is healing: 5 points for oneself are passed over and 6
    // are shown. A heavy blow adds two words, a miss shows one word and no number, and NoNumber
    // suppresses the word of a miss as well.
    const struct {
        uint32_t target;
        int loss;
        uint32_t flags;
        std::optional<Numbers::Kind> kind;
        size_t words;
    } cases[] = {
        {me, 100, 0, Numbers::PlayerDamage, 0},
        {me, -5, 0, {}, 0},
        {me, -6, 0, Numbers::PlayerHeal, 0},
        {Other, 1, 0, Numbers::PlayerDamage, 0},
        {Monster, 30, 0, Numbers::OwnBlow, 0},
        {Monster, 30, Hit::Heavy, Numbers::Critical, 2},
        {Monster, 30, Hit::Miss, {}, 1},
        {Monster, 30, Hit::NoNumber | Hit::Miss, {}, 0},
        {Monster, -9, 0, Numbers::MonsterHeal, 0},
    };
    for (auto [target, loss, flags, kind, words] : cases) {
        SCOPED_TRACE(testing::Message() << target << ' ' << loss << ' ' << flags);
        // Numbers and words of the case before are still in the lists, so both are emptied before
        // the next blow.
        shown.numbers.clear(), shown.words.clear();
        Hurt(target, loss, flags);
        EXPECT_EQ(shown.words.size(), words);
        ASSERT_EQ(shown.numbers.size(), size_t(kind.has_value()));
        if (kind) {
            // The sign is left out of the value, since the kind already tells healing from damage.
            EXPECT_EQ(std::pair(shown.numbers[0].kind, shown.numbers[0].value), std::pair(*kind, std::abs(loss)));
        }
    }

    for (uint32_t serial : {Other, Monster})
        for (auto [hp, mp, kind] : {std::tuple(4, 0, serial == Other ? Numbers::PlayerHeal : Numbers::MonsterHeal),
                 {-4, 0, serial == Other ? Numbers::PlayerDot : Numbers::MonsterDot}}) {
            shown.numbers.clear();
            // Changes that come by themselves have kinds of their own when something is lost. They
            // are shown even for 4 points, unlike the healing by a hit above, where 5 are too few.
            state->objects.regenerated(*state->objects.Find<CharacterData>(serial), hp, mp);
            ASSERT_EQ(shown.numbers.size(), 1u);
            EXPECT_EQ(shown.numbers[0].kind, kind);
        }
    for (uint32_t serial : {Other, Monster}) {
        shown.numbers.clear();
        state->objects.regenerated(*state->objects.Find<CharacterData>(serial), 0, 4);
        // The comparison counts as 1 for the player and 0 for the monster: regained mana is shown
        // over players only.
        EXPECT_EQ(std::ranges::count(shown.numbers, Numbers::PlayerMana, &Numbers::Number::kind), serial == Other);
    }
    // Mana from a hit is shown over oneself alone and, like health, from 6 points on.
    for (auto [target, mana, isTold] : {std::tuple(me, 5, false), {me, 6, true}, {Other, 6, false}}) {
        shown.numbers.clear();
        state->objects.hit(Hit{*state->objects.Find(target), 0, mana, me, 0, 0});
        EXPECT_EQ(std::ranges::count(shown.numbers, Numbers::PlayerMana, &Numbers::Number::kind), isTold);
    }
    shown.numbers.clear();
    const Math::Vector3 there = gui->scene.GetObjectPosition(Monster);
    // The message is dispatched directly on the client, as if the stage had sent it. The blow
    // comes from the other player, so its number must not look like one of one's own.
    Net::ClientHolder::Instance().GetStageClient().DispatchLocally(
        FromServer::ChangeStatus{Monster, there, {1, 0, 0}, 0.5f, 1, Other});
    ASSERT_EQ(shown.numbers.size(), 1u);
    EXPECT_EQ(shown.numbers[0].kind, Numbers::OthersBlow);
}

TEST_F(HudTest, TheGaugesOfTwoBossesStandBelowEachOther) {
    Enter(L"000101");
    gui->EventRaised({.Type = 10, .DisplayType = 1});
    for (uint32_t serial : {Monster, Monster + 1}) AddMonster(L"Colossus", Beside(100), serial);
    Run();
    std::vector<Math::Rect> areas;
    // The gauges are sought among the children of the root by the beginning of their names,
    // because there is one window for each boss. Hidden windows are passed over.
    for (size_t i = 0; i < gui->GetRoot().Get()->getChildCount(); ++i)
        if (View window = gui->GetRoot().Get()->getChildAtIdx(i);
            window.IsVisible() && window.GetProperty(L"Name").starts_with(L"MainBossGauge"))
            areas.push_back(window.GetArea());
    ASSERT_EQ(areas.size(), 2u);
    // Two areas don't overlap if the lower one begins no higher than the upper one ends. Taking
    // the larger top and the smaller bottom makes the order in which they were found irrelevant.
    EXPECT_GE(std::max(areas[0].top, areas[1].top), std::min(areas[0].bottom, areas[1].bottom));
}

TEST_F(HudTest, WhoPlaysInAnInternetCafeIsToldOfHisBonusAtTheCampfire) {
    Enter(L"000101");
    // The case without a bonus comes first, since the window would otherwise still be open from
    // the other one.
    for (bool inCafe : {false, true}) {
        state->player.pcRoom = inCafe;
        state->mission.title(true);
        EXPECT_EQ(At(L"MainPCRoomExpOutput").IsVisible(), inCafe);
    }
    Run(5.2f);
    EXPECT_FALSE(At(L"MainPCRoomExpOutput").IsVisible());
}

TEST_F(HudTest, OverAHeadStandHealthGuildAndName) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    AddPlayer(L"Pim", Beside(-110));
    Run(13); // his arrival is over, and what the island began with has gone
    const Math::Vector2 head = gui->ToScreen(Other, L"Head");
    const Math::Rect above{head.x - 80, head.y - 70, head.x + 80, head.y};
    // Setting the value alone draws nothing, so a frame runs inside the comparison. The same holds
    // for the guild below.
    EXPECT_GT(CountChanges(above, [&] { state->objects.FindPlayer(Other)->hpRatio = 0.3f, Run(); }), 50);
    const KeskGuildInfo guild{.GuildId = 1, .GuildName = L"Lamplighters", .GuildLevel = 5};
    EXPECT_GT(CountChanges(above, [&] { state->objects.SetPlayerGuild(Other, guild), Run(); }), 300);
    Tell(FromServer::PlayerStore::Open{Other, Hash(L"StallPermit"), L"Hats"});
    for (const wchar_t* words : {L"cinema::show", L"Hello"})
        Tell(FromServer::Chat{Other, Constants::NormalChat, words});
    Tell(FromServer::LevelUp{Other, 13, true});
    Run(0.3f);
    ExpectDrawn(ReadDrawn(), "over-a-head");
    // The comparison sees the signs vanish: the gauge, the name, the guild, the store and the
    // words all go together. They are shown again afterwards, so that the next check can see them
    // go with the player himself.
    EXPECT_GT(CountChanges(above, [&] { gui->SetHudShown(false); }), 600) << "not during a cinema";
    gui->SetHudShown(true);
    EXPECT_GT(CountChanges(above, [&] { Tell(FromServer::DestroyObject{Other}); }), 600);
    AddMonster(L"Murkle", Beside(-110));
    Run(1);
    const Math::Vector2 murkle = gui->ToScreen(Monster, L"Head");
    EXPECT_GT(CountChanges({murkle.x - 60, murkle.y - 40, murkle.x + 60, murkle.y},
                  [&] { state->objects.FindNpc(Monster)->hpRatio = 0.3f, Run(); }),
        30);
}

TEST_F(HudTest, AThingIsNamedWhereItLiesAndForHalfAMinuteWhoseItIs) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    Me().stage.peaceful = true;
    auto drop = [&](uint32_t serial, const std::wstring& owner) {
        Tell(FromServer::CreateItem{serial, Hash(L"IronSword"), Beside(-110), {}, owner});
        Run(0.5f);
    };
    drop(Monster, state->player.name);
    Run(9); // the island's name has gone
    // The name stands above the thing, and a second line above the name tells the owner. The two
    // areas are kept apart so that a change can be assigned to one line.
    const Math::Vector2 foot = gui->ToScreen(Monster, L"Head") - Math::Vector2{0, 20};
    const Math::Rect name{foot.x - 60, foot.y - 12, foot.x + 60, foot.y},
        above{foot.x - 60, foot.y - 34, foot.x + 60, foot.y - 20};
    // Half a second in drop, 9 and then 19 seconds make 28.5, so the owner is still named. Three
    // seconds more make 31.5, which is past the half minute, and his line goes.
    EXPECT_LT(CountChanges(above, [&] { Run(19); }), 20);
    EXPECT_GT(CountChanges(above, [&] { Run(3); }), 50) << "now anybody may take it";
    EXPECT_GT(CountChanges(above, [&] { drop(Monster + 1, L""); }), 50) << "a second name stands on the first";
    // When the first thing is gone, the name of the second sinks to the lower line. That is why
    // the upper area changes here and the lower one is emptied only by the next message.
    EXPECT_GT(CountChanges(above, [&] { Tell(FromServer::DestroyObject{Monster}); }), 50);
    EXPECT_GT(CountChanges(name, [&] { Tell(FromServer::DestroyObject{Monster + 1}); }), 50);
}

TEST_F(HudTest, TheColourOfAThingsNameTellsItsKind) {
    Enter();
    // Each kind of item has a colour of its own, written here as it appears in the list of drawn
    // parts. All things lie at the same place with the same serial, so each is destroyed before
    // the next one is dropped.
    for (auto [item, color] : {std::pair(L"BrassRing", "#EED"), {L"CoralNecklace", "#9C8"}, {L"LanternBoots", "#8BE"},
             {L"FestivalRobe", "#FB7"}, {L"ForgetfulTea", "#CEB"}, {L"HarbourCrier", "#FD7"}, {L"HoundTreat", "#BDF"},
             {L"LanternCharm", "#BCC"}, {L"SleepyDragonCrystal1", "#EAD"}, {L"DriftBottle", "#CAF"}}) {
        Tell(FromServer::CreateItem{Monster, Hash(item), Beside(0)});
        const auto& info = *dynamic_cast<const DroppedItemData&>(*state->objects.Find(Monster)).info;
        const std::wstring name = VorxenUIForCEGUI::ClientLogic::Item::GetItemDisplayName(info);
        const auto drawn = ReadDrawn();
        // Name and colour are sought as one entry, so the right name in another colour doesn't
        // count. Exactly one is expected, which also rules out a name drawn twice.
        EXPECT_EQ(
            std::ranges::count(drawn, Format("\"%s\" %s", StringUtil::ToUtf8(name), color), &Tests::Drawn::what), 1)
            << StringUtil::ToUtf8(item);
        Tell(FromServer::DestroyObject{Monster});
    }
}

TEST_F(HudTest, ACompanionFarAwayHasHisNameAndHisCallsAtTheEdge) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    // The right 150 pixels of the screen. The companion stands far beyond them, so whatever
    // appears here is his sign at the edge and not he himself.
    const Math::Rect edge{874, 200, 1024, 680};
    Run(13); // what the island began with has gone
    EXPECT_GT(CountChanges(edge, [&] { AddPlayer(L"Pim", Beside(900)), Run(); }), 300);
    // The command goes through four kinds of display in turn. Three steps lead from the full one
    // to none and one more back to the full one. Later 1 + 2 + 1 steps make another whole round,
    // so the test leaves the setting as it found it.
    auto change = [&](int times) {
        for (; times; --times) gui->ProcessCommand(L"SwitchPartyDirectionDisplay");
    };
    EXPECT_GT(CountChanges(edge, [&] { change(3); }), 300) << "unless the player wants none";
    change(1);
    EXPECT_GT(CountChanges(edge, [&] { Tell(FromServer::Voice{Other, 0, 3}), Run(0.3f); }), 200);
    ExpectDrawn(ReadDrawn(), "far-companion");
    change(1);
    EXPECT_GT(CountChanges(edge, [&] { change(2); }), 50) << "or his number only";
    change(1);
}

TEST_F(HudTest, AStoresSignLightsUpUnderTheMouse) {
    Enter();
    AddPlayer(L"Pim", Beside(160));
    Tell(FromServer::PlayerStore::Open{Other, Hash(L"StallPermit"), L"Potions"});
    Run();
    const Math::Vector2 head = gui->ToScreen(Other, L"Head");
    const Math::Rect sign{head.x - 80, head.y - 100, head.x + 80, head.y - 20};
    EXPECT_GT(CountChanges(sign, [&] { screen.MoveMouse(int(head.x), int(head.y) - 50), Run(); }), 200);
    uint32_t visited = 0;
    // Listens to the requests that reach the stage. The click must send one that names the keeper
    // of this store, and since it has to travel there first, the test waits for it.
    Kesk::Net::Bindings heard(Me().GetRequests());
    heard.On<ToServer::PlayerStore::List>([&](const auto& m) { visited = m.PlayerSerial; });
    Click(head - Math::Vector2{0, 50});
    EXPECT_TRUE(Comes([&] { return visited == Other; }, 3));

    // Opening a store again replaces the sign of the former one. The name over the player's head
    // is there in both cases, so the large store's own line makes it two.
    for (auto [permit, names] : {std::pair(L"StallPermit", 1), {L"MarketPermit", 2}}) {
        Tell(FromServer::PlayerStore::Open{Other, Hash(permit), L"Potions"});
        const auto drawn = ReadDrawn();
        EXPECT_EQ(
            std::ranges::count_if(drawn, [](const auto& part) { return part.what.starts_with("\"Pim\""); }), names)
            << "only a large store bears its keeper's name, too";
    }
}

TEST_F(HudTest, ABlowsSignTellsWhoWasHitAndByWhat) {
    Enter(L"000101");
    AddMonster(L"Colossus", Beside(300));
    const Math::Rect area = At(L"PropertyWindow").GetArea();
    std::vector<std::vector<uint32_t>> looks;
    // The first blow is compared with two others that each differ from it in one thing: the second
    // in who is hit, the third in the property of the blow.
    for (auto [target, property] : {std::pair(Monster, 0x200u), {state->player.serial, 0x200}, {Monster, 0x400}})
        CountChanges(area, [&, target = target, property = property] {
            Hurt(target, 9, property);
            Run(0.5f);
            for (int frame = 0; frame < 2; ++frame) Draw();
            looks.push_back(Tests::ReadPixels(screen, area));
            // Four seconds are enough for the sign to go, so the next picture holds one sign
            // alone.
            Run(4);
        });
    EXPECT_TRUE(looks[0] != looks[1] && looks[0] != looks[2]);
}

TEST_F(HudTest, ANumberRisesAndFades) {
    Enter(L"000101");
    auto& shown = gui->Add<Numbers>();
    AddMonster(L"Colossus", Beside(100));
    Hurt(Monster, 30);
    auto& number = shown.numbers.at(0).sprite;
    const float begin = number.GetQuad(0).position.y;
    Run(0.5f);
    // The y axis points down, so a smaller value means that the number has risen, here by more
    // than 20 pixels in half a second.
    EXPECT_LT(number.GetQuad(0).position.y, begin - 20);
    EXPECT_TRUE(number.IsRunning());
    Run(1);
    EXPECT_FALSE(number.IsRunning());
}

TEST_F(HudTest, TheChatTellsOfRewardsAndOpenedIslands) {
    Enter(L"000101", Newcomer());
    lines.clear();
    // This gain has to leave no line in the chat, while the next one with another first value is
    // reported.
    Tell(FromServer::XpGain{0, 20}); // of a monster
    Tell(FromServer::XpGain{1, int32_t(state->player.GetMaxExp() / 4)});
    Tell(FromServer::AcquireLicense{state->player.serial, {Hash(L"NormalScenario"), 1}});
    // A quarter of the experience is a whole number and may fall a little short of 25 percent: of
    // 1001 points it would be 250, or 24.98 percent. The expected text is therefore computed from
    // the same division.
    const std::wstring quarter = Format(L"%2.2f%%", 100. * (state->player.GetMaxExp() / 4) / state->player.GetMaxExp());
    EXPECT_EQ(lines, (std::vector{SystemChatText(L"Stage_GetExpRewardText", {{L"Runtime.ExpReward", quarter}}),
                         SystemChatText(L"Stage_AddStageLicense",
                             {{L"Runtime.StageName", Locale::LocalizeText(L"$Stage.Kiln$")}})}));
    auto getShare = [&](const wchar_t* bar) { return At(bar).GetProperty(L"CurrentProgress"); };
    // One strip jumps to the new value at once and the other follows it, so they differ right
    // after the gain.
    EXPECT_NE(getShare(L"MainXpGauge/EXPStageProgressBar"), getShare(L"MainXpGauge/EXPStageProgressBar2"));
    Run(1.5f);
    EXPECT_EQ(getShare(L"MainXpGauge/EXPStageProgressBar"), getShare(L"MainXpGauge/EXPStageProgressBar2"))
        << "the brighter strip has followed";
    lines.clear();
    // Each text is the number of its own kind, so the lines show which kinds reach the chat. Of
    // the three kinds one is left out.
    for (auto kind :
        {FromServer::DisplayText::SystemNotice, FromServer::DisplayText::Quest, FromServer::DisplayText::Mission})
        Tell(FromServer::DisplayText{kind, std::to_wstring(kind)});
    EXPECT_EQ(lines, (std::vector<std::wstring>{L"0", L"3"})) << "there they can be read again";
    Tell(FromServer::DisplayTextEvent{FromServer::DisplayText::Mission, 1, 14});
    // A dollar sign would mean that a placeholder wasn't replaced.
    EXPECT_TRUE(lines.back().find(L"14") != std::wstring::npos && lines.back().find(L'$') == std::wstring::npos);
}

TEST_F(HudTest, EachFullHourOfPlayingIsToldOnce) {
    Enter();
    // The beginning of the game is a static value, so moving it back makes the hours pass at once.
    // It has to be restored at the end, since it outlives the test.
    const auto began = ChatReports::gameBegan;
    // The second hour repeats the advice of the first, and the third brings the next level. Two
    // lines are expected for each hour and nothing besides.
    for (auto [hours, advice] : {std::pair(1, 1), {2, 1}, {3, 2}}) {
        lines.clear();
        ChatReports::gameBegan = began - std::chrono::hours(hours);
        Run();
        EXPECT_EQ(lines,
            (std::vector{
                std::to_wstring(hours) + SystemChatText(Format(L"Stage_PlayGameLongTimeWarningMessageLevel%d", advice)),
                SystemChatText(L"MirvoGamePlayCheckMessage")}));
    }
    ChatReports::gameBegan = began;
    Run();
}

TEST_F(HudTest, ACombosCountEndsAfterThreeIdleSeconds) {
    Enter(L"000101");
    auto& combo = gui->Add<ComboDisplay>();
    AddMonster(L"Colossus", Beside(100));
    for (int blow = 0; blow < 40; ++blow) Hurt(Monster, 2);
    // A miss isn't counted, and a blow that one receives doesn't end the combo, so the count stays
    // at 40.
    Hurt(Monster, 2, Hit::Miss);
    Hurt(state->player.serial, 20);
    // Just below the three seconds after which an idle combo ends.
    Run(2.8f);
    EXPECT_EQ(combo.GetDisplayedCount(), 40);
    EXPECT_GT(std::ranges::count(ReadDrawn(), "Hud/digits-tenth+0 Hud/digits-tenth+188", &Tests::Drawn::what), 0);
    const Math::Rect area = At(L"ComboDisplayWindow").GetArea();
    // The number 41 replaces 40 and has its own short movement, so the picture changes again
    // within the next 0.05 seconds without another blow.
    EXPECT_GT(CountChanges(area, [&] { Hurt(Monster, 2), combo.Update(0.06f); }), 50) << "another number stands there";
    EXPECT_GT(CountChanges(area, [&] { combo.Update(0.05f); }), 50) << "and pops";
    Run(3.1f);
    // 3.1 seconds have passed since the blow before, so a new combo begins with 1, while the
    // statistics keep the best one, 40 + 1 = 41.
    Hurt(Monster, 2);
    EXPECT_EQ(state->mission.combo.count, 1);
    EXPECT_EQ(state->mission.statistics.bestCombo, 41);
    // A combo of 41 reaches the praise Combo5 but not yet Combo6.
    for (auto [praise, isHeard] : {std::pair(L"Combo1", true), {L"Combo5", true}, {L"Combo6", false}})
        EXPECT_EQ(std::ranges::count(sounds, praise) > 0, isHeard);
}

TEST_F(HudTest, TenThousandHitsAndLinesLeaveNothingBehind) {
    Enter();
    auto& shown = gui->Add<Numbers>();
    auto& messages = gui->Add<CommonMsg>();
    AddMonster(L"Colossus", Beside(100));
    AddPlayer(L"Pim", Beside(-100));
    // All different, and in each round of the same lengths.
    auto words = [](int line) { return std::to_wstring(10'000 + line * 7919 % 90'000); };
    int said = 0;
    // One round makes a thousand hits and chat lines, waits until all of it has faded, gives
    // caches the time to drop what is unused, and returns the bytes that the heap has in use.
    auto flood = [&] {
        for (int i = 0; i < 1000; ++i) {
            Hurt(Monster, i % 2 ? -9 : 9);
            std::wstring number = words(++said);
            if (i % 20 == 0) state->notices.SystemMessage(number);
            Net::ClientHolder::Instance().GetStageClient().DispatchLocally(
                FromServer::Chat{Other, Constants::NormalChat, number});
            if (i % 100 == 0) Run(0.02f);
        }
        // The last system message was made at i = 980 and the last word at i = 999, so it is 19
        // words old.
        EXPECT_EQ(messages.items.back().text, words(said - 19));
        // A message lasts a little over six seconds, so after this wait none of the round should
        // be left.
        Run(6.2f);
        // As between the frames of the game: texts and textures that nobody shows are dropped.
        for (int frame = 0; frame < 120; ++frame) screen.graphics->CheckDevice(false);
        Resource::ResourceInstance().Update();
        lines.clear();
        lines.shrink_to_fit();
        return int64_t(mallinfo2().uordblks);
    };
    // The first round only fills caches and lists that then keep their size, and the second gives
    // the value to start from. The ten rounds after it are measured.
    flood();
    std::vector<int64_t> growths;
    for (int64_t before = flood(); growths.size() < 10;) {
        // Each growth is the difference from the round before; exchange hands out the old value
        // and stores the new one for the next turn.
        int64_t after = flood();
        growths.push_back(after - std::exchange(before, after));
    }
    // A library's thread takes a block once, at some time. A leak grows in every round.
    std::ranges::sort(growths);
    // The largest growth is at the end after sorting and is left out. Nine rounds of a thousand
    // hits and lines remain, and 9000 * 30 bytes are 270,000.
    EXPECT_LT(std::reduce(growths.begin(), growths.end() - 1), 270'000) << "thirty bytes for a hit and a line";
    // The chat keeps its newest 100 lines, so its memory is bounded too.
    EXPECT_EQ(screen.session.hero.chatLines.size(), 100u);
    EXPECT_EQ(screen.session.hero.chatLines.back().text, L"Pim : " + words(said));
    EXPECT_TRUE(shown.numbers.empty());
    EXPECT_TRUE(messages.items.empty());
}

TEST_F(HudTest, AMessageHasTheKindThatTheStageGivesItAndFadesInTwoSeconds) {
    using enum FromServer::DisplayText::Kind;
    Enter(L"000101");
    // The stage's own list assigns a kind to this text. A message with the same text has to take
    // that kind, whatever kind the caller gave; one that isn't listed keeps the caller's.
    MirvoBase::DisplayDatabase::Instance().StageInfo.DisplayText.push_back({QuestSuccess, L"Listed"});
    auto& messages = gui->Add<CommonMsg>();
    for (auto text : {L"Listed", L"Other", L"Other", L"Listed"}) state->notices.message(Debug, text);
    // Equal texts one after another are not merged, so all four stay.
    ASSERT_EQ(messages.items.size(), 4u);
    EXPECT_EQ(messages.items[0].kind, QuestSuccess);
    EXPECT_EQ(messages.items[1].kind, Debug);

    // After 4 + 2 seconds the messages are still in the list, and the next 0.2 seconds remove
    // them. The time is handed to this window directly, so nothing else moves on.
    messages.Update(4);
    messages.Update(2);
    EXPECT_EQ(messages.items.size(), 4u);
    messages.Update(0.2f);
    EXPECT_TRUE(messages.items.empty());
}

TEST_F(HudTest, TheTimerCountsPausesAndStops) {
    Enter();
    // Reads the clock from its four pictures, whose names end in the digit they show. A hidden
    // clock gives an empty text, so one comparison covers both the time and whether it is visible.
    auto clock = [&] {
        std::wstring digits;
        for (int i = 1; i <= 4; ++i) digits += At(Format(L"DisplayTimer/Number%d", i)).GetProperty(L"Image").back();
        return At(L"DisplayTimer").IsVisible() ? digits : L"";
    };
    // 754.5 seconds are 12 minutes and 34 whole seconds.
    Tell(FromServer::DisplayTimer{FromServer::DisplayTimer::CountDown, 754.5f});
    EXPECT_EQ(clock(), L"1234");
    Tell(FromServer::Pause{true});
    Run(1);
    EXPECT_EQ(clock(), L"1234");
    Tell(FromServer::Pause{false});
    // The clock has four digits, so a time beyond them is held at 99 minutes and 59 seconds.
    Tell(FromServer::DisplayTimer{FromServer::DisplayTimer::CountDown, 1e9f});
    EXPECT_EQ(clock(), L"9959");
    Tell(FromServer::DisplayTimer{FromServer::DisplayTimer::CountUp, 1});
    // Stops the clock where it stands: 2.5 seconds later it still shows the 1 with which the
    // message before began, and neither counts on nor takes over the 30.
    Tell(FromServer::DisplayTimer{7, 30}); // of a kind that nobody knows
    Run(2.5f);
    EXPECT_EQ(clock(), L"0001");
    Tell(FromServer::DisplayTimer{FromServer::DisplayTimer::CountDown, 0.5f});
    Run(0.6f);
    EXPECT_EQ(clock(), L"");
}

TEST_F(HudTest, QuickSlotsAreFilledUsedMovedAndCleared) {
    // The file has to be written before the stage is entered, because the label of the key is
    // expected on the slot right from the start.
    Tests::WriteFile("KeyInput_MirvoClient.xml",
        R"(<KeyInputs><KeyInput Code="KEY_PAGEUP" Group="UI_INPUT" CommandLine="QuickSlot 3"/></KeyInputs>)");
    Enter(L"000101", Newcomer());
    EXPECT_EQ(View(At(L"MainQuickSlot/NormalSlot03").Get()->getChildAtIdx(0)).GetText(), L"PgUp");
    Say(L"give HealingPotion 5");
    QuickSlots& quick = state->quickSlots;
    HeldItem potion = state->inventory.GetItemSlots(Hash(L"HealingPotion")).at(0);
    int owned = state->inventory.GetItemCount(potion.stack.GetHash());

    Key(L"QuickSlotPageChange");
    Cursor::Begin({.position = potion.position, .stack = potion.stack, .count = 1});
    // On the second page a window stands for 10 plus the last digit of its number: NormalSlot10 is
    // the slot 10 + 0 and NormalSlot03, used below, is 10 + 3 = 13.
    Click(At(L"MainQuickSlot/NormalSlot10"));
    ASSERT_TRUE(Comes([&] { return bool(quick.GetItem(10)); }));

    Drag(At(L"MainQuickSlot/NormalSlot10"), At(L"MainQuickSlot/NormalSlot03"));
    // A move is confirmed by the stage, so the test waits for the target. The source has to be
    // empty by then, since the item was moved and not copied.
    ASSERT_TRUE(Comes([&] { return bool(quick.GetItem(13)); }));
    EXPECT_FALSE(quick.GetItem(10));

    Me().hp /= 2;
    Hurt(state->player.serial, 20);
    // While a trade is open the key must not use the potion, so its count stays. With the trade
    // closed, the same key takes one away.
    state->doing.trading = true;
    Key(L"QuickSlot 3");
    EXPECT_EQ(quick.GetItem(13).count, owned);
    state->doing.trading = false;
    Key(L"QuickSlot 3");
    EXPECT_TRUE(Comes([&] { return quick.GetItem(13).count == owned - 1; }, 3));

    std::wstring partyPage;
    auto heard = gui->commands[L"PartyPage"].Connect([&](const std::wstring& page) { partyPage = page; });
    // With Ctrl held the key chooses a page of the party instead of using a slot. The last key
    // comes after the release and must not reach that command, so only the 2 is heard.
    for (const wchar_t* key : {L"LCtrl Pressed", L"QuickSlot 2", L"LCtrl Released", L"QuickSlot 5"}) Key(key);
    EXPECT_EQ(partyPage, L"2");

    Key(L"LShift Pressed");
    // With Shift held the slot keys turn the pages: 0 chooses page 1 and 1 chooses page 0.
    Key(L"QuickSlot 0");
    EXPECT_EQ(quick.GetPage(), 1);
    Key(L"QuickSlot 1");
    EXPECT_EQ(quick.GetPage(), 0);

    // The page shown to the player counts from 1, while GetPage counts from 0.
    for (auto [arrow, page] : {std::pair(L"Down", L"2"), {L"Up", L"1"}}) {
        Click(At(Format(L"MainQuickSlot/%sArrowButton", arrow)));
        EXPECT_EQ(At(L"MainQuickSlot/Page").GetText(), page);
    }

    gui->SetHudShown(false);
    // The page changes while the HUD is hidden, so the slots have to catch up before they are seen
    // again.
    quick.SelectQuickSlotPage(1);
    Run();
    gui->SetHudShown(true);
    EXPECT_NE(At(L"MainQuickSlot/NormalSlot03").GetProperty(L"Image"), L"") << "in the first picture after a cinema";
    quick.SelectQuickSlotPage(0);

    // 300 is no slot. Both messages have to be passed over, and the item in slot 13 stays where it
    // is.
    Tell(FromServer::QuickSlot{300, potion.stack.GetHash()});
    Tell(FromServer::MoveQuickSlot{13, 300});
    EXPECT_TRUE(quick.GetItem(13));
    Cursor::droppedOutside({.source = Drag::QuickSlot, .id = 13});
    EXPECT_TRUE(Comes([&] { return !quick.GetItem(13); }, 3));
}

TEST_F(HudTest, ASkillInAQuickSlotDarkensWhileItCoolsDown) {
    Enter(L"000101");
    Cursor::Begin({.source = Drag::Skill, .id = Hash(L"Whirl")});
    View slot = At(L"MainQuickSlot/NormalSlot05");
    Click(slot);
    ASSERT_TRUE(Comes([&] { return state->quickSlots.GetSkill(5) == Hash(L"Whirl"); }, 3));
    Hover(slot);
    const std::wstring title = Format(L"%s Lv%d", Locale::LocalizeText(state->skills.Find(Hash(L"Whirl"))->DisplayName),
        state->skills.GetLevel(Hash(L"Whirl")));
    EXPECT_TRUE(FindText(GetScreen(), title)) << "its tooltip";
    // The mouse leaves the slot first, so that neither the tooltip nor the look under the mouse is
    // counted as a change.
    screen.MoveMouse(500, 300);
    Run();
    EXPECT_GT(CountChanges(slot.GetArea(), [&] { Key(L"QuickSlot 5"), Run(0.5f); }), 300);
}

TEST_F(HudTest, EachButtonRunsItsCommand) {
    Enter();
    const std::pair<const wchar_t*, const wchar_t*> buttons[] = {{L"MainLeftButton/QuickVoiceButton", L"VoiceChat"},
        {L"MainLeftButton/QuickMotionButton", L"QuickMotion"}, {L"MainLeftButton/QuickMagicButton", L"QuickMagic"},
        {L"MainLeftButton/MsgrButton", L"Community"}, {L"MainLeftButton/GuildButton", L"GuildInfo"},
        {L"MainRightButton/SkillButton", L"MagicInfo"}, {L"MainRightButton/QuestMissionButton", L"MissionInfo"},
        {L"MainRightButton/InvenButton", L"Inventory"}, {L"MainRightButton/Menubutton", L"Menu"},
        {L"MainRightButton/InfoButton", L"StateInfo"}};
    std::wstring run;
    // Holds the connections until the end of the test, so that the handlers are still there for
    // every click.
    std::vector<std::shared_ptr<void>> heard;
    for (const auto& [button, command] : buttons)
        heard.push_back(gui->commands[command].Connect([&run, name = command](const auto&) { run += name; }));
    for (const auto& [button, command] : buttons) {
        // Cleared before each click, so a button that ran a second command as well would fail too.
        run.clear();
        Click(At(button));
        EXPECT_EQ(run, command);
    }
    // Depends on the order of the list: the last button is the one that opens this window.
    EXPECT_TRUE(At(L"CharacterInfo").IsVisible());
    gui->windowShown(L"NpcQuestListWindow", true);
    EXPECT_FALSE(At(L"CharacterInfo").IsVisible()) << "they lie in one place";
    // During a reset of the skills the key has to answer with a message and leave the window
    // closed.
    state->doing.resettingSkills = true;
    Key(L"StateInfo");
    EXPECT_EQ(GetBoxText(), Message(L"Stage_OpenCharacterStatePage_Error_NowSkillReSet"));
    EXPECT_FALSE(At(L"CharacterInfo").IsVisible());
}

TEST_F(HudTest, AQuickSlotLastsAsLongAsItsStack) {
    Enter(L"000101", Newcomer());
    Say(L"give HealingPotion 5");
    Inventory& bags = state->inventory;
    auto stacks = bags.GetItemSlots(Hash(L"HealingPotion"));
    auto [place, potion] = stacks.at(0);
    Tell(FromServer::QuickSlot{1, potion.GetHash()});

    // An item laid out for a trade is only set aside. A frame runs in this state, and the quick
    // slot must still hold the item afterwards.
    for (const HeldItem& held : stacks) bags.SetTradeState(held.position, true);
    Run();
    bags.ClearTradeStates();
    EXPECT_TRUE(state->quickSlots.GetItem(1));

    bags.Consume(potion.GetHash(), bags.GetItemCount(potion.GetHash()));
    // The slot is emptied in the first frame in which no such item is left. The stack is put back
    // only after that, which shows that the slot itself was cleared and didn't merely find nothing
    // to show.
    Run();
    bags.Set(place, potion);
    EXPECT_FALSE(state->quickSlots.GetItem(1));
}

TEST_F(HudTest, BlindnessAndAFaintCloudTheView) {
    Enter(L"000101");
    state->objects.RemoveNonPlayers();
    // Adds up the green channel of all pixels as a measure of light. Only ratios to the clear view
    // are compared, so the content of the scene matters little.
    auto brightness = [&] {
        Draw();
        uint64_t sum = 0;
        for (uint32_t pixel : screen.GetPixels()) sum += pixel >> 8 & 0xFF;
        return double(sum);
    };
    double clear = brightness();
    Say(L"show blind");
    Save(L"hud-blind");
    EXPECT_LT(brightness(), clear / 2);
    // The blindness has to lift by itself within this time, leaving at most a twentieth of the
    // light lacking.
    Run(5.2f);
    EXPECT_GT(brightness(), clear * 0.95);
    Say(L"die");
    Run(1);
    Save(L"hud-faint");
    EXPECT_LT(brightness(), clear * 0.9);
}

TEST_F(HudTest, AWardHasAGaugeUntilAnEventHidesIt) {
    Enter(L"000101");
    AddMonster(L"Apprentice", Beside(100));
    Hurt(Monster, 40);
    state->mission.title(false);
    Save(L"hud-ward");
    EXPECT_TRUE(At(L"MainNpcGauge").IsVisible());
    auto& messages = gui->Add<CommonMsg>();
    // Eight messages fit. The ninth pushes out the first, so the second is the oldest, and it has
    // to stand below the gauge instead of on it.
    for (int line = 1; line <= 9; ++line) state->notices.SystemMessage(Format(L"%d / 9", line));
    EXPECT_EQ(messages.items.size(), 8u);
    Save(L"hud-messages");
    const auto drawn = ReadDrawn();
    auto oldest = std::ranges::find_if(drawn, [](const auto& part) { return part.what.starts_with("\"2 / 9\""); });
    ASSERT_NE(oldest, drawn.end());
    EXPECT_GT(oldest->place.top, At(L"MainNpcGauge").GetArea().bottom);
    gui->EventRaised({.Type = 11});
    Run();
    EXPECT_FALSE(At(L"MainNpcGauge").IsVisible());
}

TEST_F(HudTest, ItemCoolDownsEndWithOnesOwnResetOrDeath) {
    Enter(L"000101", Newcomer());
    Say(L"give HealingPotion 5");
    const auto& potion = *state->inventory.GetItemSlots(Hash(L"HealingPotion")).at(0).stack.info;
    auto cools = [&] { return state->inventory.GetCoolDown(potion).IsRunning(); };
    FromServer::UseItem used;
    used.playerserial = state->player.serial;
    used.itemid = potion.Id.hash;
    AddPlayer(L"Pim", Beside(50));

    // The message starts the potion's cool-down. A reset or a death of another player must not
    // touch it, nor may an ordinary blow to oneself; only the flag on one's own blow ends it.
    Tell(used);
    Hurt(Other, 1, Hit::ResetsCoolDowns);
    state->objects.PlayerDead(Other, true);
    Hurt(state->player.serial, 1);
    EXPECT_TRUE(cools());
    Hurt(state->player.serial, 1, Hit::ResetsCoolDowns);
    EXPECT_FALSE(cools());

    // Started again, because the reset has just ended it and the death needs a running one to end.
    Tell(used);
    EXPECT_TRUE(cools());
    state->objects.PlayerDead(state->player.serial, true);
    EXPECT_FALSE(cools());
}

TEST_F(HudTest, ALevelShowsWhatItChanged) {
    Enter(L"square", Newcomer());
    Tell(FromServer::LevelUp{state->player.serial, 2, true});
    Run(0.6f);
    Save(L"hud-level");
    EXPECT_TRUE(At(L"ChangeStatusDisplay").IsVisible());
    // The letter is 320 wide and centred, so it begins at (1024 - 320) / 2 = 352, where the panel
    // must have ended.
    EXPECT_LE(At(L"ChangeStatusDisplay/Panel").GetArea().right, (1024 - 320) / 2)
        << "the level's letter lies beside it";
    EXPECT_EQ(At(L"MainCharacterInfo/LevelImage2").GetProperty(L"Image"), L"Mirvo/normal-2");
    ExpectShown(At(L"ChangeStatusDisplay"), "level");
    Run(4.3f);
    EXPECT_FALSE(At(L"ChangeStatusDisplay").IsVisible());

    // Describes the values before a change. Raising the first by 3 and the last by 100 makes the
    // present ones lower, so the display has to show losses as well as gains.
    LocalPlayerData::Before better{state->player.GetStatusLineValues(), {{Hash(L"Slash"), 1}}};
    better.lines.front() += 3;
    better.lines.back() += 100;
    state->player.statusChanged(better);
    Run();
    ExpectShown(At(L"ChangeStatusDisplay"), "loss");
}

TEST_F(HudTest, InAMatchNamesTellTheSide) {
    Enter(L"Breakwater");
    ExpectShown(At(L"MainCharacterInfo"), "status-match");
    EXPECT_EQ(At(L"BuffIconDisplay/Buffs").GetPosition().x, 26) << "beside what one carries there";
    auto& objects = gui->Add<ScreenObjects>();
    // Seen from team 1, the same team has the look of a friend, team 2 that of the other side, and
    // a team that isn't part of the match the plain one. The player is removed each time, as all
    // three use one serial.
    for (auto [team, look] :
        {std::pair(uint16_t(1), L"FriendLabel"), {2, L"RedPlayerLabel"}, {7, L"ObjectNameLabel"}}) {
        AddPlayer(L"Pim", Beside(100), team);
        EXPECT_EQ(objects.GetLook(*state->objects.FindPlayer(Other)), look);
        Tell(FromServer::DestroyObject{Other});
    }
    AddMonster(L"Murkle", Beside(100));
    EXPECT_EQ(objects.GetLook(*state->objects.FindNpc(Monster)), L"RedPlayerLabel");
}

struct LabelsTest : HudTest {
    // The function has to run after the constructor, as the nullptr below is assigned once the
    // base is built and would wipe out an earlier result. Each Enter makes the object anew, so the
    // pointer is valid only for the stage entered last.
    LabelsTest() : HudTest({[this](StageGUIBase& gui) { objects = &gui.Add<ScreenObjects>(); }}) {}
    ScreenObjects* objects = nullptr;
};

TEST_F(LabelsTest, WhereOneFightsEverybodyHasHisGauges) {
    for (bool fights : {true, false}) {
        Enter(fights ? L"000101" : L"square");
        AddMonster(L"Murkle", Beside(50));
        AddMonster(L"Colossus", Beside(50), Monster + 2);
        AddPlayer(L"Pim", Beside(50));
        auto getGauges = [&](uint32_t serial) {
            // Only for serials that have a sign on the screen, since the result is used without a
            // check. That is why the loop over all objects below asks for the hash first.
            const ScreenObject* shown = objects->Find(serial);
            return std::pair(shown->hpGauge.has_value(), shown->mpGauge.has_value());
        };
        // In a fight one sees health and mana over oneself but only health over others; in the
        // square there are no gauges at all.
        EXPECT_EQ(getGauges(state->player.serial), std::pair(fights, fights));
        for (uint32_t serial : {Other, Monster}) EXPECT_EQ(getGauges(serial), std::pair(fights, false));
        EXPECT_EQ(getGauges(Monster + 2), std::pair(false, false)) << "his lies at the screen's edge";
        EXPECT_EQ(objects->GetLook(*state->objects.FindNpc(Monster)), L"ObjectNameLabel");
        // The label depends on the team at the moment of asking, so it changes without the monster
        // being added again.
        state->objects.FindNpc(Monster)->team = 1;
        EXPECT_EQ(objects->GetLook(*state->objects.FindNpc(Monster)), L"TownLabel") << "one of ours";
        if (!fights) continue;
        int pots = 0;
        for (const ObjectData& object : state->objects.All())
            pots += object.hash == Hash(L"Pots") && getGauges(object.serial) == std::pair(true, false);
        EXPECT_GT(pots, 0);
        ScreenObject& own = *objects->Find(state->player.serial);
        const float hp = own.hpGauge->GetQuad(0).position.y, mp = own.mpGauge->GetQuad(0).position.y;
        // From top to bottom come health, mana and the head, with more than 5 pixels between them,
        // so the bars cover neither each other nor the head.
        EXPECT_TRUE(hp + 5 < mp && mp + 5 < own.head.y) << hp << ' ' << mp << ' ' << own.head.y;
    }
}

TEST_F(LabelsTest, WhoRisesByHimselfSeesThreeSecondsCounted) {
    Enter(L"Tidering");
    state->objects.PlayerDead(state->player.serial, true);
    // After 1.3 of the three seconds the count has to be visible; 1.8 more make 3.1, and it is
    // gone.
    Run(1.3f);
    Save(L"hud-revive-count");
    ExpectDrawn(ReadDrawn(), "revive-count");
    EXPECT_TRUE(objects->Find(state->player.serial)->reviveCount);
    EXPECT_FALSE(objects->Find(state->player.serial)->labelsShown) << "he lies there";
    Run(1.8f);
    EXPECT_FALSE(objects->Find(state->player.serial)->reviveCount);
}

TEST_F(HudTest, TheFrameLogHasALineForEachSecondAndTheirAverage) {
    Enter();
    // The settings are made before the counter is built and taken back after it, since all tests
    // share the configuration.
    for (auto key : {L"Showfps", L"WriteLogFrame"}) Config::ConfigInstance().Set(L"VorxenGUI", key, L"1");
    {
        FrameRateText counter(*gui);
        // Two frames of 0.6 seconds make 1.2, which completes the first line with 2 frames. Four
        // of 0.3 make 1.2 again, which gives a line with 4. The sum is 6 over 2 lines, on average
        // 3. The block ends the counter, so that its last lines are in the file before it is read.
        for (int frame = 0; frame < 6; ++frame) counter.Update(frame < 2 ? 0.6f : 0.3f);
    }
    for (auto key : {L"Showfps", L"WriteLogFrame"}) Config::ConfigInstance().Set(L"VorxenGUI", key, L"0");
    std::ifstream file("FrameLog.txt");
    std::string log{std::istreambuf_iterator(file), {}};
    // Drops the zero bytes of wide characters, which leaves plain text to compare.
    std::erase(log, 0);
    EXPECT_EQ(log, "Frame : 2\r\nFrame : 4\r\nFrame Sum: 6\r\nFrame Count: 2\r\nFrame Ave: 3\r\n");
}

TEST_F(HudTest, ASpectatorSeesTheStatusOfWhomHeFollows) {
    auto stage = OpenStage(L"Tidering");
    stage->rules = std::make_unique<Practice::Match>(*stage, Practice::Match::Limits(), std::set<std::wstring>());
    stage->Bring(Practice::Tova, {Match::Blue});
    stage->Bring(Practice::Bram, {Match::Red});
    eachFrame = [&](float) { stage->peaceful = true; };
    Enter(stage, Veteran(), {255, true});
    AddPlayer(L"Pim", {500, 0, 300});
    // A spectator belongs to neither side, so a player is shown in the colour of his own team and
    // not as friend or enemy.
    EXPECT_EQ(gui->Add<ScreenObjects>().GetLook(*state->objects.FindPlayer(Other)), L"BluePlayerLabel");
    // The panel now shows the values of the player who is followed. The quick slots stay hidden,
    // since a spectator has nothing to use, and without a target the panel goes as well.
    state->match.SetSpectatorTarget(Other);
    Run(14); // the advice and the call to begin have gone
    Save(L"hud-spectator");
    ExpectDrawn(ReadDrawn(), "spectator");
    EXPECT_EQ(At(L"MainCharacterInfo/Name").GetText(), L"Pim");
    EXPECT_FALSE(At(L"MainQuickSlot").IsVisible());
    state->match.SetSpectatorTarget(0);
    Run();
    EXPECT_FALSE(At(L"MainCharacterInfo").IsVisible());
}

TEST_F(HudTest, WithoutALifeTheStatusTakesTurnsWithTheAdvice) {
    Enter(L"000101", Newcomer(), {.lives = 0});
    state->player.pcRoom = true;
    state->player.addItemStates = {{.life = 1}};
    state->objects.PlayerDead(state->player.serial, true);
    AddPlayer(L"Pim", Beside(900));
    Tell(FromServer::Voice{Other, 0, 3});
    Save(L"hud-far-companion");
    EXPECT_EQ(At(L"MainCharacterInfo/Hp").GetProperty(L"CurrentProgress"), L"0") << "the dead have no trail";
    ExpectShown(At(L"MainCharacterInfo"), "status-fallen");
    // The status and the advice change places about every two seconds. The checks fall at 1.5,
    // 2.1, 4.1 and 6.1 seconds after the death, so they see the status, the advice, the status and
    // again the advice.
    Run(1.5f);
    EXPECT_TRUE(At(L"MainCharacterInfo").IsVisible());
    Run(0.6f);
    EXPECT_TRUE(At(L"ContinueInfo").IsVisible());
    EXPECT_FALSE(At(L"ContinueInfo/Advice").IsVisible()) << "he has no coin";
    EXPECT_FALSE(At(L"MainCharacterInfo").IsVisible());
    Run(2);
    EXPECT_TRUE(At(L"MainCharacterInfo").IsVisible() && !At(L"ContinueInfo").IsVisible()) << "they take turns";
    // Given while the status is shown. When its turn comes again, the window has the line about
    // the coin too, below the title.
    Say(L"give VigilScantCoin 1");
    Run(2);
    EXPECT_TRUE(At(L"ContinueInfo").IsVisible() && At(L"ContinueInfo/Advice").IsVisible());
    EXPECT_LE(At(L"ContinueInfo/Title").GetArea().bottom, At(L"ContinueInfo/Advice").GetArea().top);
    state->objects.PlayerDead(state->player.serial, false);
    Run();
    EXPECT_FALSE(At(L"ContinueInfo").IsVisible());
}

TEST_F(HudTest, APlainBoxGrowsWithItsTextAndGoesInTime) {
    NormalMsgBox box;
    box.Show();
    box.SetText(L"one");
    float low = box.GetRoot().GetSize().y;
    box.SetText(L"one\ntwo\nthree");
    EXPECT_GT(box.GetRoot().GetSize().y, low + 20);
    box.SetDisplayTime(2);
    // The sixth update makes 3 seconds. After the fifth, at 2.5, the box is still visible although
    // its time is 2, so it doesn't vanish at the very moment that its time is up.
    for (int update = 1; update <= 6; ++update) {
        box.Update(0.5f);
        EXPECT_EQ(box.IsVisible(), update < 6);
    }
}

TEST(CharacterStatus, TellsWhereAValueComesFrom) {
    const struct {
        float value, equipment, bundles;
        int base;
        const wchar_t* text;
    } cases[] = {{130, 25.7f, 5.2f, 100, L"(100+25+5)"}, {90, -10, 0, 100, L"(100-10)"},
        {110, 20, -10, 100, L"(100+20-10)"}, {100, 10, -10, 100, L""}, {14, 14, 0, 0, L"(+14)"}};
    for (auto [value, equipment, bundles, base, text] : cases)
        EXPECT_EQ(CharacterStatus::GetBonusText({.value = value, .contribution = {equipment, bundles}}, base), text);
}

TEST(VoiceChatObjectDisplay, PointsFromTheEdgeOfTheScreen) {
    // Zero degrees point up and the angle grows clockwise. The points keep 17 pixels from the
    // upper, left and right edges, so the right one is 1024 - 17 = 1007. The lowest is 669, which
    // leaves room at the bottom, and the middle height is (17 + 669) / 2 = 343 instead of 384.
    for (auto [degrees, point] :
        {std::pair(0.f, Math::Vector2{512, 17}), {90, {1007, 343}}, {180, {512, 669}}, {-90, {17, 343}}})
        EXPECT_EQ(VoiceChatObjectDisplay::GetEdgePoint(degrees, {1024, 768}), point) << degrees;
}

}
