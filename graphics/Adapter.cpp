/*
 * Works out the values of graphics settings and chooses screen modes for one card. Construction
 * fills the tables of device limits and recommendations; ApplyProfile then copies a quality
 * profile into the chosen table, and GetProperty combines the three on each call. SetScreenMode
 * picks an entry of the detected list for drawing, whereas SetWindowsScreenMode changes the
 * desktop itself. The desktop mode stored at construction is the reference for refresh rates and
 * for the restoration in the destructor.
 */
#include "graphics/Adapter.h"

#include "base/Find.h"

#include <algorithm>

namespace Kesk::Graphics {

// An x in the log means that the table has no entry, which differs from an entry of 0.
static std::wstring ToText(const int* value) { return value ? std::to_wstring(*value) : L"x"; }

// An empty list has no largest element to dereference, so it gives 0.
int ScreenMode::GetMaxRefreshRate() const { return refreshRates.empty() ? 0 : *std::ranges::max_element(refreshRates); }

// The order matters: the capabilities use the MaxResolution found with the screen modes, and the
// database needs the card's identity to match groups and the device values to check
// recommendations.
Adapter::Adapter(com_ptr<IDirect3D9> direct3D)
    : direct3D(std::move(direct3D)), originalMode(Platform::GetDisplayMode()) {
    DetectIdentity();
    DetectScreenModes();
    DetectCapabilities();
    ReadDeviceDatabase(L"Cards.xml");
}

int Adapter::GetProperty(const std::wstring& name) const {
    // The device value is required even if a value was chosen, because it is the upper limit. With
    // a limit of 5, a chosen 6 gives 5 and a chosen 2 stays 2; with nothing chosen or recommended
    // the result is 5.
    const int* limit = Find(tables[DeviceValues], name);
    if (!limit) throw Fail(L"property not found, name=%s", name);
    for (Table table : {Chosen, Recommended})
        if (const int* value = Find(tables[table], name)) return std::min(*value, *limit);
    return *limit;
}

int Adapter::GetPropertyOr(const std::wstring& name, int value) const {
    // The fallback is used just where the device value is absent, and it is returned without a
    // limit.
    return tables[DeviceValues].contains(name) ? GetProperty(name) : value;
}

int Adapter::GetRecommendedProperty(const std::wstring& name) const {
    // Unlike GetProperty, this does not cap the recommendation at the device value.
    const int* value = Find(tables[Recommended], name);
    return value ? *value : GetDeviceProperty(name);
}

int Adapter::GetDeviceProperty(const std::wstring& name) const {
    const int* value = Find(tables[DeviceValues], name);
    if (!value) throw Fail(L"property not found, name=%s", name);
    return *value;
}

void Adapter::ApplyProfile(int ordinal) {
    constexpr Table profiles[] = {Custom, Low, Medium, High, Ultra};
    // An ordinal of 7, for example, is logged and becomes 3, which also ends up in activeProfile.
    if (ordinal < 0 || ordinal > 4) {
        Log(Level::Warning, L"invalid profile ordinal=%d, using High as default", ordinal);
        ordinal = 3;
    }
    activeProfile = ordinal;
    if (ordinal == 0) {
        // Reading adds to a table and does not empty it, so without this, settings dropped from
        // the file would survive.
        tables[Custom].clear();
        ReadDeviceDatabase(L"CustomProfile.xml");
    }
    // This is a copy: later SetProperty calls leave the profile untouched, and applying a profile
    // again discards them.
    tables[Chosen] = tables[profiles[ordinal]];
}

void Adapter::Validate() const {
    // The profile's verdict comes first, so it decides which exception is thrown if both carry a
    // failure. Values other than 1 and 2 stop nothing.
    for (const Notice& found : {profile, notice}) {
        if (found.failure == 1) throw Fail<IncorrectDriverVersionException>(L"%s", found.message);
        if (found.failure == 2) throw Fail<UnsupportedCardException>(L"%s", found.message);
    }
    PrintProfile();
}

void Adapter::PrintProfile() const {
    const D3DADAPTER_IDENTIFIER9& id = identifier;
    // Part 0 is shifted down by 48 bits and part 3 by none, so 6.14.10.6000 gives 6 first and 6000
    // last.
    auto version = [&](int part) { return uint16_t(id.DriverVersion >> 16 * (3 - part)); };
    Log(Level::Info,
        L"## GPUInfo ## Description=%s # VendorID=%x # DeviceID=%x # DriverVersion=%d.%d.%d.%d # Ordinal=%d # "
        L"Profile=%d ##",
        id.Description, id.VendorId, id.DeviceId, version(0), version(1), version(2), version(3), 0, activeProfile);
    for (const auto& [name, value] : tables[DeviceValues])
        Log(Level::Info, L"## GPU_%s ## %d/%s/%s # %d ##", name, value, ToText(Find(tables[Recommended], name)),
            ToText(Find(tables[Chosen], name)), GetProperty(name));
}

float Adapter::GetAspectRatio() const {
    constexpr float ratios[] = {1.25f, 1.33333f, 1.6f, 1.77777f};
    int choice = GetPropertyOr(L"AspectRatio", 0);
    // Choice 3 gives 1.6, while 0 or a number outside the table gives the ratio set for the
    // picture.
    return choice >= 1 && choice <= 4 ? ratios[choice - 1] : aspectRatio;
}

const ScreenMode& Adapter::GetActiveScreenMode() const {
    if (screenModes.empty()) throw Fail(L"no screenmodes");
    // SetActiveScreenMode stores its index unchecked; at() throws for one outside the list.
    return screenModes.at(activeScreenMode);
}

void Adapter::SetScreenMode(int width, int height, int bits) {
    bits = std::min(bits, GetProperty(L"BitDepth"));
    // The wanted depth is tried first, then the other: 32 looks for 32-bit and then 16-bit, and
    // anything else the reverse.
    for (bool is16Bit : {bits != 32, bits == 32}) {
        auto found = std::ranges::find_if(screenModes, [&](const ScreenMode& mode) {
            return mode.width == width && mode.height == height && mode.is16Bit == is16Bit;
        });
        if (found == screenModes.end()) continue;
        if (is16Bit && bits == 32) Log(Level::Warning, L"Couldn't find a 32-bit mode, falling back to the 16-bit");
        if (!is16Bit && bits != 32) Log(Level::Fallback, L"Couldn't find a 16-bit mode, falling back to the 32-bit");
        activeScreenMode = int(found - screenModes.begin());
        return;
    }
    PrintProfile();
    throw Fail<UnsupportedScreenModeException>(
        L"Couldn't find screenmode, %d x %d, %d bits (no 32bit, no 16bit available)", width, height, bits);
}

int Adapter::ChooseRefreshRate(int width, int height) const {
    const auto& [fullWidth, fullHeight, bits, rate] = originalMode;
    // An original rate of 0 or 1 is not used as a limit. A size beyond the original in either
    // direction also gets 60, since the original rate says nothing about it.
    if (rate <= 1 || width > fullWidth || height > fullHeight) return 60;
    if (width == fullWidth && height == fullHeight) return rate;
    auto mode = std::ranges::find_if(
        screenModes, [&](const ScreenMode& mode) { return mode.width == width && mode.height == height; });
    // Takes the highest offered rate that does not exceed the original. At 75, offers of 60, 70
    // and 85 give 70; if none fits, the original rate is returned.
    int best = 0;
    if (mode != screenModes.end())
        for (int offered : mode->refreshRates)
            if (offered <= rate) best = std::max(best, offered);
    return best ? best : rate;
}

void Adapter::SetWindowsScreenMode(int width, int height) const {
    Platform::DisplayMode mode{width, height, originalMode.bits, ChooseRefreshRate(width, height)};
    // The comparison avoids a needless mode switch. A refused mode is logged and not thrown, so
    // the caller continues in the present one.
    if (mode != Platform::GetDisplayMode() && !Platform::SetDisplayMode(mode))
        Log(Level::Warning, L"The specified graphic mode is unsupported, %d X %d", width, height);
}

void Adapter::SetOriginalWindowsScreenMode() const {
    if (originalMode != Platform::GetDisplayMode()) Platform::RestoreDisplayMode();
}

static com_ptr<IDirect3D9> GetDirect3D() {
    com_ptr<IDirect3D9> direct3D = Direct3DCreate9();
    if (!direct3D)
        throw Fail<IncorrectDirectXVersionException>(
            L"DirectX9 is not correctly installed, Direct3DCreate() failed, try uninstalling all DirectX versions and "
            L"reinstall DirectX 9.0c");
    return direct3D;
}

Config2::Config2() : adapter(GetDirect3D()) {}

Config2& Config2::Instance() {
    // The adapter is detected on the first call. If that throws, the next call tries again, and at
    // normal program exit the destructor restores the desktop mode.
    static Config2 instance;
    return instance;
}

Adapter& Config2::GetAdapter(int index) {
    if (index != 0) throw Fail(L"invalid adapter ordinal=%d", index);
    return adapter;
}

}
