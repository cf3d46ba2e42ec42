#pragma once

#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// What both lobbies play, over and over.
class ThemeMusic {
public:
    void Play(Audio::IAudio& audio) {
        if (!sound) sound = audio.CreateStream(L"Bgm.Theme_MainTheme_GuideVocal");
        if (!sound || sound->IsPlaying()) return;
        sound->SetLoop(true);
        sound->Play();
    }

    void Stop() {
        if (sound) sound->Stop();
        sound.Reset();
    }

private:
    com_ptr<Audio::ISound> sound;
};

}
