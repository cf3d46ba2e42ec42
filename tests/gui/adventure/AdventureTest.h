/*
 * Gives tests a stage with the adventure's windows and the steps a player takes in it: walking up
 * to someone, clicking, using items and winning. The helpers act through the picture and the
 * windows where they can, so a click lands where a player would aim. Most of them let the stage
 * run afterwards, so that a test can look at the result at once.
 */
#pragma once

#include "gui/clientlogic/item/Inventory.h"
#include "gui/core/GUIManager.h"
#include "gui/flashlayer/AddCinema.h"
#include "gui/squareguimodule/AddSquare.h"
#include "gui/stageguimodule/quests/AddQuests.h"
#include "gui/stageguimodule/result/AddResult.h"
#include "gui/stageguimodule/revive/AddRevive.h"
#include "gui/stageguimodule/skills/AddSkills.h"
#include "stagerenderer/StageRenderer.h"
#include "tests/stage/StageTest.h"

#include <CEGUI/GUIContext.h>
#include <CEGUI/System.h>

namespace Kesk::Tests {

using namespace Vorxen;
using StringUtil::Hash, VorxenUIForCEGUI::Event, VorxenUIForCEGUI::GUIManager, VorxenUIForCEGUI::Message;

// A stage with the windows of the adventure.
struct AdventureTest : StageTest {
    // more adds a test's own windows after the usual ones; by default it adds nothing.
    explicit AdventureTest(Add more = [](auto&) {})
        : StageTest(
              {GUI::AddSkills, GUI::AddQuests, GUI::AddRevive, GUI::AddResult, GUI::AddSquare, GUI::AddCinema, more}) {}

    bool IsShown(const std::wstring& path) const { return gui->GetRoot().Find(path).IsOnScreen(); }
    int Count(const wchar_t* item) const { return state->inventory.GetItemCount(Hash(item)); }

    void Use(const wchar_t* item) {
        // Takes the first slot that holds the item; at throws if there is none.
        state->inventory.Use(state->inventory.GetItemSlots(Hash(item)).at(0).position);
        Run();
    }

    Practice::Actor& Find(const wchar_t* name) {
        // Returns the first living actor of the kind. Throwing instead of returning null ends a
        // test with the missing name.
        for (Practice::Actor* actor : Me().stage.GetActors())
            if (actor->kind == Hash(name) && actor->IsAlive()) return *actor;
        throw std::runtime_error("nobody is " + StringUtil::ToUtf8(name));
    }

    void Place(Math::Vector3 position) {
        Me().position = position;
        Me().Report();
        Run(1); // the camera follows
    }

    void ClickOn(const wchar_t* npc) {
        uint32_t serial = Find(npc).serial;
        Draw();
        // Aims halfway between the head and the root on the screen, so the figure has to be in the
        // picture: call Place first.
        Click((gui->ToScreen(serial, L"Head") + gui->ToScreen(serial, L"root")) * 0.5f);
    }

    void TalkTo(const wchar_t* npc) {
        // Near enough for a talk; a click from afar opens no list.
        Place(Find(npc).position - Math::Vector3{50, 0, 10});
        ClickOn(npc);
    }

    // Of a list's rows, all of one height.
    Math::Vector2 Row(const std::wstring& list, int row, float height, float x = 80) {
        Math::Rect area = At(list).GetArea();
        // The point is the middle of the row, with rows counted from 0: row 1 of height 22 lies 4
        // + 33 = 37 below the top.
        return {area.left + x, area.top + 4 + height * (float(row) + 0.5f)};
    }

    void DoubleClick(Math::Vector2 point) {
        auto& context = CEGUI::System::getSingleton().getDefaultGUIContext();
        const float usual = context.getMouseButtonMultiClickTimeout();
        context.setMouseButtonMultiClickTimeout(60); // by the clock, which a slow machine would miss
        for (int click = 0; click < 2; ++click) Click(point);
        // Put back, or later single clicks at one place would count as double ones.
        context.setMouseButtonMultiClickTimeout(usual);
    }

    void OpenNpcQuest(int row) {
        DoubleClick(Row(L"NpcQuestListWindow/QuestList.ItemListBox", row, 60));
        Run(0.5f);
    }

    // Defeats all and walks into the gate.
    void Win() {
        Say(L".win");
        Run(2);
        // The gate is taken to be at the stage's first location; at throws if the stage has none.
        Place(Me().stage.info.LocationCenters.at(0));
    }
};

}
