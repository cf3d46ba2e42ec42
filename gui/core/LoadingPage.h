#pragma once

#include "base/Timer.h"
#include "base/com_ptr.h"
#include "gui/core/Dialog.h"
#include "net/protocol/PlayerRecords.h"

#include <map>
#include <memory>

namespace Kesk::Audio {
class ISound;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using PvpTeams = std::vector<std::vector<TeamMember>>;

// The page that covers the screen while the game goes from one place to another.
class LoadingPage {
public:
    enum class PageType { Lobby, Stage, Plain };

    LoadingPage();
    ~LoadingPage();

    void Show(PageType type);
    void Hide();
    void BringToFront();
    void SetProgress(float progress);

    // The name of the place that comes next.
    void SetPlace(const std::wstring& name);

    // The next page of a stage shows the players of a PvP game; without teams it is an ordinary one.
    void InitUserLoadingList(const PvpTeams& teams);
    void SetUserProgress(const std::wstring& characterName, float progress);

private:
    void ChoosePictures();
    void ShowTip();
    void ShowTeams();

    std::unique_ptr<Dialog> page, content;
    std::wstring place;
    PvpTeams teams;
    std::map<std::wstring, View> users;
    com_ptr<Audio::ISound> music;

    Timer<float> sinceChoice{0.01f, 10};
    size_t heroes = 0, background = 0;
};

}
