/*
 * Turns party, class and online states into localized texts, and fills the cells of a presence row
 * by whether its member is online.
 */
#include "gui/core/PartyLabels.h"

#include "net/protocol/Constants.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Locale::GetLocaleString;

std::wstring GetPartyRoomStateLabel(int flags) {
    // Tested first, so a master who is also ready, flags 6, is shown as master.
    if (flags & 4) return GetLocaleString(L"$UI.Global.Label.PartyRoom_Master$");
    return flags & 2 ? GetLocaleString(L"$UI.Global.Label.PartyRoom_Ready$") : L"";
}

std::wstring GetPartyCategoryLabel(int category) {
    // The index is the category: 0 takes the label numbered 5, and 1 to 4 take their own.
    constexpr const wchar_t* labels[] = {L"$UI.Global.Label.CreateParty_Category_5$",
        L"$UI.Global.Label.CreateParty_Category_1$", L"$UI.Global.Label.CreateParty_Category_2$",
        L"$UI.Global.Label.CreateParty_Category_3$", L"$UI.Global.Label.CreateParty_Category_4$"};
    // A negative category becomes a huge size_t and gets the fallback too.
    return size_t(category) < std::size(labels) ? GetLocaleString(labels[category]) : L"미지정";
}

std::wstring GetClassLabel(int classType) {
    return uint32_t(classType) >= Constants::ClassCount ? L""
                                                        : GetLocaleString(Constants::GetClassLocaleKey(classType));
}

std::wstring GetOnlineLabel(bool online) {
    const std::wstring& label = GetLocaleString(
        online ? L"$UI.Global.Label.Community_StateOnline_Label$" : L"$UI.Global.Label.Community_StateOffline_Label$");
    // The bool serves as the start position: 1 drops a leading space, 0 keeps the whole text.
    return label.substr(label.starts_with(L' ')); // elsewhere it follows a name
}

void FillPresenceRow(View row, bool online, const std::vector<Cell>& cells) {
    for (const auto& [path, text] : cells) {
        View cell = row.At(path);
        cell.SetText(text);
        // Color and font are set in both cases, so a reused row keeps nothing from its former
        // member.
        cell.SetColor(online ? 0xFFFFFFFF : 0xFFB4B4B4);
        cell.SetProperty(L"Font", online ? L"White12BoldFont" : L"White12Font");
    }
}

}
