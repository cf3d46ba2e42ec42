/*
 * Fills the rows of the square list with number, name and a coloured, translated status, and tells
 * by which error a closed or full square turns a player away.
 */
#include "gui/core/SquareRows.h"

#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

void SetSquareList(RowList<std::wstring>& rows, const std::vector<SquareInfo>& squares) {
    // The status is the index into this table, so its order has to follow the values of
    // SquareInfo::Status.
    static constexpr struct {
        const wchar_t* text;
        uint32_t color;
    } States[] = {
        {L"$UI.Global.Label.SquareState_Closed$", 0xFFB2B2B2},
        {L"$UI.Global.Label.SquareState_Quiet$", 0xFF07B2FF},
        {L"$UI.Global.Label.SquareState_Normal$", 0xFFFFFF00},
        {L"$UI.Global.Label.SquareState_Cloudy$", 0xFFFFB207},
        {L"$UI.Global.Label.SquareState_Full$", 0xFFFF0707},
    };
    rows.Show(squares, &SquareInfo::Name, [](View row, const SquareInfo& square, int i) {
        // A status outside the table would read past its ends, so such a square is shown as
        // closed.
        bool isKnown = square.Status >= 0 && square.Status < int(std::size(States));
        auto [text, color] = States[isKnown ? square.Status : SquareInfo::Closed];
        // Players count from 1, the list from 0.
        row.At(L"/Number").SetText(std::to_wstring(i + 1));
        row.At(L"/Name").SetText(square.Name);
        row.At(L"/Status").SetText(Locale::LocalizeText(text));
        row.At(L"/Status").SetColor(color);
    });
}

const wchar_t* GetSquareRefusal(const SquareInfo& square) {
    switch (square.Status) {
    case SquareInfo::Closed: return L"InvalidSquareNumber";
    case SquareInfo::Full: return L"UnableToJoinSquare";
    default: return nullptr;
    }
}

}
