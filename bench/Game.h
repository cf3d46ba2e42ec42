#pragma once

#include "Framework/Application.h"
#include "client/module/MirvoModule.h"
#include "practice/server/PracticeServer.h"

#include <filesystem>

namespace Kesk::Bench {

// In a process of its own, which has nothing loaded yet. Gives the seconds that it takes.
double RunApart(const std::function<void()>& work);

// The whole client, started up to the page with the servers, without movies and logos. It runs until the process ends.
struct Client {
    Client();

    Vorxen::Mirvo::MirvoModule* const module;
    Vorxen::Framework::Application* application;
};

// What client and server leave behind lands here.
struct RunFolder {
    RunFolder();
    ~RunFolder() { std::filesystem::remove_all(path); }

    const std::filesystem::path path;
};

// A client with the practice server in its process.
struct Game : Client {
    explicit Game(const Client& client = {}) : Client(client) {
        server.characters.GetAccount(Vorxen::Practice::VeteranAccount);
    }

    // Takes the first veteran there, and plays until the loading page has gone.
    Vorxen::Practice::Player& Travel(std::shared_ptr<Vorxen::Practice::Stage> stage);

    Vorxen::Practice::PracticeServer& server = *new Vorxen::Practice::PracticeServer;
};

}
