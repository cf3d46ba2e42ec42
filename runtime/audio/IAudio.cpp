/*
 * Plays sounds over OpenAL, decoded by libsndfile from files held in memory. LoadSoundGroup only
 * notes names and files; the first CreateSound of a name decodes the whole file into a buffer that
 * later voices share, while CreateStream gives a voice its own decoder, which is read in pieces.
 * IAudio lists each voice beside the ISound that the caller holds, and Update has to run regularly
 * to feed streams, notice ends, drop finished voices and replace a lost card. What belongs to the
 * card is rebuilt from members, so settings are stored as well as sent.
 */
#include "runtime/audio/IAudio.h"

#include "base/xml/Parser.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace Kesk::Audio {

// Reads a sound file that lies in memory.
class Decoder {
public:
    // Null, with a log line, when it can't be read.
    static std::unique_ptr<Decoder> Open(const std::wstring& name, const std::wstring& file) {
        if (!Resource::ResourceInstance().Exists(file)) {
            Log(Level::Data, L"sound %s: no file %s", name, file);
            return nullptr;
        }
        // libsndfile keeps this address for its callbacks, so the decoder has to stay in one place
        // on the heap.
        auto decoder = std::make_unique<Decoder>();
        decoder->bytes = Resource::ResourceInstance().Read(file);
        SF_VIRTUAL_IO access{Length, Seek, Read, nullptr, Tell};
        decoder->opened = sf_open_virtual(&access, SFM_READ, &decoder->info, decoder.get());
        // The length of a file that was cut is given as endless.
        constexpr float Longest = 3600;
        // Decode has formats for one and two channels only. A decoder that is refused here closes
        // its file as the pointer goes.
        if (decoder->opened && decoder->info.channels <= 2 && decoder->GetSeconds() < Longest) return decoder;
        Log(Level::Data, L"sound %s: cannot read %s", name, file);
        return nullptr;
    }

    // The file is closed while bytes still exists, since the members go only after this body.
    ~Decoder() {
        if (opened) sf_close(opened);
    }

    float GetSeconds() const { return float(info.frames) / float(info.samplerate); }
    void Rewind() { sf_seek(opened, 0, SEEK_SET); }

    // The next seconds as a new buffer of the card; 0 at the end.
    ALuint Decode(float seconds) {
        // One frame more makes up for the cut to a whole number. A quarter of a second at 44100 Hz
        // gives 11026 frames, which in stereo are 22052 samples or 44104 bytes.
        auto frames = sf_count_t(seconds * float(info.samplerate)) + 1;
        samples.resize(size_t(frames * info.channels));
        // Near the end fewer frames come back than were asked for, and only those go to the card.
        // The buffer belongs to the caller.
        frames = sf_readf_short(opened, samples.data(), frames);
        if (frames <= 0) return 0;
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
            ALsizei(frames * info.channels * 2), info.samplerate);
        return buffer;
    }

private:
    static sf_count_t Length(void* self) { return sf_count_t(static_cast<Decoder*>(self)->bytes.size()); }
    static sf_count_t Tell(void* self) { return static_cast<Decoder*>(self)->position; }

    static sf_count_t Seek(sf_count_t offset, int from, void* user) {
        auto* self = static_cast<Decoder*>(user);
        sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? self->position : Length(user);
        // The position is kept within the file, so the rest that Read works out is never negative.
        return self->position = std::clamp<sf_count_t>(base + offset, 0, Length(user));
    }

    static sf_count_t Read(void* to, sf_count_t count, void* user) {
        auto* self = static_cast<Decoder*>(user);
        count = std::min(count, Length(user) - self->position);
        std::memcpy(to, self->bytes.data() + self->position, size_t(count));
        self->position += count;
        return count;
    }

    std::string bytes;
    sf_count_t position = 0;
    SNDFILE* opened = nullptr;
    SF_INFO info{};
    std::vector<short> samples;
};

// Without a context connected keeps its 0, so the answer is no, and Update goes on looking for a
// card after a failed attempt.
static bool IsConnected() {
    ALCint connected = 0;
    alcGetIntegerv(alcGetContextsDevice(alcGetCurrentContext()), ALC_CONNECTED, 1, &connected);
    return connected;
}

// A sound on its way through the card, or only its time when there is no card.
class Voice {
public:
    // It plays what the decoder gives bit by bit, or else a buffer.
    Voice(const std::wstring& name, float length, std::unique_ptr<Decoder> stream = {})
        : name(name), length(length), stream(std::move(stream)) {}

    // On the card that is open now.
    void Open(ALuint buffer) {
        // An old source ended with its context, so its number is dropped and not deleted. Where it
        // stays 0, the voice only counts its time.
        source = 0;
        if (buffer || stream) alGenSources(1, &source);
        if (!source) return;
        alSourcei(source, AL_BUFFER, ALint(buffer));
        // Voices are opened again on a new card, so place and loop are put back from the members.
        SetPosition(position);
        SetLoop(loop);
    }

    ~Voice() {
        Stop();
        if (source) alDeleteSources(1, &source);
    }

    void Play() {
        // Playing again starts from the front; for a stream this also clears the pieces that are
        // left in the queue.
        Stop();
        playing = true;
        passed = 0;
        if (!source) return;
        if (!stream) return alSourcePlay(source);
        stream->Rewind();
        Feed();
    }

    void Stop() {
        playing = false;
        // A stopped source counts its whole queue as played, so DropPlayed can then clear all of
        // it. The buffer of a sound without a stream is shared and stays.
        if (source) alSourceStop(source);
        if (source && stream) DropPlayed();
    }

    void SetLoop(bool wanted) {
        loop = wanted;
        // For a stream the card would repeat only the queued pieces; Feed rewinds the decoder
        // instead.
        if (source && !stream) alSourcei(source, AL_LOOPING, loop);
    }

    // Without a place it is heard wherever the listener is.
    void SetPosition(std::optional<Math::Vector3> at) {
        position = at;
        if (!source) return;
        // Relative, with the position left at zero, means right at the listener. The z changes its
        // sign because OpenAL is right-handed, and SetListenerPosition must turn it in the same
        // way.
        alSourcei(source, AL_SOURCE_RELATIVE, !at);
        if (at) alSource3f(source, AL_POSITION, at->x, at->y, -at->z);
    }

    void Update(float seconds) {
        passed += seconds;
        // This comes before the look at the state: a stream whose queue ran dry has stopped, and
        // would pass for ended if Feed didn't start it again.
        if (playing && source && stream) Feed();
        // A lost card stops all sounds.
        playing = playing && (source ? Get(AL_SOURCE_STATE) == AL_PLAYING || !IsConnected() : passed < length || loop);
    }

    bool IsStream() const { return bool(stream); }

    const std::wstring name;
    const float length;
    bool playing = false, loop = false;
    float passed = 0;
    ALuint source = 0;

private:
    int Get(ALenum what) const {
        int value = 0;
        alGetSourcei(source, what, &value);
        return value;
    }

    void DropPlayed() {
        for (int played = Get(AL_BUFFERS_PROCESSED); played > 0; --played) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(source, 1, &buffer);
            alDeleteBuffers(1, &buffer);
        }
    }

    // A piece a frame, until enough lies ready to play through the load of a stage.
    void Feed() {
        // Sixteen pieces of 0.25 seconds reach four seconds ahead. The queue grows as long as the
        // calls come faster than four a second.
        constexpr float Piece = 0.25f;
        constexpr int Ready = 16;
        // Played pieces still count as queued, and a source that is started again would repeat
        // them, so they go first.
        DropPlayed();
        if (Get(AL_BUFFERS_QUEUED) >= Ready) return;
        ALuint buffer = stream->Decode(Piece);
        // A loop goes on from the front of the file. If even that gives nothing, no piece is added
        // and the queue runs out.
        if (!buffer && loop) stream->Rewind(), buffer = stream->Decode(Piece);
        if (!buffer) return;
        alSourceQueueBuffers(source, 1, &buffer);
        if (Get(AL_SOURCE_STATE) != AL_PLAYING) alSourcePlay(source);
    }

    std::unique_ptr<Decoder> stream;
    std::optional<Math::Vector3> position;
};

// A loop has no end of its own, so without the stop Update would keep its voice for good.
ISound::~ISound() {
    if (voice->loop) voice->Stop();
}

void ISound::Play() { voice->Play(); }
void ISound::Stop() { voice->Stop(); }
int ISound::IsPlaying() const { return voice->playing; }
void ISound::SetLoop(bool loop) { voice->SetLoop(loop); }

void ISound::SetPosition(Math::Vector3 at) { voice->SetPosition(at); }

IAudio::IAudio() {
    std::wstring settings = Resource::ResourceInstance().FindPath(L"Sounds/alsoft.conf");
    // A value that is set already is kept. This must come before OpenCard, since OpenAL Soft reads
    // its settings when it starts.
    setenv("ALSOFT_CONF", StringUtil::ToUtf8(settings).c_str(), false);
    OpenCard();
    if (!context) Log(Level::Fallback, L"no sound card: the game is silent");
    // Update looks for another card only if there was one at the start.
    hadCard = context;
}

IAudio::~IAudio() {
    // The voices that are let go here delete their sources while the context is still current.
    voices.clear();
    CloseCard();
}

void IAudio::OpenCard() {
    device = alcOpenDevice(nullptr);
    if (device) context = alcCreateContext(device, nullptr);
    alcMakeContextCurrent(context);
    // Between nearest and farthest the volume falls in a straight line: with 100, 2000 and a
    // rolloff of 1, a sound at 1050 has half of it.
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    // The listener, Doppler factor and speed belong to the context, and a new one begins with
    // defaults.
    SetListenerPosition(listener);
    alDopplerFactor(doppler);
    alSpeedOfSound(soundSpeed);
}

// All buffers and sources end with it.
void IAudio::CloseCard() {
    // The order counts: a context is released before it is destroyed, and the device closes after
    // its context.
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(std::exchange(context, nullptr));
    if (device) alcCloseDevice(std::exchange(device, nullptr));
    // The numbers of the buffers mean nothing to the next card, so Find decodes a sound again when
    // it is next wanted.
    for (auto& [name, sound] : sounds) sound.loaded = false;
}

void IAudio::Update(float seconds) {
    for (auto& voice : voices) voice->Update(seconds);
    // A silent voice that is still held stays in the list, because its ISound may play it again.
    std::erase_if(voices, [](const auto& voice) { return !voice->playing && voice.use_count() == 1; });

    // A sound server that starts anew takes its time.
    constexpr float Pause = 1;
    sinceOpened += seconds;
    if (!hadCard || sinceOpened < Pause || IsConnected()) return;
    // Set back before the attempt, so a failing one is repeated about once a second and not at
    // each call.
    sinceOpened = 0;
    CloseCard();
    OpenCard();
    if (context) Log(Level::Info, L"the sound card was lost, and another one found");
    for (auto& voice : voices) {
        Open(*voice);
        // Other sounds aren't started again: their new source is idle, and the next Update takes
        // them as ended.
        if (voice->playing && voice->loop && !voice->IsStream()) voice->Play(); // streams go on by themselves
    }
}

void IAudio::LoadSoundGroup(const std::wstring& file) {
    Xml::Parser document(Resource::ResourceInstance().Read(file), file);
    std::wstring folder = Locator(file).GetDirectory();
    for (const Xml::Element* group : document.FindElements(L"sounds"))
        for (const Xml::Element& element : *group) {
            auto number = [&](const wchar_t* key) { return element.GetNumber(key, group->GetNumber(key, 1)); };
            // Nothing is read here, so a wrong file name shows only at the first use of the sound.
            sounds[group->Get(L"name") + L"." + element.Get(L"name")] = {
                folder + L"/" + element.Get(L"file"), number(L"volume"), number(L"pitch")};
        }
}

IAudio::Sound* IAudio::Find(const std::wstring& name) {
    auto found = sounds.find(name);
    if (found == sounds.end()) return nullptr;
    Sound& sound = found->second;
    // Marked before the attempt, so a file that can't be read is tried and logged once for each
    // opening of the card. Its length stays 0, and such a sound ends at the next Update.
    if (std::exchange(sound.loaded, true)) return &sound;

    sound.buffer = 0;
    auto decoder = Decoder::Open(name, sound.file);
    // A higher pitch also plays faster: 3 seconds at a pitch of 1.5 last 2.
    if (decoder) sound.length = decoder->GetSeconds() / sound.pitch;
    if (decoder && context) sound.buffer = decoder->Decode(decoder->GetSeconds() + 0.01f);
    return &sound;
}

void IAudio::Open(Voice& voice) {
    // A stream goes round Find, which would decode the whole file. Find gives no null here, since
    // voices are made for known names only and names are never removed.
    const Sound& sound = voice.IsStream() ? sounds[voice.name] : *Find(voice.name);
    voice.Open(voice.IsStream() ? 0 : sound.buffer);
    if (!voice.source) return;
    float kind = Setting(L"option", voice.name.starts_with(L"Bgm.") ? L"bgmVolume" : L"effectVolume", 1.0f);
    // The factors multiply: 0.8 for the sound, 0.5 for its kind and 1 for the master give 0.4.
    // They are read only when a voice is opened, so a change is heard with later sounds.
    alSourcef(voice.source, AL_GAIN, sound.volume * kind * Setting(L"option", L"masterVolume", 1.0f));
    alSourcef(voice.source, AL_PITCH, sound.pitch);
    alSourcef(voice.source, AL_REFERENCE_DISTANCE, nearest);
    alSourcef(voice.source, AL_SOURCE_RADIUS, nearest); // or a step beside the listener is heard with one ear
    alSourcef(voice.source, AL_MAX_DISTANCE, farthest);
    alSourcef(voice.source, AL_ROLLOFF_FACTOR, rolloff);
}

com_ptr<ISound> IAudio::Add(std::shared_ptr<Voice> voice) {
    Open(*voice);
    // This second holder lets a sound play on after the caller has released it.
    voices.push_back(voice);
    return MakeCounted<ISound>(voice);
}

com_ptr<ISound> IAudio::CreateSound(const std::wstring& name) {
    Sound* sound = Find(name);
    return sound ? Add(std::make_shared<Voice>(name, sound->length)) : nullptr;
}

com_ptr<ISound> IAudio::CreateStream(const std::wstring& name) {
    auto sound = sounds.find(name);
    // Without a card there is nothing to feed, so an ordinary voice that counts its time will do.
    if (!context || sound == sounds.end()) return CreateSound(name);
    auto decoder = Decoder::Open(name, sound->second.file);
    if (!decoder) return nullptr;
    float length = decoder->GetSeconds() / sound->second.pitch;
    return Add(std::make_shared<Voice>(name, length, std::move(decoder)));
}

com_ptr<ISound> IAudio::CreateSoundAt(const std::wstring& name, Math::Vector3 position) {
    com_ptr<ISound> sound = CreateSound(name);
    if (sound) sound->SetPosition(position);
    return sound;
}

void IAudio::PlayByName(const std::wstring& name) {
    if (com_ptr<ISound> sound = CreateSound(name)) sound->Play();
}

int IAudio::CountPlaying(const std::wstring& name) const {
    return int(std::ranges::count_if(voices, [&](auto& voice) { return voice->playing && voice->name == name; }));
}

void IAudio::SetListenerPosition(Math::Vector3 at) {
    listener = at;
    alListener3f(AL_POSITION, at.x, at.y, -at.z);
}

// This and the rolloff reach only voices opened afterwards, whereas the Doppler and distance
// factors go to the context at once.
void IAudio::SetListenerRange(float minimum, float maximum) {
    nearest = minimum;
    farthest = maximum;
}

void IAudio::SetDopplerFactor(float factor) { alDopplerFactor(doppler = factor); }

// The factor is the length of a unit in metres: 0.01 gives a speed of 34330 units a second. The
// lower bound keeps a factor of 0 from dividing by zero.
void IAudio::SetDistanceFactor(float factor) { alSpeedOfSound(soundSpeed = 343.3f / std::max(0.001f, factor)); }

void IAudio::SetRolloffFactor(float factor) { rolloff = factor; }

com_ptr<IAudio> CreateAudio() { return MakeCounted<IAudio>(); }

}
