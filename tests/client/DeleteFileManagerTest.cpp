/*
 * Builds a small installation in a temporary folder, runs the clean-up there and checks what is
 * gone and what is left. The fixture's files are the same for each test; what a test adds, such as
 * an outdated folder, a link or the shipped folders, decides whether and where Run deletes. The
 * paths are relative, so the current folder has to be the installation when Run is called.
 */
#include "client/module/DeleteFileManager.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Mirvo {

namespace fs = std::filesystem;

class DeleteFileManagerTest : public testing::Test {
protected:
    DeleteFileManagerTest() {
        Tests::WriteFile("SystemConfig.xml", "<config/>");
        for (const char* file : {"Database/Items/Sword.xml", "Database/Stages/Steps.xml", "Database/Stages/notes.txt",
                 "ConnectInfo.xml", "Display/Own/keep.png"})
            Tests::WriteFile(file, "data");
    }

    // Members are initialized before the constructor's body runs, so the files written there
    // already land in this folder.
    Tests::TemporaryFolder folder;
};

TEST_F(DeleteFileManagerTest, LeavesCleanInstallationsAlone) {
    DeleteFileManager::Run();
    EXPECT_TRUE(fs::exists("Database/Items/Sword.xml"));
    EXPECT_TRUE(fs::exists("ConnectInfo.xml"));
}

TEST_F(DeleteFileManagerTest, RemovesOldDataWhenACriticalFolderIsThere) {
    // This folder is all that differs from the clean installation above, so it is what sets off
    // the removal.
    Tests::WriteFile("Database/Stages/Normal/old.xml", "old");
    DeleteFileManager::Run();
    for (const char* gone :
        {"Database/Items", "Database/Stages/Steps.xml", "Database/Stages/Normal", "ConnectInfo.xml"})
        EXPECT_FALSE(fs::exists(gone)) << gone;
    // Files beside the removed ones stay: in Database/Stages the XML file goes and the text file
    // doesn't.
    EXPECT_TRUE(fs::exists("Database/Stages/notes.txt"));
    EXPECT_TRUE(fs::exists("Display/Own/keep.png"));
}

TEST_F(DeleteFileManagerTest, NeverFollowsLinksAndNeedsTheGamesFolder) {
    // A new TemporaryFolder becomes the current one, so precious.xml lands in it; afterwards the
    // test has to change back to the fixture's folder.
    Tests::TemporaryFolder elsewhere;
    Tests::WriteFile("precious.xml", "mine");
    fs::current_path(folder.path);
    fs::remove_all("Database/Items");
    fs::create_directory_symlink(elsewhere.path, "Database/Items");
    Tests::WriteFile("Database/Stages/Hell/old.xml", "old");

    fs::rename("SystemConfig.xml", "Other.xml");
    DeleteFileManager::Run();
    EXPECT_TRUE(fs::exists("Database/Stages/Hell")) << "without the settings file it is no game folder";

    fs::rename("Other.xml", "SystemConfig.xml");
    DeleteFileManager::Run();
    // The link itself is removed, but not what it points to.
    EXPECT_FALSE(fs::exists("Database/Items"));
    EXPECT_TRUE(fs::exists(elsewhere.path / "precious.xml"));
}

TEST_F(DeleteFileManagerTest, LeavesWhatLiesBehindALinkInTheMiddleOfAPath) {
    fs::rename("Database", "Mine");
    fs::create_directory_symlink("Mine", "Database");
    Tests::WriteFile("Cinema/Ending/old.swf", "old");
    // The byte 0xFF never occurs in UTF-8, so Run must also get past names that can't be converted
    // to text.
    Tests::WriteFile("Display/Database/Item/\xFF.scc", "a name that is no text");
    DeleteFileManager::Run();
    EXPECT_FALSE(fs::exists("Cinema/Ending"));
    // Database is now a link, so these files are reached only through it and stay, although
    // Cinema/Ending has been cleaned.
    EXPECT_TRUE(fs::exists("Mine/Items/Sword.xml"));
    EXPECT_TRUE(fs::exists("Mine/Stages/Steps.xml"));
}

TEST_F(DeleteFileManagerTest, NeverCleansTheShippedData) {
    // Only the names of the shipped top-level folders are recreated, without their contents;
    // create_directory leaves those alone that the fixture has made. With them there, a
    // Cinema/Ending folder no longer costs the player his items.
    for (const auto& entry : fs::directory_iterator(Tests::SourceFolder() / "data"))
        if (entry.is_directory()) fs::create_directory(entry.path().filename());
    Tests::WriteFile("Cinema/Ending/ours.swf", "new");
    DeleteFileManager::Run();
    EXPECT_TRUE(fs::exists("Database/Items/Sword.xml"));
}

}
