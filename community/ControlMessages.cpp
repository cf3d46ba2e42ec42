#include "community/ControlMessages.h"

#include "base/Log.h"
#include "community/PartyRecords.h"

namespace Kesk::Vorxen::Community {

static bool IsUnseen(wchar_t unit) {
    auto between = [unit](wchar_t first, wchar_t last) { return first <= unit && unit <= last; };
    return unit <= L' ' || between(0x7F, 0xA0) || between(0x2000, 0x206F) ||
           std::wstring_view(L"\u00AD\u115F\u1160\u1680\u2800\u3000\u3164\uFEFF\uFFA0").find(unit) !=
               std::wstring_view::npos;
}

std::wstring FromNick(const std::wstring& nick) {
    const std::wstring name = nick.starts_with(L'_') ? nick.substr(1) : L"";
    return StringUtil::ToNarrow(name).size() <= MaxNameLength && std::ranges::none_of(name, IsUnseen) ? name : L"";
}

bool ControlMessageParser::Parse(const std::wstring& sender, const std::wstring& text) const {
    if (sender.empty()) return false;
    Arguments fields = StringUtil::Split(text.substr(!text.empty()), mark);
    auto row = std::ranges::find(rows, fields.front(), &Row::name);
    if (row == rows.end()) Log(Level::Info, L"[ControlMessageParser::Parse] Unknown message. [%s]", fields.front());
    else if (row->maySend && !row->maySend(sender))
        Log(Level::Warning, L"[ControlMessageParser::Parse] %s may not send %s.", sender, row->name);
    else return row->handle(sender, {fields.begin() + 1, fields.end()});
    return false;
}

constexpr std::wstring_view ControlChatMark = L"&CONTROL&";

std::wstring ControlChatInfo::ToString() const {
    std::wstring text = std::wstring(ControlChatMark) + command + L'\b';
    for (size_t i = 0; i < parameters.size(); ++i) text += (i ? L"\v" : L"") + parameters[i];
    return text;
}

bool ControlChatInfo::IsControlChat(const std::wstring& text) { return text.starts_with(ControlChatMark); }

ControlChatInfo ControlChatInfo::Parse(const std::wstring& text) {
    if (!IsControlChat(text)) return {};
    std::vector<std::wstring> fields = StringUtil::Split(text.substr(ControlChatMark.size()), L'\b');
    if (fields.size() == 1) return {fields[0]};
    if (fields.size() == 2) return {fields[0], StringUtil::Split(fields[1], L'\v')};
    return {};
}

}
