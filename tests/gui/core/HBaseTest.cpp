/*
 * Checks how the router passes messages to panels, their child windows and free windows, and how a
 * window turns a message into a virtual call. Recorder notes its id whenever it is reached, so the
 * vector returned by Send is the exact order of delivery. Its takes flag decides whether it claims
 * the message, and act lets a test change the router in the middle of a delivery.
 */
#include "gui/core/HBase.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

struct Recorder : HBASE {
    Recorder(int number, std::vector<int>& heard, bool takes = false) : heard(heard), takes(takes) {
        id = number;
        width = height = 100;
    }

    bool MsgProc(const Platform::Message&) override {
        heard.push_back(id);
        if (act) act();
        return takes;
    }

    std::vector<int>& heard;
    bool takes;
    std::function<void()> act;
};

struct HBaseTest : testing::Test {
    std::vector<int> Send(const Platform::Message& message) {
        heard.clear();
        taken = router.Route(message);
        return heard;
    }

    // The position is packed with x in the low 16 bits and y above them, so the release is at (50,
    // 20).
    static constexpr Platform::Message Release{WM_LBUTTONUP, 0, 50 | 20 << 16}, Tab{WM_KEYDOWN, VK_TAB, 0};

    HBaseRouter router;
    std::vector<int> heard;
    bool taken = false;
    // Each recorder keeps a reference to heard, so that vector has to be declared before them.
    Recorder low{1, heard, true}, high{2, heard, true}, free{3, heard}, child{4, heard}, second{5, heard};
};

using Order = std::vector<int>;

TEST_F(HBaseTest, RoutesFromTheTopPanelDown) {
    EXPECT_FALSE(router.AddPanel(nullptr));
    router.AddWindow(&free);
    EXPECT_EQ(Send(Release), Order({3}));
    EXPECT_FALSE(taken);

    for (HBASE* panel : {&low, &high}) router.AddPanel(panel);
    child.parent = second.parent = &high;
    for (HBASE* window : {&child, &second}) router.AddWindow(window);
    EXPECT_EQ(Send(Release), Order({2, 4})); // the cursor is on the first child
    EXPECT_TRUE(taken);
    // The right edge is exclusive: with a width of 50 the cursor at x 50 is outside, and the next
    // child is asked too.
    child.width = 50; // and now on its edge
    EXPECT_EQ(Send(Release), Order({2, 4, 5}));
    EXPECT_EQ(Send(Tab), Order({2, 4, 5, 3}));

    // With releaseCapture off, the release goes on to the panel below even though the upper one
    // takes it.
    second.enabled = child.enabled = high.releaseCapture = false;
    EXPECT_EQ(Send(Release), Order({2, 1}));
    // Raising a panel is merely noted. The old order holds until ApplyPanelOrder.
    router.RaisePanel(&low);
    EXPECT_EQ(Send(Release), Order({2, 1}));
    router.ApplyPanelOrder();
    EXPECT_EQ(Send(Release), Order({1}));
    EXPECT_EQ(router.FindPanelAt(99, 1), &low);
    EXPECT_EQ(router.FindPanelAt(100, 1), nullptr);
    EXPECT_EQ(router.FindPanel(2), &high);
}

TEST_F(HBaseTest, LetsWindowsGoMeanwhile) {
    auto gone = std::make_unique<Recorder>(6, heard);
    router.AddWindow(&free);
    router.AddWindow(gone.get());
    // The first listener removes and frees the next one during delivery, so the router must not
    // touch the pointer it was about to call.
    free.act = [&] {
        router.RemoveWindow(gone.get());
        gone.reset();
    };
    EXPECT_EQ(Send(Release), Order({3}));
    router.AddWindow(&second);
    // Aborting stops just the message under way: the one sent after act is cleared reaches both
    // windows again.
    free.act = [&] { router.AbortRouting(); };
    EXPECT_EQ(Send(Release), Order({3}));
    free.act = {};
    EXPECT_EQ(Send(Release), Order({3, 5}));
}

TEST_F(HBaseTest, TurnsMessagesIntoCalls) {
    struct Window : HBASE {
        bool OnLButtonDown(int atX, int atY) override { return atX == 12 && atY == 34; }
        void OnCommand(int from, int code, int64_t value) override { command = {from, code, int(value)}; }
        std::tuple<int, int, int> command;
    } window;
    EXPECT_TRUE(window.MsgProc({WM_LBUTTONDOWN, 0, 12 | 34 << 16}));
    EXPECT_FALSE(window.MsgProc({WM_LBUTTONUP, 0, 12 | 34 << 16}));
    // The low half of the parameter is the sender and the high half the code, so 12 | 3 << 16
    // arrives as 12 and 3. A command is never reported as taken here, though its handler ran.
    EXPECT_FALSE(window.MsgProc({WM_COMMAND, 12 | 3 << 16, 7}));
    EXPECT_EQ(window.command, std::tuple(12, 3, 7));
}

}
