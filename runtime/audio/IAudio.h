#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace Kesk::Audio {

class Voice;

// One sound, or a piece of music. A released one plays to its end; a loop ends with its last holder.
class ISound : public ReferenceCounted {
public:
    explicit ISound(std::shared_ptr<Voice> voice) : voice(std::move(voice)) {}
    ~ISound() override;

    void Play();
    void Stop();

    // 1 while it plays.
    int IsPlaying() const;
    void SetLoop(bool loop);
    void SetPosition(Math::Vector3 at);

private:
    std::shared_ptr<Voice> voice;
};

// Sounds by names like "UISound.Button_Click". An unknown name is silence, never an error. Without a sound card all
// sounds take their time unheard. A card that was lost, as with a headset or the sound server, is replaced.
class IAudio : public ReferenceCounted {
public:
    IAudio();
    ~IAudio() override;

    void Update(float seconds);

    // Makes the sounds of a file known:
    //     <sounds name="UISound"><sound name="Button_Click" file="click.ogg" volume="0.8" pitch="1.2"/></sounds>
    // Volume and pitch may stand at the group, for all that have none of their own.
    void LoadSoundGroup(const std::wstring& file);

    void Play(const std::wstring& category, const std::wstring& name) { PlayByName(category + L"." + name); }
    void PlayByName(const std::wstring& name);

    // Null for an unknown name.
    com_ptr<ISound> CreateSound(const std::wstring& name);
    com_ptr<ISound> CreateSoundAt(const std::wstring& name, Math::Vector3 position);

    // For music and other long sounds, which are decoded bit by bit while they play.
    com_ptr<ISound> CreateStream(const std::wstring& name);

    int CountPlaying(const std::wstring& name) const;

    // Sounds nearer than the minimum are not louder, and behind the maximum none is heard.
    void SetListenerPosition(Math::Vector3 at);
    Math::Vector3 GetListenerPosition() const { return listener; }
    void SetListenerRange(float minimum, float maximum);
    void SetDopplerFactor(float factor);
    void SetDistanceFactor(float factor);
    void SetRolloffFactor(float factor);

private:
    struct Sound {
        std::wstring file;
        float volume = 1, pitch = 1;
        bool loaded = false;
        uint32_t buffer = 0;
        float length = 0;
    };

    void OpenCard();
    void CloseCard();
    Sound* Find(const std::wstring& name);
    void Open(Voice& voice);
    com_ptr<ISound> Add(std::shared_ptr<Voice> voice);

    ALCdevice_struct* device = nullptr;
    ALCcontext_struct* context = nullptr;
    bool hadCard = false;
    float sinceOpened = 0; // in seconds
    std::map<std::wstring, Sound> sounds;
    std::vector<std::shared_ptr<Voice>> voices;
    float nearest = 100, farthest = 2000, rolloff = 1, doppler = 1, soundSpeed = 343.3f;
    Math::Vector3 listener;
};

com_ptr<IAudio> CreateAudio();

}
