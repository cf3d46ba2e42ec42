#pragma once

#include "base/DateTime.h"
#include "base/Random.h"
#include "base/Timer.h"
#include "gui/core/Community.h"
#include "gui/core/ContextMenu.h"
#include "gui/core/HBase.h"
#include "gui/core/LoadingPage.h"
#include "gui/core/ToolTip.h"
#include "runtime/System.h"
#include "visuals/mirvocegui/MessageBoxManager.h"

#include <array>
#include <deque>
#include <optional>
#include <set>

namespace Kesk::Vorxen::MirvoBase::Info {
struct EmoticonChatInfo;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

enum class ScreenFade { Off, Darken, Brighten };

// What all screens share: the loading page, the fade between them, one message box, the tooltip, and what one screen
// leaves for the next.
class GUIManager : public HBaseRouter {
public:
    static GUIManager& Instance();
    GUIManager();

    // The widgets must exist.
    void Init(Framework::System& system);
    void Release();

    // Once a frame, before the widgets'.
    void Update();
    bool OnWindowMessage(const Platform::Message& message);

    // Runs the tasks behind the lobby's loading page, which shows itself only when they take long, then hides it.
    void Load(std::vector<std::function<void()>> tasks, std::function<void()> finished);

    void ShowLoading(GUI::LoadingPage::PageType type);
    void HideLoading();
    void UpdateLoading(float progress);
    void SetLoadingPlace(const std::wstring& name) { loadingPage.SetPlace(name); }
    bool IsLoadingShown() const { return loadingShown; }

    // The teams of the next PvP game, and whether its page comes next.
    void SetPvpTeams(int localTeam, GUI::PvpTeams teams);
    void SetLoadingPvp(bool on);
    void RemoveLoadingUser(const std::wstring& characterName);
    void SetPlayerLoadProgress(const std::wstring& characterName, float progress) {
        loadingPage.SetUserProgress(characterName, progress);
    }

    void FadeScreen(ScreenFade mode, float seconds);
    void UpdateFade(float seconds);
    void DrawFade();

    // Which fade has come to its end: Darken as long as it is dark, Brighten once, else Off.
    ScreenFade GetFadeState();

    // One box for questions about the game: a new one takes the place of the last, which is never answered.
    void ShowMsgBox(MirvoCEGUI::MessageBox box);
    void HideMsgBox();
    bool IsMsgBoxVisible() const;

    // There is one menu at a time. Gives its number, by which it can be hidden without harm to a later one.
    int ShowContextMenu(const std::wstring& title, const std::vector<GUI::ContextMenuItem>& items, float x, float y);
    void HideContextMenu() { HideContextMenu(lastContextMenu); }
    void HideContextMenu(int number) {
        if (number == lastContextMenu) contextMenu.reset();
    }

    // See ToolTip.
    void ShowToolTip(uint64_t owner, const ToolTipLines& lines, int width) { toolTip.Show(owner, lines, width); }
    void HideToolTipOf(uint64_t owner) { toolTip.Hide(owner); }
    void HideToolTip() { toolTip.Hide(); }

    // For a time in milliseconds, or until it is destroyed.
    void CreateGameRatingWindow(int duration = -1);
    void DestroyGameRatingWindow() { ratingWindow.reset(); }

    // For the text writers of the scene; widgets have their own.
    void InitFont(Framework::System& system);

    // Below "ScreenShots"; a name from outside becomes one folder there.
    void SetScreenShotFolder(const std::wstring& characterName);

    // The name of the picture, or "ERROR".
    std::wstring TakeScreenShot();

    // Self-drawn things of a frame lie above those that asked earlier.
    void ResetDepth() { depth = 0; }
    float NextDepth() { return depth += 0.001f; }

    // From pixels of the picture to the widgets' space, of which the next ones speak.
    void ScaleToReference(int& x, int& y) const;

    void SetScreenBounds(Math::Vector2 size) { screenSize = size; }
    Math::Vector2 GetScreenSize() const { return screenSize; }
    Math::Vector2 ClampToCentre(Math::Vector2 point) const;
    bool IsOnScreen(Math::Vector2 point) const;
    bool IsNearScreen(Math::Vector2 point) const;

    // The whole hours of play, whenever another one is full, else -1.
    int GetPlayHours();

    // Steps that may follow each other after five seconds only.
    bool IsStartDelayOver() const { return startDelay > 5; }
    void ResetStartDelay() { startDelay = 0; }

    void SetServerTime(const DateTime& time);
    const DateTime& GetServerTime() const { return serverTime; }

    // Since the server's time came, and two more.
    uint32_t GetElapsedSeconds() const;

    // The screen that wants the squares gets each new list; none when it goes.
    using SquareListener = std::function<void(const std::vector<SquareInfo>&)>;
    void SetCurrentGUI(SquareListener listener) { squareListener = std::move(listener); }
    void SetSquareList(std::vector<SquareInfo> list);
    bool IsSquareJoinable(const std::wstring& name) const;

    // Why not, as the name of an error.
    std::wstring GetSquareRefusal(const std::wstring& name) const;

    // The emote of a command as the player types it, or null.
    const MirvoBase::Info::EmoticonChatInfo* FindNamedEntry(const std::wstring& command) const;

    // Whispers that came while no chat was there.
    struct QueMessage {
        int type = 0;
        std::wstring first, second, third; // the second is the sender, the third the text
    };
    void PushChatMessageQue(QueMessage message) { chatQueue.push_back(std::move(message)); }
    bool GetFirstChatMessageQue(QueMessage& message);

    // Where the system keeps a font's file, and the name under which it lists it.
    struct FontFile {
        static constexpr auto TypeName = L"FontInfo";
        std::wstring Regedit, Directory;

        void Fields(auto& f) {
            f(L"Regedit", Regedit);
            f(L"Directory", Directory);
        }
    };
    std::wstring fontFace = L"굴림";
    std::map<std::wstring, FontFile> fontFiles;

    Framework::System* system = nullptr;
    Random random;

    // Never null: without the community windows they do nothing.
    ICommunityRelay* communityRelay;
    IPartyGUI* partyGUI;
    IGuildGUI* guildGUI;

    // What screens leave for others.
    bool hudShown = true;
    bool backToLobby = false;   // the player heads from a stage to the character selection
    bool characterFlag = false; // of the selected character, as the lobby server sent it
    int stageTypeMask = 0;      // of the stage being played
    int localTeamIndex = -1;    // in the PvP game
    uint32_t localPlayerSerial = ~0u;
    int presentCount = -1;           // cash items that wait, once known
    std::set<int> characterLicenses; // classes that the account may create
    std::vector<SquareInfo> squares;
    std::wstring squareName;
    std::vector<uint32_t> tickedQuests;
    std::optional<uint8_t> pendingLetter; // of the play guide, by its level

private:
    GUI::LoadingPage loadingPage;
    bool loadingShown = false;
    GUI::PvpTeams loadingTeams;

    struct Loading {
        std::vector<std::function<void()>> tasks;
        size_t done;
        std::function<void()> finished;
    };
    void LoadNext();
    std::optional<Loading> loading;

    ScreenFade fadeMode = ScreenFade::Off;
    float fadeSeconds = 1, fadeAlpha = 0; // 1 is black

    int msgBox = 0;
    std::unique_ptr<GUI::ContextMenuDlg> contextMenu;
    int lastContextMenu = 0;
    ToolTip toolTip;
    std::unique_ptr<Dialog> ratingWindow;
    float ratingLeft = 0; // below 0: until it is destroyed
    std::wstring screenShotFolder = L"ScreenShots";

    float depth = 0;
    float screenScale = 1;
    Math::Vector2 screenSize{1024, 768};

    Timer<float> timer{0.000001f, 5};
    float playSeconds = 0, startDelay = 0;
    int playMinutes = 0, playHours = 0;
    DateTime serverTime;
    std::chrono::steady_clock::time_point serverTimeCame;

    SquareListener squareListener;
    std::deque<QueMessage> chatQueue;
};

}
