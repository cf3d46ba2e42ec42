/*
 * Turns what the server reports as said into chat lines through state.notices, balloons and calls
 * through state.chat, and emotes and sounds. Chat first takes out emotes, server commands and icon
 * commands; the rest is filtered and shown, by way of Speak if the player is known. Voice messages
 * go through VoiceChat, which finds phrase and sound in tables. A server command's sound takes the
 * place of the music until Update sees that it has ended. Shop visits and cinemas also switch an
 * icon through state.chat.
 */
#include "gui/stageguimodule/talk/Voices.h"

#include "displaydata/DisplayDatabase.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/core/Community.h"
#include "gui/drawing/UiTables.h"
#include "net/protocol/stage/Party.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Constants;
using MirvoBase::DisplayDatabase, MirvoBase::ReplaceForbiddenWords;

static bool IsBlocked(const std::wstring& name) { return GetMessenger().IsBlocked(name); }
// Relies on the trade types being numbered without a gap from TradeChat to TradeBuyChat; another
// type put between them would count as trade.
static bool IsTrade(int type) { return type >= TradeChat && type <= TradeBuyChat; }

Voices::Voices(StageGUIBase& gui) : Feature(gui.state), gui(gui) {
    Receive<FromServer::Chat>([this](const auto& m) { Chat(m.playerserial, int(m.chattype), m.message); });
    Receive<FromServer::SpectatorChat>([this](const auto& m) {
        // The name comes with the message, so no player is looked up and no balloon appears. Icon
        // commands are dropped instead of being printed as text.
        if (!IsBlocked(m.characterName) && !ChatRules::ParseIconCommand(m.message))
            state.notices.line({int(m.chattype), m.characterName + L" : " + ReplaceForbiddenWords(m.message)});
    });
    Receive<FromServer::Voice>([this](const auto& m) { VoiceChat(m.playerserial, m.messageid); });
    Hear(state.shop.visitChanged, [this] {
        bool away = state.shop.GetType() != NoShop && !state.place.IsSquare();
        // Acts only when the state flips: going from one shop straight to another outside a square
        // changes no icon.
        if (std::exchange(atShop, away) != away) state.chat.SetIconVisible(ChatRules::RemoteShopIcon, away);
    });
    Hear(state.mission.cinema, [this](bool begins) { state.chat.SetIconVisible(ChatRules::CinemaIcon, begins); });
}

Voices::~Voices() {
    // Once this object is gone, nothing here could stop the sound or bring back the music.
    if (eventSound) eventSound->Stop();
}

void Voices::Update(float) {
    if (!eventSound || eventSound->IsPlaying()) return;
    // Letting go of the sound makes the music start once, not in every later frame.
    eventSound.Reset();
    gui.scene.PlayBgm(L"Event");
}

void Voices::Chat(uint32_t serial, int type, const std::wstring& message) {
    if (type == EmoteChat) return PlayEmote(serial, message);
    // The type matters as much as the text: the same words in any type but SystemChat don't run
    // the command.
    if (auto* command = Find(DisplayDatabase::Instance().ServerCommandInfoTable, message);
        command && type == SystemChat)
        return ServerCommand(*command);
    // The local player's own icon command is swallowed without a signal, and neither kind is
    // printed.
    if (auto icon = ChatRules::ParseIconCommand(message)) {
        if (!state.objects.IsLocal(serial)) state.chat.iconChanged(serial, icon->first, icon->second);
        return;
    }
    if (IsTrade(type) && !state.place.IsSquare()) return;

    // Filtered only now, because the lookups above need the message as it was sent.
    std::wstring text = ReplaceForbiddenWords(message);
    // The system and error types are tested before the player lookup, so their serial plays no
    // part. After it, serial 0 without a player is a megaphone line, and any other unknown serial
    // is only logged.
    if (type == SystemChat) state.notices.ServerMessage(Locale::LocalizeText(text));
    else if (type == SystemInfoChat) state.notices.SystemMessage(Locale::LocalizeText(text));
    else if (type == ErrorChat) state.notices.Chat(ErrorChat, text);
    else if (const PlayerData* player = state.objects.FindPlayer(serial)) Speak(*player, type, text);
    else if (!serial) state.notices.line({type, text, L"MegaphoneChat"});
    else Log(Level::Info, L"GUI:Error can not found player, chatting :%d", serial);
}

void Voices::Speak(const PlayerData& player, int type, const std::wstring& text) {
    bool own = state.objects.IsLocal(player.serial), toTeam = type == TeamChat;
    // A blocked player still gets a balloon, with a fixed text in place of his words, but no line
    // in the chat. The local player is exempt from the test.
    if (!own && IsBlocked(player.name)) {
        state.chat.spoke({player.serial, LabelText(L"IgnoreUserBalloonMessage"), NormalChat});
        return;
    }
    state.chat.spoke({player.serial, text, type});
    // Team comes before own: the player's own team line is marked PartyChat, not LocalPlayerChat.
    // His own trade line gets no mark, like the lines of others.
    state.notices.line({type, (toTeam ? SystemChatText(L"Chatting_Team") : L"") + player.name + L" : " + text,
        toTeam                  ? L"PartyChat"
        : own && !IsTrade(type) ? L"LocalPlayerChat"
                                : L""});
}

void Voices::PlayEmote(uint32_t serial, const std::wstring& command) {
    auto* emote = DisplayDatabase::Instance().FindEmoticon(command);
    if (!emote) return Log(Level::Data, L"can not found emoticon chat info %s", command);
    gui.scene.PlayEmote(serial, *emote);
    for (uint32_t familiar : state.objects.GetTamedFamiliars(serial)) gui.scene.PlayNonPlayerEmote(familiar, *emote);
    // Words follow only if the emote has some and doesn't loop. They pass through Speak and so
    // through the block, while the animation above plays for blocked players too.
    if (const PlayerData* player = state.objects.FindPlayer(serial);
        player && !emote->ChatMessage.empty() && !emote->AnimationLoop)
        Speak(*player, NormalChat, Locale::LocalizeText(emote->ChatMessage));
}

void Voices::ServerCommand(const MirvoBase::Info::ServerEventCommand& command) {
    // These are the numbers used in the event list, 0, 1 and 2, so their order must stay.
    enum { Text, Sound, Emote };
    for (const auto& [event, type] : command.EventList)
        if (type == Text) state.notices.ServerMessage(Locale::LocalizeText(event));
        else if (type == Emote) PlayEmote(state.player.serial, event);
        else if (auto sound = type == Sound ? gui.system.audio->CreateSound(event) : nullptr) {
            // One event sound plays at a time: of several in a list the last one remains. If a
            // sound can't be created, this is skipped and the music goes on.
            if (eventSound) eventSound->Stop();
            eventSound = sound;
            eventSound->Play();
            gui.scene.StopBgm();
        }
}

void Voices::VoiceChat(uint32_t serial, int number) {
    const PlayerData* player = state.objects.FindPlayer(serial);
    if (!player) return Log(Level::Info, L"GUI:Error can not found player, chatting :%d", serial);
    // In a match only the player's own team is heard, and a spectator hears nobody.
    if (state.place.IsPvp() && (state.place.spectator || player->team != state.player.team)) return;
    // Looked up by class, then by number. A class without a table yields an empty one, so both
    // misses end in the return below.
    const VoiceChatInfo* phrase =
        Find(FindOrEmpty(GUIDatabase::Instance().voiceChatTables, int(player->classType)), number);
    if (!phrase) return;

    std::wstring text = Locale::LocalizeText(phrase->ChatMessage);
    if (phrase->ChattingBallonDisplay) state.chat.spoke({serial, text, EmoteChat});
    if (phrase->ChattingListDisplay) state.notices.Chat(EmoteChat, player->name + L" : " + text, L"VoiceChat");
    state.chat.called(
        {serial, phrase->ObjectAnimation, phrase->PingAnimation, phrase->IconBallonDisplay, phrase->IconArrowDisplay});

    // The sound is named by the class's group and the phrase, joined by a dot: "Group" and "Help"
    // give "Group.Help". It plays where the speaker stands; without class data the line and
    // balloon above still appear.
    auto* look = Find(DisplayDatabase::Instance().CharacterInfos, uint32_t(player->classType));
    if (!look || !phrase->VoiceSoundPlay) return;
    if (auto sound = gui.system.audio->CreateSoundAt(
            look->VoiceChatSoundGroupName + L'.' + phrase->ChatSound, gui.scene.GetObjectPosition(serial)))
        sound->Play();
}

}
