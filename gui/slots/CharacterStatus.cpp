/*
 * Writes a player's name, level, stats and resistances into the status page. Show walks tables
 * that pair a row's name with its number, and ShowStat sets the value and, where the layout has
 * one, the bonus beside it.
 */
#include "gui/slots/CharacterStatus.h"

#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Database::Info::Stat;

static std::wstring GetNumber(float value) { return Locale::LocaleInstance().GetNumberText(int(value)); }

CharacterStatus::CharacterStatus(View parent) : page(L"CharacterStatus", {}, parent) { page.Show(); }

std::wstring CharacterStatus::GetBonusText(const Stat& stat, int base) {
    // A value of 130 with base 100 and contributions 25 and 5 gives "(100+25+5)"; with base 0 it
    // is "(+25+5)". Contributions smaller than 1 are left out.
    if (base == int(stat.value)) return {};
    std::wstring text = base ? GetNumber(float(base)) : L"";
    for (float bonus : stat.contribution)
        if (int(bonus)) text += (bonus > 0 ? L"+" : L"-") + GetNumber(std::abs(bonus));
    return text.empty() ? text : L'(' + text + L')';
}

void CharacterStatus::Show(const GUI::PlayerData& player) const {
    const auto& status = player.status;
    page.At(L"/UserName").SetText(player.name);
    page.At(L"/Level").SetText(L"Lv." + GetNumber(player.level));

    // The pairs hold references, not copies; the address comparison in the loop relies on that.
    const std::pair<const wchar_t*, const Stat&> rows[] = {{L"Str", status.Str}, {L"Dex", status.Dex},
        {L"Vit", status.Vit}, {L"Int", status.Int}, {L"Amr", status.defence}, {L"Def", status.avoid},
        {L"HP", status.maxHp}, {L"MP", status.maxMp}};
    for (auto [row, stat] : rows) {
        // Defence passes 0, so its bonus text lists the contributions without a base.
        int base = &stat == &status.defence ? 0 : int(stat.base);
        ShowStat(row, GetNumber(stat.value), GetBonusText(stat, base),
            int(stat.contribution[0]) + int(stat.contribution[1]) < 0);
    }
    ShowStat(L"Atk", GetNumber(status.attackMin.value) + L'~' + GetNumber(status.attackMax.value));

    constexpr std::pair<const wchar_t*, int> Resists[] = {
        {L"FireRes", 0}, {L"IceRes", 2}, {L"LighteningRes", 3}, {L"LandRes", 4}, {L"PoisonRes", 5}, {L"WindRes", 6}};
    // The value counts steps of 5, so 3 shows as 15.
    for (auto [row, kind] : Resists) ShowStat(row, GetNumber(status.resists[kind].value * 5));
}

// The value ends where the bonus begins.
void CharacterStatus::ShowStat(
    const std::wstring& row, const std::wstring& value, const std::wstring& bonus, bool negative) const {
    View valueText = page.At(L"/" + row + L"/Value"), bonusText = page.GetRoot().Find(L"/" + row + L"/Bonus");
    valueText.SetText(value);
    if (!bonusText) return;
    bonusText.SetText(bonus);
    bonusText.SetColor(negative ? 0xFFFF6A4D : 0xFFFFD24A);
    // With a bonus field 200 wide and a text of 47, the value gets 200 - 50 = 150; without a bonus
    // it gets the full width.
    valueText.SetSize(
        bonusText.GetSize().x - (bonus.empty() ? 0 : bonusText.GetTextWidth() + 3), bonusText.GetSize().y);
}

}
