#pragma once

#include "runtime/System.h"
#include "session/Destination.h"

#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The screens between the start of the program and the first stage, as the lobby layer drives them. Texts may hold
// keys.
class ILobbyGUI {
public:
    enum class PageType { StartLogo, SelectServer = 2, SelectCharacter, CreateCharacter, SelectSquare };

    // After the last two the program ends; a new version of the client is needed, or it just can't go on.
    enum class MsgType { Notice = 0, Error = 3, ClientVersionMismatch, Fatal };

    // What the player asks for.
    class IEventListener {
    public:
        // To the server of a row of the server table, or to the one in the settings.
        virtual void Auth(uint8_t serverCode, const std::wstring& account, const std::string& password) = 0;
        virtual void Auth(const std::wstring& account, const std::string& password) = 0;
        virtual void Terminate() = 0;
        virtual bool IsConnected() const = 0;

        virtual void CreateCharacter(const std::wstring& name, int32_t classType) = 0;
        virtual void DeleteCharacter(const std::wstring& name) = 0;
        virtual void SelectCharacter(const std::wstring& name) = 0;

        // Gives the selected character up.
        virtual void QuitSelectStage() = 0;

        virtual void GoTo(const Destination& destination) = 0;

    protected:
        ~IEventListener() = default;
    };

    virtual ~ILobbyGUI() = default;

    virtual void ShowMessageBox(const std::wstring& text, MsgType type) = 0;

    // One at a time, without a button; it hides itself when the time is over.
    virtual void ShowTimerMessageBox(const std::wstring& text, float seconds) = 0;
    virtual void HideTimerMessageBox() = 0;
    virtual void HideEveryMessageBox() = 0;

    // Comes back with the last page, which may have changed while it was hidden.
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual void Update(float seconds) = 0;
    virtual void ChangePage(PageType page) = 0;

    // What the session knows of the account has changed.
    virtual void Refresh() = 0;
};

std::unique_ptr<ILobbyGUI> CreateLobbyGUI(Framework::System& system, ILobbyGUI::IEventListener& listener);

}
