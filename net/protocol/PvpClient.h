#pragma once

#include "net/protocol/Bindings.h"
#include "net/protocol/PlayerRecords.h"
#include "net/protocol/ServerClient.h"

namespace Kesk::Vorxen::Net {

// The connection to the server where PvP rooms are arranged.
class PvpClient : public ServerClient {
public:
    class IEventListener {
    public:
        // True once the server has accepted the key.
        virtual void Connected(bool ok) = 0;
        virtual void Closed() = 0;
        virtual void AuthFailed(uint32_t result) = 0;

    protected:
        ~IEventListener() = default;
    };

    PvpClient();

    void SetListener(IEventListener* newListener) { listener = newListener; }

    // The player's character as the server knows it; null until the player is accepted.
    const TeamMember* GetUserInfo() const { return userInfo.CharacterName.empty() ? nullptr : &userInfo; }

    // False when there is a connection already, which stays.
    bool Connect(const std::string& address, int port, const std::wstring& key);

    // The listener isn't called.
    void Close();

private:
    void Connected(bool ok) override;
    void Closed() override;

    IEventListener* listener = nullptr;
    std::wstring secuKey;
    TeamMember userInfo;
    Kesk::Net::Bindings bindings{parser};
};

}
