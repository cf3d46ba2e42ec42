#pragma once

#include "gui/core/RowList.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Numbers the squares and says how crowded each is, in rows of the look "ItemEntry/SquareSelectItem".
void SetSquareList(RowList<std::wstring>& rows, const std::vector<SquareInfo>& squares);

// Why nobody gets in, as the name of an error, or null.
const wchar_t* GetSquareRefusal(const SquareInfo& square);

}
