/*
 * Plays timed events from small XML files through an EventManager. A test writes the event file
 * into a data folder, loads a stage by its hash, arms a list by number with PrepareEvents and then
 * passes frame times to Update. The stage has to be loaded before a list is armed, since Update
 * yields nothing until a list is.
 */
#include "displaydata/EventManager.h"

#include "tests/displaydata/Data.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

using Vorxen::MirvoBase::EventManager;

static const uint32_t Steps = StringUtil::Hash(L"000101");

// The events that are due after the time, one letter each.
static std::wstring Play(EventManager& events, std::initializer_list<float> frames) {
    std::wstring raised;
    for (float seconds : frames) {
        auto event = events.Update(seconds);
        // A frame without an event adds "-", so the string also shows in which frame an event
        // came. In "c2" the digit is the EventId, which is the key of the list.
        raised += event ? event->DataPath + std::to_wstring(event->EventId) : L"-";
    }
    return raised;
}

TEST(EventManager, RaisesOneEventAtATime) {
    DataFolder data;
    WriteFile("Display/Event/Steps.xml", R"xml(<x><EventInfo>
        <item key="1"><value>
            <item Type="4" DataPath="a" DelayTime="1"/>
            <item Type="4" DataPath="b" DelayTime="1"/>
        </value></item>
        <item key="2"><value><item Type="3" DataPath="c"/><item Type="3" DataPath="d"/></value></item>
        <item key="2"><value><item Type="3" DataPath="e"/></value></item>
    </EventInfo></x>)xml");
    EventManager events;
    events.Load(Steps);
    EXPECT_EQ(Play(events, {9}), L"-");

    events.PrepareEvents(2);
    EXPECT_EQ(Play(events, {0, 0, 0}), L"c2d2-") << "the first list of a number holds";

    events.PrepareEvents(1);
    // The time reaches 0.6, then 1.2, where a is due. Its neighbour b has the same delay but comes
    // one frame later, at 1.8, because Update hands out one event per call.
    EXPECT_EQ(Play(events, {0.6f, 0.6f, 0.6f, 9}), L"-a1b1-") << "those behind the one that is due wait";

    events.PrepareEvents(1);
    // No list has the number 7, so this adds nothing. The lists armed around it are played one
    // after the other.
    events.PrepareEvents(7);
    events.PrepareEvents(1);
    EXPECT_EQ(Play(events, {1, 1, 1, 1, 1}), L"a1b1a1b1-");
}

TEST(EventManager, ABadFileIsNoError) {
    DataFolder data;
    LogLines log;
    EventManager events;
    WriteFile("Display/Event/Steps.xml", "<x><EventInfo><item key='1'><value><item DataPath='a'/></value></item>");
    // Three ways to have no events: a file that breaks off before its closing tags, a stage with
    // an empty file path and a hash that no stage has. Each is logged once, and arming a list
    // afterwards still does no harm.
    for (uint32_t stage : {Steps, StringUtil::Hash(L"square"), 17u}) {
        events.Load(stage);
        events.PrepareEvents(1);
        EXPECT_FALSE(events.Update(9));
    }
    EXPECT_EQ(log.Count(L"Mirvo EventManager Load EventFile - (Display/Event/Steps.xml)"), 1);
    EXPECT_EQ(log.Count(L"Mirvo EventManager Load EventFile - ()"), 1);
    EXPECT_EQ(log.Count(L"Mirvo EventManager Load (17) - StageInfo Not Find"), 1);
}

}
