#include "gui/core/PartyLabels.h"

#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Locale::GetLocaleString;

std::wstring GetPartyRoomStateLabel(int flags) {
    if (flags & 4) return GetLocaleString(L"$UI.Global.Label.PartyRoom_Master$");
    return flags & 2 ? GetLocaleString(L"$UI.Global.Label.PartyRoom_Ready$") : L"";
}

std::wstring GetPartyCategoryLabel(int category) {
    constexpr const wchar_t* labels[] = {L"$UI.Global.Label.CreateParty_Category_5$",
        L"$UI.Global.Label.CreateParty_Category_1$", L"$UI.Global.Label.CreateParty_Category_2$",
        L"$UI.Global.Label.CreateParty_Category_3$", L"$UI.Global.Label.CreateParty_Category_4$"};
    return size_t(category) < std::size(labels) ? GetLocaleString(labels[category]) : L"미지정";
}

}
