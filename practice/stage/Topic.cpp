/*
 * Gives a player all sides of the game by calling one function for each topic, every one of which
 * adds its own Topic to the player, as AddCash does with Cash. A new topic needs both its
 * declaration and its call here.
 */
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

void AddMoves(Player&);
void AddTalk(Player&);
void AddItems(Player&);
void AddShops(Player&);
void AddTrade(Player&);
void AddStores(Player&);
void AddCash(Player&);
void AddEnchanting(Player&);
void AddSkills(Player&);
void AddFamiliars(Player&);
void AddQuests(Player&);
void AddPresents(Player&);
void AddRevival(Player&);
void AddVotes(Player&);
void AddGuild(Player&);

void AddTopics(Player& player) {
    AddMoves(player);
    AddTalk(player);
    AddItems(player);
    AddShops(player);
    AddTrade(player);
    AddStores(player);
    AddCash(player);
    AddEnchanting(player);
    AddSkills(player);
    AddFamiliars(player);
    AddQuests(player);
    AddPresents(player);
    AddRevival(player);
    AddVotes(player);
    AddGuild(player);
}

}
