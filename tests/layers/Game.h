#pragma once

#include "platform/window/Window.h"
#include "practice/server/PracticeServer.h"
#include "runtime/System.h"
#include "runtime/audio/IAudio.h"
#include "runtime/input/IInputSystem.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"
#include "session/Session.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

// The practice server and the services that a layer needs, in a folder of its own above the shipped data.
class Game {
public:
    // Lets the network work until the condition holds, or until nothing can come any more.
    bool Comes(const std::function<bool()>& done) {
        for (int polls = 0; polls < 2000 && !done(); ++polls) server.Poll(0.0005f);
        return done();
    }

    // Until all that is on its way has come.
    void Settle() {
        for (int polls = 0; polls < 100; ++polls) server.Poll(0.0001f);
    }

    // No message of this type arrives any more, neither there nor here.
    template <class Message> void Lose() {
        server.spoil = [](std::span<std::byte> data) {
            if (Kesk::Net::Frame{data}.GetTypeId() == Kesk::Net::TypeId<Message>) data[4] = data[5] = std::byte(0xFF);
            return false;
        };
    }

private:
    TemporaryFolder folder;
    const bool data = [] {
        static bool found = (Resource::ResourceInstance().AddSearchPath((SourceFolder() / "data").wstring()), true);
        return found;
    }();
    Platform::Window window{L"", 64, 48};
    com_ptr<Input::IInputSystem> input = Input::CreateInputSystem(window);
    com_ptr<Audio::IAudio> audio = Audio::CreateAudio();

public:
    Vorxen::Practice::PracticeServer server;
    Vorxen::Session session;
    Vorxen::Framework::System system{.input = input.Get(), .audio = audio.Get(), .session = &session};
};

// What a player would read; a key without a text stays between its dollar signs.
inline std::wstring Read(const std::wstring& text) {
    std::wstring read = Locale::LocaleInstance().Translate(text);
    EXPECT_EQ(read.find(L'$'), read.npos) << StringUtil::ToUtf8(read);
    return read;
}

}
