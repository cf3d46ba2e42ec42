#pragma once

#include "base/com_ptr.h"
#include "publisher/GRClientSession.h"

namespace Kesk::Vorxen::GarnoManager {

// A talk with one or a few friends. The manager and the chat window share it. Idle, since the game doesn't log in.
class ChatSession : public ReferenceCounted {
public:
    class IWindow : public virtual IReferenceCounted {
    public:
        virtual void Notify(uint32_t value) = 0;
        virtual void AddMessage(const std::wstring& sender, const std::wstring& text) = 0;
        virtual void SetTitle(const std::wstring& title) = 0;
    };

    ChatSession(GRClientSession& session, const Record& event);
    ~ChatSession() override;

    void SetWindow(com_ptr<IWindow> shown) { window = std::move(shown); }
    bool HasWindow() const { return bool(window); }

    bool SendChatMessage(const std::wstring& sender, const std::wstring& text);
    bool SendChatMessage(const std::wstring& text) { return SendChatMessage(myName, text); }

    const std::wstring& GetTitle() const { return title; }
    const std::wstring& GetMyName() const { return myName; }
    uint32_t GetSerial() const { return serial; }

    // Asks the service who takes part.
    void Refresh();
    void Notify(uint32_t value);
    void OnMessage(const std::wstring& sender, const std::wstring& text);

private:
    std::wstring FindMyName(const Record& info);
    std::wstring MakeTitle(const Record& info);

    // "Ana@Mirvo": the name with the game in which the session's users play.
    std::wstring AddGame(const std::wstring& name, const Record& info);

    GRClientSession& session;
    uint32_t serial;
    std::wstring title, myName;
    com_ptr<IWindow> window;
};

class ChatSessionManager {
public:
    class IListener {
    public:
        virtual ~IListener() = default;

        // The listener shows a window for the session and hands it over with SetWindow.
        virtual void OnSessionOpened(com_ptr<ChatSession> /*session*/) {}
    };

    explicit ChatSessionManager(GRClientSession& session);

    void OnSessionCreated(const Record& event);
    bool CloseSession(uint32_t serial);
    void CloseAllSessions() { sessions.clear(); }
    void NotifySession(uint32_t serial, uint32_t value);
    void ShowSessionMessage(uint32_t serial, const std::wstring& sender, const std::wstring& text);

    static inline IListener nobody;
    IListener* listener = &nobody;
    EventHandlers handlers;

private:
    // The session, with a window if the listener gives one; null for an unknown serial.
    ChatSession* FindShown(uint32_t serial);
    void TakeMessage(const Record& event);

    GRClientSession& session;
    std::map<uint32_t, com_ptr<ChatSession>> sessions;
};

}
