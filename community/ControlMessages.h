#pragma once

#include "base/StringUtil.h"

#include <functional>
#include <utility>

namespace Kesk::Vorxen::Community {

// On IRC an underscore stands before a character's name. Other users' names are empty here, and nobody hears them. A
// nick that is longer than such a name, or has blanks or unseen signs, is no character's: it could be a whole sentence.
inline std::wstring ToNick(const std::wstring& name) { return L'_' + name; }
std::wstring FromNick(const std::wstring& nick);

// The words with which both connections log in.
constexpr auto IrcUser = L"mirvo", IrcRealname = L"player";

// What clients tell each other inside chat: a mark before the name and before each argument, as in "!READY!1".
class ControlMessageParser {
public:
    using Arguments = std::vector<std::wstring>;
    using Permission = std::function<bool(const std::wstring& sender)>; // empty: anybody

    // The handler takes the sender, then one parameter for each argument, or all of them as Arguments.
    struct Row {
        template <class Handler> Row(std::wstring name, Permission maySend, Handler handler)
            : name(std::move(name)), maySend(std::move(maySend)), handle(Convert(std::function(handler))) {}

        std::wstring name;
        Permission maySend;
        std::function<bool(const std::wstring& sender, const Arguments&)> handle;
    };

    ControlMessageParser(wchar_t mark, std::vector<Row> rows) : mark(mark), rows(std::move(rows)) {}

    bool IsControlMessage(const std::wstring& text) const { return text.starts_with(mark); }

    // A blank before chat that looks like a control message, and wouldn't be shown.
    std::wstring AsChat(const std::wstring& text) const { return IsControlMessage(text) ? L' ' + text : text; }

    std::wstring Build(const wchar_t* name, const auto&... arguments) const {
        return ((mark + std::wstring(name)) + ... + (mark + Write(arguments)));
    }

    // True when a handler took it. Nobody is heard whose name is empty.
    bool Parse(const std::wstring& sender, const std::wstring& text) const;

private:
    static std::wstring Write(const std::wstring& text) { return text; }
    static std::wstring Write(std::integral auto number) { return std::to_wstring(number); }

    template <class T> static T Read(const std::wstring& argument) {
        if constexpr (std::is_same_v<T, std::wstring>) return argument;
        else if constexpr (std::is_same_v<T, bool>) return argument == L"1";
        else if constexpr (std::is_signed_v<T>) return StringUtil::ToInt(argument);
        else return T(StringUtil::ToUInt(argument));
    }

    template <class... Ts> static auto Convert(std::function<void(const std::wstring&, Ts...)> handler) {
        return [handler](const std::wstring& sender, const Arguments& arguments) {
            if constexpr ((std::is_same_v<Ts, const Arguments&> || ...)) handler(sender, arguments);
            else if (arguments.size() != sizeof...(Ts)) return false;
            else [&]<size_t... I>(std::index_sequence<I...>) {
                    handler(sender, Read<std::decay_t<Ts>>(arguments[I])...);
                }
            (std::index_sequence_for<Ts...>());
            return true;
        };
    }

    const wchar_t mark;
    const std::vector<Row> rows;
};

}
