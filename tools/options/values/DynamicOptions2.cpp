/*
 * Translates stored option text into control positions and back. LoadValues first switches off
 * rows whose key the source doesn't know, then hands the text of the others to SetButtonValue;
 * ApplyValues sends back what GetButtonValue makes of the enabled rows. Unusable text is logged
 * and replaced on the way in, while a position outside its range throws on the way out.
 */
#include "tools/options/values/DynamicOptions2.h"

namespace Kesk::Options {

DynamicOption::DynamicOption(const Option& option)
    : Option(option), enabled(MinValue != MaxValue), position(Type == Slider ? MinValue : 0) {
    // LoadValues and ApplyValues pass over disabled rows, which keeps SetButtonValue's warning
    // from reading ItemList[0] of an empty list.
    if (Type == List && ItemList.empty()) enabled = false;
    if (Type == Slider && (MaxValue < MinValue || MaxValue == 0)) enabled = false;
}

void DynamicOption::SetButtonValue(const std::wstring& value) {
    int number = StringUtil::ToInt(value);
    if (Type == Check) {
        // Any number but MaxValue unchecks the box, so the next apply writes MinValue in its
        // place.
        position = number == MaxValue;
        if (number != MinValue && number != MaxValue)
            Log(Level::Warning, L"%s has Invalid Value(%d) Trying to Set Unchecked", Key, number);
    } else if (Type == List) {
        auto found = std::ranges::find(ItemList, value, &DynamicOptionInfo::Property::Value);
        position = found == ItemList.end() ? 0 : int(found - ItemList.begin());
        if (found == ItemList.end())
            Log(Level::Warning, L"%s has Invalid Value(%s) Trying to Set Mininum Value(%s)", Key, value,
                ItemList[0].Value);
    } else {
        // Rounded: cut off, 0.53 would lose a step each time that the page is applied.
        double place = IsFraction() ? std::round(StringUtil::ToFloat(value) * 100.0) : number;
        bool isInside = place >= MinValue && place <= GetHigh();
        if (!isInside)
            Log(Level::Warning, L"%s has Invalid Value(%s) Trying to Set Minimum Value(%d)", Key, value, MinValue);
        position = isInside ? int(place) : MinValue;
        // Mirrors the slider: from 0 to 100 a value of 30 stands at 70, and the same sum in
        // GetButtonValue brings 30 back. An unusable value stands at the high end and still reads
        // back as MinValue.
        if (Reversed) position = MinValue + GetHigh() - position;
    }
}

std::wstring DynamicOption::GetButtonValue() const {
    if (Type == Check) return std::to_wstring(position ? MaxValue : MinValue);
    bool isInside =
        Type == List ? position >= 0 && position < std::ssize(ItemList) : position >= MinValue && position <= GetHigh();
    if (!isInside) throw Fail(L" %s has Invalid Value(%d) ", Key, position);
    if (Type == List) return ItemList[position].Value;
    int place = Reversed ? MinValue + GetHigh() - position : position;
    return IsFraction() ? Format(L"%f", place * 0.01) : std::to_wstring(place);
}

void DynamicOptions2::LoadValues(const IDynamicOptionSource& source, bool fromDefault) {
    for (DynamicOption& row : rows) {
        // Nothing here turns a row on again, so later loads skip it too.
        if (source.GetState(row.Key) == IDynamicOptionSource::Unknown) row.enabled = false;
        if (row.enabled) row.SetButtonValue(source.GetValue(row.Key, fromDefault));
    }
}

void DynamicOptions2::ApplyValues(IDynamicOptionSource& source) const {
    for (const DynamicOption& row : rows)
        if (row.enabled) source.SetValue(row.Key, row.GetButtonValue(), false);
}

}
