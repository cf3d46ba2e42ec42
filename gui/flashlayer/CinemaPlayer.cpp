/*
 * Queues cinemas and plays them one at a time. Signals from the stage fill or empty the queue and
 * may stop the running movie, but only Update starts one. All that belongs to the running cinema
 * hangs on one object, so resetting it ends window, movie, sounds and input lock together. Update
 * also reports when full cinemas begin and end, and holds the mission's title back while one
 * covers the game.
 */
#include "gui/flashlayer/CinemaPlayer.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "runtime/config/Config.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using MirvoBase::DisplayDatabase, MirvoBase::Info::CinemaInfo;

// A class without a movie of its own gets variant 1, or 0 if that is the only one: with three
// variants, class 5 gets variant 1. Without variants the record itself is the cinema.
CinemaInfo ChooseVariant(const MirvoBase::Info::ClassCinemaInfo& cinema, size_t classType) {
    const std::vector<CinemaInfo>& variants = cinema.FlashForClass;
    if (variants.empty()) return cinema;
    bool hasOwn = classType < variants.size() && !variants[classType].FlashFile.empty();
    CinemaInfo chosen = variants[hasOwn ? classType : std::min<size_t>(1, variants.size() - 1)];
    if (chosen.FlashFile.empty()) Log(Level::Data, L"empty class type cinema : class %s", Constants::GetClassStr(1));
    chosen.Sounds = cinema.Sounds;
    return chosen;
}

CinemaPlayer::CinemaPlayer(StageGUIBase& gui)
    : Feature(gui.state), gui(gui), parameters{{L"Runtime.LocalPlayerName", state.player.name}} {
    Hear(state.objects.added, [this](const ObjectData& object) {
        if (state.objects.IsLocal(object.serial)) Load();
    });
    Hear(gui.eventRaised, [this](const auto& event) { EventRaised(event); });
    Hear(gui.commands[L"EndingCredits"],
        [this](const auto& group) { PlayEndingCreditCinema(StringUtil::ToUInt(group)); });
    // A full cinema takes the key even if it can't be skipped, a plain one only if the key ends
    // it. The |= doesn't short-circuit, so Skip runs even when the key is already taken.
    Hear(gui.esc, [this](bool& taken) {
        taken |= IsFullCinema();
        taken |= Skip();
    });
    // Those waiting are dropped, but a running one that can't be skipped plays on.
    Hear(state.mission.cleared, [this](bool) {
        queue.clear();
        Skip();
    });
    Hear(state.mission.resultClosed, [this](bool success) {
        if (state.mission.campfire) QueueEndings(success);
    });
}

void CinemaPlayer::Load() {
    titleDue = true;
    EnqueueOfStage(DisplayDatabase::Instance().StageInfo.OpeningCinemas);
}

void CinemaPlayer::EnqueueOfStage(const std::vector<std::wstring>& ids) {
    if (Setting(L"cinema", L"preload", 1) != 1) return;
    for (const std::wstring& id : ids) Enqueue(id);
}

void CinemaPlayer::EventRaised(const MirvoBase::EventManager::EventInfo& event) {
    if (event.Type != 0) return;
    // This comes before the check of DisplayType, so an event can clear the cinemas without
    // bringing one. It stops even a full one that can't be skipped.
    if (event.DeletePrevEvent == 1) {
        queue.clear();
        Stop();
    }
    if (event.DisplayType < 0 || event.DisplayType > 2) return;
    Log(Level::Info, L"Event Raised Flash Path = %s", event.DataPath);
    // The event's cinema is dropped here, not kept for later.
    if (IsFullCinema()) return;
    // An event's cinema takes the place of a plain one, and goes before those that wait.
    std::deque<Cinema> waiting = std::exchange(queue, {});
    Enqueue(event.DataPath, event.DisplayType);
    // Enqueue adds nothing for an unknown id, and then the running cinema goes on. Otherwise E
    // before waiting A and B gives E, A, B.
    if (!queue.empty()) Stop();
    queue.insert(queue.end(), waiting.begin(), waiting.end());
}

void CinemaPlayer::QueueEndings(bool success) {
    const auto& stage = DisplayDatabase::Instance().StageInfo;
    Stop();
    if (success) EnqueueOfStage(stage.EndingCinemas);
    if (!stage.CampfireCinema.empty()) EnqueueOfStage({stage.CampfireCinema});
    // The title is due a second time, now after the endings.
    titleDue = true;
}

// Replaces what waits, but lets the running cinema finish. An unknown group changes nothing.
void CinemaPlayer::PlayEndingCreditCinema(uint32_t stageGroupHash) {
    if (const auto* group = DisplayDatabase::Instance().ObjectInfos.StageGroups.Find(stageGroupHash))
        queue = {{ChooseVariant(group->EndingCinema, state.player.classType)}};
}

void CinemaPlayer::Enqueue(const std::wstring& id, int frame) {
    const auto* cinema = Find(DisplayDatabase::Instance().StageInfo.FlashObject, id);
    if (cinema) queue.push_back({ChooseVariant(*cinema, state.player.classType), frame});
    else Log(Level::Info, L"Error : Cinema : can not found cinema id %s", id);
}

void CinemaPlayer::Update(float) {
    // A finished movie goes first, so that the next starts in the same call and two full ones in a
    // row don't switch the HUD on between them.
    if (current && !current->movie.IsPlaying()) Stop();
    if (!current && !queue.empty()) {
        // Start copies the entry, so it may be popped afterwards.
        Start(queue.front());
        queue.pop_front();
    }
    SetCinemaMode(IsFullCinema());
    // The exchange runs only when no full cinema plays, so the title stays due until then.
    if (IsFullCinema() || !std::exchange(titleDue, false)) return;
    state.mission.title(state.mission.campfire);
    if (!state.mission.campfire || !(campfireSound = gui.system.audio->CreateSound(L"Ambience.Campfire"))) return;
    campfireSound->SetLoop(true);
    campfireSound->Play();
}

void CinemaPlayer::Start(const Cinema& cinema) {
    current.reset(new CinemaFlash{cinema, Dialog(Format(L"MirvoFlashFrameType%d", cinema.frame))});
    auto showName = [this, name = current->window.GetRoot().Find(L"/UserName")](const std::wstring& event) {
        if (event != L"ShowUserName" && event != L"HideUserName") return;
        name.SetText(state.player.name);
        name.SetVisible(event == L"ShowUserName");
        name.BringToFront();
    };
    FlashBase& movie = current->movie;
    const View page = current->window.GetRoot();
    // On failure nothing stays current, and the next Update goes on with the queue.
    if (!page || !movie.LoadFile(0, cinema.info.FlashFile, {.stopped = {}, .event = showName}, page))
        return current.reset();
    movie.SetVariable(0, L"LocalPlayerClass", std::to_wstring(state.player.classType));
    current->window.Show();
    movie.ShowAll();
    movie.Play();
    if (cinema.info.EnableFullCinema) current->inputLock = gui.LockInput();
    else movie.ReleaseModal();

    if (!cinema.info.BGMId.empty()) {
        // Stop tests the same BGMId to bring the scene's music back.
        gui.scene.StopBgm();
        PlaySound(cinema.info.BGMId);
    }
    for (const std::wstring& sound : cinema.info.Sounds) PlaySound(sound);
}

// The sound is kept in current, which must therefore be set.
void CinemaPlayer::PlaySound(const std::wstring& name) {
    if (auto sound = gui.system.audio->CreateSound(name)) current->sounds.emplace_back(sound)->Play();
}

void CinemaPlayer::Stop() {
    if (!current) return;
    if (!current->cinema.info.BGMId.empty()) gui.scene.PlayBgm(L"Event");
    current.reset();
}

bool CinemaPlayer::Skip() {
    if (!current || !current->cinema.info.EnablePossibleSkip) return false;
    Stop();
    return true;
}

// Update calls this each time, so only a change of mode gets past the first line.
void CinemaPlayer::SetCinemaMode(bool on) {
    if (std::exchange(state.doing.watchingCinema, on) == on) return;
    gui.SetHudShown(!on);
    if (on) gui.scene.StopAmbienceSounds();
    else gui.scene.ResumeAmbienceSounds();
    state.mission.cinema(on);
}

}
