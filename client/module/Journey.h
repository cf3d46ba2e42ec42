#pragma once

#include "base/Wait.h"
#include "layers/IJourney.h"
#include "runtime/System.h"

#include <chrono>
#include <functional>
#include <optional>

namespace Kesk::Vorxen::Mirvo {

// The player's way between lobby, squares, islands and PvP lobby. Journey::GoOn is the list of its steps, each with the
// time that it may take. Wherever one fails, the player keeps his place while that stands, or is brought back to the
// square that he left for a refused wish, to the PvP lobby or the lobby; in any case he reads why.
class Journey : public Layers::IJourney {
public:
    // The layers must exist when somebody sets out.
    Journey(const Framework::System& system, std::function<void()> renderFrame);

    // False between two screens: what is pressed then is meant for neither, and nothing moves.
    bool Update(float seconds);

    void GoTo(const Destination& destination) override;
    bool IsLeaving() const override;
    void Reached(Step reached) override;
    void Admitted(const Layers::StageServer& server) override;
    void AdmittedToPvp(const std::string& address, int port, const std::wstring& key) override;
    bool Refused(const std::wstring& text, bool forNow) override;
    void MoveTo(const Layers::StageServer& server) override;
    void LeaveRefused() override;
    void StageBegun() override;
    void Loading() override;
    void StageFailed(const std::wstring& message, const std::wstring& notice) override;
    void StageLost(const std::wstring& message) override;
    void PvpLost() override;
    void LobbyLost(const std::wstring& text) override;
    void RenderLoadingFrame() override { renderFrame(); }
    void ShowStageNotice(const std::wstring& text) override;
    void CallBackAllPlayer() override;

private:
    using Clock = std::chrono::steady_clock;
    enum Place { Nowhere, InLobby, InStage, InPvpLobby };

    void SetOut(const Destination& destination, std::optional<Layers::StageServer> server = {});
    void GoOn();
    void Await(Step next, float seconds = 0, const std::wstring& late = {});
    void ChangeLayers();
    void End();

    void Fail(std::wstring text);
    void Return(const std::wstring& text);
    void ShowWaiting(const std::wstring& text, float seconds = 0);

    const Framework::System& system;
    const std::function<void()> renderFrame;

    Place place = InLobby;
    Step step = AtRest;
    Destination destination;                   // while the player is on his way
    std::optional<Layers::StageServer> server; // that expects the player, once known
    int attempts = 0;
    std::wstring square;        // where the player is, or was when he set out
    std::wstring news, notice;  // `news` is shown on arrival; `notice`, a server's words in it, isn't translated
    Clock::time_point admitted; // when the screen began to darken

    Wait wait;
    std::wstring lateText; // for the player, if the wait runs out
    int box = 0;
    bool fading = false;
};

}
