#include "community/ControlMessages.h"

#include "base/Log.h"
#include "community/PartyRecords.h"

namespace Kesk::Vorxen::Community {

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
