/*
 * Plays the web page that PvPInfo asks for a character's record, and checks the request and what
 * is shown for whole and damaged replies. The fixture enters its own acceptor's port as the page
 * of server 1, so Answer can take the request and reply by hand. The test waits on updates, which
 * the callback of info counts.
 */
#include "community/PvPInfo.h"
#include "base/net/NetworkSystem.h"
#include "base/net/TcpAcceptor.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Network.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class PvPInfoTest : public testing::Test {
protected:
    PvPInfoTest() {
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
        auto& server = MirvoBase::DisplayDatabase::Instance().ServerTable[1];
        server.Code = 1;
        server.GuildPvPInfoAddr = Format(L"http://127.0.0.1:%d/pvp", page.GetPort());
    }

    // Gives the first line of the request.
    std::string Answer(const std::string& status, const std::string& body) {
        int socket = -1;
        char request[1000] = {};
        Tests::PollUntil([&] {
            if (socket < 0) socket = page.Accept();
            // MSG_DONTWAIT lets the poll go on while nothing has come; once request holds text, it
            // is not read into again.
            return request[0] || (socket >= 0 && recv(socket, request, sizeof(request) - 1, MSG_DONTWAIT) > 0);
        });
        std::string answer = status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
        send(socket, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(socket);
        return std::string(request, strcspn(request, "\r"));
    }

    Kesk::Net::TcpAcceptor page;
    int updates = 0;
    PvPInfo info{[this] { ++updates; }};
};

TEST_F(PvPInfoTest, OnlyAWholeRecordIsShown) {
    // A field is name, \a, value, \b. Without its last \b only rate is lost ("-%") and the record
    // still counts as data; exp12 without \a voids the whole reply, even the good rate before it.
    const struct {
        const char *status, *body;
        PvPInfo::Field field;
        const wchar_t* shown;
    } cases[] = {
        {"HTTP/1.1 200 OK", "exp\a12\brate\a55.5\b\nmore", PvPInfo::Rate, L"55.5%"},
        {"HTTP/1.1 200 OK", "exp\a12\brate\a55.5", PvPInfo::Rate, L"-%"},
        {"HTTP/1.1 200 OK", "pvp_win_ranking\a7\bpvp_win_ranking_change\a-4\b", PvPInfo::WinRanking, L"(▼-4) 7"},
        {"HTTP/1.0 200 OK", "rate\a55.5\b", PvPInfo::Rate, L"-"},
        {"HTTP/1.1 200 OK", "rate\a55.5\bexp12\b", PvPInfo::Rate, L"-"},
        {"HTTP/1.1 200 OK", "no-data\nrate\a1\b", PvPInfo::Rate, L"-"},
    };
    for (const auto& [status, body, field, shown] : cases) {
        info.ApplyPvPInfoData(L"가 &", -1);
        updates = 0;
        // The Korean syllable goes out as its two EUC-KR bytes, B0 A1.
        EXPECT_EQ(Answer(status, body), "GET /pvp?CharacterName=%B0%A1%20%26&GameServer=1 HTTP/1.0");
        Tests::PollUntil([&] { return updates; });
        EXPECT_EQ(info.GetPvPInfo(field), shown) << body;
        EXPECT_EQ(info.HasData(), shown != std::wstring(L"-")) << body;
    }
}

}
