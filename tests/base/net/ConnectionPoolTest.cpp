/*
 * Sends HTTP requests through a ConnectionPool to a small server in the same process and compares
 * the bytes on both sides. PollUntil drives the network, and its condition also polls the server,
 * so both ends advance in turn. The Listener collects the completed responses, where a failure
 * shows as an empty status, headers and body with the caller's param kept.
 */
#include "base/net/ConnectionPool.h"
#include "base/StringUtil.h"
#include "base/net/NetworkSystem.h"
#include "base/net/TcpAcceptor.h"
#include "base/net/TcpChannel.h"
#include "tests/support/Network.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace Kesk::Net::Http {

using Tests::PollUntil;

namespace {

// Answers one request with the given bytes, one at a time.
class Server : ISocketListener {
public:
    Server(TcpAcceptor& acceptor, std::string answer) : acceptor(acceptor), answer(answer) {}

    // One call does at most one step: it accepts, waits for the whole request, sends one byte or
    // closes. The pool therefore has to put the answer together from many pieces.
    void Poll() {
        // A request that has been received bars a second connection, so each Server serves just
        // one.
        if (!channel.IsConnected() && request.empty())
            if (int socket = acceptor.Accept(); socket != -1) channel.Attach(socket);
        if (!channel.IsConnected() || !request.ends_with(end)) return;
        if (sent < answer.size()) channel.Send(std::as_bytes(std::span(answer).subspan(sent++, 1)));
        else if (endless) channel.Send(std::vector<std::byte>(30'000));
        else channel.Close();
    }

    // The request counts as complete when it ends with this text; a test with a body has to change
    // it.
    std::string request, end = "\r\n\r\n";
    bool endless = false;

private:
    void Connected(bool) override {}
    void Closed() override {}
    int Received(std::span<std::byte> data) override {
        request += StringUtil::AsText(data);
        return int(data.size());
    }

    TcpAcceptor& acceptor;
    std::string answer;
    size_t sent = 0;
    TcpChannel channel{*this, 100'000'000};
};

struct Listener : HttpListener {
    std::vector<Response> responses;
    void HttpCompleted(Response& response) override { responses.push_back(response); }
};

// Joins the four parts with bars, so a failed request with param 5 would read "|||5".
std::string Show(const Response& response) {
    return response.status + "|" + response.headers + "|" + response.body + "|" + std::to_string(response.param);
}

}

TEST(ConnectionPoolTest, SendsRequestsAndReadsAnswers) {
    TcpAcceptor acceptor;
    std::string place = "127.0.0.1:" + std::to_string(acceptor.GetPort()), host = "HOST: 127.0.0.1\r\n";
    std::string longPath = "/" + std::string(3000, 'a');
    // The cases fix these rules: a path is encoded even where it holds a percent sign, while a
    // separate query goes out untouched. A header gets its line end only if it lacks one. A body
    // turns GET into POST and is followed by a zero byte that Content-Length does not count. An
    // answer shorter than its content-length fails, but one without that header lasts until the
    // connection closes.
    struct {
        Request request;
        std::string sent, answer, read;
    } cases[] = {
        {{place + "/a b?c=d:e"}, "GET /a%20b?c=d%3ae HTTP/1.0\r\n" + host + "\r\n",
            "HTTP/1.1 200 OK\r\nA: 1\r\nB: 2\r\n\r\nhello\r\n\r\n", "HTTP/1.1 200 OK|A: 1\r\nB: 2|hello\r\n\r\n|0"},
        {{.url = place + "/5%25", .query = "a=5%25"}, "GET /5%2525?a=5%25 HTTP/1.0\r\n" + host + "\r\n", "", "|||0"},
        {{place + "/broken"}, "GET /broken HTTP/1.0\r\n" + host + "\r\n",
            "HTTP/1.1 200 OK\r\ncontent-length: 6\r\n\r\nhello", "|||0"},
        {{"http://" + place, "X: y", "", 5}, "GET / HTTP/1.0\r\nX: y\r\n" + host + "\r\n",
            "HTTP/1.0 404 No\r\n\r\nbody", "HTTP/1.0 404 No||body|5"},
        {{place + longPath, "X: y\r\n"}, "GET " + longPath + " HTTP/1.0\r\nX: y\r\n" + host + "\r\n", "HTTP/1.0 2",
            "HTTP/1.0 2|||0"},
        {{place + "/f", "", "a=b"},
            "POST /f HTTP/1.0\r\n" + host +
                "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: 3\r\n\r\na=b" + '\0',
            "", "|||0"},
    };
    ConnectionPool pool;
    for (auto& [request, sent, answer, read] : cases) {
        Listener listener;
        Server server(acceptor, answer);
        // The body is "a=b" and a zero byte follows it, so the blank line no longer marks the end.
        if (!request.body.empty()) server.end = std::string("b\0", 2);
        pool.Request(request, listener);
        PollUntil([&] { return server.Poll(), !listener.responses.empty(); });
        EXPECT_EQ(server.request, sent);
        EXPECT_EQ(Show(listener.responses.at(0)), read);
        EXPECT_EQ(listener.responses.at(0).url, request.url);
    }
}

TEST(ConnectionPoolTest, EveryRequestIsCompletedOnceUnlessThePoolIsGone) {
    TcpAcceptor acceptor;
    // The temporary acceptor is gone after this statement, so nobody listens on its port and
    // connections are refused.
    std::string unused = "127.0.0.1:" + std::to_string(TcpAcceptor().GetPort());
    Listener listener;
    auto pool = std::make_unique<ConnectionPool>();
    // The param numbers the requests; the third response must carry 2, which shows that they
    // complete in order.
    for (int i = 0; i < 3; ++i) pool->Request({unused, "", "", i}, listener);
    PollUntil([&] { return listener.responses.size() == 3; });
    EXPECT_EQ(Show(listener.responses[2]), "|||2");

    // Cut to 16 bits this number would be the acceptor's real port, so the request must fail
    // instead of reaching it.
    pool->Request("127.0.0.1:" + std::to_string(65536 + acceptor.GetPort()), listener); // is no port
    PollUntil([&] { return listener.responses.size() == 4; });

    pool->Request("127.0.0.1:" + std::to_string(acceptor.GetPort()), listener);
    int socket = -1;
    PollUntil([&] { return (socket = acceptor.Accept()) != -1; });
    // The request is connected but unanswered. Destroying the pool must drop it silently, because
    // a listener may be gone by then too; the count stays at 4.
    pool.reset();
    close(socket);
    NetworkSystem::Instance().Update(0.01f);
    EXPECT_EQ(listener.responses.size(), 4);
}

TEST(ConnectionPoolTest, AnEndlessAnswerIsAFailure) {
    TcpAcceptor acceptor;
    Server server(acceptor, "HTTP/1.1 200 OK\r\n\r\n");
    // The server never closes, so the pool itself must end the request once too much has come, and
    // the status line already received must not show in the response.
    server.endless = true;
    ConnectionPool pool;
    Listener listener;
    pool.Request({"127.0.0.1:" + std::to_string(acceptor.GetPort())}, listener);
    PollUntil([&] { return server.Poll(), !listener.responses.empty(); });
    EXPECT_EQ(Show(listener.responses.at(0)), "|||0");
}

}
