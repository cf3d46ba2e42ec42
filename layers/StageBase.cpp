#include "layers/StageBase.h"

#include "base/Log.h"
#include "net/protocol/ClientHolder.h"

namespace Kesk::Vorxen::Mirvo::Layers {

StageBase::StageBase(const std::wstring& name, IStageListener& listener)
    : name(name), listener(listener), client(Net::ClientHolder::Instance().GetStageClient()),
      statistics(client.GetParser()) {
    client.SetListener(this);
}

StageBase::~StageBase() { client.Close(); }

bool StageBase::Update(Framework::System&, float seconds) {
    if (!wait.Update(seconds)) return false;
    Log(Level::Warning, L"Stage Connect TimeOut");
    Leave(L"GameOver_Connect_Failed");
    return false;
}

void StageBase::StageStart(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"StageBase::StageStart() - 스테이지에 접속합니다.");
    wait.Begin(15);
    client.Connect(address, uint16_t(port), key);
}

void StageBase::StageStarted(const std::wstring& characterName, const StageLocation& stage) {
    Log(Level::Info, L"StageStarted : %d-%d", stage.StageGroupHash, stage.Level);
    Log(Level::Info, L"Local Player Name %s", characterName);
    Leave(L"Stage_NotOpenYet");
}

void StageBase::StageEnd() {
    wait.End();
    client.Close();
}

void StageBase::Leave(const std::wstring& message) {
    StageEnd();
    listener.GameOver(message);
}

}
