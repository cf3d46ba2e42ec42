#include "net/protocol/AllMessages.h"

#include <algorithm>

namespace Kesk::Vorxen::Net::Protocol {

// Each direction's messages must differ in their ids, which are short hashes of their names.
template <class... Messages> static constexpr bool HaveUniqueIds(MessageList<Messages...>) {
    uint16_t ids[] = {Kesk::Net::TypeId<Messages>...};
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) == std::end(ids);
}

static_assert(HaveUniqueIds(Lobby::ToServer::All()) && HaveUniqueIds(Lobby::FromServer::All()));
static_assert(HaveUniqueIds(Pvp::ToServer::All()) && HaveUniqueIds(Pvp::FromServer::All()));
static_assert(HaveUniqueIds(Stage::ToServer::All()) && HaveUniqueIds(Stage::FromServer::All()));

}
