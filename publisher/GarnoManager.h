#pragma once

#include "publisher/GarnoClient.h"

namespace Kesk::Vorxen::GarnoManager {

// The client's one way to the publisher's service. In play its log-in stays off, so only the server's code and the
// removal of deleted characters do something.
class GarnoManager {
public:
    enum { InvalidPassport = 20015, ModuleNotInitialized = 30002 };

    static GarnoManager& Instance();

    explicit GarnoManager(std::unique_ptr<GrcoGame::IService> service = GrcoGame::CreateService());

    // Gives the service's log-in code: 0, or a failure that GetLoginFailure names.
    int AttachAuth();

    void SetSelectServerCode(uint8_t code);

    void OnWindowMessage(uint32_t message, uint64_t wParam, int64_t lParam);

    uint32_t LogoutVirtual();
    bool RemoveMyVirtualUser(uint32_t number) { return client.RemoveMyVirtualUser(number); }
    uint32_t ChangeMyLevel(uint32_t classType, uint32_t level, uint32_t pvpLevel, uint8_t flags);
    bool SendCustomNotify(int type, const std::wstring& text);
    int GetUserAge() const { return int(client.session.user["age"].number); }

    bool isInitialized = false, isAttached = false, isLoginOff = true;
    std::wstring authText;

private:
    bool IsReady() const { return isAttached && client.isLoggedIn; }

    std::unique_ptr<GrcoGame::IService> service;

public:
    GarnoClient client;
};

// The text, with its key, for a log-in code other than 0.
std::wstring GetLoginFailure(int code);

}
