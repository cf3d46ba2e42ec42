/*
 * Pins the exact bytes of a record and checks that reading gives back what was written. Expected
 * frames are hex text, which Hex cuts out of what ToBuffer makes, while Buffer wraps a handwritten
 * frame for FromBuffer. A frame starts with eight bytes, the last four of them the length of what
 * follows, lowest byte first. What cannot be written or read must end in a RecordError.
 */
#include "publisher/Record.h"
#include "publisher/Schema.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::GarnoManager {

// The frame of the record, without the buffer around it.
static std::string Hex(const Record& record) {
    std::string buffer = ToBuffer(record), hex;
    // The buffer puts 8 bytes before the frame and 4 after it, so 12 in all come off.
    for (unsigned char byte : buffer.substr(8, buffer.size() - 12)) hex += Format("%02X", byte);
    return hex;
}

static std::string Buffer(std::string_view payload) {
    // One byte holds the length, so a payload must stay below 256 bytes. The zeros are added apart
    // because a literal would end at its first one.
    std::string length(1, char(payload.size()));
    return "\x34\xCA\x1F" + std::string(1, '\0') + length + std::string(3, '\0') + std::string(payload) +
           "\x9E\x11\x8A" + std::string(1, '\0');
}

TEST(Record, HasItsBytes) {
    Record gameCode("GameCodeInfo"), messenger("LoginMessenger"), close("CRClose"), callback("CRRegisterCallback");
    gameCode["gameCode"] = 5;
    messenger.values[1] = 0x1019;
    close["result"] = callback["result"] = 7;
    callback.values[1] = 0x10002;
    callback.values[2] = 1324;
    EXPECT_EQ(Hex(gameCode), "010163670400000005000000");
    EXPECT_EQ(Hex(messenger), "01016F66080000000000000019100000");
    EXPECT_EQ(Hex(close), "01016F660400000007000000");
    EXPECT_EQ(Hex(callback), "01016F660C00000007000000020001002C050000");
    EXPECT_EQ(Hex(Record("GuildList")), "01016C650400000000000000");
    EXPECT_EQ(Hex(Record("CategoryInfoEx")), "0102696313000000" + std::string(38, '0'));
    EXPECT_EQ(Hex(Record("UserExtraInfoEx")).size(), 2 * (8 + 314u));
}

TEST(Record, SurvivesTheBuffer) {
    Record list("CRGetMemberListReply"), board("WSWhiteBoardMsgReceivedEvent");
    list["members"].records = {Record("ChatRoomMemberInfo"), Record("ChatRoomMemberInfo")};
    list["members"].records[1]["name"] = std::wstring(L"아나");
    board.values[1] = std::wstring(16384, L'\xFF');
    EXPECT_EQ(FromBuffer(*list.schema, ToBuffer(list))["members"].records[1]["name"].text, L"아나");
    EXPECT_EQ(FromBuffer(*board.schema, ToBuffer(board)).values[1].text, board.values[1].text);
}

TEST(Record, RefusesWhatDoesNotFit) {
    Record friendRequest("RequestNewFriendInfo");
    friendRequest["name"] = std::wstring(31, L'a');
    EXPECT_NO_THROW(ToBuffer(friendRequest));
    // Sixteen syllables are refused where 31 letters pass: the limit counts encoded bytes, not
    // characters.
    friendRequest["name"] = std::wstring(16, L'가');
    EXPECT_THROW(ToBuffer(friendRequest), RecordError);
}

TEST(Record, ReadsFramesOfOtherVersions) {
    using namespace std::literals;
    const Schema& refresh = FindSchema("RefreshEvent");
    // The sv suffix keeps the zero bytes; a plain C string would end at the first.
    EXPECT_EQ(FromBuffer(refresh, Buffer("\1\1oe\4\0\0\0\3\0\0\0"sv))["type"].number, 3u);
    EXPECT_EQ(FromBuffer(refresh, Buffer("\1\1oe\6\0\0\0\3\0\0\0!!"sv))["type"].number, 3u) << "more fields";
    // Octal 14 is 12: eight bytes of an inner frame with nothing in it, then the four of the
    // field.
    EXPECT_EQ(FromBuffer(refresh, Buffer("\2\1oe\14\0\0\0\2\1oe\0\0\0\0\3\0\0\0"sv))["type"].number, 3u)
        << "the base in its own frame";
    EXPECT_THROW(FromBuffer(refresh, Buffer("\1\1of\4\0\0\0\3\0\0\0"sv)), RecordError) << "a function";
}

TEST(Record, RefusesDamagedBuffers) {
    Record reply("GetFriendListReply");
    Record category("CategoryInfoEx");
    category["friends"].records = {Record("FriendInfo"), Record("FriendInfo")};
    reply["categories"].records = {category};
    std::string buffer = ToBuffer(reply);
    for (size_t length = 0; length < buffer.size(); ++length)
        EXPECT_THROW(FromBuffer(*reply.schema, buffer.substr(0, length)), RecordError) << length;

    // Whatever the bytes say, it ends with a record or a refusal.
    for (size_t i = 0; i < buffer.size(); ++i) {
        std::string damaged = buffer;
        damaged[i] = '\xFF';
        try {
            // The result does not matter; another exception or a crash would fail the test.
            FromBuffer(*reply.schema, damaged);
        } catch (const RecordError&) {}
    }
}

}
