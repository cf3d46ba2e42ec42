/*
 * Splits an amount into gold, silver and copper, either for one line of text or for three numbers
 * in a window.
 */
#include "gui/slots/MoneyField.h"

#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/ToolTip.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

std::wstring GetMoneyText(uint64_t amount) {
    auto [gold, silver, copper] = SplitMoney(amount);
    std::wstring text;
    auto add = [&](uint64_t coins, const wchar_t* label) {
        text += Format(L"%s%d%s", text.empty() ? L"" : L" ", coins, ClientLogic::Item::GetLabel(label));
    };
    if (gold) add(gold, L"Gold_Label");
    if (silver) add(silver, L"Silver_Label");
    // Copper is also written when the whole amount is 0, so that the text is never empty.
    if (copper || !amount) add(copper, L"Coper_Label");
    return text;
}

MoneyField::MoneyField(View parent) : coins(L"MoneyField", {}, parent) {
    Set(0);
    coins.Show();
}

void MoneyField::Set(uint64_t amount, uint32_t color) const {
    auto [gold, silver, copper] = SplitMoney(amount);
    for (auto [path, number] : {std::pair<const wchar_t*, uint64_t>{L"/GoldBlank", gold}, {L"/SilverBlank", silver},
             {L"/CooperBlank", copper}}) {
        coins.At(path).SetText(std::to_wstring(number));
        // A coin with the number 0 keeps this fixed colour, whatever colour the caller asks for.
        coins.At(path).SetColor(number ? color : 0xFF80969C);
    }
}

}
