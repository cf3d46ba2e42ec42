#include "net/protocol/stage/Trade.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

namespace {

// The shops and the bank.
class Shops : public Topic {
public:
    explicit Shops(Player& owner) : Topic(owner) {
        On<ToServer::ListBankItem>([&](const auto&) { player.Send(FromServer::ListBankItem{character.Bank.slots}); });
    }
};

}

void AddShops(Player& player) { player.Add<Shops>(); }

}
