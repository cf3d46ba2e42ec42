#pragma once

#include "tools/options/values/MainDlgConfig.h"
#include "tools/options/windows/Frame.h"

namespace Kesk::Options {

// Quality, resolution and volumes, and the way to the other pages.
class MainDialog : public Frame {
public:
    MainDialog();

private:
    void AddGraphics();
    void AddGameAndSound();
    void AddControls();
    void AddButton(Area units, const std::wstring& text, std::function<void()> action);
    void ShowValues();
    void OnDefault() override;
    void OnOK() override { config.Save(); }
    void OnCustomGraphics();
    void OnGameOptions();

    MainDlgConfig config{L"configsource.xml"};
    const Font normal = CreateFont(config.info.DefaultFont), bold = CreateFont(config.info.BoldFont);
    std::vector<std::function<void()>> shows; // each puts a value into its control
};

}
