#pragma once

#include "tools/options/values/DynamicOptions2.h"
#include "tools/options/windows/Frame.h"

namespace Kesk::Options {

// A page of described options over a source that is loaded.
class DynamicOptionsDlg : public Frame {
public:
    DynamicOptionsDlg(const DynamicOptionInfo& description, IDynamicOptionSource& source);

private:
    void OnDefault() override { LoadValues(true); }
    void OnOK() override;
    void LoadValues(bool fromDefault);
    Fl_Widget& AddControl(DynamicOption& row, Area area, Fl_Color color, const DynamicOptionInfo::Page& page);

    IDynamicOptionSource& source;
    DynamicOptions2 options;
    std::vector<std::function<void()>> shows; // each puts a row into its control
};

}
