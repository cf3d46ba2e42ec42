/*
 * Tests the values behind the options dialogs without opening a window: XML files, the main
 * settings, custom graphics, option rows and key tables. Each test works in its own temporary
 * folder, where the value classes read and write their files, while the shipped defaults come from
 * the data folder of the sources. Most tests load a file, change or repair values, save, and read
 * the result back. Message boxes go through the showBox hook, which records their text and gives
 * the answer that the test has set.
 */
#include "base/fileio/FileIO.h"
#include "graphics/Adapter.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"
#include "tools/options/values/CustomGraphicsConfig.h"
#include "tools/options/values/DynamicOptions2.h"
#include "tools/options/values/KeyTable.h"
#include "tools/options/values/MainDlgConfig.h"
#include "tools/options/values/Messages.h"
#include "tools/options/values/XmlAsyncReader.h"

#include <gtest/gtest.h>

namespace Kesk::Options {

using Option = DynamicOptionInfo::Option;
using Codes = std::vector<std::wstring>;

class OptionsTest : public testing::Test {
protected:
    OptionsTest() {
        Config::ConfigInstance().Set(L"Locale", L"Language", L"English");
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
        // Stands in for the real box, so no test waits for a person. The answer starts as false,
        // which refuses whatever is asked.
        showBox = [this](const std::wstring& text, auto&, bool) { return boxes.push_back(text), answer; };
    }

    // Builds the expected file contents: the byte order mark FF FE, then two bytes for each
    // character. It copies units as they lie in memory, so it needs a little-endian machine and
    // characters that fit in one unit.
    static std::string Utf16(std::wstring_view text) {
        std::u16string units(text.begin(), text.end());
        return "\xFF\xFE" + std::string(reinterpret_cast<const char*>(units.data()), units.size() * 2);
    }

    static Codes CodesOf(const std::wstring& layout, const std::wstring& command) {
        for (const KeyInput& input : ReadKeyInputs(L"KeyInput_Mirvo" + layout + L".xml"))
            if (input.CommandLine == command) return input.Code;
        // A text that no expected list contains, so an absent command differs from one with an
        // empty key.
        return {L"no such command"};
    }

    // The strip's width, from its header, by its height of 32.
    static int CountIcons() {
        // PNG stores the width big-endian in bytes 16 to 19; the lower two are enough below
        // 65,536. The casts keep a byte above 127 from turning negative. Bytes 0x06 and 0x40 would
        // give 1600, which is 50 icons.
        std::string strip = Resource::ResourceInstance().Read(L"Tools/keys.png");
        return (uint8_t(strip[18]) << 8 | uint8_t(strip[19])) / 32;
    }

    static KeyTable::Row& RowOf(KeyTable& table, const std::wstring& command) {
        // The command must exist, as the end of the rows would be dereferenced otherwise. The
        // reference points into the table, so changes through it are what Save sees.
        return *std::ranges::find(table.rows, command, &KeyInfo::CommandLine);
    }

    Tests::TemporaryFolder folder;
    std::vector<std::wstring> boxes;
    bool answer = false;
};

TEST_F(OptionsTest, WritesValuesByteForByteAndAsksBeforeAReadOnlyFile) {
    XmlHandler values;
    for (auto [key, value] : {std::pair{L"A.b.x", L"1"}, {L"c.b.y", L"<&\""}, {L"c.z", L"3"}})
        values.SetValue(key, value);
    ASSERT_TRUE(values.Save(L"values.xml", L""));
    // Names come out in lower case, and "c.b.y" and "c.z" share one element c. An empty root name
    // gives kesk.
    const std::string expected =
        Utf16(L"<kesk>\r\n\t\t<a>\r\n\t\t\t<b>\r\n\t\t\t\t<x value=\"1\" />\r\n\t\t\t</b>\r\n"
              L"\t\t</a>\r\n\t\t<c>\r\n\t\t\t<b>\r\n\t\t\t\t<y value=\"&lt;&amp;&quot;\" />\r\n"
              L"\t\t\t</b>\r\n\t\t\t<z value=\"3\" />\r\n\t\t</c>\r\n</kesk>\r\n");
    EXPECT_EQ(Tests::ReadFile("values.xml"), expected);
    XmlHandler read;
    read.Load(L"values.xml");
    // Looking up a key ignores its case.
    EXPECT_EQ(read.GetValue(L"C.B.Y"), L"<&\"");

    FileIO::SetFileAttributes(L"values.xml", FileIO::ReadOnly);
    // The box is refused here, so Save returns false and must leave every byte as it was. After
    // agreement below, the same call replaces the file.
    EXPECT_FALSE(XmlHandler().Save(L"values.xml", L"config"));
    EXPECT_EQ(Tests::ReadFile("values.xml"), expected);
    answer = true;
    EXPECT_TRUE(XmlHandler().Save(L"values.xml", L"config"));
    EXPECT_EQ(Tests::ReadFile("values.xml"), Utf16(L"<config>\r\n</config>\r\n"));
}

TEST_F(OptionsTest, WalksElementsAsTheListenerAndTheFilterSay) {
    using Reader = Serializer::XmlAsyncReader;
    // Writes each call of the listener as the path followed by ":name" and value for each entry.
    // The text is returned right after the read, so all calls have to come before ReadXmlAsync
    // returns.
    auto walk = [](const char* document, Reader::Answer atA, const Codes& filter = {}) {
        std::wstring seen;
        auto listener = [&](const Reader::Element& element) {
            seen += element.path;
            for (const auto& [name, entry] : element.entries) seen += L':' + name + entry.value;
            seen += L' ';
            return element.path == L"a" ? atA : Reader::GoOn;
        };
        Serializer::ReadXmlAsync(document, listener, filter);
        return seen;
    };
    const char* document = R"(<r><a x="1" type="T"><x value="2"/><b y="3"/></a><Rooted z="4"/><c/></r>)";
    // The child x with a value becomes an entry of a and wins over the attribute x="1". The type
    // attribute and the element Rooted don't show up, and the calls with a slash come when an
    // element ends.
    EXPECT_EQ(walk(document, Reader::GoOn), L"a:x2 a.b:y3 /a.b /a c /c ");
    // Skip drops the children of a and its end as well, yet the walk goes on with c. Stop ends
    // everything after the first call.
    EXPECT_EQ(walk(document, Reader::Skip), L"a:x2 c /c ");
    EXPECT_EQ(walk(document, Reader::Stop), L"a:x2 ");
    // The filter ignores case and lets b through although its parent isn't listed.
    EXPECT_EQ(walk(document, Reader::GoOn, {L"A.b"}), L"a.b:y3 /a.b ");
    EXPECT_THROW(walk("", Reader::GoOn), Exception);
    // The second attribute of x is dropped, and x still counts as an entry rather than an element.
    EXPECT_EQ(walk(R"(<r><a><x value="2" more="3"/></a></r>)", Reader::GoOn), L"a:x2 /a ") << "as the client reads it";
}

TEST_F(OptionsTest, KeepsOnlyWhatDiffersAndWhatItDoesNotKnow) {
    Tests::WriteFile("config.xml", R"(<config><Locale Language="Korean"/><logging><limit value="8"/></logging>
        <graphics adapter="1" profile="2" width="640" height="480"/><option bgmVolume="1.5" effectVolume="-0.2"/></config>)");
    // Settings from config.xml lie over those of configsource.xml. On saving, a value equal to the
    // source's is left out, which is why the keys checked below have to vanish.
    MainDlgConfig config(L"configsource.xml");
    config.Load();
    EXPECT_EQ(config.GetProfile(), 2);
    // The file asks for 640x480, which isn't offered; 800x600 takes its place, and the flag lets
    // the caller tell.
    EXPECT_EQ(config.GetResolutions()[config.GetResolution()], MainDlgConfig::Resolution(800, 600));
    EXPECT_TRUE(config.IsResolutionReplaced());
    config.SetProfile(3);
    config.Save();
    EXPECT_EQ(Tests::Join(boxes), "");

    Config::Store saved;
    saved.Load(L"config.xml");
    for (auto [section, key] :
        {std::pair{L"graphics", L"adapter"}, {L"graphics", L"profile"}, {L"option", L"bgmVolume"}})
        EXPECT_FALSE(saved.Exists(section, key)) << key;
    // The volume of -0.2 lies below the range and comes back as 0. Language and limit are no
    // settings of this dialog and have to survive untouched.
    EXPECT_EQ(*saved.Find(L"option", L"effectVolume"), L"0.000000");
    EXPECT_EQ(*saved.Find(L"graphics", L"width"), L"800.000000");
    EXPECT_EQ(*saved.Find(L"Locale", L"Language"), L"Korean");
    EXPECT_EQ(*saved.Find(L"logging", L"limit"), L"8");
}

TEST_F(OptionsTest, SaysWhatWentWrong) {
    using namespace FileIO;
    // File errors get an introduction and the file name in brackets, another Exception shows its
    // bare text, and a thrown int ends in the general message.
    const std::pair<std::function<void()>, const wchar_t*> cases[] = {
        {[] { throw FileException(L"full", L"a.xml"); }, L"$Exception.RunFolder$\n\nfull [a.xml]"},
        {[] { throw AccessDeniedException(L"no", L"a.xml"); }, L"$Options.AccessDenied$\n\nno [a.xml]"},
        {[] { throw Exception(L"odd"); }, L"odd"}, {[] { throw 1; }, L"Unknown Exception"}};
    for (const auto& [work, text] : cases) {
        EXPECT_FALSE(Guard(work));
        EXPECT_EQ(boxes.back(), Locale::LocalizeText(text));
    }
    EXPECT_TRUE(Guard([] {}));
    // One box for each failure, and none for the work that succeeded.
    EXPECT_EQ(boxes.size(), std::size(cases));
}

TEST_F(OptionsTest, SetsDamagedFilesAside) {
    // The text breaks off inside an attribute name, so none of the three can be parsed.
    for (const char* file : {"config.xml", "CustomProfile.xml", "KeyInput_MirvoSquare.xml"})
        Tests::WriteFile(file, "<config><graphics wid");
    MainDlgConfig config(L"configsource.xml");
    config.Load();
    config.Save();
    // Save has put a new file in the place of the damaged one, which now bears the ending
    // .damaged. Load would throw if the new one couldn't be read.
    EXPECT_NO_THROW(Config::Store().Load(L"config.xml"));
    auto description = DynamicOptionInfo::Load(L"Tools/CustomGraphicsOptions.xml", L"CustomGraphicsOptions");
    CustomGraphicsConfig(L"CustomProfile.xml", description, 0, 0).Load();
    KeyTable table(L"Tools/KeyOptions.xml");
    table.Load(CountIcons());
    EXPECT_EQ(Tests::Join(boxes), "");
    for (const char* file : {"config.xml", "CustomProfile.xml", "KeyInput_MirvoSquare.xml"})
        EXPECT_TRUE(std::filesystem::exists(file + std::string(".damaged"))) << file;
}

TEST_F(OptionsTest, RowsShowAndReadValues) {
    const Option check{.MaxValue = 1}, fraction{.MaxValue = 1, .Type = Option::Slider};
    const Option reversed{.MaxValue = 4, .Type = Option::Slider, .Reversed = true};
    const Option list{.MaxValue = 2, .Type = Option::List, .ItemList = {{L"a", L"0"}, {L"b", L"2"}}};
    // A slider from 0 to 1 moves in hundredths, so 0.53 stands at 53. A reversed one counts from
    // its maximum: 1 of 4 stands at 3. Values out of range fall back to 0 instead of the nearest
    // end, so 2 on the fraction gives 0, and 9 on the reversed slider stands at 4, which reads
    // back as 0.
    const struct {
        const Option& option;
        const wchar_t* value;
        int position;
        const wchar_t* readBack;
    } cases[] = {{check, L"1", 1, L"1"}, {check, L"7", 0, L"0"}, {fraction, L"0.53", 53, L"0.530000"},
        {fraction, L"2", 0, L"0.000000"}, {reversed, L"1", 3, L"1"}, {reversed, L"9", 4, L"0"}, {list, L"2", 1, L"2"},
        {list, L"5", 0, L"0"}};
    for (const auto& row : cases) {
        DynamicOption shown(row.option);
        shown.SetButtonValue(row.value);
        EXPECT_EQ(shown.position, row.position) << row.value;
        EXPECT_EQ(shown.GetButtonValue(), row.readBack) << row.value;
    }
    // A list without items and a range whose minimum lies above its maximum leave nothing to
    // choose, so such rows are off.
    EXPECT_FALSE(DynamicOption({.MinValue = 1, .Type = Option::List}).enabled);
    EXPECT_FALSE(DynamicOption({.MinValue = 2, .MaxValue = 1, .Type = Option::Slider}).enabled);
}

TEST_F(OptionsTest, OffersOnlyGameOptionsThatTheClientReads) {
    MainDlgConfig config(L"configsource.xml");
    config.Load();
    DynamicOptions2 page(DynamicOptionInfo::Load(config.info.GameInfoFilename, L"GameOptions"));
    Tests::LogLines log;
    page.LoadValues(config.values, false);
    page.ApplyValues(config.values);
    EXPECT_EQ(log.Count(L"Invalid"), 0);
    EXPECT_EQ(log.Count(L"Ignored"), std::ssize(page.rows));
    // Gathers the calls of the form Setting(L"section", L"key") from the sources, in lower case
    // because the keys of the rows may be written differently.
    Codes read;
    for (const auto& [setting, file] : Tests::FindInSources(R"(Setting\(L"\w+", L"\w+")"))
        read.push_back(StringUtil::ToLower(StringUtil::FromUtf8(setting)));
    for (const DynamicOption& row : page.rows) {
        // Turns a key such as "Option.Name" into setting(l"option", l"name" to match the gathered
        // text. The prefix is a small l since the calls were lowered as a whole.
        std::wstring call = L"setting(l\"" + StringUtil::Replace(StringUtil::ToLower(row.Key), L".", L"\", l\"") + L'"';
        EXPECT_GT(std::ranges::count(read, call), 0) << row.Key;
        EXPECT_TRUE(row.enabled) << row.Key << " has no shipped value";
    }
}

TEST_F(OptionsTest, FitsCustomGraphicsToTheAdapterWhichThenTakesThem) {
    Tests::WriteFile("CustomProfile.xml", R"(<kesk><General><Custom Glow="-5" MipMapLodBias="9"/></General></kesk>)");
    auto description = DynamicOptionInfo::Load(L"Tools/CustomGraphicsOptions.xml", L"CustomGraphicsOptions");
    // Two rows are added to see how the page treats the adapter: a list that goes beyond what it
    // can do, and a property that it doesn't know.
    description.Options.push_back(
        {.Key = L"AspectRatio", .Type = Option::List, .ItemList = {{L"", L"3"}, {L"", L"4"}, {L"", L"5"}}});
    description.Options.push_back({.Key = L"Unheard", .MaxValue = 5, .Type = Option::Slider});
    CustomGraphicsConfig source(L"CustomProfile.xml", description, 0, 0);
    source.Load();
    // Here values out of range move to the nearest end: -5 becomes 0 and 9 becomes 5.
    EXPECT_EQ(source.GetValue(L"Glow", false), L"0");
    EXPECT_EQ(source.GetValue(L"MipMapLodBias", false), L"5");
    EXPECT_EQ(source.GetValue(L"LockToRefreshRate", false), L"1"); // the file lacks it

    DynamicOptions2 page(description);
    page.LoadValues(source, false);
    EXPECT_FALSE(page.rows.back().enabled);
    // Counted from the back, 1 is the aspect ratio. Its items 3 and 4 stay and 5 goes, so the
    // maximum is 4.
    EXPECT_EQ(page.rows.rbegin()[1].ItemList.size(), 2u) << "the card's best is there";
    EXPECT_EQ(page.rows.rbegin()[1].MaxValue, 4);
    std::ranges::find(page.rows, L"MipMapLodBias", &Option::Key)->position = 2;
    // The order matters: the page hands its values to the source, the source writes the file, and
    // only then does the adapter apply the profile.
    page.ApplyValues(source);
    source.Save();
    Graphics::Adapter& adapter = Graphics::Config2::Instance().GetAdapter(0);
    adapter.ApplyProfile(0);
    EXPECT_EQ(adapter.GetProperty(L"MipMapLodBias"), 2);
    EXPECT_EQ(adapter.GetProperty(L"Glow"), 0);
}

TEST_F(OptionsTest, MovesKeysBetweenCommandsOfBothLayouts) {
    KeyTable table(L"Tools/KeyOptions.xml");
    table.Load(CountIcons());
    ASSERT_EQ(Tests::Join(boxes), "");
    KeyTable::Row &dash = RowOf(table, L"DASH pressed"), &bag = RowOf(table, L"Inventory");
    auto press = [](KeyTable::Row& row, int slot, const wchar_t* key) { return row.map->OnKey(key, row.keys[slot]); };
    // The command has this key already, so nothing changes and nobody is asked.
    EXPECT_FALSE(press(dash, 0, L"KEY_SPACE"));
    EXPECT_EQ(boxes.size(), 0u);
    // The key belongs to the inventory. The box names that command, and as the answer is no, the
    // key stays there.
    EXPECT_FALSE(press(dash, 0, L"KEY_I")); // not agreed to
    EXPECT_NE(boxes.back().find(bag.Description), std::wstring::npos) << Tests::Join(boxes);
    answer = true;
    EXPECT_FALSE(press(dash, 0, L"KEY_ESC")); // no row has it
    EXPECT_TRUE(press(dash, 1, L"KEY_I"));
    // An empty key clears the slot, which frees the space bar for the next line.
    EXPECT_TRUE(press(dash, 0, L""));
    EXPECT_TRUE(press(RowOf(table, L"A pressed"), 0, L"KEY_SPACE"));
    EXPECT_EQ(boxes.size(), 3u);
    EXPECT_EQ(bag.keys[0], L"");
    table.Save();
    for (const wchar_t* layout : {L"Client", L"Square"}) {
        // The empty first slot isn't stored, so KEY_I moves up. JO10 stays behind it, and the
        // released command follows the pressed one.
        EXPECT_EQ(CodesOf(layout, L"DASH pressed"), (Codes{L"KEY_I", L"JO10"}));
        EXPECT_EQ(CodesOf(layout, L"DASH released"), (Codes{L"KEY_I", L"JO10"}));
        EXPECT_EQ(CodesOf(layout, L"Inventory"), Codes{L""});
    }
    EXPECT_TRUE(Tests::ReadFile("KeyInput_MirvoSquare.xml")
                    .starts_with(Utf16(L"<?xml version=\"1.0\" encoding=\"utf-16\"?>\r\n<kesk>\r\n<KeyInputs>\r\n\t"
                                       L"<KeyInput Code=\"KEY_ARROW_UP\" Ext=\"\" Phase=\"\" Group=\"K_INPUT\" ")));

    // A second table starts from the saved files, so the defaults have to undo changes that are
    // really stored, in both layouts.
    KeyTable again(L"Tools/KeyOptions.xml");
    again.Load(CountIcons());
    again.LoadDefault();
    again.Save();
    EXPECT_EQ(CodesOf(L"Square", L"DASH released"), (Codes{L"KEY_SPACE", L"JO10"}));
    EXPECT_EQ(CodesOf(L"Client", L"Inventory"), Codes{L"KEY_I"});
}

TEST_F(OptionsTest, AnOldLayoutGetsTheCommandsThatItLacks) {
    Tests::WriteFile("KeyInput_MirvoClient.xml", R"(<KeyInputs>
        <KeyInput Code="KEY_TAB" Group="UI_INPUT" CommandLine="QuickSlot 1"/>
        <KeyInput Code="KEY_J" Group="UI_INPUT" CommandLine="LShift Pressed"/></KeyInputs>)");
    // Reading alone fills the gaps, as no table exists yet. Tab is added with its default key,
    // which QuickSlot 1 loses, so that one key doesn't serve both.
    EXPECT_EQ(CodesOf(L"Client", L"Tab"), Codes{L"KEY_TAB"});
    EXPECT_EQ(CodesOf(L"Client", L"QuickSlot 1"), Codes{L""});
    EXPECT_EQ(CodesOf(L"Client", L"LShift Pressed"), Codes{L"KEY_J"});
    // The file says UI_INPUT, but the group is corrected on reading while the player's KEY_J is
    // kept.
    EXPECT_EQ(ReadKeyInputs(L"KeyInput_MirvoClient.xml")[1].Group, L"ALWAYS_INPUT") << "that of LShift";
    KeyTable table(L"Tools/KeyOptions.xml");
    table.Load(CountIcons());
    KeyTable::Row& bag = RowOf(table, L"Inventory");
    EXPECT_FALSE(bag.map->OnKey(L"KEY_ENTER", bag.keys[0])) << "it is reserved";
}

TEST_F(OptionsTest, KeepsKeysThatItCannotShowAndGoesOnBehindAMissingCommand) {
    std::wstring rows = StringUtil::FromUtf8(Resource::ResourceInstance().Read(L"Tools/KeyOptions.xml"));
    // No layout has a command "Fly", so this row finds nothing to show. The changed copy in the
    // working directory is read before the shipped one.
    rows = StringUtil::Replace(rows, L"U pressed", L"Fly");
    std::filesystem::create_directory("Tools");
    Tests::WriteFile("Tools/KeyOptions.xml", StringUtil::ToUtf8(rows));
    std::vector<KeyInput> layout = ReadKeyInputs(L"KeyInput_MirvoClient.xml");
    std::ranges::find(layout, L"Inventory", &KeyInput::CommandLine)->Code = {L"KEY_F12", L"KEY_J", L"KEY_U"};
    WriteKeyInputs(L"KeyInput_MirvoClient.xml", layout);
    KeyTable table(L"Tools/KeyOptions.xml");
    table.Load(CountIcons());
    // The unknown command costs one box and its own row, and the rest of the table still loads.
    EXPECT_EQ(boxes.size(), 1u);
    EXPECT_FALSE(RowOf(table, L"Fly").enabled);
    table.Save();
    // No code is lost. KEY_J, which the row can show, moves to the front, and the others follow in
    // their old order.
    EXPECT_EQ(CodesOf(L"Client", L"Inventory"), (Codes{L"KEY_J", L"KEY_F12", L"KEY_U"}));
    // No row names this command any more, yet saving must leave its key in the layout.
    EXPECT_EQ(CodesOf(L"Square", L"U pressed"), Codes{L"KEY_ARROW_UP"});
    table.LoadDefault();
    EXPECT_EQ(RowOf(table, L"Inventory").keys[0], L"KEY_I");
}

}
