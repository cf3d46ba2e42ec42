#pragma once

#include "base/Math.h"
#include "tools/options/values/FontData.h"
#include "tools/options/values/GameOptionConfig.h"

#include <vector>

namespace Kesk::Options {

// The files and fonts of the tool.
struct MainOptionInfo {
    static constexpr auto TypeName = L"MainOptionInfo";
    std::wstring UserDataFilename, DefaultDataFilename, CustomGraphicsFilename;
    std::wstring CustomGraphicsInfoFilename, GameInfoFilename, KeyInfoFilename;
    FontData DefaultFont, BoldFont, SmallFont;
    std::vector<Math::Vector2> MirvoSupportResolutions;

    void Fields(auto& f) {
        f(L"UserDataFilename", UserDataFilename);
        f(L"DefaultDataFilename", DefaultDataFilename);
        f(L"CustomGraphicsFilename", CustomGraphicsFilename);
        f(L"CustomGraphicsInfoFilename", CustomGraphicsInfoFilename);
        f(L"GameInfoFilename", GameInfoFilename);
        f(L"KeyInfoFilename", KeyInfoFilename);
        f(L"DefaultFont", DefaultFont);
        f(L"BoldFont", BoldFont);
        f(L"SmallFont", SmallFont);
        f.Optional(L"MirvoSupportResolutions", MirvoSupportResolutions);
        if (f.reading && MirvoSupportResolutions.empty()) MirvoSupportResolutions = {{1024, 768}, {800, 600}};
    }
};

// The values of the main page. What goes wrong with one of them is shown and costs only that one.
class MainDlgConfig {
public:
    enum Volume { Effect, Bgm, Master, Volumes };
    using Resolution = std::pair<int, int>;

    explicit MainDlgConfig(const std::wstring& sourceFile);

    void Load();
    void LoadDefaults() { ReadValues(true); }
    void Save();

    int GetAdapter() const { return adapter; }
    void SetAdapter(int number);
    int GetProfile() const { return profile; }
    void SetProfile(int number);
    float GetVolume(Volume which) const { return volumes[which]; }
    void SetVolume(Volume which, float volume);

    // Of the adapter, from small to large.
    const std::vector<Resolution>& GetResolutions() const { return resolutions; }
    int GetResolution() const { return resolution; }

    // The screen lacks the stored one, without which the game doesn't start.
    bool IsResolutionReplaced() const { return isReplaced; }
    void SetResolution(int index);
    void SetResolution(Resolution size);

    const MainOptionInfo info;
    GameOptionConfig values; // with the game options, which are saved along
    bool fullScreen = false;

private:
    void RefreshSupportedResolution();
    void ReadValues(bool fromDefault);

    int adapter = 0, profile = 3, resolution = 0;
    bool isReplaced = false;
    float volumes[Volumes] = {1, 1, 1};
    std::vector<Resolution> resolutions;
};

}
