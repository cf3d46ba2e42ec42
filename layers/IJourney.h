#pragma once

#include "session/Destination.h"

#include <string>

namespace Kesk::Vorxen::Mirvo::Layers {

struct StageServer {
    std::string address;
    int port = 0;
    std::string key; // that it expects
};

// Brings the player from one layer to another, none of which knows the others. They say where he wants to go, and what
// has become of each step. Without a journey nothing happens.
class IJourney {
public:
    // In their order; each may be left out.
    enum Step {
        AtRest,
        Leave,  // the stage's server lets him go
        Store,  // and stores the hero
        Lose,   // or is gone
        Ask,    // for a place elsewhere
        Darken, // the screen
        Connect,
        Greet,
        Enter,
        Load,
        Arrive,
    };

    virtual ~IJourney() = default;

    // Nothing goes at once, and nothing while he is under way.
    virtual void GoTo(const Destination&) {}
    virtual bool IsLeaving() const { return false; }

    // What the step waited for has come. It means nothing at any other step.
    virtual void Reached(Step) {}

    // To a wish for a place, the lobby's answer. A refusal for now is worth another try.
    virtual void Admitted(const StageServer&) {}
    virtual void AdmittedToPvp(const std::string& /*address*/, int /*port*/, const std::wstring& /*key*/) {}
    virtual void Refused(const std::wstring& /*text*/, bool /*forNow*/ = false) {}

    // A server moves him: on from its stage, or into the match.
    virtual void MoveTo(const StageServer&) {}

    // The stage's server keeps him, or has begun a stage; the stage can't go on, and he reads why. The reasons are
    // messages by their name, or nothing. The notice is a text of the server's for the message.
    virtual void LeaveRefused() {}
    virtual void StageBegun() {}
    virtual void Loading() {} // he isn't there yet, but the server knows of it
    virtual void StageFailed(const std::wstring& /*message*/, const std::wstring& /*notice*/ = {}) {}

    // The connections have ended without his wish.
    virtual void StageLost(const std::wstring& /*message*/) {}
    virtual void PvpLost() {}
    virtual void LobbyLost(const std::wstring& /*text*/) {}

    // One frame now, in the middle of loading.
    virtual void RenderLoadingFrame() {}

    // What one layer has for another.
    virtual void ShowStageNotice(const std::wstring& /*text*/) {}
    virtual void CallBackAllPlayer() {}
};

}
