#pragma once

#include "gui/clientlogic/ChatFloodGuard.h"
#include "gui/clientlogic/Feature.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the player may say, and what others say. Lines reach the chat through the notices, and are kept in the hero's
// `chatLines`.
class ChatRules : public Feature {
public:
    // Words over a head.
    struct Speech {
        uint32_t serial;
        std::wstring text;
        int type; // chooses the balloon's looks and how long it stays
    };

    // What goes with a phrase of the voice chat.
    struct Call {
        uint32_t serial;
        int icon, minimapAnimation;
        bool overHead, atScreenEdge;
    };

    enum Icon { CinemaIcon = 9, RemoteShopIcon = 11 };

    explicit ChatRules(StageState& state);
    void BeginStage() override { ownIcons.clear(); }
    void Update(float seconds) override { now += seconds; }

    // A text that begins with a slash is an emote, or nothing. A forced one doesn't count as flooding.
    void Say(const std::wstring& text, Constants::ChatTypes type = Constants::NormalChat, bool forced = false);
    void Voice(uint16_t phrase);

    // What the others see over the player's head while he watches a movie or shops.
    void SetIconVisible(Icon icon, bool shown);
    void TellIcon(Icon icon); // also to who shows his own: he may have come later

    // The icon that a text means, and whether it comes or goes.
    static std::optional<std::pair<Icon, bool>> ParseIconCommand(const std::wstring& text);

    Signal<const Speech&> spoke;
    Signal<const Call&> called;
    Signal<uint32_t /*serial*/, Icon, bool /*shown*/> iconChanged;

private:
    ChatFloodGuard floodGuard;
    std::set<Icon> ownIcons;
    double now = 0;
};

}
