/*
 * Holds what outlasts a single screen: the loading page with its queue of tasks, the fade, the
 * context menu, the rating window and screenshots. Init must come before whatever reaches for the
 * system, and Release drops that pointer again. Update advances the loading and the rating window
 * once a frame, while the fade is driven separately through UpdateFade and DrawFade. Loading page
 * and fade both hold back window messages from the panels.
 */
#include "gui/core/GUIManager.h"

#include "base/fileio/FileIO.h"
#include "base/fileio/UserFile.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "platform/canvas/Picture.h"
#include "platform/device/D3DX.h"
#include "platform/device/IDirect3DDevice9.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::MirvoCEGUIInstance;

GUIManager& GUIManager::Instance() { return Loki::SingletonHolder<GUIManager>::Instance(); }

void GUIManager::Init(Framework::System& system) {
    this->system = &system;
    screenSize = MirvoCEGUIInstance().GetSize();
    screenScale = MirvoCEGUIInstance().GetScale();
    constexpr auto Cursor = L"ui2/Images/Cursor.png";
    std::string cursor = Resource::ResourceInstance().ReadIfPossible(Cursor);
    std::span bytes = std::as_bytes(std::span(cursor));
    // The picture is decoded here just to test it; the window gets the undecoded bytes. The size
    // grows with the interface, so a scale of 1.5 gives 48.
    if (Platform::ReadPicture(bytes)) system.graphics->GetWindow().SetCursor(bytes, 32 * screenScale);
    else Log(Level::Data, L"%s is no picture", Cursor);
}

void GUIManager::Release() {
    loading.reset();
    loadingPage.Hide();
    loadingShown = false;
    loadingTeams.clear();
    contextMenu.reset();
    toolTip.Hide();
    ratingWindow.reset();
    system = nullptr;
}

void GUIManager::Update() {
    float seconds = timer.Tick();
    ApplyPanelOrder();
    // After the panels have been ordered, or one of them could end up above the loading page.
    loadingPage.BringToFront();
    if (ratingLeft.Update(seconds)) DestroyGameRatingWindow();
    if (loading) LoadNext();
}

// Answers true without routing while a fade is set or the loading page is up. A finished Darken
// still counts, so input stays blocked until another mode is set or a Brighten has been reported
// by GetFadeState.
bool GUIManager::OnWindowMessage(const Platform::Message& message) {
    if (fadeMode != ScreenFade::Off || loadingShown) return true;
    return hudShown && Route(message);
}

void GUIManager::Load(std::vector<std::function<void()>> tasks, std::function<void()> finished) {
    ShowLoading(GUI::LoadingPage::PageType::Lobby);
    loading = {std::move(tasks), 0, std::move(finished)};
}

// Works through the tasks for about 300 ms a frame and goes on at the same place in the next. The
// time is looked at only between tasks, so a long one isn't cut short. With four tasks of 200 ms,
// two run, then the page is set to 2 / 4 = 0.5.
void GUIManager::LoadNext() {
    // What is done sooner needs no picture in between.
    auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
    while (loading->done < loading->tasks.size()) {
        if (std::chrono::steady_clock::now() > end)
            return UpdateLoading(float(loading->done) / float(loading->tasks.size()));
        loading->tasks[loading->done++]();
    }
    // Taken out before the reset destroys it. The call comes last because it may start another
    // Load, whose tasks and page the reset and HideLoading would otherwise remove.
    auto finished = std::move(loading->finished);
    loading.reset();
    HideLoading();
    finished();
}

void GUIManager::ShowLoading(GUI::LoadingPage::PageType type) {
    // A page already up keeps its type and its progress.
    if (loadingShown) return;
    Log(Level::Info, L"==========>Set LoadingPage Shown");
    loadingPage.Show(type);
    UpdateLoading(0);
    loadingShown = true;
}

void GUIManager::HideLoading() {
    if (!loadingShown) return;
    static int count = 0;
    Log(Level::Info, L"Hide LoadingPage (====%d====)", ++count);
    loadingShown = false;
    loadingPage.Hide();
}

void GUIManager::UpdateLoading(float progress) {
    Log(Level::Info, L"====================>UpdateLoading %f ", progress);
    loadingPage.SetProgress(progress);
}

// Empties the list on the page and keeps the teams aside until SetLoadingPvp(true) hands them
// over.
void GUIManager::SetPvpTeams(GUI::PvpTeams teams) {
    loadingPage.InitUserLoadingList({});
    loadingTeams = std::move(teams);
}

void GUIManager::SetLoadingPvp(bool on) {
    Log(Level::Info, L"#####SetLoadingPvp : %s", on ? L"True" : L"False");
    loadingPage.InitUserLoadingList(on ? loadingTeams : GUI::PvpTeams());
}

// Blanks the name but leaves the entry, so the other players keep their places in the team. It
// changes the kept teams, which reach the page with the next SetLoadingPvp(true).
void GUIManager::RemoveLoadingUser(const std::wstring& characterName) {
    for (auto& team : loadingTeams)
        for (TeamMember& player : team)
            if (player.CharacterName == characterName) player.CharacterName.clear();
}

void GUIManager::FadeScreen(ScreenFade mode, float seconds) {
    if (mode == ScreenFade::Darken) Boxes().HideOwned();
    fadeMode = mode;
    fadeSeconds = seconds;
    // Each fade starts from its own far end, whatever the darkness was before: Brighten from
    // black, Darken from clear.
    fadeAlpha = mode == ScreenFade::Brighten ? 1 : 0;
}

void GUIManager::UpdateFade(float seconds) {
    if (fadeMode == ScreenFade::Off) return;
    // A fade of 2 seconds moves by 0.05 in a frame of 0.1 seconds. A length of zero or less ends
    // it in a single step, without a division by zero.
    float step = fadeSeconds > 0 ? seconds / fadeSeconds : 1;
    fadeAlpha = std::clamp(fadeAlpha + (fadeMode == ScreenFade::Darken ? step : -step), 0.0f, 1.0f);
}

ScreenFade GUIManager::GetFadeState() {
    // The exact comparison works because the clamp in UpdateFade yields precisely 0 or 1 at the
    // end.
    if (fadeMode == ScreenFade::Off || fadeAlpha != (fadeMode == ScreenFade::Darken ? 1 : 0)) return ScreenFade::Off;
    if (fadeMode == ScreenFade::Darken) return fadeMode;
    // Gives Brighten and switches the fade off in one go, so the next call gives Off and messages
    // pass again.
    return std::exchange(fadeMode, ScreenFade::Off);
}

void GUIManager::DrawFade() {
    if (fadeMode == ScreenFade::Off || fadeAlpha == 0) return;
    auto [width, height] = system->render->GetTargetSize();
    // Alpha is the top byte and the colour below stays zero: 0.5 gives 127, or 0x7F000000.
    uint32_t black = uint32_t(fadeAlpha * 255) << 24;
    const Graphics::Vertex::PositionColorTexture2 quad[] = {
        {0, 0, 0, black}, {width, 0, 0, black}, {width, height, 0, black}, {0, height, 0, black}};
    system->render->Draw({.quads = quad,
        .material = system->graphics->GetMaterial(L"Shaders/GUI/Materials.xml|Solid"),
        .layer = Graphics::Layer::Overlay});
}

int GUIManager::ShowContextMenu(
    const std::wstring& title, const std::vector<GUI::ContextMenuItem>& items, float x, float y) {
    if (!contextMenu) contextMenu = std::make_unique<GUI::ContextMenuDlg>();
    contextMenu->Show(title, items, x, y);
    // The number rises with each showing, though the window is reused, so an older number no
    // longer hides the present menu.
    return ++lastContextMenu;
}

void GUIManager::CreateGameRatingWindow(int duration) {
    ratingWindow = std::make_unique<Dialog>(L"MirvoGameRating");
    ratingWindow->Show();
    ratingLeft.Begin(float(duration) / 1000);
}

void GUIManager::InitFont(Framework::System& system) {
    constexpr struct {
        const wchar_t *file, *face;
    } fonts[] = {
        {L"ui2/AW1.awf", L"HY목판파임B"},
        {L"ui2/AA1.awf", L"가을체"},
        {L"ui2/AA2.awf", L"Arial Black"},
        {L"ui2/AG1.awf", L"MS UI Gothic"},
    };
    for (auto [file, face] : fonts) {
        if (!Resource::ResourceInstance().Exists(file)) {
            Log(Level::Trace, L"can not found font file %s", face); // our own data use the machine's fonts
            continue;
        }
        // The file is registered under the locale's substitute name if there is one, else under
        // the face itself.
        std::wstring substitute = Locale::LocaleInstance().GetFontSubstitute(face);
        system.graphics->AddFont(substitute.empty() ? face : substitute, file);
    }

    // Earlier versions left them.
    for (const wchar_t* file : {L"HY목판파임B.TTF", L"가을체.TTF", L"ariblk.ttf"})
        for (std::wstring name : {std::wstring(file), file + std::wstring(L".bak")}) FileIO::Discard(name);
}

std::wstring GUIManager::MakeScreenShotFolder(const std::wstring& hero) {
    std::wstring folder = L"ScreenShots";
    if (!hero.empty()) folder += L'/' + FileIO::ToFileName(hero);
    FileIO::CreateDirectories(folder);
    return folder;
}

std::wstring GUIManager::TakeScreenShot() {
    if (!system) return L"";
    DateTime now = DateTime::Now();
    // Month, day, hour, minute and second: 5 March, 14:07:09 becomes 0305140709.bmp.
    std::wstring name = Format(
        L"%02d%02d%02d%02d%02d.bmp", now.date.Month, now.date.Day, now.time.Hour, now.time.Minute, now.time.Second);
    std::wstring file = MakeScreenShotFolder(GetSession().hero.name) + L'/' + name;
    return D3DXSaveTextureToFile(file, *system->graphics->GetDevice()->GetRenderTarget()) == D3D_OK ? name : L"";
}

std::wstring GUIManager::TakeScreenShotForChat() {
    std::wstring file = TakeScreenShot();
    return file.empty() ? Locale::LocalizeText(L"$UI.Global.SystemChat.ScreenShot_Failed$")
                        : file + Locale::LocalizeText(L"$UI.Global.SystemChat.ScreenShot_Save$");
}

void GUIManager::ScaleToReference(int& x, int& y) const {
    // The fraction is cut off: at a scale of 1.5, 100 becomes 66.
    x = int(float(x) / screenScale);
    y = int(float(y) / screenScale);
}

Math::Vector2 GUIManager::ClampToCentre(Math::Vector2 point) const {
    // Keeps the point in the middle half each way: on 1024 x 768, x from 256 to 768 and y from 192
    // to 576.
    return {std::clamp(point.x, screenSize.x / 4, screenSize.x * 3 / 4),
        std::clamp(point.y, screenSize.y / 4, screenSize.y * 3 / 4)};
}

bool GUIManager::IsOnScreen(Math::Vector2 point) const {
    // The edges themselves count as outside.
    return point.x > 0 && point.x < screenSize.x && point.y > 0 && point.y < screenSize.y;
}

bool GUIManager::IsNearScreen(Math::Vector2 point) const {
    // A margin of 100 at the sides and 150 above and below still counts as near.
    return point.x > -100 && point.x < screenSize.x + 100 && point.y > -150 && point.y < screenSize.y + 150;
}

}
