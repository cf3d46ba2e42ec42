#pragma once

#include "displaydata/EventManager.h"
#include "session/Destination.h"

#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The windows of one stage, as its layer sees them.
class IStageGUI {
public:
    // What only the layer can do.
    class IEventListener {
    public:
        virtual void GoTo(const Destination& destination) = 0; // not at once
        virtual void ExitGame() = 0;
        virtual void ListSquareStatus() = 0;

        // After the result: the monsters go, and the events of the campfire play.
        virtual void RaiseLocalEvent() = 0;

    protected:
        ~IEventListener() = default;
    };

    virtual ~IStageGUI() = default;
    virtual void Update(float seconds) = 0;
    virtual void Draw() = 0;

    // From a key; most are dropped while the input is locked.
    virtual void OnInput(const std::wstring& command, bool always) = 0;
    virtual void ProcessCommand(const std::wstring& command) = 0;
    virtual void EventRaised(const MirvoBase::EventManager::EventInfo& event) = 0;

    // No keys of the game count while this is kept, or while a field has the keyboard.
    [[nodiscard]] virtual std::shared_ptr<void> LockInput() = 0;
    virtual bool IsInputLocked() const = 0;
};

}
