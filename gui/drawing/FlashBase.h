#pragma once

#include "gui/core/View.h"
#include "visuals/swivo/IMovie.h"

#include <map>
#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Movies by number, each filling a window or the whole screen, where it takes the mouse:
//     FlashBase movies;
//     movies.LoadFile(0, L"Flash/Lobby/UI_server_character.swf", {.stopped = [&] { page->Show(); }});
//     movies.ShowAll();
//     movies.Play();
// The functions that a movie calls may destroy this.
class FlashBase {
public:
    static constexpr int All = -1;

    FlashBase();
    ~FlashBase();

    // Hidden, on its first frame, in place of the movie that had the number. False when it can't be played.
    bool LoadFile(int id, const std::wstring& file, Swivo::Listener listener = {}, View parent = GetScreen());

    // What a "StringIndexTable" lists. Unused by the game.
    void LoadFiles(const std::wstring& table, const Swivo::Listener& listener = {});
    void Clear();

    // From the first frame on.
    void Play(int id = All);
    void Stop(int id = All);
    void SetFrame(int id, uint32_t frame);
    void ReSetFrame(int id = All) { SetFrame(id, 0); } // unused by the game
    bool IsPlaying(int id = All) const;
    void SetVariable(int id, const std::wstring& name, const std::wstring& value);

    // Over all other windows; those on the whole screen let nobody else take mouse and keyboard.
    void ShowAll();
    void HideAll();

    // The movies are still seen, but let mouse and keyboard through.
    void ReleaseModal();

    // Shows and plays all of them, and leaves mouse and keyboard to others.
    void PlayPassively();

    void AttachTo(int id, View parent);

private:
    class Movie;

    // The movies that a number means, with a log line when there is none.
    template <class F> void ForEach(int id, F action);

    std::map<int, std::unique_ptr<Movie>> movies;
};

}
