/*
 * Checks how records are written as XML and what the reader accepts from files made by hand.
 * Reading looks fields up by name below the current element, so order does not matter, and a field
 * may be an attribute or an element with a value. Price and Shop are the samples: optional fields
 * fall back to their initial values, others must be present. The last tests fix the text of error
 * messages and the range of numbers.
 */
#include "base/serializer/XmlStream.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Serializer {
namespace {

// Amount may be left out and is then 1; a missing Discount is an error, which the tests of
// messages rely on.
struct Price {
    static constexpr auto TypeName = L"Price";
    uint32_t Amount = 1;
    float Discount = 0;

    void Fields(auto& f) {
        f.Optional(L"Amount", Amount);
        f(L"Discount", Discount);
    }
    bool operator==(const Price&) const = default;
};

struct Shop {
    static constexpr auto TypeName = L"Shop";
    std::wstring Name;
    std::string Keeper;
    bool Open = true;
    Math::Vector3 Position;
    std::vector<uint16_t> Hours;
    std::map<std::wstring, Price> Prices;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Keeper", Keeper);
        f.Optional(L"Open", Open);
        f(L"Position", Position);
        f.Optional(L"Hours", Hours);
        f(L"Prices", Prices);
    }
    bool operator==(const Shop&) const = default;
};

TEST(XmlStream, ReadsWhatItWrites) {
    // Holds the characters that XML must escape, a line break, a surrogate pair, bytes outside
    // ASCII and floats that have to come back exactly.
    Shop shop{L"\"A & <B>\"\n가\xD83D\xDE00", "\xB0\xA1", false, {1e-5f, -2, 1e10f}, {9, 17}, {{L"Sword", {5, 0.1f}}}};
    XmlStreamWriter writer;
    writer.Write(L"Shop", shop);
    writer.Write(L"Empty", Shop());
    XmlStreamReader reader(writer.Text());
    EXPECT_EQ(reader.Read<Shop>(L"Shop"), shop) << writer.Text();
    EXPECT_EQ(reader.Read<Shop>(L"Empty"), Shop());
}

TEST(XmlStream, AnyTextCanBeReadAgain) {
    // Goes through the 16-bit units except zero in runs of 1000, among them control characters and
    // surrogates without a partner. Only the lengths are compared, so a unit may be replaced but
    // not dropped.
    for (int first = 1; first < 0x10000; first += 1000) {
        std::wstring text;
        for (int unit = first; unit < std::min(first + 1000, 0x10000); ++unit) text += wchar_t(unit);
        XmlStreamWriter writer;
        writer.Write(L"Text", text);
        EXPECT_EQ(XmlStreamReader(writer.Text()).Read<std::wstring>(L"Text").size(), text.size()) << first;
    }
}

TEST(XmlStream, FindsFieldsInAnyOrderAsElementsOrAttributes) {
    XmlStreamReader reader(R"xml(<any>
        <Shop Keeper="Ana">
            <Prices>
                <item key="Sword"><value Discount="0.5"/></item>
                <item><value><Discount value="1"/><Amount value="7"/></value><key value="Bow"/></item>
                <item key="Sword"><value Discount="2"/></item>
            </Prices>
            <!-- the first of equal keys counts -->
            <Name value="Arms"/>
            <Position value="(1, 2)"/>
        </Shop>
    </any>)xml");
    // Sword appears twice and keeps the first Discount, 0.5, with the initial Amount 1. The
    // position names two numbers, so the third stays 0.
    EXPECT_EQ(reader.Read<Shop>(L"Shop"),
        (Shop{L"Arms", "Ana", true, {1, 2, 0}, {}, {{L"Bow", {7, 1}}, {L"Sword", {1, 0.5f}}}}));
}

TEST(XmlStream, RootsMayStandSideBySide) {
    std::string text = "<?xml version='1.0'?><First Discount='1'/>\n<!-- -->\n<Second Discount='2'/>";
    // The mark for UTF-16 with the low byte first; each ASCII character then becomes itself and a
    // zero byte.
    std::string wide = "\xFF\xFE";
    for (char c : text) wide += {c, '\0'};
    for (const std::string& document : {text, wide}) {
        XmlStreamReader reader(document);
        EXPECT_EQ(reader.Read<Price>(L"First").Discount, 1);
        EXPECT_EQ(reader.Read<Price>(L"Second").Discount, 2);
        EXPECT_TRUE(reader.IsMissing(L"Third"));
    }
    // A document whose root is the record itself works as well as one that wraps it.
    EXPECT_EQ(XmlStreamReader("<Only Discount='3'/>").Read<Price>(L"Only").Discount, 3);
}

TEST(XmlStream, ErrorsTellThePlace) {
    // Returns the message of the failed reading, so that file name, line and path can be compared
    // as a whole.
    auto errorOf = [](const char* document) -> std::wstring {
        try {
            XmlStreamReader(document, L"Shops.xml").Read<std::vector<Price>>(L"Prices");
        } catch (const Exception& error) { return error.What(); }
        return L"no error";
    };
    // A missing field has no line of its own, so the line of the element that lacks it is given; a
    // wrong value is reported at its own line.
    EXPECT_EQ(
        errorOf("<x>\n<Prices>\n<item Amount='1'/></Prices></x>"), L"Shops.xml(3): x/Prices/item/Discount is missing");
    EXPECT_EQ(errorOf("<x>\n<Prices><item>\n<Discount value='1x'/></item></Prices></x>"),
        L"Shops.xml(3): x/Prices/item/Discount has a value of the wrong form");
    EXPECT_EQ(errorOf("<x><Price/></x>"), L"Shops.xml(1): x/Prices is missing");
}

TEST(XmlStream, NumbersMustFit) {
    XmlStreamReader reader("<x a='255' b='256' c='-1' d='0xFF' e='' f='1.5' g='-129' h='#abc'/>");
    // A leading # asks for the hash of the name behind it, although abc could also be read as
    // hexadecimal digits.
    EXPECT_EQ(reader.Read<uint32_t>(L"h"), 4005u) << "the hash of a name";
    EXPECT_EQ(reader.Read<uint8_t>(L"a"), 255);
    // Eight bits take -128 to 255 whatever the sign of the type: 255 read as int8_t is -1, and -1
    // read as uint8_t is 255. Just outside, 256 and -129 are refused.
    EXPECT_EQ(reader.Read<int8_t>(L"a"), -1);
    EXPECT_EQ(reader.Read<uint8_t>(L"c"), 255);
    EXPECT_EQ(reader.Read<uint8_t>(L"d"), 255);
    for (Key key : {Key(L"b"), Key(L"e"), Key(L"f"), Key(L"g")})
        EXPECT_THROW(reader.Read<uint8_t>(key), Exception) << key.text;
    // The number fits into a byte, but a bool does not accept it as true.
    EXPECT_THROW(reader.Read<bool>(L"a"), Exception);
}

}
}
