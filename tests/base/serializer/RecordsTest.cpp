/*
 * Takes records through network frames, binary streams and XML, and checks that each form gives
 * back equal values. A record names its fields once, in a Fields template that serves both reading
 * and writing; the stream passed in decides what a call does. The sample records cover
 * inheritance, optional fields, corrected and derived values, and fields that depend on others.
 * The later tests fix the binary layout and how a file's ending chooses its form.
 */
#include "base/DateTime.h"
#include "base/net/PacketStream.h"
#include "base/serializer/BinaryStream.h"
#include "base/serializer/RecordFile.h"
#include "base/serializer/XmlStream.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Serializer {
namespace {

struct Item {
    static constexpr auto TypeName = L"Item";
    uint32_t Id = 0;
    int64_t Instance = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f(L"Instance", Instance);
    }
    bool operator==(const Item&) const = default;
};

struct OfferedItem : Item {
    static constexpr auto TypeName = L"OfferedItem";
    uint32_t Price = 0;

    void Fields(auto& f) {
        // The fields of the base come first and stand at the same level as Price, without a nested
        // record.
        Item::Fields(f);
        f(L"Price", Price);
    }
    bool operator==(const OfferedItem&) const = default;
};

// Optional fields whose defaults are not zero, and values that are corrected.
struct Limit {
    static constexpr auto TypeName = L"Limit";
    uint32_t Class = 0;
    int32_t Level = 1, MaxLevel = 99;
    bool BFatal = true;

    void Fields(auto& f) {
        f(L"Class", Class);
        f.Optional(L"Level", Level);
        f.Optional(L"MaxLevel", MaxLevel);
        f.Optional(L"BFatal", BFatal);
        // Only reading corrects the value: a Level of 0 in a file becomes 1, while writing leaves
        // the record as it is.
        if (f.reading) Level = std::max(Level, 1);
    }
    bool operator==(const Limit&) const = default;
};

enum class ItemType : int32_t { Equipment, Instant };

struct ItemInfo {
    static constexpr auto TypeName = L"ItemInfo";
    std::wstring Id;
    // The initial value is not empty, so a missing field can be told from one that is present
    // without elements.
    std::vector<std::wstring> Sellers{L"Smith"};
    ItemType Type = ItemType::Equipment;
    bool Cash = false;
    Limit Limits;
    std::vector<OfferedItem> Parts;
    Math::Vector3 Scale{1, 1, 1};
    // Not a field of its own: it is computed from Id after reading. A record that is to compare
    // equal must therefore be built with the matching hash.
    uint32_t Hash = 0;

    void Fields(auto& f) {
        f(L"Id", Id);
        f.Optional(L"Sellers", Sellers);
        f(L"Type", Type);
        // The bool is stored as a 32-bit number in the streams.
        OptionalAs<int32_t>(f, L"Cash", Cash);
        f(L"Limits", Limits);
        f.Optional(L"Parts", Parts);
        f.Optional(L"Scale", Scale);
        if (f.reading) Hash = StringUtil::Hash(Id);
    }
    bool operator==(const ItemInfo&) const = default;
};

struct CashItemMove {
    static constexpr auto TypeName = L"CashItemMove";
    int32_t Result = 0;
    std::vector<std::pair<uint8_t, Item>> Items;

    void Fields(auto& f) {
        f(L"Result", Result);
        // Items exists in the stream only for Result 0. Result must come first, because the reader
        // needs it to decide whether to expect the rest.
        if (Result == 0) f(L"Items", Items);
    }
    bool operator==(const CashItemMove&) const = default;
};

struct Guild {
    static constexpr auto TypeName = L"Guild";
    DateTime Founded;
    std::map<std::wstring, Item> Marks;
    std::map<uint16_t, std::vector<uint32_t>> Ranks;
    std::set<std::wstring> Allies;
    std::string Address;

    void Fields(auto& f) {
        f(L"Founded", Founded);
        f(L"Marks", Marks);
        f(L"Ranks", Ranks);
        f(L"Allies", Allies);
        f(L"Address", Address);
    }
    bool operator==(const Guild&) const = default;
};

// Writes and reads a record in the three forms. The network form must fit into 1024 bytes, header
// included.
template <class Record> void ExpectKept(const Record& record) {
    std::byte buffer[1024];
    EXPECT_EQ(Net::StreamReader(Net::StreamWriter(buffer).Write(record)).Read<Record>(), record);

    BinaryStreamWriter binary;
    binary.Write(L"Record", record);
    BinaryStreamReader reader(binary.Bytes());
    EXPECT_EQ(reader.Read<Record>(L"Record"), record);
    // Bytes left over would mean that reader and writer disagree about a field without showing it
    // in the values.
    EXPECT_EQ(reader.BytesLeft(), 0u);

    XmlStreamWriter xml;
    xml.Write(L"Record", record);
    EXPECT_EQ(XmlStreamReader(xml.Text()).Read<Record>(L"Record"), record) << xml.Text();
}

TEST(Records, KeepTheirValuesInEveryForm) {
    ExpectKept(OfferedItem{{1, -2}, 3});
    ExpectKept(ItemInfo{L"Sword", {L"Ana", L"Bo"}, ItemType::Instant, true, {3, 2, 1, false}, {{{4, 5}, 6}}, {1, 2, 3},
        StringUtil::Hash(L"Sword")});
    ExpectKept(CashItemMove{0, {{7, {8, 9}}}});
    // With a Result other than 0 the items are left out, and the empty vector still compares
    // equal.
    ExpectKept(CashItemMove{402});
    // Includes an empty key, a rank without members and bytes outside ASCII, each of which could
    // be lost in a text form.
    ExpectKept(Guild{DateTime(L"2008-02-18 07:23:56"), {{L"가", {1, 2}}, {L"", {}}}, {{2, {}}, {1, {5, 6}}},
        {L"Reed", L"Kiln"}, "\xB0\xA1"});
}

TEST(Records, MissingOptionalFieldsKeepTheirInitialValues) {
    auto info =
        XmlStreamReader("<x><Item Id='Bow' Type='1'><Limits Class='3' Level='0'/></Item></x>").Read<ItemInfo>(L"Item");
    // Sellers keeps Smith because the element lacks it, and Level='0' is raised to 1, the value
    // that Limits = {3} has as well.
    EXPECT_EQ(
        info, (ItemInfo{.Id = L"Bow", .Type = ItemType::Instant, .Limits = {3}, .Hash = StringUtil::Hash(L"Bow")}));

    info = XmlStreamReader("<x><Item Id='' Type='0'><Limits Class='0'/><Sellers/></Item></x>").Read<ItemInfo>(L"Item");
    EXPECT_TRUE(info.Sellers.empty()) << "present, but empty";
}

TEST(Records, ReadingReplacesWhatAContainerHeld) {
    std::vector<uint32_t> numbers{1, 2, 3};
    // Without clearing first, the result would be 1, 2, 3, 9.
    XmlStreamReader("<x><Numbers><item value='9'/></Numbers></x>")(L"Numbers", numbers);
    EXPECT_EQ(numbers, std::vector<uint32_t>{9});
}

TEST(BinaryStream, HasBareValuesAndTellsWhereRecordsBegin) {
    BinaryStreamWriter writer;
    writer.Write(L"Name", std::wstring(L"a"));
    // The text takes 8 bytes, so the items begin at 8 and can be read from there without what
    // stands before them.
    size_t begin = writer.GetPosition();
    writer.Write(L"Items", std::vector<Item>{{1, 2}});
    std::string hex;
    for (std::byte byte : writer.Bytes()) hex += Format("%02X", int(byte));
    // Names leave no trace here. The first 8 bytes are the text with count 2, its zero included;
    // then come the element count 1, Id 1 and Instance 2 in eight bytes.
    EXPECT_EQ(hex, "0200000061000000"
                   "01000000"
                   "01000000"
                   "0200000000000000");
    EXPECT_EQ(BinaryStreamReader(writer.Bytes().subspan(begin)).Read<std::vector<Item>>(L"Items").at(0).Instance, 2);
}

TEST(BinaryStream, ReadsTextsUpToTheirLimit) {
    BinaryStreamWriter writer;
    writer.Write(L"Long", std::wstring(1500, L'x'));
    writer.Write(L"Empty", uint32_t(0)); // an empty text without its closing zero
    writer.Write(L"Next", uint8_t(7));
    BinaryStreamReader reader(writer.Bytes());
    // Only 1023 characters are kept, but all 1500 must be passed over, or the next two values
    // would be read from the middle of the text.
    EXPECT_EQ(reader.Read<std::wstring>(L"Long").size(), 1023u);
    EXPECT_EQ(reader.Read<std::wstring>(L"Empty"), L"");
    EXPECT_EQ(reader.Read<uint8_t>(L"Next"), 7);
    EXPECT_THROW(reader.Read<uint8_t>(L"End"), Exception);
}

TEST(RecordFile, TheEndingTellsTheForm) {
    // Must exist before the files are saved, since their names are relative.
    Tests::TemporaryFolder folder;
    for (auto name : {L"Item.b", L"Item.xml"}) {
        SaveRecords(name, [](Stream& f) { f.Write(L"Item", Item{1, 2}); });
        EXPECT_EQ(LoadRecord<Item>(name, L"Item"), (Item{1, 2})) << name;
    }
    // Four bytes of Id and eight of Instance, with nothing around them.
    EXPECT_EQ(std::filesystem::file_size("Item.b"), 12u);

    // A well-formed file without the record gives the initial values and stays in place, unlike
    // the damaged one below.
    EXPECT_EQ(LoadRecord<Item>(L"Item.xml", L"Other"), Item());
    EXPECT_TRUE(std::filesystem::exists("Item.xml")) << "it is not damaged";

    Tests::WriteFile("Item.xml", "<damaged");
    EXPECT_EQ(LoadRecord<Item>(L"Item.xml", L"Item"), Item());
    EXPECT_FALSE(std::filesystem::exists("Item.xml")) << "set aside";
}

}
}
