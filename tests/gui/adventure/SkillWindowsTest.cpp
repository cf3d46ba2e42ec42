/*
 * Drives the windows for skills, for taking skills back, for quick choices and for tamed
 * familiars, by clicks, by key commands and by messages handed to the client with Tell. Tell
 * changes what the client believes without a matching act on the stage, which lets a test check a
 * window against values of its own choosing. Where an act has to be real, the stage's actor or
 * character is asked as well. Several tests build on what earlier steps left behind, such as spent
 * points, running cool-downs or the familiar chosen last, so their steps can't be reordered
 * freely.
 */
#include "gui/clientlogic/SkillBook.h"
#include "gui/slots/Cursor.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Mind.h"
#include "stagerenderer/Object.h"
#include "tests/gui/adventure/AdventureTest.h"
#include "tests/support/Shown.h"
#include "visuals/display/IStage.h"

namespace Kesk::Tests {

using SkillWindowsTest = AdventureTest;
// The hashes are the keys of a character's Skills on the stage as well as of the client's skill
// state.
constexpr uint32_t Slash = Hash(L"Slash"), Whirl = Hash(L"Whirl");

TEST_F(SkillWindowsTest, LearnsWhatLevelAndPrecedingSkillAllow) {
    // The reference is kept because he enters twice: the experience earned on the first visit has
    // to be there on the second.
    auto& hero = Newcomer();
    Enter(L"000101", hero);
    Say(L".xp 900");
    Enter(L"000101", hero); // where the player is still reminded
    Click(At(L"MainSkillPlusButton"));
    EXPECT_FALSE(IsShown(L"MainSkillPlusButton"));
    View slash = At(L"MirvoSkillPopup/Cells/Cell0"), whirl = At(L"MirvoSkillPopup/Cells/Cell1");
    // Whirl stays closed until Slash has its first level, which the next click buys.
    EXPECT_FALSE(whirl.At(L"/Plus").IsEnabled());
    Click(slash.At(L"/Plus"));
    EXPECT_EQ(slash.At(L"/Level").GetText(), L"1/5");
    EXPECT_FALSE(slash.At(L"/Plus").IsEnabled()) << "its second level is for level 6";
    EXPECT_TRUE(whirl.At(L"/Plus").IsEnabled());
    EXPECT_EQ(At(L"MirvoSkillPopup/Points").GetText(), L"3");

    // A right click casts straight from the window, seen by the cool-down and the spent mana. A
    // left click, tried further down, puts the skill on the cursor instead.
    RightClick(slash.At(L"/Slot"));
    EXPECT_TRUE(state->skills.GetCoolDown(Slash).IsRunning());
    EXPECT_LT(state->player.mpRatio, 1);
    Run(1);
    Save(L"skills");
    ExpectShown(At(L"MirvoSkillPopup"), "skills");
    // The window is open already and has to follow the message without being opened again.
    Tell(GUI::FromServer::SkillPoint{7});
    EXPECT_EQ(At(L"MirvoSkillPopup/Points").GetText(), L"7");
    // The colour changes with the last level only: 4 of 5 is still white, 5 of 5 is not.
    for (auto [level, color] : {std::pair(4, 0xFFFFFFFF), {5, 0xFFFFBA45}}) {
        Tell(GUI::FromServer::SetSkillLevel{Slash, uint16_t(level), 0});
        EXPECT_EQ(GetColor(slash.At(L"/Level")), color) << level;
    }
    Tell(GUI::FromServer::LevelUp{state->player.serial, uint16_t(state->player.level + 1), true});
    EXPECT_FALSE(IsShown(L"MainSkillPlusButton")) << "without a point";
    Click(slash.At(L"/Slot"));
    ASSERT_TRUE(VorxenUIForCEGUI::Cursor::Get());
    EXPECT_EQ(VorxenUIForCEGUI::Cursor::Get()->id, Slash);
    // The cursor is reached through static calls and not through this window, so what it holds is
    // put down before the next clicks.
    VorxenUIForCEGUI::Cursor::End();

    // Scrolled down on purpose: the new tab has to start at 0 again, or its short list would be
    // out of view.
    At(L"MirvoSkillPopup/Cells").SetValue(50);
    Click(At(L"MirvoSkillPopup/Tab").GetTabButton(1));
    EXPECT_EQ(At(L"MirvoSkillPopup/Cells").GetValue(), 0) << "the only support skill is in sight";
    Tell(GUI::FromServer::CharacterInfo{.classtype = Constants::Vire, .level = 5});
    EXPECT_EQ(At(L"MirvoSkillPopup/Tab").CountChoices(), 3) << "another class has its own tabs";
}

TEST_F(SkillWindowsTest, UnlearnsChosenLevelsOrAll) {
    auto& hero = Veteran();
    hero.Skills[Slash] = 2;
    Enter();
    int points = hero.SkillPoints, teas = Count(L"ForgetfulTea");
    // The ordinary skill window is opened first, so that the tea has something to replace.
    Key(L"MagicInfo");
    Use(L"ForgetfulTea");
    EXPECT_FALSE(IsShown(L"MirvoSkillPopup")) << "one table at a time";
    Click(At(L"MirvoSkillPointDownPopup/LeftButton"));
    EXPECT_EQ(GetBoxText(), Message(L"SkillPointDown_Failed_NonSelectSkill"));
    Press(Event::Enter);
    RightClick(At(L"MirvoSkillPointDownPopup/Cells/Cell0/Slot"));
    EXPECT_EQ(GetBoxText(), L"") << "nothing is cast from here";
    // Marks a level of Whirl, takes all marks back and marks one of Slash. If the reset failed,
    // Whirl would lose its level too.
    Click(At(L"MirvoSkillPointDownPopup/Cells/Cell1/Minus"));
    Click(At(L"MirvoSkillPointDownPopup/ResetButton"));
    Click(At(L"MirvoSkillPointDownPopup/Cells/Cell0/Minus"));
    Save(L"skills-reset");
    ExpectShown(At(L"MirvoSkillPointDownPopup"), "skills-reset");
    // Giving up chosen levels takes one F1 more than the OblivionTea below.
    Press(Event::F1);
    Press(Event::F1);
    EXPECT_EQ(GetBoxText(), Message(L"Stage_ReSetSkill_Success_UseItem"));
    Press(Event::Enter);
    EXPECT_EQ(state->skills.GetLevel(Slash), 1);
    EXPECT_EQ(state->skills.GetLevel(Whirl), 1);
    EXPECT_EQ(state->skills.points, points + 1);
    EXPECT_EQ(Count(L"ForgetfulTea"), teas - 1);

    Use(L"ForgetfulTea");
    EXPECT_TRUE(IsShown(L"MirvoSkillPointDownPopup"));
    // The flag is set by hand, without a shop. Both the window and resettingSkills have to go,
    // since the state would otherwise claim a reset that nobody sees.
    state->doing.shopping = true;
    Run();
    EXPECT_FALSE(IsShown(L"MirvoSkillPointDownPopup") || state->doing.resettingSkills) << "a shop closes it";
    state->doing.shopping = false;
    Use(L"ForgetfulTea");
    Click(At(L"MirvoSkillPointDownPopup/RightButton"));
    EXPECT_FALSE(IsShown(L"MirvoSkillPointDownPopup"));

    Use(L"OblivionTea");
    Press(Event::F1);
    EXPECT_FALSE(state->skills.HasLearnedAny());
    // One point came back with the ForgetfulTea, and the levels still learnt bring four more,
    // Slash and Whirl holding one each.
    EXPECT_EQ(state->skills.points, points + 5);
    Say(L".give OblivionTea 1");
    Use(L"OblivionTea");
    Press(Event::F1);
    EXPECT_EQ(GetBoxText(), Message(L"Stage_ReSetSkill_Failed_HaveNotSkill"));
}

TEST_F(SkillWindowsTest, TheQuickMenuTakesNumberKeysAndEsc) {
    Enter(L"000101");
    for (const wchar_t* tea : {L"ForgetfulTea", L"OblivionTea"}) {
        Use(tea);
        EXPECT_EQ(GetBoxText(), Message(L"Stage_UseReSetSkillItem_Failed_UseOnlySquare"));
        Press(Event::Enter);
    }
    // The menu has two steps: the first number opens a group, the second picks from it. There is
    // nothing to pick at 7, and Escape goes back one step, so 1 and 2 afterwards start from the
    // groups and cast Whirl.
    Key(L"QuickMagic");
    Key(L"QuickSlot 1");
    Key(L"QuickSlot 7");
    Press(Event::Escape);
    EXPECT_TRUE(state->doing.quickPopup) << "only the group closes";
    Key(L"QuickSlot 1");
    Key(L"QuickSlot 2");
    EXPECT_FALSE(state->doing.quickPopup || IsShown(L"QuickPopup"));
    EXPECT_GT(state->skills.GetCoolDown(Whirl).GetRemaining(), 5);

    Key(L"QuickMagic");
    Key(L"QuickSlot 1");
    Run(2);
    Save(L"quick-skills");
    ExpectShown(At(L"QuickPopup"), "quick-skills");
    // Level 0 means not learnt. The faintness is set on the entry as a whole, so it is read from
    // the parent of the window that holds the name.
    Tell(GUI::FromServer::SetSkillLevel{Whirl, 0, 0});
    for (auto [skill, alpha] : {std::pair(L"$Skill.Slash$", 1.f), {L"$Skill.Whirl$", 0.4f}})
        EXPECT_EQ(
            View(VorxenUIForCEGUI::FindText(gui->GetRoot(), Locale::LocalizeText(skill)).Get()->getParent()).GetAlpha(),
            alpha)
            << "faint until it is learnt";
    EXPECT_TRUE(VorxenUIForCEGUI::FindText(gui->GetRoot(), L"3").IsOnScreen()) << "the group tells its keys";
    // Another command fills the same menu while a group is open. The group's key 3 is the sign
    // whether it is still there.
    Key(L"QuickMotion");
    EXPECT_FALSE(VorxenUIForCEGUI::FindText(gui->GetRoot(), L"3").IsOnScreen()) << "it takes the group's place";
    Save(L"quick-motions");
    ExpectShown(At(L"QuickPopup"), "quick-motions");
    std::wstring said;
    // Listens at the client's own parser to what comes from the stage. said is declared earlier
    // and so outlives the handler that writes to it.
    Kesk::Net::Bindings hearing(Vorxen::Net::ClientHolder::Instance().GetStageClient().GetParser());
    hearing.On<GUI::FromServer::Chat>([&](const auto& chat) {
        if (chat.chattype == Constants::EmoteChat) said = chat.message;
    });
    Click(VorxenUIForCEGUI::FindText(gui->GetRoot(), L"[환호]환호"));
    // The chat carries the key of the text, not the words shown on the button.
    EXPECT_EQ(said, L"$Emote.Cheer$");
    EXPECT_FALSE(state->doing.quickPopup);
    Key(L"VoiceChat");
    Run();
    ExpectShown(At(L"QuickPopup"), "quick-voices");
    Key(L"VoiceChat");
    // The first round speaks, the second follows at once and is refused, the third comes after
    // Run(3) and is heard again. That makes one refusal in three tries.
    for (float later : {0.f, 0.f, 3.f}) {
        Run(later);
        for (const wchar_t* key : {L"VoiceChat", L"QuickSlot 2", L"QuickSlot 1"}) Key(key);
    }
    EXPECT_EQ(std::ranges::count(lines, GUI::SystemChatText(L"Stage_VoiceChat_Failed_DoNotCoolDownComplete")), 1);
}

TEST_F(SkillWindowsTest, AWhistleTakesATreatAndCallsAHoundThatObeys) {
    Enter(L"000101", Veteran(Constants::Vire));
    Key(L"ChangeFamiliar"); // nobody yet
    int treats = Count(L"HoundTreat");
    // The lambda is called on the spot. Its return type has to be a reference, because tamed is
    // read again after a sacrifice and must then show the shorter list, which a copy would not.
    auto& tamed = [&]() -> auto& {
        for (int i = 0; i < 2; ++i) {
            state->skills.CheckUseSkill(Hash(L"Tame"));
            Run(0.8f);
            Key(L"ChangeFamiliar");
            Key(L"FamiliarCome");
            // Gives the skill time to cool down before the second hound is called.
            Run(5.5f);
        }
        return state->objects.GetTamedFamiliars(state->player.serial);
    }
    ();
    ASSERT_EQ(tamed.size(), 2u);
    EXPECT_EQ(Count(L"HoundTreat"), treats - 2);
    EXPECT_EQ(int(Me().character.Items.Count(Hash(L"HoundTreat"))), treats - 2);
    uint32_t first = tamed[0], second = tamed[1];
    EXPECT_FALSE(Me().stage.Find(second)->mind->fights);
    // The panel opens with the first hound and only grows with the second, so its sound is heard
    // once.
    EXPECT_EQ(std::ranges::count(sounds, L"DollWindowPopup"), 1);
    Tell(GUI::FromServer::ChangeStatus{.objectserial = first, .hp = 0.5f});
    EXPECT_EQ(View(At(L"VireControl").Get()->getChildRecursive("Health")).GetProperty(L"CurrentProgress"), L"0.5");
    EXPECT_EQ(View(At(L"VireControl").Get()->getChildRecursive("Order")).GetProperty(L"Image"),
        At(L"VireControl/Command2").GetProperty(L"Icon"))
        << "its button shows what it was told";
    auto isPosing = [&](uint32_t serial) { return gui->scene.FindObject(serial)->animationCountdown.IsOn(); };
    EXPECT_FALSE(isPosing(first) || isPosing(second));
    Tell(GUI::FromServer::LevelUp{state->player.serial, 21, true});
    EXPECT_TRUE(isPosing(first) && isPosing(second)) << "they share his joy";
    // Each round checks the formation and then changes it, first by key and then by button, so the
    // 2 seen in the second round is the key's work.
    for (int formation : {1, 2}) {
        EXPECT_EQ(At(L"VireControl/FormationButton").GetProperty(L"Icon"),
            Format(L"AdventureBackdrop/formation-%d", formation));
        if (formation == 1) Key(L"FamiliarFormation");
        else Click(At(L"VireControl/FormationButton"));
    }

    EXPECT_EQ(gui->scene.GetScene().CountEffects(L"Display/Effect/Vire/NpcSelect/NpcSelect.xml"), 1) << "below one";
    const auto changes = std::ranges::count(sounds, L"DollChange");
    for (int change = 0; change < 2; ++change) Key(L"ChangeFamiliar"); // there and back
    EXPECT_EQ(std::ranges::count(sounds, L"DollChange"), changes + 2);
    for (int place : {0, 1}) {
        const Math::Rect panel = At(L"VireControl").GetArea();
        // The pictures start 48 from the panel's left and are 57 apart, so the clicks fall at 68
        // and 125. The second hound was chosen before; going to the first and back makes two
        // changes and leaves the second chosen for the orders below.
        Click({panel.left + 48 + 57 * float(place) + 20, panel.top + 34 + 30}); // its picture
        EXPECT_EQ(std::ranges::count(sounds, L"DollChange"), changes + 3 + place);
    }

    Hover(At(L"VireControl/Command3"));
    Run(0.5f);
    Click(At(L"VireControl/Command3"));
    Key(L"FamiliarSacrifice");
    EXPECT_TRUE(Me().stage.Find(second)) << "it is still cooling down";
    Run(0.7f);
    const auto drawn = ReadDrawn();
    auto sign = std::ranges::find(drawn, "AdventureBackdrop/order-shield", &Drawn::what);
    ASSERT_NE(sign, drawn.end()) << "over its head";
    // The sign is drawn around a point 30 pixels above the projected head; 3 pixels either way are
    // allowed.
    EXPECT_NEAR(sign->GetMiddle().x, gui->ToScreen(second, L"Head").x, 3);
    EXPECT_NEAR(sign->GetMiddle().y, gui->ToScreen(second, L"Head").y - 30, 3);
    Save(L"familiars");
    ExpectShown(At(L"VireControl"), "familiars");
    // Chooses the first hound, which is therefore the one sacrificed, while the second one's panel
    // stays.
    Key(L"ChangeFamiliar");
    Key(L"FamiliarSacrifice");
    EXPECT_FALSE(Me().stage.Find(first));
    EXPECT_EQ(tamed, std::vector{second});
    EXPECT_TRUE(IsShown(L"VireControl")) << "for the other one";
    Run(4);
    Key(L"FamiliarSacrifice");
    EXPECT_FALSE(IsShown(L"VireControl"));

    Me().Change(0, -Me().status.maxMp, nullptr);
    Run();
    std::wstring notice;
    auto heard = state->notices.message.Connect([&](int, const std::wstring& text) { notice = text; });
    // Run(4.1f) after each try and the emptied notice make sure that the second refusal is a new
    // one and not the first still standing there.
    for (int time = 0; time < 2; ++time, Run(4.1f)) {
        notice.clear();
        state->skills.CheckUseSkill(Hash(L"Tame"));
        EXPECT_EQ(notice, Message(L"NeedMagic"));
    }
    Me().TakeItems(Hash(L"HoundTreat"), treats - 2);
    Run();
    state->skills.CheckUseSkill(Hash(L"Tame"));
    EXPECT_EQ(
        lines.back(), Message(L"NeedReagent") + Locale::LocalizeText(L"$Item.HoundTreat$ 1"
                                                                     L"$UI.Global.ToolTipLabel.CountUnit_Label$"));
}

TEST_F(SkillWindowsTest, ThePanelOfFamiliarsGrowsIntoTheScreen) {
    Enter(L"000101", Veteran(Constants::Vire));
    int count = 0;
    // Up to five actors of the stage are declared tamed to the client alone; the stage itself
    // knows nothing of it.
    for (const Practice::Actor* actor : Me().stage.GetActors())
        if (actor->type == Constants::NonPlayer && count < 5) {
            Tell(GUI::FromServer::Tame{state->player.serial, actor->serial, 1});
            ++count;
        }
    Hover(At(L"VireControl/Command3"));
    Run(0.5f);
    Save(L"familiars-many");
    Math::Rect panel = At(L"VireControl").GetArea();
    EXPECT_EQ(panel.right, 1012);
    // Five familiars make 53 + 57 * 5 = 338, so the panel reaches from 674 to 1012: it grows to
    // the left and its right edge stays. The count is checked below, as fewer actors would prove
    // less.
    EXPECT_EQ(panel.right - panel.left, 53 + 57 * count);
    EXPECT_EQ(count, 5);
    // Only the signal is raised, no bag is opened. The edge has to move to 1024 - 288 = 736 and
    // back again.
    gui->windowShown(L"MirvoInventory", true);
    EXPECT_EQ(At(L"VireControl").GetArea().right, 1024 - 288) << "beside the bags";
    gui->windowShown(L"MirvoInventory", false);
    EXPECT_EQ(At(L"VireControl").GetArea().right, 1012);
}

}
