#include "runtime/audio/IAudio.h"

#include "base/xml/Parser.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace Kesk::Audio {

// A sound on its way through the card, or only its time when there is no card.
class Voice {
public:
    Voice(uint32_t buffer, float length, float volume) : length(length) {
        if (!buffer) return;
        alGenSources(1, &source);
        alSourcei(source, AL_BUFFER, ALint(buffer));
        alSourcef(source, AL_GAIN, volume);
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    }

    ~Voice() {
        if (source) alDeleteSources(1, &source);
    }

    void Play() {
        playing = true;
        passed = 0;
        if (source) alSourcePlay(source);
    }

    void Stop() {
        playing = false;
        if (source) alSourceStop(source);
    }

    void SetLoop(bool wanted) {
        loop = wanted;
        if (source) alSourcei(source, AL_LOOPING, loop);
    }

    void Update(float seconds) {
        passed += seconds;
        int state = passed < length || loop ? AL_PLAYING : AL_STOPPED;
        if (source) alGetSourcei(source, AL_SOURCE_STATE, &state);
        playing = playing && state == AL_PLAYING;
    }

    const float length;
    bool playing = false, loop = false;
    float passed = 0;
    ALuint source = 0;
};

ISound::~ISound() {
    if (voice->loop) voice->Stop();
}

void ISound::Play() { voice->Play(); }
void ISound::Stop() { voice->Stop(); }
int ISound::IsPlaying() const { return voice->playing; }
void ISound::SetLoop(bool loop) { voice->SetLoop(loop); }

void ISound::SetPosition(Math::Vector3 at) {
    if (!voice->source) return;
    alSourcei(voice->source, AL_SOURCE_RELATIVE, AL_FALSE);
    alSource3f(voice->source, AL_POSITION, at.x, at.y, -at.z);
}

IAudio::IAudio() : device(alcOpenDevice(nullptr)) {
    if (device) context = alcCreateContext(device, nullptr);
    if (!context) {
        Log(Level::Fallback, L"no sound card: the game is silent");
        return;
    }
    alcMakeContextCurrent(context);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
}

IAudio::~IAudio() {
    voices.clear();
    for (auto& [name, sound] : sounds)
        if (sound.buffer) alDeleteBuffers(1, &sound.buffer);
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
}

void IAudio::Update(float seconds) {
    for (auto& voice : voices) voice->Update(seconds);
    std::erase_if(voices, [](const auto& voice) { return !voice->playing && voice.use_count() == 1; });
}

void IAudio::LoadSoundGroup(const std::wstring& file) {
    Xml::Parser document(Resource::ResourceInstance().Read(file));
    std::wstring folder = Locator(file).GetDirectory();
    for (const Xml::Element* group : document.FindElements(L"sounds"))
        for (const Xml::Element& element : *group) {
            auto number = [&](const wchar_t* key) { return element.GetNumber(key, group->GetNumber(key, 1)); };
            sounds[group->Get(L"name") + L"." + element.Get(L"name")] = {
                folder + L"/" + element.Get(L"file"), number(L"volume"), number(L"pitch")};
        }
}

// Reads a sound file that lies in memory.
struct MemoryFile {
    std::string bytes;
    sf_count_t position = 0;

    static sf_count_t Length(void* file) { return sf_count_t(static_cast<MemoryFile*>(file)->bytes.size()); }
    static sf_count_t Tell(void* file) { return static_cast<MemoryFile*>(file)->position; }

    static sf_count_t Seek(sf_count_t offset, int from, void* user) {
        auto* file = static_cast<MemoryFile*>(user);
        sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? file->position : Length(user);
        return file->position = std::clamp<sf_count_t>(base + offset, 0, Length(user));
    }

    static sf_count_t Read(void* to, sf_count_t count, void* user) {
        auto* file = static_cast<MemoryFile*>(user);
        count = std::min(count, Length(user) - file->position);
        std::memcpy(to, file->bytes.data() + file->position, size_t(count));
        file->position += count;
        return count;
    }
};

IAudio::Sound* IAudio::Find(const std::wstring& name) {
    auto found = sounds.find(name);
    if (found == sounds.end()) return nullptr;
    Sound& sound = found->second;
    if (std::exchange(sound.loaded, true)) return &sound;

    if (!Resource::ResourceInstance().Exists(sound.file)) {
        Log(Level::Data, L"sound %s: no file %s", name, sound.file);
        return &sound;
    }
    MemoryFile file{Resource::ResourceInstance().Read(sound.file)};
    SF_VIRTUAL_IO access{MemoryFile::Length, MemoryFile::Seek, MemoryFile::Read, nullptr, MemoryFile::Tell};
    SF_INFO info{};
    SNDFILE* opened = sf_open_virtual(&access, SFM_READ, &info, &file);
    if (!opened || info.channels > 2) {
        Log(Level::Data, L"sound %s: cannot read %s", name, sound.file);
        if (opened) sf_close(opened);
        return &sound;
    }
    sound.length = float(info.frames) / float(info.samplerate) / sound.pitch;
    std::vector<short> samples(context ? size_t(info.frames) * size_t(info.channels) : 0);
    if (context) sf_readf_short(opened, samples.data(), info.frames);
    sf_close(opened);
    if (!context) return &sound;
    alGenBuffers(1, &sound.buffer);
    alBufferData(sound.buffer, info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
        ALsizei(samples.size() * sizeof(short)), info.samplerate);
    return &sound;
}

com_ptr<ISound> IAudio::CreateSound(const std::wstring& name) {
    Sound* sound = Find(name);
    if (!sound) return nullptr;
    float kind =
        name.starts_with(L"Bgm.") ? Setting(L"option", L"bgmVolume", 1.0f) : Setting(L"option", L"effectVolume", 1.0f);
    float volume = sound->volume * kind * Setting(L"option", L"masterVolume", 1.0f);
    voices.push_back(std::make_shared<Voice>(sound->buffer, sound->length, volume));
    if (ALuint source = voices.back()->source) {
        alSourcef(source, AL_PITCH, sound->pitch);
        alSourcef(source, AL_REFERENCE_DISTANCE, nearest);
        alSourcef(source, AL_MAX_DISTANCE, farthest);
        alSourcef(source, AL_ROLLOFF_FACTOR, rolloff);
    }
    return MakeCounted<ISound>(voices.back());
}

com_ptr<ISound> IAudio::CreateSoundAt(const std::wstring& name, Math::Vector3 position) {
    com_ptr<ISound> sound = CreateSound(name);
    if (sound) sound->SetPosition(position);
    return sound;
}

void IAudio::PlayByName(const std::wstring& name) {
    if (com_ptr<ISound> sound = CreateSound(name)) sound->Play();
}

void IAudio::SetListenerPosition(Math::Vector3 at) {
    if (context) alListener3f(AL_POSITION, at.x, at.y, -at.z);
}

void IAudio::SetListenerRange(float minimum, float maximum) {
    nearest = minimum;
    farthest = maximum;
}

void IAudio::SetDopplerFactor(float factor) {
    if (context) alDopplerFactor(factor);
}

void IAudio::SetDistanceFactor(float factor) {
    if (context) alSpeedOfSound(343.3f / std::max(0.001f, factor));
}

void IAudio::SetRolloffFactor(float factor) { rolloff = factor; }

com_ptr<IAudio> CreateAudio() { return MakeCounted<IAudio>(); }

}
