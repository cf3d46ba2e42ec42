/*
 * Builds the loading page, fills it by its type and takes it down again. Show makes an outer page
 * with the pictures and the progress bar, and for types other than Plain puts a second dialog
 * inside it. The place and the teams are stored beforehand, because the dialog that shows them
 * exists only after Show. ShowTeams also records each player's slot by name, which SetUserProgress
 * needs. Hide drops all of this, so the teams have to be given again for each PvP page.
 */
#include "gui/core/LoadingPage.h"

#include "base/Random.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/GUIManager.h"
#include "runtime/audio/IAudio.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What ShowTip reads from its file. The entries pass through LocalizeText before they are shown.
struct TodayTipInfo {
    static constexpr auto TypeName = L"TodayTipInfo";
    std::vector<std::wstring> TodayTipList;

    void Fields(auto& f) { f(L"TodayTipList", TodayTipList); }
};

// The header only declares ISound, so the constructor and destructor stand here, where the type
// that the music pointer releases is known.
LoadingPage::LoadingPage() = default;
LoadingPage::~LoadingPage() = default;

void LoadingPage::Show(PageType type) {
    MirvoCEGUI::LoadScheme(L"Loading");
    page = std::make_unique<Dialog>(L"LoadingPage_Empty");
    ChoosePictures();
    if (type != PageType::Plain) {
        // Teams count only for a stage; a lobby page ignores them.
        bool isPvp = type == PageType::Stage && !teams.empty();
        const wchar_t* layout = type == PageType::Lobby ? L"LoadingPage_lobby"
                                : isPvp                 ? L"LoadingPage_Pvp"
                                                        : L"LoadingPage_Stage";
        content = std::make_unique<Dialog>(layout, std::vector<Dialog::Binding>(), page->GetRoot());
        if (isPvp) ShowTeams();
        else if (type == PageType::Stage) ShowTip();
        // An earlier SetPlace could only store the name, since there was no content to write it
        // to.
        if (type == PageType::Stage) SetPlace(place);
        content->Show();
    }
    page->Show();
    page->TakeKeyboard();
}

// A page that comes back within five seconds looks the same.
void LoadingPage::ChoosePictures() {
    const auto& pictures = MirvoBase::DisplayDatabase::Instance().LoadingImageInfos;
    // Asked once for both pictures, so they change together or not at all.
    bool isNew = sinceChoice.Tick() > 5;
    auto choose = [&](const auto& list, size_t& index) {
        if (isNew) index = Random::GlobalNext(0, uint32_t(list.size()));
        // An empty list gives null, and the layout's own picture stays.
        return index < list.size() ? &list[index] : nullptr;
    };
    if (auto* pair = choose(pictures.CharacterImages, heroes)) {
        page->At(L"/DecoCharacter_Image").SetProperty(L"Image.Upper", pair->UpperImage);
        page->At(L"/DecoCharacter_Image").SetProperty(L"Image.Lower", pair->LowerImage);
    }
    if (auto* image = choose(pictures.BackgroundImages, background)) page->At(L"/Back").SetImage(*image);
}

void LoadingPage::ShowTip() {
    // Read at the first tip and kept from then on.
    static const auto tips =
        Resource::ResourceInstance().TryRecord<TodayTipInfo>(L"ui2/TodayTipInfo.xml", L"TodayTipInfo").TodayTipList;
    if (!tips.empty())
        content->At(L"/TodayTip").SetText(Locale::LocalizeText(tips[Random::GlobalNext(0, uint32_t(tips.size()))]));
}

void LoadingPage::ShowTeams() {
    page->At(L"/DecoCharacter_Image").SetVisible(false);
    constexpr size_t Slots = 4;
    const auto& classes = MirvoBase::DisplayDatabase::Instance().CharacterInfos;
    for (size_t team = 0; team < 2; ++team)
        for (size_t i = 0; i < Slots; ++i) {
            const std::wstring path = Format(L"/%s%d", team == 0 ? L"Left" : L"Right", i + 1);
            View slot = content->At(path);
            // Also false for a whole team that is missing. Players beyond the fourth of a team get
            // no slot and no entry in users.
            bool isTaken = team < teams.size() && i < teams[team].size();
            slot.SetVisible(isTaken);
            if (!isTaken) continue;
            if (!slot) Log(Level::Data, L" Loading Window(%s) do not EXIST!!!", path);
            const TeamMember& player = teams[team][i];
            slot.SetProperty(L"UserNameText", player.CharacterName);
            slot.SetProperty(L"RateText", L"0%");
            // A class without an entry keeps the layout's picture.
            if (auto* look = Find(classes, uint32_t(player.ClassType)))
                slot.SetProperty(L"CharacterImage", look->CharacterSmallFaceImage);
            // The name is the key, so of two players with the same name only the later slot would
            // get progress.
            users[player.CharacterName] = slot;
        }
    if (auto* audio = GUIManager::Instance().system->audio) music = audio->CreateStream(L"Bgm.PvPLoading");
    if (!music) return;
    music->SetLoop(true); // until the page lets go of it
    music->Play();
}

void LoadingPage::Hide() {
    if (!page) return;
    // The content sits inside the page's root, so it goes first. The scheme is unloaded last, when
    // the dialogs made with it are gone.
    content.reset();
    page.reset();
    users.clear();
    music.Reset();
    teams.clear();
    place.clear();
    MirvoCEGUI::UnloadScheme(L"Loading");
}

void LoadingPage::BringToFront() {
    if (page) page->GetRoot().BringToFront();
}

void LoadingPage::SetProgress(float progress) {
    if (!page) return;
    constexpr float BarLeft = 114, BarWidth = 796, SparkSize = 32;
    // A progress of 0 fills 0.05 of the bar, 0.5 fills 0.525 and 1 fills it all.
    const float full = progress * 0.95f + 0.05f; // never empty
    page->At(L"/ProgressBar").SetProgress(full);
    // Half the spark's size is taken off to center it on the bar's end: at full 0.525 its left
    // edge is 114 + 417.9 - 16 = 515.9.
    page->At(L"/Spark").SetPosition(BarLeft + BarWidth * full - SparkSize / 2, 712);
    // Shows the plain progress, cut to a whole number, so 0.5 reads 50% beside a bar at 52.5%.
    page->At(L"/Percent").SetText(Format(L"%d%%", int(progress * 100)));
}

void LoadingPage::SetPlace(const std::wstring& name) {
    place = name;
    if (!content) return;
    // Without a name its surroundings are hidden as well.
    for (const wchar_t* path : {L"/Next", L"/Name", L"/Rule"}) content->At(path).SetVisible(!name.empty());
    content->At(L"/Name").SetText(name);
}

void LoadingPage::InitUserLoadingList(const PvpTeams& list) {
    teams = list;
    if (teams.empty()) Log(Level::Info, L"SetPvpLoading ClearList");
    else Log(Level::Info, L"SetPvpLoading InitUserList (Users:%d)", teams.size());
}

void LoadingPage::SetUserProgress(const std::wstring& characterName, float progress) {
    // Pages without teams have no users, so progress that arrives then is dropped without a log
    // entry.
    if (users.empty()) return;
    if (View* slot = Find(users, characterName)) slot->SetProperty(L"RateText", Format(L"%d%%", int(progress * 100)));
    else Log(Level::Data, L"LoadingPage_Pvp: CharacterName:%s  is not in user list.", characterName);
}

}
