/*
 * Fixes the byte layout of network messages and the errors for damaged ones. A StreamWriter puts
 * frames into a caller's buffer and returns a view of each, which a StreamReader turns back into a
 * record through the same Fields method. Since the view shares the buffer, tests can change bytes
 * after writing and then read the damaged frame. Most messages are a One, which wraps a single
 * value so that its encoding can be looked at alone.
 */
#include "base/net/PacketStream.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Net {
namespace {

// Takes five bytes on the wire, four for Id and one for Level, without padding between them.
struct Skill {
    static constexpr auto TypeName = L"Skill";
    uint32_t Id = 0;
    uint8_t Level = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Level", Level);
    }
    bool operator==(const Skill&) const = default;
};

template <class T> struct One {
    static constexpr auto TypeName = L"One";
    T value{};

    void Fields(auto& f) { f(L"value", value); }
};

// Shows a frame as two hex digits a byte, in the order of the wire; the 12 digits that FieldHex
// cuts off are the six bytes of the header.
template <class Message> std::string Hex(const Message& message) {
    std::byte buffer[256];
    std::string hex;
    for (std::byte byte : StreamWriter(buffer).Write(message)) hex += Format("%02X", int(byte));
    return hex;
}

// What stands behind the header, of a field and all that it holds.
template <class T> std::string FieldHex(const T& value) { return Hex(One<T>{value}).substr(12); }

struct Empty {
    static constexpr auto TypeName = L"Alive";

    void Fields(auto&) {}
};

TEST(PacketStream, WritesTheBytesOfTheWire) {
    using Pairs = std::vector<std::pair<uint32_t, uint32_t>>;
    // Name hashes: "array" 3C39, "associative_array" 8ECE, "pair" 9AB3, "item_0" 6253.
    const std::string vector = FieldHex(std::vector<uint32_t>()).substr(0, 8), map = vector.substr(0, 4) + "8ECE";
    // The hashes of the names "value" and "Skill" are taken from the output itself, so the cases
    // check where they stand and not what they are.
    const std::string skill = FieldHex(Skill()).substr(4, 4);
    ASSERT_TRUE(vector.ends_with("3C39"));
    // Numbers go low byte first, and the first two bytes of a frame are its length, 0600 for 6.
    // Texts carry a 16-bit count that includes the closing zero and end at the first zero, so "a",
    // zero, "b" has count 2. Containers have a 32-bit count; numbers and texts follow bare, but
    // records, pairs and inner vectors each come behind the hashes of their item name and type. A
    // map is written in the order of its keys, 3 before 7.
    struct {
        std::string bytes, expected;
    } cases[] = {
        {Hex(Empty()), "0600E0552F48"},
        {FieldHex(true), "01"},
        {FieldHex(int16_t(-2)), "FEFF"},
        {FieldHex(1.0f), "0000803F"},
        {FieldHex(uint64_t(1) << 56), "0000000000000001"},
        {FieldHex(Math::Vector2{1, 2}), "0000803F00000040"},
        {FieldHex(std::wstring()), "01000000"},
        {FieldHex(std::string()), "010000"},
        {FieldHex(std::wstring(L"a\0b", 3)), "020061000000"},
        {FieldHex(Locator(L"/b", L"a/c")), "03002F0062000000"},
        {FieldHex(std::vector<uint32_t>{10, 11}), vector + "020000000A0000000B000000"},
        {FieldHex(std::vector<std::string>{"a"}), vector + "0100000002006100"},
        {FieldHex(std::vector<Skill>{{1, 2}, {3, 4}}),
            vector + "02000000" + "6253" + skill + "0100000002" + "6353" + skill + "0300000004"},
        {FieldHex(std::vector<std::vector<Skill>>(2)), vector + "02000000" + "62533C3900000000" + "63533C3900000000"},
        {FieldHex(Pairs{{7, 8}}), vector + "01000000" + "62539AB3" + "0700000008000000"},
        {FieldHex(std::map<uint8_t, uint8_t>{{7, 1}, {3, 2}}), map + "02000000" + "0302" + "0701"},
    };
    for (const auto& [bytes, expected] : cases) EXPECT_EQ(bytes, expected);
}

TEST(PacketStream, EveryCutFrameIsAnError) {
    std::byte buffer[256];
    // A map that holds texts and a vector of records makes the cuts fall into counts, names,
    // characters and numbers.
    One<std::map<std::wstring, std::vector<Skill>>> message{{{L"a", {{1, 2}}}, {L"b", {}}}};
    auto frame = StreamWriter(buffer).Write(message);
    EXPECT_EQ(StreamReader(frame).Read<decltype(message)>().value, message.value);
    Tests::LogLines log;
    for (size_t size = 0; size < frame.size(); ++size) {
        std::vector<std::byte> cut(frame.begin(), frame.begin() + size); // of its own, so that a sanitizer sees more
        EXPECT_THROW(StreamReader(cut).Read<decltype(message)>(), Serializer::Exception) << size;
    }
}

TEST(PacketStream, AmountsAndPlacesArriveFinite) {
    std::byte buffer[256];
    // Sends a value through a frame and returns what the reader made of it.
    auto pass = [&]<class T>(T value) {
        return StreamReader(StreamWriter(buffer).Write(One<T>{value})).template Read<One<T>>().value;
    };
    // Not-a-number becomes 0 and anything too large is cut to a billion with its sign, while usual
    // values pass unchanged.
    for (auto [sent, read] : {std::pair{NAN, 0.f}, {INFINITY, 1e9f}, {-3e38f, -1e9f}, {-1.5f, -1.5f}})
        EXPECT_EQ(pass(sent), read);
    // Coordinates have a narrower limit than plain numbers, one million.
    const Math::Vector3 place = pass(Math::Vector3{NAN, -INFINITY, 517});
    EXPECT_EQ((std::array{place.x, place.y, place.z}), (std::array{0.f, -1e6f, 517.f}));
}

TEST(PacketStream, FalseCountsAndKeysAreErrors) {
    std::byte buffer[256];
    // Behind the 6 bytes of header and two hashes of 2 bytes, the count fills bytes 10 to 13 and
    // the name of the first element begins at 14.
    auto read = [&](size_t offset, int value) {
        auto frame = StreamWriter(buffer).Write(One<std::vector<Skill>>{{{1, 2}}});
        buffer[offset] = std::byte(value);
        return StreamReader(frame).Read<One<std::vector<Skill>>>().value.size();
    };
    Tests::LogLines log;
    // Byte 10 already holds 1, so this is the undamaged frame and shows that the offsets are
    // right.
    EXPECT_EQ(read(10, 1), 1u);
    // The highest byte turns the count into 0x7F000001, which must be refused although the frame
    // holds only one element.
    EXPECT_THROW(read(13, 0x7F), Serializer::Exception) << "two billion elements";
    // 0x62 begins the hash of item_0 and 0x63 that of item_1.
    EXPECT_THROW(read(14, 0x63), Serializer::Exception) << "the second element first";
    EXPECT_EQ(log.Count(L"NetStream value mismatched name:item"), 1);
}

TEST(PacketStream, AMessageThatDoesNotFitIsRefused) {
    // A wide text needs 6 bytes of header, 2 of count and 2 for each character and the zero:
    // "short" takes exactly 20, "too long" would take 26.
    std::byte buffer[20];
    EXPECT_THROW(StreamWriter(buffer).Write(One<std::wstring>{L"too long"}), Serializer::Exception);
    EXPECT_NO_THROW(StreamWriter(buffer).Write(One<std::wstring>{L"short"}));
}

TEST(PacketStream, FramesFollowEachOther) {
    std::byte buffer[64];
    StreamWriter writer(buffer);
    writer.Write(Empty());
    auto second = writer.Write(One<uint8_t>{5});
    // An empty message is only its header of 6 bytes, and the next frame starts right behind it
    // with a length of its own.
    EXPECT_EQ(second.data(), buffer + 6);
    Frame frame{second};
    EXPECT_EQ(frame.GetLength(), 7);
    EXPECT_TRUE(frame.IsValid());
    EXPECT_EQ(frame.GetTypeId(), TypeId<One<uint8_t>>);
}

}
}
