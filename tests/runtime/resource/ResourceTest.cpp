#include "runtime/resource/Resource.h"
#include "base/serializer/RecordFile.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Resource {

class ResourceTest : public testing::Test {
protected:
    ResourceTest() {
        for (auto path : {"run", "data/Display", "kids/display"}) std::filesystem::create_directories(path);
        Tests::WriteFile("data/Display/Stage.xml", "<x><Name value='grown up'/><Picture value='/a.png'/></x>");
        Tests::WriteFile("data/Display/Only.txt", "data");
        Tests::WriteFile("secret.txt", "secret");
        std::filesystem::current_path("run");
        library.AddSearchPath(L"../data");
    }

    Tests::TemporaryFolder folder;
    Library library;
};

TEST_F(ResourceTest, NewerRootsHideOlderOnes) {
    EXPECT_EQ(library.OpenReader(L"display\\STAGE.xml")->Read<std::wstring>(L"Name"), L"grown up");
    Tests::WriteFile("../kids/display/stage.xml", "<x><Name value='young'/></x>");
    library.AddSearchPath(L"../kids");
    EXPECT_EQ(library.OpenReader(L"./Display/Stage.xml")->Read<std::wstring>(L"Name"), L"young");
    EXPECT_EQ(library.Read(L"/Display/Only.txt"), "data");
    EXPECT_EQ(library.GetFiles(L"Display").size(), 3u);
    EXPECT_TRUE(library.Exists(L"Display"));
}

TEST_F(ResourceTest, TheShippedFileHoldsForADamagedOneOfThePlayers) {
    auto load = [&] {
        return library.Load(L"Display/Only.txt", [](std::string_view bytes) {
            if (bytes == "torn") throw Exception(L"no sense in it");
            return std::string(bytes);
        });
    };
    std::filesystem::create_directory("Display");
    Tests::WriteFile("Display/Only.txt", "mine");
    EXPECT_EQ(load(), "mine");
    Tests::WriteFile("Display/Only.txt", "torn");
    EXPECT_EQ(load(), "data");
    EXPECT_EQ(Tests::ReadFile("Display/Only.txt.damaged"), "torn");
    std::filesystem::create_directory("Display/Only.txt"); // can't be read
    EXPECT_EQ(load(), "data");

    std::filesystem::current_path("../data"); // where the working directory is the data root, its files are the shipped
    Tests::WriteFile("Display/Only.txt", "torn");
    EXPECT_THROW(load(), Exception);
    EXPECT_TRUE(std::filesystem::exists("Display/Only.txt"));
}

TEST_F(ResourceTest, NoNameLeavesTheRoots) {
    for (auto name : {L"../secret.txt", L"Display/../../secret.txt", L"/../secret.txt", L"..\\secret.txt", L""}) {
        EXPECT_FALSE(library.Exists(name)) << name;
        EXPECT_TRUE(library.GetFiles(name).empty()) << name;
        EXPECT_THROW(library.Read(name), FileIO::FileNotFoundException) << name;
    }
    EXPECT_EQ(library.Read(L"Display/../Display/Only.txt"), "data");
}

TEST_F(ResourceTest, TheBinaryFormStandsInForMissingXml) {
    Serializer::SaveRecords(L"Report.b", [](Stream& f) { f.Write(L"Name", std::wstring(L"x")); });
    EXPECT_EQ(library.OpenReader(L"Report.xml")->Read<std::wstring>(L"Name"), L"x");
    EXPECT_THROW(library.OpenReader(L"None.xml"), ResourceNotFoundException);
}

TEST_F(ResourceTest, LocatorsAreRelativeToTheirFile) {
    EXPECT_EQ(library.OpenReader(L"Display/Stage.xml")->Read<Locator>(L"Picture"), Locator(L"Display/a.png"));
}

TEST_F(ResourceTest, OneSpellingForEachResource) {
    EXPECT_EQ(library.GetCanonicalName(L"./UI2\\Stage//Icon.XML|Sword/Red"), L"ui2/stage/icon.xml|Sword/Red");
    EXPECT_EQ(library.GetCanonicalName(L"|runtime_001"), L"|runtime_001");
}

TEST_F(ResourceTest, TellsListeners) {
    struct Listener : IEventListener {
        void OnProgress() override { ++steps; }
        void OnResourceChanged(const std::wstring& name) override { changed = name; }
        int steps = 0;
        std::wstring changed;
    } listener;
    library.AddListener(listener);
    library.NotifyProgress();
    library.NotifyChanged(L"Display/Stage.xml");
    library.RemoveListener(listener);
    library.NotifyProgress();
    EXPECT_EQ(listener.steps, 1);
    EXPECT_EQ(listener.changed, L"display/stage.xml");
}

}
