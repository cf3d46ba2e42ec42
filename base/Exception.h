#pragma once

#include "base/Log.h"

#include <exception>

namespace Kesk {

// The base of every error that the system throws; holds at most 1023 units.
class Exception : public std::exception {
public:
    explicit Exception(std::wstring_view text) : message(text.substr(0, 1023)), narrow(StringUtil::ToUtf8(message)) {}

    const wchar_t* What() const { return message.c_str(); }
    const char* what() const noexcept override { return narrow.c_str(); }

private:
    std::wstring message;
    std::string narrow;
};

// Logs the text as an error and returns the exception that carries it: throw Fail<DateTimeException>(L"...", ...).
template <class E = Exception, class... Args> E Fail(LogFormat format, const Args&... args) {
    std::wstring text = Format(format.text, args...);
    LogText(Level::Error, format.site, text);
    return E(text);
}

}
