#pragma once

#include "tools/options/values/DynamicOptionInfo.h"
#include "tools/options/values/IDynamicOptionSource.h"

namespace Kesk::Options {

// One row of a page: where its control stands for a value's text, and back.
struct DynamicOption : DynamicOptionInfo::Option {
    explicit DynamicOption(const Option& option);

    void SetButtonValue(const std::wstring& value);
    std::wstring GetButtonValue() const;

    // A slider's range and where it stands in it. One from 0 to 1 takes fractions, in hundredths.
    bool IsFraction() const { return MinValue == 0 && MaxValue == 1; }
    int GetHigh() const { return IsFraction() ? 100 : MaxValue; }
    int GetPercent() const { return GetHigh() > MinValue ? (position - MinValue) * 100 / (GetHigh() - MinValue) : 0; }

    bool enabled;
    int position; // 1 for a checked box, a list's index, a slider's place
};

struct DynamicOptions2 {
    explicit DynamicOptions2(const DynamicOptionInfo& info) : rows(info.Options.begin(), info.Options.end()) {}

    void LoadValues(const IDynamicOptionSource& source, bool fromDefault);
    void ApplyValues(IDynamicOptionSource& source) const;

    std::vector<DynamicOption> rows;
};

}
