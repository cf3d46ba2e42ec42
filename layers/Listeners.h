#pragma once

#include "net/protocol/PvpRecords.h"
#include "net/protocol/StageRecords.h"

#include <string>
#include <vector>

// What the layers ask of the game module, which connects them: none of them knows another.
namespace Kesk::Vorxen::Mirvo::Layers {

class ILobbyListener {
public:
    virtual ~ILobbyListener() = default;

    // On to a stage: its server, and the key that it expects.
    virtual void GameStart(const std::string& address, int port, const std::string& key) = 0;

    // Back to the lobby, from wherever the player is.
    virtual void CloseGame() = 0;

    virtual void ShowStageNotice(const std::wstring& text) = 0;
    virtual void SetPvpChannelList(const std::vector<PvpChannelInfo>& channels) = 0;
    virtual void ConnectPvpServer(const std::string& address, int port, const std::wstring& key) = 0;
};

class IPvpListener {
public:
    virtual ~IPvpListener() = default;

    virtual void GameStart(const std::string& address, int port, const std::string& key) = 0;
    virtual void EnterPvPLobby() = 0;

    // The reason is a message's key without its family, or nothing.
    virtual void ReturnToLobby(const std::wstring& reason) = 0;

    // The channel that was joined last.
    virtual std::wstring GetChannelName() const = 0;
    virtual void JoinChannel(const std::wstring& name) = 0;
    virtual void RequestChannelList() = 0;
    virtual void RequestSquareList() = 0;
    virtual void JoinSquare(const std::wstring& name) = 0;
    virtual void CallBackAllPlayer() = 0;
};

class IStageListener {
public:
    virtual ~IStageListener() = default;

    // Back to where the player came from: the PvP lobby while its connection stands, else the lobby.
    virtual void GameOver(const std::wstring& message) = 0;

    // One frame now, in the middle of loading.
    virtual void RenderLoadingFrame() = 0;

    virtual void QuickJoinStage(const StageLocation& stage) = 0;
    virtual void CreateStage(const StageLocation& stage, const std::wstring& password) = 0;
    virtual void JoinStage(const std::wstring& name) = 0;
    virtual void JoinSquare(const std::wstring& name) = 0;
    virtual void MoveStage(const std::string& address, int port, const std::string& key) = 0;
    virtual void NextStage() = 0;
    virtual void Whisper(const std::wstring& name, const std::wstring& text) = 0;
    virtual void UpdateCharacter() = 0;
    virtual void ListSquareStatus() = 0;
    virtual void CharacterSlotsChanged(int count) = 0;
    virtual void CharacterLicenseAcquired() = 0;
    virtual void GoToPvpLobby() = 0;
    virtual void ListPvpChannels() = 0;
    virtual void JoinPvPChannel(const std::wstring& name) = 0;
};

}
