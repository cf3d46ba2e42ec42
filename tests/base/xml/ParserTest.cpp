/*
 * Parses short documents held in strings and checks the resulting tree, the search for elements by
 * name and the position reported for broken input.
 */
#include "base/xml/Parser.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Xml {

TEST(XmlParser, BuildsTheTree) {
    Parser parser(
        "<StageList><Stage path='a.xml' name='&lt;A&gt;' width='2.5'>x<b/>y<!-- -->z</Stage><Stage/></StageList>");
    auto lists = parser.FindElements(L"StageList");
    ASSERT_EQ(lists.size(), 1u);

    std::vector<std::wstring> texts;
    // Text on both sides of a child or a comment is joined, so "x<b/>y<!-- -->z" reads as "xyz".
    for (const Element& stage : *lists[0]) texts.push_back(stage.GetName() + L":" + stage.GetText());
    EXPECT_EQ(texts, (std::vector<std::wstring>{L"Stage:xyz", L"Stage:"}));

    const Element& stage = *lists[0]->begin();
    EXPECT_EQ(stage.Get(L"path"), L"a.xml");
    // Attribute names are case-sensitive, and a missing one reads as an empty string, not as an
    // error.
    EXPECT_EQ(stage.Get(L"Path"), L"");
    EXPECT_EQ(stage.GetNumber(L"width", 5), 2.5f);
    EXPECT_EQ(stage.GetNumber(L"height", 5), 5);
    EXPECT_EQ(stage.GetAttributes(),
        (std::map<std::wstring, std::wstring>{{L"name", L"<A>"}, {L"path", L"a.xml"}, {L"width", L"2.5"}}));
}

TEST(XmlParser, FindsNestedElementsFromTheOutside) {
    Parser parser("<r><a n='1'><c><a n='2'/></c></a><a n='3'/></r>");
    std::wstring order;
    // Matches come in document order, including a match inside another match: 2 lies two levels
    // below 1 and still precedes 3.
    for (const Element* element : parser.FindElements(L"a")) order += element->Get(L"n");
    EXPECT_EQ(order, L"123");
}

TEST(XmlParser, TellsWhereADocumentIsBroken) {
    struct {
        std::string document;
        // Lines count from 1 and columns from 0: in "  <b></a>" column 7 is the "a" of the closing
        // tag.
        int line, column;
    } cases[] = {
        {"<a>\n  <b></a>", 2, 7},
        {"", 1, 0},
        {"<a/>\n<b/>\nrest", 3, 0},
        {"<a>\n" + std::string(100000, ' ') + "\n<b", 3, 0},
    };
    for (const auto& [document, line, column] : cases) {
        Tests::LogLines log;
        try {
            Parser parser(document);
            ADD_FAILURE() << document;
        } catch (const XmlException& error) {
            EXPECT_STREQ(error.What(), L"Unable to parse the XML document");
            EXPECT_EQ(error.line, line) << document.substr(0, 20);
            EXPECT_EQ(error.column, column) << document.substr(0, 20);
            EXPECT_EQ(log.Count(Format(L"%s at line %d (col %d)", error.GetErrorString(), line, column)), 1);
        }
    }
}

}
