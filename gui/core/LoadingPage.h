#pragma once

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

// The page that covers the screen while the game changes its place. In a PvP game it shows how far each player is.
class LoadingPage {
public:
    enum class PageType { Lobby, Stage };

    void Show(PageType type);
    void Hide();
    void BringToFront();
    void SetProgress(float progress);
    void SetUserProgress(const std::wstring& characterName, float progress);

    // The next page shows these teams; without any it is an ordinary one.
    void InitUserLoadingList(const PvpTeams& teams) { this->teams = teams; }

private:
    void ShowTeams();

    std::unique_ptr<Dialog> page;
    std::map<std::wstring, View> users;
    PvpTeams teams;
    com_ptr<Audio::ISound> music;
};

}
