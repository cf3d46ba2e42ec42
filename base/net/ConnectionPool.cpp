/*
 * Sends web requests over plain TCP and hands each answer to its listener. A request goes to the
 * first idle connection, which connects, sends the prepared text once the socket stands, and
 * gathers bytes until the channel reports the end. A failed attempt, a broken connection and a
 * finished answer all lead to Closed, which splits what has come and calls the listener. A
 * connection is busy as long as it holds a listener.
 */
#include "base/net/ConnectionPool.h"

#include "base/Log.h"
#include "base/net/TcpClient.h"

#include <cstring>
#include <utility>

namespace Kesk::Net::Http {

constexpr std::string_view Gap = "\r\n\r\n";

bool IsWhole(std::string_view message) {
    constexpr std::string_view Length = "\r\nContent-Length:";
    const size_t end = message.find(Gap);
    if (end == message.npos) return false;
    // The search needs a closing zero and must not run on into the body, hence the copy. The line
    // break in front of the name keeps "X-Content-Length:" from matching.
    const std::string headers(message.substr(0, end));
    const char* told = strcasestr(headers.c_str(), Length.data());
    return !told || std::ssize(message.substr(end + Gap.size())) >= StringUtil::ToInt(told + Length.size());
}

class ConnectionPool::Connection : ISocketListener {
public:
    bool IsBusy() const { return listener; }

    void Start(const Http::Request& request, HttpListener& completed) {
        listener = &completed;
        response = {.url = request.url, .param = request.param};
        answer.clear();

        std::string host = request.url, path = "/";
        if (size_t scheme = host.find("://"); scheme != host.npos) host.erase(0, scheme + 3);
        if (size_t slash = host.find('/'); slash != host.npos) path = host.substr(slash), host.resize(slash);
        int port = 80;
        if (size_t colon = host.find(':'); colon != host.npos)
            port = StringUtil::ToInt(host.substr(colon + 1)), host.resize(colon);

        bool post = !request.body.empty();
        std::string query = request.query.empty() ? "" : '?' + request.query;
        text = (post ? "POST " : "GET ") + Escape(path) + query + " HTTP/1.0\r\n" + request.headers;
        if (!text.ends_with('\n')) text += "\r\n";
        text += "HOST: " + host + "\r\n";
        if (post)
            text += Format(
                "Content-Type: application/x-www-form-urlencoded\r\nContent-Length: %d\r\n", request.body.size());
        text += "\r\n" + request.body;
        if (post) text += '\0'; // servers get the closing zero, too
        client.Connect(host, port);
    }

private:
    // The percent sign is replaced as well, so the path must come in unescaped: "a b" gives
    // "a%20b", but "a%20b" gives "a%2520b".
    static std::string Escape(std::string_view path) {
        std::string escaped;
        for (char unit : path) {
            bool plain = std::string_view(" <>%{}|\\^~[]`'$+:\n").find(unit) == std::string_view::npos;
            escaped += plain ? std::string(1, unit) : Format("%%%02x", int(unit));
        }
        return escaped;
    }

    void Connected(bool ok) override {
        if (ok) client.Send(std::as_bytes(std::span(text)));
        else Closed();
    }

    int Received(std::span<std::byte> data) override {
        constexpr size_t LongestAnswer = 4 << 20;
        answer += StringUtil::AsText(data);
        if (answer.size() <= LongestAnswer) return int(data.size());
        Log(Level::Data, L"a web server's answer is longer than %d bytes", LongestAnswer);
        // A negative count makes the channel call Closed, which then reports an empty answer.
        answer = {};
        return -1;
    }

    // The server closes the connection after its answer. If it broke before, the answer isn't whole.
    void Closed() override {
        if (answer.find(Gap) != answer.npos && !IsWhole(answer)) answer.clear();
        size_t end = std::min(answer.find(Gap), answer.size());
        size_t line = std::min(answer.find("\r\n"), answer.size());
        response.status = answer.substr(0, line);
        if (line < end) response.headers = answer.substr(line + 2, end - line - 2);
        if (end < answer.size()) response.body = answer.substr(end + Gap.size());
        // HttpCompleted may start the next request on this very connection. So the response moves
        // to a local and the listener is cleared before the call, or Start would overwrite the one
        // and find the other still set.
        Response result = std::move(response);
        std::exchange(listener, nullptr)->HttpCompleted(result);
    }

    HttpListener* listener = nullptr;
    std::string text, answer;
    Response response;
    TcpClient client{*this, 1 << 20};
};

ConnectionPool::ConnectionPool() = default;
ConnectionPool::~ConnectionPool() = default;

void ConnectionPool::Request(const Http::Request& request, HttpListener& listener) {
    for (auto& connection : connections)
        if (!connection->IsBusy()) return connection->Start(request, listener);
    connections.push_back(std::make_unique<Connection>());
    connections.back()->Start(request, listener);
}

}
