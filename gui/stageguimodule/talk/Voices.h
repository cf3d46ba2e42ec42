#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::MirvoBase::Info {
struct ServerEventCommand;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;

// What is said in a stage becomes lines, balloons, emotes and sounds.
class Voices : public Feature {
public:
    explicit Voices(StageGUIBase& gui);
    ~Voices() override;
    void Update(float seconds) override;

private:
    void Chat(uint32_t serial, int type, const std::wstring& message);
    void Speak(const PlayerData& player, int type, const std::wstring& text);
    void PlayEmote(uint32_t serial, const std::wstring& command);
    void ServerCommand(const MirvoBase::Info::ServerEventCommand& command);
    void VoiceChat(uint32_t serial, int phrase);

    StageGUIBase& gui;
    com_ptr<Audio::ISound> eventSound; // in place of the music
    bool atShop = false;
};

}
