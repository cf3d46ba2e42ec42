/*
 * Moves the main page's values between the configuration and typed members. Load fills both layers
 * of GameOptionConfig, ReadValues passes their values to the members, and Save turns the members
 * back into text. The setters for adapter, volume and resolution replace a number that is out of
 * range. They also depend on each other: the list of resolutions belongs to the chosen adapter,
 * and resolution is an index into that list.
 */
#include "tools/options/values/MainDlgConfig.h"

#include "base/serializer/Stream.h"
#include "graphics/Adapter.h"
#include "runtime/resource/Resource.h"
#include "tools/options/values/Messages.h"

namespace Kesk::Options {

using Graphics::Config2;

// Indexed by Volume, so the order has to follow that enum.
constexpr const wchar_t* VolumeKeys[] = {L"option.effectVolume", L"option.bgmVolume", L"option.masterVolume"};

static std::wstring ToText(MainDlgConfig::Resolution size) {
    return Format(L"(%f, %f)", float(size.first), float(size.second));
}

MainDlgConfig::MainDlgConfig(const std::wstring& sourceFile)
    : info(Resource::ResourceInstance().OpenReader(sourceFile)->Read<MainOptionInfo>(L"MainOptions")) {
    RefreshSupportedResolution();
}

void MainDlgConfig::RefreshSupportedResolution() {
    resolutions.clear();
    for (const Graphics::ScreenMode& mode : Config2::Instance().GetAdapter(adapter).GetScreenModes()) {
        if (mode.width < 800 || mode.height < 600 || mode.is16Bit) continue;
        Log(Level::Info, L"SupportScreenMode : %dx%d ( Ratio: %f , Color: %s, RefreshRate %d", mode.width, mode.height,
            mode.GetAspectRatio(), L"A8R8G8B8", mode.GetMaxRefreshRate());
        resolutions.emplace_back(mode.width, mode.height);
    }
    if (resolutions.empty()) throw Fail(L"$Options.Message_NoAvailableResolutions$");
    // Sorts by width, then height: (1280, 720) comes before (1280, 1024). The old index is kept if
    // it still fits, though it may now stand for another size.
    std::ranges::sort(resolutions);
    if (resolution >= std::ssize(resolutions)) resolution = 0;
}

void MainDlgConfig::Load() {
    Log(Level::Info, L" Load User Config From %s.", info.UserDataFilename);
    values.user.LoadOwn(info.UserDataFilename);
    Log(Level::Info, L" Load Default Config From %s.", info.DefaultDataFilename);
    // A failure here is shown and loading goes on; one from LoadOwn above leaves Load at once.
    Guard([&] { values.defaults.Load(info.DefaultDataFilename); });
    ReadValues(false);
}

void MainDlgConfig::ReadValues(bool fromDefault) {
    auto number = [&](const wchar_t* key) { return StringUtil::ToInt(values.GetValue(key, fromDefault)); };
    // The adapter comes first: the profile is applied to it, and the size is looked up in its
    // list. Each step has its own Guard, so a missing key leaves that member as it was and the
    // rest are still read.
    Guard([&] { SetAdapter(number(L"graphics.adapter")); });
    Guard([&] { fullScreen = number(L"graphics.fullscreen"); });
    Guard([&] { SetProfile(number(L"graphics.profile")); });
    for (Volume which : {Effect, Bgm, Master})
        Guard([&] { SetVolume(which, StringUtil::ToFloat(values.GetValue(VolumeKeys[which], fromDefault))); });
    Guard([&] { SetResolution({number(L"graphics.width"), number(L"graphics.height")}); });
}

void MainDlgConfig::Save() {
    if (!ConfirmWritable(info.UserDataFilename)) return;
    Log(Level::Info, L" Write User Config From %s.", info.UserDataFilename);
    // A key that the defaults lack makes SetValue throw; that is shown and the next value is still
    // set. The formats used below matter, as they decide whether a text equals its default.
    auto set = [&](const wchar_t* key, const std::wstring& text) { Guard([&] { values.SetValue(key, text, false); }); };
    set(L"graphics.adapter", Format(L"%d", adapter));
    set(L"graphics.fullscreen", Format(L"%d", fullScreen));
    set(L"graphics.profile", Format(L"%d", profile));
    for (Volume which : {Effect, Bgm, Master}) set(VolumeKeys[which], Format(L"%f", volumes[which]));
    set(L"graphics.width", Format(L"%f", float(resolutions[resolution].first)));
    set(L"graphics.height", Format(L"%f", float(resolutions[resolution].second)));
    values.user.Save(info.UserDataFilename, L"config");
}

void MainDlgConfig::SetAdapter(int number) {
    adapter = number >= 0 && number < Config2::Instance().GetAdapterCount() ? number : 0;
    if (adapter != number) Log(Level::Warning, L"This Adapter Number(%d) Does Not Exist. Set Default Adapter", number);
    RefreshSupportedResolution();
}

void MainDlgConfig::SetProfile(int number) {
    profile = number;
    // The number is stored before this, so it is kept and saved even if the adapter throws.
    Guard([&] {
        Graphics::Adapter& card = Config2::Instance().GetAdapter(adapter);
        card.ApplyProfile(profile);
        card.Validate();
    });
}

// Anything not above 0, NaN included, becomes 0, and 1.5 becomes 1.
void MainDlgConfig::SetVolume(Volume which, float volume) { volumes[which] = volume > 0 ? std::min(volume, 1.0f) : 0; }

void MainDlgConfig::SetResolution(int index) {
    resolution = index >= 0 && index < std::ssize(resolutions) ? index : 0;
    if (resolution != index)
        Log(Level::Warning, L"Invalid Resolution Number(%d). Set Default Resolution(0=%s)", index,
            ToText(resolutions[0]));
}

void MainDlgConfig::SetResolution(Resolution size) {
    auto distance = [&](Resolution other) { return std::hypot(other.first - size.first, other.second - size.second); };
    // With 1366x768 stored and 1280x720 and 1360x768 on offer, the distances are about 98 and 6,
    // so 1360x768 is taken. Of equally near ones the first in the list wins.
    auto nearest = std::ranges::min_element(resolutions, {}, distance);
    resolution = int(nearest - resolutions.begin());
    isReplaced = *nearest != size;
    if (isReplaced)
        Log(Level::Warning, L"Not Supported Resolution(%s). Set Default Resolution(%s))", ToText(size),
            ToText(*nearest));
}

}
