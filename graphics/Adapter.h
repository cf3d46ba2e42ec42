#pragma once

#include "base/Exception.h"
#include "platform/device/IDirect3D9.h"
#include "platform/window/Display.h"

#include <array>
#include <map>

namespace Kesk::Xml {
class Element;
}

namespace Kesk::Graphics {

// What keeps graphics from starting. The message is for players where the device database gave it.
struct InitializationFailedException : Exception {
    using Exception::Exception;
};
struct IncorrectDirectXVersionException : InitializationFailedException {
    using InitializationFailedException::InitializationFailedException;
};
struct IncorrectDriverVersionException : InitializationFailedException {
    using InitializationFailedException::InitializationFailedException;
};
struct UnsupportedCardException : InitializationFailedException {
    using InitializationFailedException::InitializationFailedException;
};
struct UnsupportedScreenModeException : InitializationFailedException {
    using InitializationFailedException::InitializationFailedException;
};

// A size of the full screen that the card can draw.
struct ScreenMode {
    int width = 0, height = 0;
    bool is16Bit = false;
    std::vector<int> refreshRates;

    float GetAspectRatio() const { return float(width) / float(height); }
    int GetMaxRefreshRate() const;
};

// The graphics card with its named quality settings. A setting's value is the chosen one, else the recommended one,
// but never above what the device can do.
class Adapter {
public:
    enum Table { DeviceValues, Recommended, Chosen, Custom, Low, Medium, High, Ultra, TableCount };
    using Properties = std::map<std::wstring, int>;

    // What the device database says about the card: 1 asks for another driver, 2 refuses the card.
    struct Notice {
        int failure = 0;
        std::wstring message;
    };

    // Finds out what the card can do and reads "Cards.xml".
    explicit Adapter(com_ptr<IDirect3D9> direct3D);
    ~Adapter() { SetOriginalWindowsScreenMode(); }
    Adapter(const Adapter&) = delete;

    const com_ptr<IDirect3D9>& GetDirect3D() const { return direct3D; }
    const D3DADAPTER_IDENTIFIER9& GetIdentifier() const { return identifier; }

    int GetProperty(const std::wstring& name) const;
    int GetPropertyOr(const std::wstring& name, int value) const;
    int GetRecommendedProperty(const std::wstring& name) const; // unused by the game
    int GetDeviceProperty(const std::wstring& name) const;
    int GetRenderingPath() const { return GetProperty(L"RenderingPath"); }
    void SetProperty(const std::wstring& name, int value) { tables[Chosen][name] = value; }

    // 0 reads "CustomProfile.xml", 1 to 4 are Low to Ultra.
    void ApplyProfile(int ordinal);

    // Throws when the device database refuses the card or its driver, else logs all settings.
    void Validate() const;
    const Notice& GetProfile() const { return profile; }

    // Of the picture, unless the setting "AspectRatio" names one.
    float GetAspectRatio() const;
    void SetAspectRatio(float ratio) { aspectRatio = ratio; }

    const std::vector<ScreenMode>& GetScreenModes() const { return screenModes; }
    const ScreenMode& GetActiveScreenMode() const;
    void SetActiveScreenMode(int index) { activeScreenMode = index; } // unused by the game
    void SetScreenMode(int width, int height, int bits = 32);

    // The screen's own mode, which the game changes for full-screen display.
    const Platform::DisplayMode& GetOriginalWindowsScreenMode() const { return originalMode; }
    void SetWindowsScreenMode(int width, int height) const;
    void SetOriginalWindowsScreenMode() const;
    int ChooseRefreshRate(int width, int height) const;

private:
    void DetectIdentity();
    void DetectScreenModes();
    void DetectCapabilities();

    // The device database: "General" with tables for every card, then "Group" after "Group", each with its "Vendor",
    // its "Card"s, a "Notice" and a "Profile" with tables. The first profile that fits is taken, and the first notice.
    void ReadDeviceDatabase(const std::wstring& file);
    void ReadTables(const Xml::Element& element);
    bool ReadGroup(const Xml::Element& group, bool& hasNotice);
    bool IsMeant(const Xml::Element& element) const;
    void PrintProfile() const;

    com_ptr<IDirect3D9> direct3D;
    D3DADAPTER_IDENTIFIER9 identifier;
    std::array<Properties, TableCount> tables;
    Notice profile, notice;
    int activeProfile = -1;
    std::vector<ScreenMode> screenModes;
    int activeScreenMode = 0;
    float aspectRatio = 1;
    Platform::DisplayMode originalMode;
};

// "6.14.10.6000" with 16 bits for each number, the first one highest.
uint64_t ParseVersion(const std::wstring& text);

// The machine's graphics, one adapter.
class Config2 {
public:
    static Config2& Instance();

    int GetAdapterCount() const { return 1; }
    Adapter& GetAdapter(int index);

private:
    Config2();

    Adapter adapter;
};

}
