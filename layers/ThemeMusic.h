/*
 * Holds at most one stream of the lobby music, which Play creates when needed and Stop gives up.
 */
#pragma once

#include "base/Log.h"
#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// What both lobbies play, over and over.
class ThemeMusic {
public:
    // Does nothing while the music plays, so a second call doesn't start it over.
    void Play(Audio::IAudio& audio) {
        if (sound && sound->IsPlaying()) return Log(Level::Info, L"#$#$#$# Lobby Bgm is still playing.");
        Log(Level::Info, sound ? L"#$#$#$# Lobby Bgm Started." : L"#$#$#$# Lobby Bgm Created.");
        if (!sound) sound = audio.CreateStream(L"Bgm.Theme_MainTheme_GuideVocal");
        // Without a stream there is no music, and the next Play tries again.
        if (!sound) return;
        sound->SetLoop(true);
        sound->Play();
    }

    void Stop() {
        if (sound) sound->Stop();
        // Empties the pointer, so the next Play creates a new stream.
        sound.Reset();
    }

private:
    com_ptr<Audio::ISound> sound;
};

}
