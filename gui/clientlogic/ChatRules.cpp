/*
 * Sends what the player says, as chat, emote or voice phrase, and keeps the last hundred shown
 * lines with the hero. Icons over the head travel as ordinary chat with fixed texts, which
 * ParseIconCommand recognises on the way in. The clock for the flood guard is the sum of the
 * Update times.
 */
#include "gui/clientlogic/ChatRules.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Party.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Constants;

static std::wstring GetIconCommand(ChatRules::Icon icon, bool shown) {
    return std::wstring(icon == ChatRules::CinemaIcon ? L"cinema" : L"remoteshop") + (shown ? L"::show" : L"::unshow");
}

ChatRules::ChatRules(StageState& state) : Feature(state) {
    Hear(state.notices.line, [&lines = state.session.hero.chatLines](const ChatLine& line) {
        lines.push_back(line);
        if (lines.size() > 100) lines.pop_front();
    });
}

void ChatRules::Say(const std::wstring& text, ChatTypes type, bool forced) {
    if (text.empty()) return;
    constexpr ChatTypes limited[] = {NormalChat, TradeChat, TradeSellChat, TradeBuyChat, TeamChat, GuildChat};
    // The guard counts a line when asked, so it comes last: forced lines and other types, such as
    // whispers, never reach it. Emotes of a limited type do count.
    if (!forced && std::ranges::count(limited, type) && !floodGuard.CanSend(now))
        return state.notices.ServerMessage(LabelText(L"NotUseChat"));

    if (text[0] != L'/') state.link.Send(ToServer::Chat{type, text});
    else if (auto* emote = MirvoBase::DisplayDatabase::Instance().FindEmoticon(text.substr(1, text.find(L' ') - 1)))
        state.link.Send(ToServer::Chat{EmoteChat, emote->Command});
}

void ChatRules::Voice(uint16_t phrase) { state.link.Send(ToServer::Voice{NormalChat, phrase}); }

void ChatRules::SetIconVisible(Icon icon, bool shown) {
    if (shown) ownIcons.insert(icon);
    else ownIcons.erase(icon);
    // The set must be changed first, as TellIcon reads from it what to announce.
    TellIcon(icon);
}

void ChatRules::TellIcon(Icon icon) { Say(GetIconCommand(icon, ownIcons.contains(icon)), NormalChat, true); }

std::optional<std::pair<ChatRules::Icon, bool>> ChatRules::ParseIconCommand(const std::wstring& text) {
    // Compares with the very texts that TellIcon sends, so both directions agree. The whole text
    // must match, otherwise it is plain speech.
    for (Icon icon : {CinemaIcon, RemoteShopIcon})
        for (bool shown : {true, false})
            if (text == GetIconCommand(icon, shown)) return std::pair(icon, shown);
    return {};
}

}
