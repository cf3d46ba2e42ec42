/*
 * Plays sounds through OpenAL and judges them by the samples that reach heard.wav, by the
 * properties of the OpenAL sources, by IsPlaying or by the log. Start comes first in each test,
 * since it sets the environment and only then creates the audio object. Wait lets real time and
 * the engine's time pass together; Comes polls on top of it, and IsHeard and FallsSilent use that
 * to watch the end of the file through Hear. With the card "none" there is no file to listen to,
 * so those tests rely on IsPlaying or the log.
 */
#include "base/StringUtil.h"
#include "runtime/audio/IAudio.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <AL/al.h>
#include <gtest/gtest.h>
#include <sndfile.hh>

#include <cmath>
#include <cstdlib>
#include <thread>

namespace Kesk::Audio {

// The game's sounds on a card that writes down what is heard, or on none. A process can choose only once; ctest gives
// each test its own.
class AudioTest : public testing::Test {
protected:
    void Start(const char* card) {
        Tests::WriteFile("openal.conf", "[wave]\nfile = heard.wav\n");
        // OpenAL Soft reads these variables when it starts, so they must be set before
        // CreateAudio.
        setenv("ALSOFT_CONF", "openal.conf", 1);
        setenv("ALSOFT_DRIVERS", card, 1);
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
        audio = CreateAudio();
        for (const Locator& group : Resource::ResourceInstance()
                                        .OpenReader(L"Sounds/SoundGroups.xml")
                                        ->Read<std::vector<Locator>>(L"SoundGroups"))
            audio->LoadSoundGroup(group.ToWString());
    }

    void Wait(float seconds) {
        // Each step sleeps 20 ms and tells the engine of the same 0.02 seconds, so Wait(0.5f)
        // makes about 25 updates.
        for (; seconds > 0; seconds -= 0.02f) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            audio->Update(0.02f);
        }
    }

    // The highest peak in the last seconds until now, in all channels or in one.
    float Hear(double seconds, std::optional<size_t> channel = {}) {
        SndfileHandle file("heard.wav");
        // At 44100 Hz in stereo, 0.2 seconds are 8820 frames or 17640 samples. The vector starts
        // as zeros, so what cannot be read counts as silence.
        std::vector<float> samples(size_t(seconds * file.samplerate()) * size_t(file.channels()));
        // Seeking counts in frames, the read below in samples of all channels.
        file.seek(-sf_count_t(seconds * file.samplerate()), SEEK_END);
        file.read(samples.data(), sf_count_t(samples.size()));
        float peak = 0;
        // The samples of the channels alternate, so a single channel starts at its own index and
        // steps over the others.
        for (size_t i = channel.value_or(0); i < samples.size(); i += channel ? size_t(file.channels()) : 1)
            peak = std::max(peak, std::abs(samples[i]));
        return peak;
    }

    // Gives the card as long as it needs: its time is the real one, of which a busy machine has little.
    bool Comes(const std::function<bool()>& done) {
        // Up to 500 rounds of 20 ms make about 10 seconds or more; the first round asks without
        // waiting.
        for (int tries = 0; tries < 500; ++tries, Wait(0.02f))
            if (done()) return true;
        return false;
    }

    bool IsHeard() {
        return Comes([&] { return Hear(0.2) > 0.01f; });
    }

    bool FallsSilent() {
        // Needs exact zeros, so it cannot come true until the last audible sample is 0.2 seconds
        // back in the file.
        return Comes([&] { return Hear(0.2) == 0; });
    }

    // What the card plays a new sound with.
    static ALuint FindLatest() {
        ALuint latest = 0;
        // Takes the highest living name below 99 for the newest, which holds while new sources get
        // higher names than the living ones. 0 means there is none.
        for (ALuint source = 1; source < 99; ++source)
            if (alIsSource(source)) latest = source;
        return latest;
    }

    // Declared before audio and so destroyed after it: the reference to the audio object is
    // dropped while the folder is still there.
    Tests::TemporaryFolder folder;
    com_ptr<IAudio> audio;
};

class AnyCardTest : public AudioTest, public testing::WithParamInterface<const char*> {};

INSTANTIATE_TEST_SUITE_P(, AnyCardTest, testing::Values("wave", "none"));

TEST_P(AnyCardTest, OneShotsEndAndLoopsGoOn) {
    Start(GetParam());
    com_ptr<ISound> click = audio->CreateSound(L"UISound.Button_Click"), steps = audio->CreateSound(L"Step.Run");
    EXPECT_EQ(click->IsPlaying(), 0);
    steps->SetLoop(true);
    click->Play();
    steps->Play();
    audio->Update(0.02f);
    EXPECT_EQ(click->IsPlaying(), 1);
    Wait(0.9f);
    EXPECT_TRUE(Comes([&] { return !click->IsPlaying(); }));
    EXPECT_EQ(steps->IsPlaying(), 1);
    steps->Stop();
    EXPECT_EQ(steps->IsPlaying(), 0);
}

TEST_F(AudioTest, ACutFileIsSilent) {
    Start("wave");
    std::string whole = Resource::ResourceInstance().Read(L"Sounds/quay.ogg");
    Tests::WriteFile("Cut/cut.ogg", whole.substr(0, whole.size() - 1));
    Tests::WriteFile("Cut/Group.xml", "<sounds name='Cut'><sound name='One' file='cut.ogg'/></sounds>");
    audio->LoadSoundGroup(L"Cut/Group.xml");
    // Counts only from here on, so the one line expected below comes from CreateSound and not from
    // loading the group.
    Tests::LogLines log;
    audio->CreateSound(L"Cut.One");
    EXPECT_EQ(log.Count(L"cannot read Cut/cut.ogg"), 1);
}

TEST_F(AudioTest, MusicBeginsAnewAtItsEnd) {
    Start("wave");
    std::filesystem::create_directory("Short");
    const std::vector<float> tone(4410, 0.5f);
    // 4410 samples at 44100 Hz last 0.1 seconds, so the 0.8 seconds below take about eight rounds.
    // The handle is a temporary, which closes the file before the group is loaded.
    SndfileHandle("Short/tone.wav", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 1, 44100).write(tone.data(), 4410);
    Tests::WriteFile("Short/Group.xml", "<sounds name='Short'><sound name='Tone' file='tone.wav'/></sounds>");
    audio->LoadSoundGroup(L"Short/Group.xml");
    com_ptr<ISound> music = audio->CreateStream(L"Short.Tone");
    music->SetLoop(true);
    music->Play();
    Wait(0.8f);
    EXPECT_TRUE(music->IsPlaying());
    EXPECT_TRUE(IsHeard());
    music->SetLoop(false);
    EXPECT_TRUE(Comes([&] { return !music->IsPlaying(); }));
}

TEST_F(AudioTest, TheLastHolderEndsALoop) {
    Start("wave");
    com_ptr<ISound> music = audio->CreateSound(L"Bgm.Quay"), held = music;
    music->SetLoop(true);
    music->Play();
    // The loop goes on, because held still refers to the sound.
    music.Reset();
    Wait(0.5f);
    EXPECT_TRUE(IsHeard());
    held.Reset();
    EXPECT_TRUE(FallsSilent());
}

TEST_F(AudioTest, AnotherCardTakesOverWhenOneIsLost) {
    std::filesystem::create_symlink("/dev/full", "heard.wav"); // a write that fails is a lost card
    Start("wave");
    com_ptr<ISound> music = audio->CreateStream(L"Bgm.Quay"), steps = audio->CreateSound(L"Step.Run");
    for (const auto& sound : {music, steps}) {
        sound->SetLoop(true);
        sound->Play();
    }
    Wait(0.5f);
    // Removes the link and not the device behind it, so the next card to open heard.wav can create
    // a real file.
    std::filesystem::remove("heard.wav");
    Wait(1.5f);
    EXPECT_TRUE(music->IsPlaying());
    EXPECT_TRUE(IsHeard());
    music->Stop();
    // Longer than the 0.2 seconds IsHeard looks back, so the music can no longer be what is heard.
    Wait(0.5f);
    EXPECT_TRUE(IsHeard()) << "the steps, too";
    steps->Stop();
    EXPECT_TRUE(FallsSilent());
}

TEST_F(AudioTest, SoundsThatHaveEndedMakeRoomForOthers) {
    Start("wave");
    constexpr auto Click = L"UISound.Button_Click";
    for (int click = 0; click < 400; ++click) audio->PlayByName(Click); // more than a card plays at once
    // At most 200 rounds of 0.1 seconds. The file must be silent too, or the last clicks would
    // pass for the steps below.
    for (int tries = 0; tries < 200 && (audio->CountPlaying(Click) || Hear(0.2) > 0); ++tries) Wait(0.1f);
    com_ptr<ISound> steps = audio->CreateSound(L"Step.Run");
    steps->SetLoop(true);
    steps->Play();
    EXPECT_TRUE(IsHeard());
}

TEST_F(AudioTest, IsAsLoudAsItsGroupItselfAndThePlayerSay) {
    Start("wave");
    std::filesystem::copy_file(Tests::SourceFolder() / "data/Sounds/quay.ogg", "quay.ogg");
    Tests::WriteFile("Group.xml", "<x><sounds name='Bgm' volume='0.5' pitch='2'><sound name='One' file='quay.ogg'/>"
                                  "<sound name='Two' file='quay.ogg' volume='0.25' pitch='1'/></sounds>"
                                  "<sounds name='Effect'><sound name='One' file='quay.ogg'/></sounds></x>");
    audio->LoadSoundGroup(L"Group.xml");
    Config::Store& config = Config::ConfigInstance();
    for (auto [key, volume] : {std::pair(L"bgmVolume", L"0.5"), {L"effectVolume", L"0.25"}, {L"masterVolume", L"0.5"}})
        config.Set(L"option", key, volume);
    // A sound's own volume replaces that of its group, then the two settings multiply: Bgm.One has
    // 0.5 times 0.5 times 0.5, or 0.125, Bgm.Two 0.25 times 0.5 times 0.5, or 0.0625, and
    // Effect.One 1 times 0.25 times 0.5, or 0.125. Pitch is replaced likewise. All are powers of
    // two, so the floats compare exactly.
    for (auto [name, volume, pitch] :
        {std::tuple(L"Bgm.One", 0.125f, 2.f), {L"Bgm.Two", 0.0625f, 1.f}, {L"Effect.One", 0.125f, 1.f}})
        for (bool isStream : {false, true}) {
            com_ptr<ISound> sound = isStream ? audio->CreateStream(name) : audio->CreateSound(name);
            const ALuint latest = FindLatest();
            ALfloat gain = 0, speed = 0;
            alGetSourcef(latest, AL_GAIN, &gain);
            alGetSourcef(latest, AL_PITCH, &speed);
            EXPECT_EQ(std::pair(gain, speed), std::pair(volume, pitch)) << StringUtil::ToUtf8(name) << isStream;
        }

    ALint isEverywhere = 0;
    for (bool hasPlace : {false, true}) {
        com_ptr<ISound> sound = hasPlace ? audio->CreateSoundAt(L"Bgm.One", {}) : audio->CreateSound(L"Bgm.One");
        alGetSourcei(FindLatest(), AL_SOURCE_RELATIVE, &isEverywhere);
        // A sound without a place is relative to the listener, so it stays with him wherever he
        // goes.
        EXPECT_EQ(isEverywhere, !hasPlace);
    }
    // The store is shared by the whole process, so the volumes go back to 1.
    for (const wchar_t* key : {L"bgmVolume", L"effectVolume", L"masterVolume"}) config.Set(L"option", key, L"1");
}

TEST_F(AudioTest, WhatIsFarAwayIsNotHeard) {
    Start("wave");
    audio->SetListenerRange(300, 1500);
    // The holder is gone at the end of the statement, but a sound that does not loop plays on, as
    // the second explosion shows.
    audio->CreateSoundAt(L"Effect.explosion", {0, 0, 1600})->Play();
    Wait(0.4f);
    EXPECT_EQ(Hear(0.3), 0);
    audio->CreateSoundAt(L"Effect.explosion", {0, 0, 900})->Play();
    // Silence has to come before the third explosion, or the second could be taken for it.
    EXPECT_TRUE(IsHeard() && FallsSilent());
    audio->SetListenerPosition({0, 0, 1600});
    audio->CreateSoundAt(L"Effect.explosion", {0, 0, 1600})->Play();
    EXPECT_TRUE(IsHeard());
}

TEST_F(AudioTest, OnlyWhatIsWellAsideLeansToOneEar) {
    Start("wave");
    audio->SetListenerRange(300, 1500);
    auto rightByLeft = [&](float x) {
        com_ptr<ISound> steps = audio->CreateSoundAt(L"Step.Run", {x, 0, 0});
        steps->SetLoop(true);
        steps->Play();
        // Only the later half of the 0.8 seconds is measured, and steps is released on return, so
        // one call does not hear the sound of the one before.
        Wait(0.8f);
        return Hear(0.4, 1) / Hear(0.4, 0);
    };
    EXPECT_NEAR(rightByLeft(-3), 1, 0.1f) << "the hero's own steps lag a frame behind him";
    EXPECT_GT(rightByLeft(400), 2);
}

TEST_F(AudioTest, EveryNamedSoundIsThere) {
    Start("none");
    Tests::LogLines log;
    std::string missing;
    auto check = [&](const std::string& name, const std::string& user) {
        // A name found in a call arrives as Step", L"Run and becomes Step.Run.
        std::wstring joined = StringUtil::Replace(StringUtil::FromUtf8(name), L"\", L\"", L".");
        if (!audio->CreateSound(joined)) missing += name + " in " + user + "\n";
    };
    auto search = [](const std::string& before, const std::string& name, const std::string& after) {
        std::map<std::string, std::string> names;
        // Cuts off before and after by their own length, so each must match just as many
        // characters as it has: the dot in Play.L" stands for the one bracket.
        for (const auto& [match, file] : Tests::FindInSources(before + name + after))
            names[match.substr(before.size(), match.size() - before.size() - after.size())] = file;
        return names;
    };

    for (const auto& [name, file] : search("\"", R"((UISound|Quest|Ambience|Bgm|Step|Temp|Effect)\.\w+)", "\""))
        check(name, file);
    for (const auto& [name, file] : search("Play.L\"", R"(\w+", L"\w+)", "\"")) check(name, file);
    auto phrases = search("ChatSound=\"", R"(\w+)", "\""), equipment = search("WString=\"", R"(Equip\w+)", "\"");
    // Groups and phrases stand apart in the sources, so every pair of them must exist as a sound.
    for (const auto& [group, file] : search("VoiceChatSoundGroupName=\"", R"([\w.]+)", "\""))
        for (const auto& [phrase, user] : phrases) check(group + "." + phrase, file);
    for (const char* group : {"UISound.", "Equip."})
        for (const auto& [part, file] : equipment) check(group + part, file);

    EXPECT_TRUE(missing.empty()) << missing;
    // A search that finds nothing would leave its loops nothing to check, and the test would pass
    // for no reason.
    EXPECT_FALSE(phrases.empty() || equipment.empty());
    EXPECT_EQ(log.Count(L"sound "), 0) << "files are missing or cannot be read";
}

}
