#pragma once

#include "Framework/ILayer.h"
#include "layers/Listeners.h"
#include "layers/Statistics.h"
#include "layers/Wait.h"
#include "net/protocol/StageClient.h"

namespace Kesk::Vorxen::Mirvo::Layers {

// The stage being played. Its world is still to come: the player reaches the stage's server and is taken back with a
// message.
class StageBase : public Framework::ILayer, Net::StageClient::IEventListener {
public:
    StageBase(const std::wstring& name, IStageListener& listener);
    ~StageBase() override;

    const std::wstring& GetName() const override { return name; }
    bool Update(Framework::System& system, float seconds) override;

    void StageStart(const std::string& address, int port, const std::string& key);
    void StageEnd();

    // Without a world there is nothing to do.
    void ShowNotice(const std::wstring&) {}
    void CallBackAllPlayer() {}

private:
    void Connected() override {}
    void WayReceived() override {}
    void Disconnected() override { Leave(L"GameOver_ConnectServer_Failed"); }
    void StageStarted(const std::wstring& characterName, const StageLocation& stage) override;
    void QuickSlotListed(const std::vector<QuickSlot>&) override {}
    void SkillListed(const std::vector<Skill>&) override {}
    void ItemListed(const std::vector<ItemSlot>&) override {}

    void Leave(const std::wstring& message);

    const std::wstring name;
    IStageListener& listener;
    Net::StageClient& client;
    Statistics statistics;
    Wait wait; // for the server's answer
};

}
