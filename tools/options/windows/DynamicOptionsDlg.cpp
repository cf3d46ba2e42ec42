/*
 * Builds a page of options from a description and ties each row to a control. Values travel from
 * the source into the rows and through shows into the controls; a change by the player goes back
 * into the row and enables Apply. Nothing reaches the source before OnOK. The callbacks refer to
 * the rows in options, which therefore must not be added to or moved after the constructor.
 */
#include "tools/options/windows/DynamicOptionsDlg.h"

#include <FL/Fl_Hor_Nice_Slider.H>

namespace Kesk::Options {

constexpr int OptionHeight = 30;

DynamicOptionsDlg::DynamicOptionsDlg(const DynamicOptionInfo& description, IDynamicOptionSource& source)
    : Frame(At8Points({0, 0, 276, 386}), Grey), source(source), options(description) {
    const DynamicOptionInfo::Page& config = description.OptionConfig;
    const Font font = CreateFont(config.OptionNameFont);
    auto& page = Add<ScrollPage>({5, 20, w() - 9, h() - 60});
    AddColorStatic(
        {10, 31, page.w() - 22, 16}, L" " + config.Title, CreateFont(config.TitleBarFont), DarkGrey, FL_WHITE);
    Area area{10, 60, page.w() - 22, OptionHeight};
    for (DynamicOption& row : options.rows) {
        // Stripes by position: the first row at 60 gives 2 and DarkSand, the next at 90 gives 3
        // and Sand.
        Fl_Color color = area.y / OptionHeight % 2 ? Sand : DarkSand;
        Fl_Box& name = AddColorStatic(area, L" " + row.Name, font, color, FL_BLACK);
        SetToolTip(name, row.Description + row.Description2);
        Fl_Widget& control = AddControl(row, area, color, config);
        // The cast holds because AddControl makes a Check for just this type.
        if (row.Type == row.Check) Join(name, static_cast<Check&>(control));
        SetToolTip(control, row.Description + row.Description2);
        shows.push_back([&] { row.enabled ? control.activate() : control.deactivate(); });
        area.y += OptionHeight;
    }
    // The height is counted from the page's top: three rows end at 60 + 90 = 150, and 150 - 20 +
    // 10 = 140.
    page.End(area.y - page.y() + 10);
    AddButtons(font, At8Points({39, 366}), At8Points({113, 366}), At8Points({187, 366}));
    // Comes last, since it fills the controls through shows. The source has to be loaded by then.
    LoadValues(false);
}

Fl_Widget& DynamicOptionsDlg::AddControl(
    DynamicOption& row, Area area, Fl_Color color, const DynamicOptionInfo::Page& page) {
    const int right = area.x + area.width, top = area.y + 5;
    // Sets up both directions between the row and its control. moved is copied into the callbacks
    // because it ends with this call, while row and control outlive it.
    auto tie = [&](
                   auto& control, std::function<void()> moved = [] {}) -> Fl_Widget& {
        // Setting value() doesn't call back, so filling the page leaves Apply as it was.
        shows.push_back([&, moved] { control.value(row.position), moved(); });
        OnUse(control, [&, moved] {
            row.position = int(control.value());
            moved();
            EnableApply();
        });
        return control;
    };
    if (row.Type == row.Check) {
        auto& check = Add<Check>({right - 25, top, 20, 20});
        check.color(color);
        return tie(check);
    }
    if (row.Type == row.List) {
        auto& list = Add<List>({right - 125, top, 120, 20}, CreateFont(page.ComboItemFont));
        // The entries keep the order of ItemList, so the chosen index is the row's position.
        for (const auto& item : row.ItemList) list.Append(item.Name);
        return tie(list);
    }
    // Any other type becomes a slider. The 0 is replaced as soon as the values are shown.
    Fl_Box& percent = AddColorStatic({right - 30, top, 28, 20}, L"0", CreateFont(page.ComboItemFont), color, DarkGrey);
    percent.align(FL_ALIGN_CENTER);
    auto& slider = Add<Fl_Hor_Nice_Slider>({right - 135, top, 105, 20});
    slider.color(color, FL_GRAY);
    slider.bounds(row.MinValue, row.GetHigh());
    slider.step(1);
    return tie(slider, [&] { percent.copy_label(std::to_string(row.GetPercent()).c_str()); });
}

void DynamicOptionsDlg::LoadValues(bool fromDefault) {
    options.LoadValues(source, fromDefault);
    for (auto& show : shows) show();
}

void DynamicOptionsDlg::OnOK() {
    // The rows must be in the source before it saves.
    options.ApplyValues(source);
    source.Save();
}

}
