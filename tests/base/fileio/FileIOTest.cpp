/*
 * Runs the file functions against real files in a temporary folder, mostly through relative names.
 * The tests go from finding a name, through opening, writing and the exception for each kind of
 * failure, to user files, which are written under a second name before they replace the old one.
 * Files are prepared with WriteFile and checked with ReadFile, so that those steps do not go
 * through the functions under test.
 */
#include "base/fileio/UserFile.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <csignal>
#include <sys/resource.h>

namespace Kesk::FileIO {

using Tests::ReadFile;
using Tests::WriteFile;

// While the folder exists it is the current directory, which is why the tests can use bare names.
struct FileIOTest : testing::Test {
    Tests::TemporaryFolder folder;
};

TEST_F(FileIOTest, FindsNamesWhateverTheirCaseAndSeparator) {
    WriteFile("UI2/Stage/A.xml", "first");
    EXPECT_EQ(ResolvePath(L"ui2\\stage/a.XML"), "UI2/Stage/A.xml");
    EXPECT_EQ(ResolvePath(L"./ui2/stage/"), "./UI2/Stage/");
    // Where nothing matches, the name comes back as it was given, so that it can still be created.
    EXPECT_EQ(ResolvePath(L"none/New"), "none/New");
    EXPECT_EQ(ResolvePath(L"ui2/STAGE/New.xml"), "UI2/Stage/New.xml") << "a new file goes into the folder that exists";
    EXPECT_EQ(ResolvePath(GetCurrentDirectory() + L"/UI2/stage"), folder.path / "UI2/Stage");

    // From here on two files differ only in case, so the result depends on trying the exact name
    // before a search.
    WriteFile("UI2/Stage/a.xml", "second");
    EXPECT_EQ(ReadWholeFile(L"UI2/Stage/a.xml"), "second") << "the exact name comes first";
    EXPECT_EQ(ReadWholeFile(L"ui2/Stage/A.xml"), "first");
}

TEST_F(FileIOTest, WritesFromTheBeginningOrBehindTheEnd) {
    // The temporary File closes at the end of the statement; while it was open, the next writer
    // would be refused.
    File(L"a.txt", Mode::Write).Write("one", 3);
    {
        File file;
        EXPECT_EQ(file.Open(L"A.TXT", Mode::Append), 3);
        file.Write("two", 3);
        EXPECT_THROW(File(L"a.txt", Mode::Write), FileException) << "another writer";
        // The appending file is still open here, so its bytes must reach the disk with Write and
        // not with closing.
        EXPECT_EQ(ReadWholeFile(L"a.txt"), "onetwo");
    }
    File file(L"a.txt", Mode::Read);
    // Two bytes before the end of six is position 4, which leaves two bytes for the first Read and
    // none for the second.
    EXPECT_EQ(file.Seek(-2, SEEK_END), 4);
    char bytes[9];
    EXPECT_EQ(file.Read(bytes, sizeof bytes), 2u);
    EXPECT_EQ(file.Read(bytes, sizeof bytes), 0u);

    // Opening for writing empties the file even when no Write follows.
    File(L"a.txt", Mode::Write);
    EXPECT_EQ(ReadFile("a.txt"), "");
}

TEST_F(FileIOTest, ThrowsWhatTheSystemSays) {
    WriteFile("folder/file", "");
    WriteFile("locked", "");
    ASSERT_TRUE(SetFileAttributes(L"locked", ReadOnly));
    try {
        File(L"none.txt", Mode::Read);
        FAIL();
    } catch (const FileNotFoundException& e) {
        EXPECT_EQ(e.What(), std::wstring(L"File not found [none.txt]"));
        EXPECT_EQ(e.fileName, L"none.txt");
    }
    EXPECT_THROW(File(L"none/a.txt", Mode::Write), PathNotFoundException);
    // Here a file stands where the path needs a folder.
    EXPECT_THROW(File(L"folder/file/a.txt", Mode::Read), PathNotFoundException);
    EXPECT_THROW(File(L"folder", Mode::Read), AccessDeniedException);
    EXPECT_THROW(File(L"locked", Mode::Append), AccessDeniedException);
    EXPECT_THROW(DeleteFile(L"locked"), AccessDeniedException);
    // 300 characters are more than the 255 bytes that Linux file systems usually allow for one
    // name.
    EXPECT_THROW(File(std::wstring(300, L'a'), Mode::Read), InvalidNameException);
    EXPECT_THROW(RemoveDirectory(L"folder"), FileException);
    EXPECT_THROW(GetFileAttributes(L"none"), FileNotFoundException);

    EXPECT_TRUE(SetFileAttributes(L"locked", Normal));
    DeleteFile(L"locked");
    EXPECT_FALSE(Exists(L"locked"));
}

TEST_F(FileIOTest, CreatesAndDescribesFolders) {
    CreateDirectories(GetCurrentDirectory() + L"/One\\Two/");
    CreateDirectories(L"one/three");
    EXPECT_TRUE(IsDirectory(L"One/Two"));
    EXPECT_TRUE(IsDirectory(L"One/three"));
    EXPECT_EQ(GetFileAttributes(L"One"), Directory);
    WriteFile("file", "12345");
    EXPECT_EQ(GetFileInfo(L"file").size, 5u);
    EXPECT_FALSE(IsDirectory(L"file"));
    RemoveDirectory(L"one/two");
    EXPECT_FALSE(Exists(L"One/Two"));
}

TEST_F(FileIOTest, AnyNameCanBeAFile) {
    // Each forbidden character becomes one underscore, a name that starts with dots gets another
    // in front, and an empty one becomes a single underscore.
    for (auto [text, name] :
        {std::pair(L"Wren", L"Wren"), {L"../a:b\\c", L"_.._a_b_c"}, {L"", L"_"}, {L"한\n?", L"한__"}})
        EXPECT_EQ(ToFileName(text), name);
}

static int ReadNumber(std::string_view bytes) {
    if (bytes.size() != 1) throw Exception(L"not a digit");
    return bytes[0] - '0';
}

TEST_F(FileIOTest, SetsDamagedUserFilesAside) {
    Tests::LogLines log;
    // A missing file gives the initial value, here 0, without an exception reaching the caller.
    EXPECT_EQ(LoadUserFile(L"options", ReadNumber), 0);
    SaveUserFile(L"options", "7");
    EXPECT_EQ(LoadUserFile(L"options", ReadNumber), 7);

    WriteFile("options", "77");
    EXPECT_EQ(LoadUserFile(L"options", ReadNumber), 0);
    EXPECT_EQ(log.Count(L"options is damaged and set aside: not a digit"), 1);
    EXPECT_FALSE(Exists(L"options"));
    EXPECT_EQ(ReadFile("options.damaged"), "77");
}

TEST_F(FileIOTest, KeepsTheOldUserFileWhenSavingFails) {
    SaveUserFile(L"options", "1");
    // A folder that occupies the second name makes the save fail before the old file is touched.
    CreateDirectories(L"options.new");
    EXPECT_THROW(SaveUserFile(L"options", "2"), FileException);
    RemoveDirectory(L"options.new");
    // Writing beyond the limit would otherwise end the process with this signal; when it is
    // ignored, the write returns an error.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // With room for one byte, the second byte of "22" fails. The hard limit stays as it was, so
    // that the soft one can be raised again.
    const rlimit full{1, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_THROW(SaveUserFile(L"options", "22"), FileException);
    // The limit holds for the whole process and has to be lifted before anything else is written.
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(ReadFile("options"), "1");
    EXPECT_FALSE(Exists(L"options.new"));

    // Renaming over a file does not ask for its own write permission on POSIX systems, yet a
    // read-only user file must survive.
    SetFileAttributes(L"options", ReadOnly);
    EXPECT_THROW(SaveUserFile(L"options", "2"), AccessDeniedException);
    SetFileAttributes(L"options", Normal);
    // Another spelling replaces the existing file instead of adding a second one beside it.
    SaveUserFile(L"OPTIONS", "2");
    EXPECT_EQ(ReadFile("options"), "2");
    EXPECT_FALSE(Exists(L"options.new"));
}

}
