#pragma once

#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/Notices.h"
#include "gui/clientlogic/Place.h"
#include "gui/clientlogic/StageLink.h"
#include "session/Session.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class EarlyMessages;
class LocalPlayerData;
class ObjectTable;
class Inventory;
class Bank;
class SkillBook;
class QuickSlots;
class QuestSystem;
class ChatRules;
class Party;
class Shop;
class TradeState;
class PlayerStore;
class Mission;
class Match;

// What the player does that rules out other things. A new stage begins with none of it.
struct Doing {
    bool trading = false;
    bool shopping = false; // in a shop or the bank
    bool selling = false;  // from the own store
    bool openingBox = false;
    bool voting = false;
    bool resettingSkills = false;
    bool watchingCinema = false;
    bool quickPopup = false; // it takes the number keys
};

// All that the server has told us on one connection. Its parts are only declared here: include those you use. A
// constructor may use earlier parts only.
struct StageState {
    StageState(Net::ServerClient& server, Session& session);

    // False, and nothing changes, for a place that the data lack.
    bool BeginStage(const std::wstring& characterName, const StageLocation& location);
    void Update(float seconds);

    Session& session;
    StageLink link;
    Notices notices;
    Place place;
    Doing doing;
    FeatureList list;
    EarlyMessages& early;
    LocalPlayerData& player;
    ObjectTable& objects;
    Inventory& inventory;
    Bank& bank;
    SkillBook& skills;
    QuickSlots& quickSlots;
    QuestSystem& quests;
    ChatRules& chat;
    Party& party;
    Shop& shop;
    TradeState& trade;
    PlayerStore& store;
    Mission& mission;
    Match& match;
};

}
