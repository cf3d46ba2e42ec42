/*
 * Runs whole error reports against a small web server in the same thread. Report writes the files,
 * builds an ErrorReportSystem and runs it; the system calls back into the fixture, where GoesOn
 * serves the connections and the other callbacks append to one string, heard. Tests choose the
 * replies beforehand, then compare that string, the recorded requests and the zip left in the
 * working directory.
 */
#include "tools/erroruploader/report/ErrorReportSystem.h"
#include "base/net/TcpAcceptor.h"
#include "base/net/TcpChannel.h"
#include "runtime/config/Config.h"
#include "tests/support/Support.h"
#include "tools/erroruploader/report/Query.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <list>

namespace Kesk::ErrorUploader {

using namespace ErrorReportLib::Info;

// The listener of a report, and a web server whose replies the test chooses. Without one it stays silent.
class ErrorReportSystemTest : public testing::Test, protected ErrorReportSystem::IEventListener {
protected:
    // One connection to the server. Its channel holds a reference to it, so a Visit must stay at
    // its address; a std::list grows without moving its elements.
    struct Visit : Net::ISocketListener {
        Visit(ErrorReportSystemTest& test, int socket) : test(test), channel(*this, 1 << 16) { channel.Attach(socket); }
        void Connected(bool) override {}
        void Closed() override {}
        int Received(std::span<std::byte> data) override {
            std::string request(StringUtil::AsText(data));
            bool posts = request.starts_with("POST");
            // Taking 0 bytes leaves an unfinished request waiting for more. A GET is complete at
            // its blank line, a POST at the end of its closing boundary.
            if (!request.ends_with(posts ? "--\r\n" : "\r\n\r\n")) return 0;
            test.requests.push_back(request);
            // A null reply records the request but leaves it unanswered, with the connection open.
            if (const char* body = posts ? test.uploadReply : test.reportReply) {
                // The status says failure on purpose: the tests expect the body alone to decide.
                std::string answer = std::string("HTTP/1.0 500 Whatever\r\n\r\n") + body;
                channel.Send(std::as_bytes(std::span(answer)));
                channel.Close();
            }
            return int(data.size());
        }

        ErrorReportSystemTest& test;
        Net::TcpChannel channel;
    };

    ErrorReportSystemTest() {
        // One stream, of type 6 and 168 bytes at 48; in it the code at 8 and the address at 24.
        const uint32_t words[54] = {
            0x504D444D, 0xA793, 1, 32, 0, 0, 0, 0, 6, 168, 48, 0, 0, 0, 0xC0000005, 0, 0, 0, 77};
        // 54 words are 216 bytes, just the 48 in front of the stream and its 168, so nothing lies
        // behind it.
        dump.assign(reinterpret_cast<const char*>(words), sizeof words);
    }

    void ErrorReportState(ErrorReportSystem::State state) override { heard += std::to_wstring(state) + L' '; }
    void ErrorComment(const std::wstring& text) override { heard += L'"' + text + L"\" "; }
    // The server moves on only in here, so a report that waits without calling this would get no
    // answer.
    bool GoesOn() override {
        for (int socket; server && (socket = server->Accept()) >= 0;) visits.emplace_back(*this, socket);
        for (Visit& visit : visits) visit.channel.Poll();
        return true;
    }

    std::wstring Report(const std::wstring& log = L"log.txt") {
        heard.clear();
        requests.clear();
        Tests::WriteFile("error.dmp", dump);
        Tests::WriteFile("log.txt", "a log");
        ErrorReportSystem report(
            {L"127.0.0.1", port, L"report", L"/upload", L"symbols/Game.md5", L"error.dmp", L"", L"stack.log", {log}},
            *this);
        // The files go after the constructor and before Report, which shows that the constructor
        // has already taken in what it needs.
        for (const char* name : {"error.dmp", "log.txt", "stack.log", "symbols/Game.md5"})
            std::filesystem::remove(name); // as the game does when it starts again
        report.Report();
        return heard;
    }

    Tests::TemporaryFolder folder;
    // Port 0 lets the system pick a free one. The number is copied into port, which therefore has
    // to be declared after server and still holds once server is reset.
    std::optional<Net::TcpAcceptor> server{0};
    const uint32_t port = server->GetPort();
    std::list<Visit> visits;
    const char *reportReply = "\b1", *uploadReply = "\b0\b";
    std::vector<std::string> requests;
    std::string dump;
    std::wstring heard;
};

TEST_F(ErrorReportSystemTest, GoesThroughItsStates) {
    // Both strings show five attempts before the report ends: "4 5" repeats for the upload, "1 2"
    // for the first request.
    const std::wstring givenUp = L"1 3 \"\" 4 5 4 5 4 5 4 5 4 5 8 10 ", unanswered = L"1 2 1 2 1 2 1 2 1 2 7 ";
    const struct {
        const char *report, *upload;
        std::wstring states;
    } cases[] = {
        {"skipped\b0\bKnown\b", "", L"1 3 \"Known\" 9 "},
        {"\b01\bNew", "\b0\b", L"1 3 \"New\" 4 6 9 "},
        {"\b1", "\bthanks", L"1 3 \"\" 4 6 9 "},
        {"\b1", "\b3\bFull", givenUp},
        {"\b1", "no fields", givenUp},
        {"no fields", "", L"1 3 10 \"$Tool.ErrorReporter.Message.RequestFailed$\" "},
    };
    for (const auto& row : cases) {
        reportReply = row.report, uploadReply = row.upload;
        EXPECT_EQ(Report(), row.states) << row.report;
    }
    reportReply = "\b1";
    EXPECT_EQ(Report(L"missing.txt"), givenUp);
    // The one request is the GET: without its log the report posts nothing.
    EXPECT_EQ(requests.size(), 1u);

    // Keeps the five waits for a silent server short.
    Config::ConfigInstance().Set(L"report", L"timeout", L"0.1");
    reportReply = nullptr;
    EXPECT_EQ(Report(), unanswered);
    server.reset();
    EXPECT_EQ(Report(), unanswered);
}

TEST_F(ErrorReportSystemTest, NamesTheCrashAndPostsItsFiles) {
    Report();
    // Neither the symbol file nor stack.log exists yet, so the MD5 is empty and the address is the
    // 77 from the dump. 3221225477 is 0xC0000005.
    EXPECT_TRUE(
        requests.at(0).starts_with("GET /report?symbolName=Game&symbolMD5=&errorCode=3221225477&errorAddress=77 "));

    std::filesystem::create_directory("symbols");
    Tests::WriteFile("symbols/Game.md5", "01 &\r\n");
    // The address now is a hash of the lines up to the first empty one, joined by " - "; the \r
    // stays and "c" is left out.
    Tests::WriteFile("stack.log", "a\r\nb\n\nc\n");
    Report();
    const std::string& post = requests.at(1);
    EXPECT_TRUE(post.starts_with(Format("POST /upload?symbolName=Game&symbolMD5=01%%20%%26%%0D%%0A&errorCode=3221225477"
                                        "&errorAddress=%d ",
        StringUtil::Hash(L"a\r - b"))));
    std::string archive = Tests::ReadFile("error.zip");
    EXPECT_NE(post.find(Format("Content-Length: %d\r\n", 293 + archive.size())), post.npos);
    EXPECT_NE(post.find("\r\n\r\n" + archive + "\r\n--"), post.npos);
    zip_t* packed = zip_open("error.zip", ZIP_RDONLY | ZIP_CHECKCONS, nullptr);
    ASSERT_TRUE(packed);
    for (int place = 0; const char* name : {"log.txt", "error.dmp"})
        EXPECT_STREQ(zip_get_name(packed, place++, 0), name);
    zip_discard(packed);
}

TEST_F(ErrorReportSystemTest, SendsNothingForADamagedDump) {
    // Overwrites bytes in a copy of the dump. Offset 8 holds the number of streams, 12 the place
    // of their directory, 32, 36 and 40 the type, size and place of the stream. The huge value is
    // 0xFFFFFFF0, to which adding 32 in 32 bits gives 16, so a careless range check would pass.
    // The last case pairs a huge count with another type, so the search runs on past the end.
    auto with = [&](size_t at, const std::string& bytes) { return std::string(dump).replace(at, bytes.size(), bytes); };
    const std::string huge = "\xF0\xFF\xFF\xFF";
    for (const std::string& bytes : {std::string(), dump.substr(0, 70), with(0, "X"), with(12, huge), with(32, "\7"),
             with(36, huge), with(40, huge), with(8, huge).replace(32, 1, "\7")}) {
        dump = bytes;
        EXPECT_THROW(Report(), Exception);
        EXPECT_EQ(heard, L"\"$Tool.ErrorReporter.Message.WrongDumpFile$\" ");
    }
    EXPECT_TRUE(visits.empty());
}

TEST(ErrorReportInfo, ComesBackFromTheCommandLine) {
    const ErrorReportInfo info{L"host", 81, L"/a", L"/b", L"s", L"d", L"", L"c", {L"one", L"two"}};
    EXPECT_EQ(MakeCommandLine(GetErrorReportInfo(MakeCommandLine(info)).value()), MakeCommandLine(info));
    // The port may be hexadecimal, 0x50 being 80, and middle fields may be empty. The next line
    // has nothing behind its seventh field and gives no value.
    EXPECT_EQ(GetErrorReportInfo(L"h\b0x50\b\b\b\b\b\bc").value().Port, 80u);
    EXPECT_FALSE(GetErrorReportInfo(L"1\b2\b3\b4\b5\b6\b7\b"));
}

}
