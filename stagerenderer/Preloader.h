#pragma once

#include "stagerenderer/Scene.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// Reads figures and effects before they are needed; how many depends on the free memory.
class Preloader {
public:
    struct Level {
        static constexpr auto TypeName = L"Level";
        std::wstring File;
        uint32_t Memory = 0; // megabytes

        void Fields(auto& f) {
            f(L"File", File);
            f(L"Memory", Memory);
        }
    };

    // Adds what it will read to the steps of the loading page.
    explicit Preloader(const Database::Info::StageInfo& stageInfo);
    void Excute(Display::IStage& stage);

    // The last level whose threshold lies below the amount.
    static int FindLevel(const std::vector<Level>& levels, double megabytes);

private:
    int DetectLevel() const;
    void ReadGlobalLists(const std::wstring& file);
    void PreloadGlobal(Display::IStage& stage);
    void WriteStatistics(float seconds, double total, double global, double stage) const;

    const Database::Info::StageInfo& stageInfo;
    std::vector<Level> levels;
    int level = 0;
    bool global = false;
    std::vector<std::wstring> effects, characters, jewelEffects;
};

}
