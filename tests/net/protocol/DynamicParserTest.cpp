/*
 * Feeds hand-made frames to the parser and watches what it returns and which handlers run. A
 * positive result is the number of bytes used up, 0 asks for more data and a negative one refuses
 * the stream. Handlers are bound through Bindings and add to a shared string, so its text shows
 * both the calls and their order.
 */
#include "net/protocol/Bindings.h"
#include "net/protocol/lobby/Connection.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>
#include <optional>

namespace Kesk::Net {

using namespace Vorxen::Net::Protocol::Lobby::ToServer;

namespace {

class DynamicParserTest : public testing::Test {
protected:
    // The span points into the fixture's buffer, so the next call overwrites the frames of the one
    // before.
    template <class... Messages> std::span<std::byte> Frames(const Messages&... messages) {
        StreamWriter writer(buffer);
        size_t size = (writer.Write(messages).size() + ...);
        return {buffer, size};
    }

    int Parse(std::span<std::byte> data) { return parser.Parse(data); }

    std::byte buffer[1000];
    DynamicParser parser;
    Bindings bindings{parser};
    std::string calls;
};

}

TEST_F(DynamicParserTest, CutsFramesOutOfTheData) {
    bindings.On<Alive>([&](const auto& m) { calls += std::to_string(m.Index); });
    auto data = Frames(Alive{1}, Alive{2});
    // An Alive takes 22 bytes, a header of 6 and four numbers of 4. Any shorter piece has to wait
    // without calling the handler.
    for (size_t size = 0; size < 22; ++size) EXPECT_EQ(Parse(data.first(size)), 0);
    EXPECT_EQ(Parse(data), 22);
    // One call takes one frame, even if more follow, so the caller has to step over the 22 bytes
    // itself.
    EXPECT_EQ(Parse(data.subspan(22)), 22);
    EXPECT_EQ(calls, "12");
}

TEST_F(DynamicParserTest, DataThatAreNoFramesAreRefusedAtOnce) {
    for (int damage = 0; damage < 3; ++damage) {
        auto data = Frames(Alive{});
        if (damage == 0) data[2] = {};           // the marker
        if (damage == 1) data[0] = {};           // no length
        // The length counts the whole frame, and the header with its type already needs 6 bytes.
        if (damage == 2) data[0] = std::byte(5); // no type
        EXPECT_LT(Parse(data.first(4)), 0) << damage;
    }
}

TEST_F(DynamicParserTest, AMessageThatFailsIsDroppedAlone) {
    Tests::LogLines log;
    bindings.On<Auth>([&](const auto&) { calls += "auth "; });
    bindings.On<Head>([&](const auto&) { throw Fail(L"handler failed"); });
    bindings.On<Alive>([&](const auto&) { std::vector<int>().at(0); });
    auto data = Frames(Auth{L"name", "digest"});
    data[6] = std::byte(0xFF); // a longer text than the frame holds
    // The full size is returned although reading fails, so that the stream goes on at the next
    // frame.
    EXPECT_EQ(Parse(data), int(data.size()));
    EXPECT_EQ(Parse(Frames(Head{})), 16);
    EXPECT_GT(Parse(Frames(Alive{})), 0);
    EXPECT_EQ(Parse(Frames(Terminate{})), 6);
    EXPECT_EQ(calls, "");
    EXPECT_EQ(log.Count(L"message packet(0xba09) dropped"), 1);
    EXPECT_EQ(log.Count(L"message packet(0xaa41) dropped: handler failed"), 1);
    EXPECT_EQ(log.Count(L"dropped: vector"), 1);
    EXPECT_EQ(log.Count(L"Unbound message packet(0xdd83) - ignored"), 1);
}

TEST_F(DynamicParserTest, HandlersMayBindAndUnbindWhileTheyAreCalled) {
    std::optional<Bindings> itself(parser), other(parser), late(parser);
    // The handler destroys its own binding while it runs. Its captured text must survive that,
    // since it is still read afterwards. The binding removed before its turn is skipped, and the
    // one added meanwhile is called for the same message.
    itself->On<Alive>([&, text = std::string("itself ")](const auto&) {
        itself.reset();
        other.reset();
        late->On<Alive>([&](const auto&) { calls += "late "; });
        calls += text;
    });
    other->On<Alive>([&](const auto&) { calls += "other "; });
    bindings.On<Alive>([&](const auto&) { calls += "last "; });
    Parse(Frames(Alive{}));
    EXPECT_EQ(calls, "itself last late ");
    Parse(Frames(Alive{}));
    EXPECT_EQ(calls, "itself last late last late ");
}

}
