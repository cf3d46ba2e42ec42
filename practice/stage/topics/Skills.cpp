#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The quick slots.
class Skills : public Topic {
public:
    explicit Skills(Player& owner) : Topic(owner) {
        On<ToServer::ListQuickSlot>([&](const auto&) { player.Send(FromServer::ListQuickSlot{character.QuickSlots}); });
        On<ToServer::QuickSlot>([&](const auto& m) {
            std::erase_if(character.QuickSlots, [&](const QuickSlot& slot) { return slot.Pos == m.number; });
            if (m.id) character.QuickSlots.push_back({m.id, m.isskill, uint8_t(m.number), m.Instance});
            player.Send(FromServer::QuickSlot{m.number, m.id, m.isskill, m.Instance});
        });
        On<ToServer::MoveQuickSlot>([&](const auto& m) {
            for (QuickSlot& slot : character.QuickSlots)
                if (slot.Pos == m.ppos) slot.Pos = uint8_t(m.npos);
                else if (slot.Pos == m.npos) slot.Pos = uint8_t(m.ppos);
            player.Send(m);
        });
    }
};

}

void AddSkills(Player& player) { player.Add<Skills>(); }

}
