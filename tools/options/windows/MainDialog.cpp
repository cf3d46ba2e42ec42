/*
 * Builds the main options window over config, with graphics, volumes and the ways into the further
 * windows. Each control adds a function to shows that fills it from config, and a callback that
 * writes the player's choice back and enables Apply. After config changes as a whole, ShowValues
 * has to run to bring the controls in line. The windows opened from here save their own values,
 * and a change applied there enables Apply here too.
 */
#include "tools/options/windows/MainDialog.h"

#include "tools/options/values/CustomGraphicsConfig.h"
#include "tools/options/windows/CKeyBoardDlg.h"
#include "tools/options/windows/DynamicOptionsDlg.h"

namespace Kesk::Options {

// Moves an area from the page's own units to the window, where the page starts 2 to the right and
// 33 down.
static Area OnPage(Area units) {
    Area area = At8Points(units);
    return {area.x + 2, area.y + 33, area.width, area.height};
}

MainDialog::MainDialog() : Frame(At9Points({0, 0, 325, 338}), DarkGrey) {
    // Has to come first, as the list of resolutions is filled from it.
    config.Load();
    Add<Picture>(At9Points({0, 0, 325, 19}), GetPicture(L"Tools/banner.png"));
    Add<Picture>(At9Points({239, 19, 86, 293}), GetPicture(L"Tools/side.png"));
    // Widgets are drawn in the order they are added, so this background must precede what lies on
    // it.
    AddColorStatic(OnPage({0, 0, 277, 315}), L"", normal, Grey, FL_BLACK);
    for (auto [top, title] : {std::pair{5, L"Graphic"}, {204, L"Game"}, {262, L"Key"}})
        AddColorStatic(OnPage({4, top, 264, 10}), Format(L" $Options.Title%sOption$", title), bold, DarkGrey, FL_WHITE);
    AddGraphics();
    AddGameAndSound();
    AddControls();
    AddButtons(bold, At9Points({53, 317}), At9Points({144, 317}), At9Points({235, 317}));
    ShowValues();
    // Lets the player apply at once, without touching a control. It needs the button that
    // AddButtons has made.
    if (config.IsResolutionReplaced()) EnableApply();
}

void MainDialog::AddButton(Area units, const std::wstring& text, std::function<void()> action) {
    // The units may lack a size, since the button takes that of its strip.
    AddHoverButton(OnPage(units), text, bold, L"Tools/button-wide.png", std::move(action));
}

void MainDialog::AddGraphics() {
    AddText(OnPage({71, 20, 52, 13}), L"$Options.TitleResolution$", bold);
    auto& sizes = Add<List>(OnPage({126, 20, 66, 13}), bold);
    // The entries keep the order of config's resolutions, so the list's index can go to
    // SetResolution as it is.
    for (auto [width, height] : config.GetResolutions()) sizes.Append(Format(L"%dx%d", width, height));
    shows.push_back([&] { sizes.value(config.GetResolution()); });
    OnUse(sizes, [&] { config.SetResolution(sizes.value()), EnableApply(); });

    Fl_Box& fullName = AddText(OnPage({197, 20, 60, 13}), L"$Options.TitleFullScreenMode$", normal);
    auto& full = Add<Check>(OnPage({256, 20, 13, 13}));
    Join(fullName, full);
    SetToolTip(full, L"$Options.FullScreenCheckerToolTip$");
    shows.push_back([&] { full.value(config.fullScreen); });
    OnUse(full, [&] { config.fullScreen = full.value(), EnableApply(); });

    constexpr std::pair<const wchar_t*, const wchar_t*> Profiles[] = {{L"Custom", L"CustomButton"},
        {L"Low", L"ProfileLow"}, {L"Mid", L"ProfileMedium"}, {L"High", L"ProfileHigh"}, {L"Ultra", L"ProfileUltra"}};
    // The place in Profiles is the profile's number. Counting down puts Ultra at the top, at 43,
    // and Custom at the bottom, at 43 + 4 * 31 = 167.
    for (int profile = 4, top = 43; profile >= 0; --profile, top += 31) {
        auto& radio = Add<Check>(OnPage({4, top, 74, 18}), FL_RADIO_BUTTON);
        SetControlText(radio, Format(L"$Options.Radio%s$", Profiles[profile].first), bold);
        // Custom gets a narrower text, which ends at 90 + 104 = 194 and leaves room for the
        // buttons at 198.
        Fl_Box& description = AddText(OnPage({90, top - 6, profile ? 180 : 104, 30}),
            Format(L"$Options.Description%s$", Profiles[profile].second), normal);
        Join(description, radio);
        // profile is copied because the loop goes on changing it; radio refers to the widget
        // itself.
        shows.push_back([this, &radio, profile] {
            int chosen = config.GetProfile();
            // A number outside 0 to 4 shows as 1, Low, while config keeps what it has.
            radio.value(profile == (chosen >= 0 && chosen <= 4 ? chosen : 1));
        });
        OnUse(radio, [this, profile] { config.SetProfile(profile), EnableApply(); });
    }
    AddButton({198, 169}, L"$Options.ButtonSetCustom$", [this] { OnCustomGraphics(); });
    AddButton({198, 185}, L"$Options.ButtonSetRecommended$", nullptr);
}

void MainDialog::AddGameAndSound() {
    AddButton({6, 219}, L"$Options.ButtonSetGameOption$", [this] { OnGameOptions(); });
    auto addVolume = [&](MainDlgConfig::Volume which, const wchar_t* name, int left, int top) {
        AddText(OnPage({left - 50, top + 1, 49, 14}), Format(L"$Options.%sVolumeSliderName$", name), bold)
            .align(FL_ALIGN_INSIDE | FL_ALIGN_RIGHT);
        auto& slider = Add<BitmapSlider>(OnPage({left, top}));
        Fl_Box& number = AddColorStatic(OnPage({left + 75, top + 1, 22, 14}), L"", normal, Grey, FL_BLACK);
        number.box(FL_DOWN_BOX);
        number.align(FL_ALIGN_CENTER);
        // Refers to the two widgets, which outlive this call, and so can be copied into both
        // callbacks.
        auto show = [&] { number.copy_label(std::to_string(slider.GetPos()).c_str()); };
        shows.push_back(
            [=, this, &slider] { slider.SetPos(int(std::ceil(config.GetVolume(which) * 100 - 0.5f))), show(); });
        OnUse(slider, [=, this, &slider] {
            config.SetVolume(which, float(slider.GetPos()) / 100);
            show();
            EnableApply();
        });
    };
    addVolume(config.Master, L"Master", 171, 219);
    addVolume(config.Bgm, L"Music", 34, 238);
    addVolume(config.Effect, L"Effect", 171, 238);
}

void MainDialog::AddControls() {
    AddButton({6, 275}, L"$Options.ButtonSetKeyboard$", [this] {
        // The key window saves its table itself; what comes back is just whether it did.
        if (CKeyBoardDlg(config.info.KeyInfoFilename).Run()) EnableApply();
    });
    AddText(OnPage({82, 275, 186, 14}), L"$Options.DescriptionKeyboardButton$", normal);
    AddButton({6, 291}, L"$Options.ButtonSetJoyPad$", nullptr);
    AddText(OnPage({82, 291, 186, 14}), L"$Options.DescriptionJoyPadButton$", normal);
}

void MainDialog::ShowValues() {
    for (auto& show : shows) show();
}

void MainDialog::OnDefault() {
    // Changes config alone, so the controls have to be filled again.
    config.LoadDefaults();
    ShowValues();
}

void MainDialog::OnCustomGraphics() {
    auto description = DynamicOptionInfo::Load(config.info.CustomGraphicsInfoFilename, L"CustomGraphicsOptions");
    CustomGraphicsConfig source(
        config.info.CustomGraphicsFilename, description, config.GetAdapter(), config.GetProfile());
    // Must be loaded before the window is made, whose constructor already reads the values.
    // Description and source both outlive it.
    source.Load();
    if (!DynamicOptionsDlg(description, source).Run()) return;
    // Profile 0 is Custom. It is set only after Apply, so Cancel leaves the chosen profile alone,
    // and the source above still got the former one.
    config.SetProfile(0);
    ShowValues();
    EnableApply();
}

void MainDialog::OnGameOptions() {
    auto description = DynamicOptionInfo::Load(config.info.GameInfoFilename, L"GameOptions");
    // Works on config.values directly, so applied game options are at once part of what config
    // holds.
    if (DynamicOptionsDlg(description, config.values).Run()) EnableApply();
}

}
