#pragma once

#include "session/Destination.h"

#include <string>

namespace Kesk::Vorxen::Mirvo::Layers {

struct StageServer {
    std::string address;
    int port = 0;
    std::string key; // that it expects
};

// Brings the player from one layer to another. Layers don't know each other: they tell the journey where he wants to
// go, and what became of each step. This one does nothing.
class IJourney {
public:
    // What the journey waits for, in this order. No way has all of it.
    enum Step {
        AtRest,
        Leave,   // the stage's server lets the player go
        Store,   // it stores the hero
        Lose,    // the same after a lost connection
        Ask,     // the lobby answers to a wish for a place
        Darken,  // the screen is dark, and layers may change
        Connect, // the stage's server has taken the connection
        Greet,   // and sent its Way
        Enter,   // and its Stage
        Load,    // the stage is loaded
        Arrive,  // the hero has a figure there
    };

    virtual ~IJourney() = default;

    // No layer changes during the call. Ignored while the player is under way.
    virtual void GoTo(const Destination&) {}
    virtual bool IsLeaving() const { return false; }

    // What this step waits for has happened. Ignored at any other step.
    virtual void Reached(Step) {}

    // The lobby's answer to a wish for a place. `forNow`: it is worth another try; true when that has begun.
    virtual void Admitted(const StageServer&) {}
    virtual void AdmittedToPvp(const std::string& /*address*/, int /*port*/, const std::wstring& /*key*/) {}
    virtual bool Refused(const std::wstring& /*text*/, bool /*forNow*/ = false) { return false; }

    // A server moves the player: to another stage, or into a match.
    virtual void MoveTo(const StageServer&) {}

    // What the stage's server decides, and how a stage fails: `message` is the name of the text that tells the player
    // why, or empty; `notice` the server's own words in it.
    virtual void LeaveRefused() {}
    virtual void StageBegun() {}
    virtual void Loading() {} // a player's client is still loading, so the wait is longer
    virtual void StageFailed(const std::wstring& /*message*/, const std::wstring& /*notice*/ = {}) {}

    // A connection has ended, and not because the player wished it.
    virtual void StageLost(const std::wstring& /*message*/) {}
    virtual void PvpLost() {}
    virtual void LobbyLost(const std::wstring& /*text*/) {}

    // One frame now, in the middle of loading.
    virtual void RenderLoadingFrame() {}

    // What another layer has for the stage.
    virtual void ShowStageNotice(const std::wstring& /*text*/) {}
    virtual void CallBackAllPlayer() {}
};

}
