#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Kesk::Net::Http {

struct Request {
    std::string url;
    std::string headers; // lines, each ended by "\r\n"
    std::string body;    // form data; makes the request a POST
    int param = 0;       // comes back with the response
    std::string query;   // follows the url and is sent as it is, so its values are percent-encoded already
};

struct Response {
    std::string url, status, headers, body;
    int param = 0;
};

// Whether a request or answer has all of its headers, and as many bytes behind them as they tell.
bool IsWhole(std::string_view message);

}

namespace Kesk::Net {

class HttpListener {
public:
    // Called once for each request, while the socket service polls. Unless the answer is whole, only url and param are
    // set.
    virtual void HttpCompleted(Http::Response& response) = 0;

protected:
    ~HttpListener() = default;
};

}

namespace Kesk::Net::Http {

// Sends HTTP/1.0 requests side by side. Destroying the pool drops the unanswered ones.
class ConnectionPool {
public:
    ConnectionPool();
    ~ConnectionPool();

    void Request(const std::string& url, HttpListener& listener) { Request(Http::Request{url}, listener); }
    void Request(const Http::Request& request, HttpListener& listener);

private:
    class Connection;

    std::vector<std::unique_ptr<Connection>> connections;
};

}
