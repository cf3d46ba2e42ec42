#include "practice/server/StageSession.h"

#include "net/protocol/Errors.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/Trade.h"
#include "practice/server/PracticeServer.h"
#include "practice/server/Stage.h"

#include <algorithm>
#include <random>

namespace Kesk::Vorxen::Practice {

using namespace Net::Protocol::Stage;
using Database::Info::ItemInfo;
using Database::Info::StateInfo;

constexpr float ShotLength = 350;

StageSession::StageSession(PracticeServer& server, int socket) : Session(server, socket) {
    uint32_t key = std::random_device()();
    cipher.SetKey(key);
    BindEntering();
    Send(FromServer::Way{key});
}

StageSession::~StageSession() {
    if (!stage) return;
    if (serial) stage->Leave(*this);
    server.characters.Store(character);
}

int StageSession::Received(std::span<std::byte> data) {
    cipher.Transform(data.subspan(deciphered));
    int taken = Session::Received(data);
    deciphered = data.size() - std::max(taken, 0);
    return taken;
}

void StageSession::BindEntering() {
    bindings.On<ToServer::Stage>([&](const auto& m) {
        Ticket ticket = server.TakeTicket(m.secukey);
        const Character* known = server.characters.Find(ticket.account, ticket.character);
        if (stage || !ticket.stage || !known) return Close();
        character = *known;
        stage = ticket.stage;

        const TeamMember& info = character.Info;
        Send(FromServer::Stage{info.CharacterName, stage->location});
        Send(FromServer::CharacterInfo{
            uint32_t(info.ClassType), info.Level, info.Exp, info.PvpLevel, info.PvpExp, character.Money, 3, 0, false});
        Send(FromServer::BagStates{{{1, DateTime::Infinite}}, {{1, DateTime::Infinite}}});
        Send(FromServer::ListSkill{});
        BindItems();
    });
    bindings.On<ToServer::Join>([&](const auto&) {
        joined = true;
        EnterWhenReady();
    });
    bindings.On<ToServer::LoadEnd>([&](const auto& m) {
        if (m.progress < 1 || !stage) return;
        Send(FromServer::LoadEnd{character.Info.CharacterName, 1});
        loaded = true;
        EnterWhenReady();
    });
    // The client waits for the end of the connection, not for an answer.
    bindings.On<ToServer::Terminate>([&](const auto&) { Close(); });
    bindings.On<ToServer::Alive>([](const auto&) {});
}

void StageSession::EnterWhenReady() {
    if (!stage || !joined || !loaded || serial) return;
    stage->Enter(*this);
    BindPlay();
}

void StageSession::BindPlay() {
    bindings.On<ToServer::Command>([&](const auto& m) { Command(m.command, m.direction); });
    bindings.On<ToServer::Chat>([&](const auto& m) {
        stage->Broadcast(FromServer::Chat{serial, uint32_t(m.chattype), m.message});
    });
    bindings.On<ToServer::Use>([&](const auto& m) {
        ItemSlot* slot = FindItem(m.itemposotion);
        const auto* info = slot ? GetData().itemInfoManager.Retrieve(slot->Id) : nullptr;
        if (!info || info->ItemType != ItemInfo::Instant)
            return Send(FromServer::Error{Errors::ErrorCode(L"UnableToUseItem")});
        stage->Broadcast(FromServer::UseItem{serial, slot->Id});
        stage->Broadcast(FromServer::ChangeStatus{serial, position, direction, 1, 1, serial, slot->Id});
        uint8_t left = --slot->Stacked;
        if (!left) character.Items.erase(character.Items.begin() + (slot - character.Items.data()));
        Send(FromServer::DropItem{m.itemposotion.Bag, m.itemposotion.Position, 1, left});
    });
}

void StageSession::BindItems() {
    bindings.On<ToServer::ListItem>([&](const auto&) { Send(FromServer::ListItem{character.Items}); });
    bindings.On<ToServer::ListBankItem>([&](const auto&) { Send(FromServer::ListBankItem{}); });
    bindings.On<ToServer::MoveItem>([&](const auto& m) {
        ItemPosition from{m.pbag, m.ppos}, to{m.nbag, m.npos};
        ItemSlot *moved = FindItem(from), *other = FindItem(to);
        if (!moved) return Send(FromServer::Error{Errors::ErrorCode(L"ItemCountMismatched")});
        if (other) other->Position = from;
        moved->Position = to;
        Send(FromServer::MoveItem{m.pbag, m.ppos, m.nbag, m.npos});
    });

    bindings.On<ToServer::ListQuickSlot>([&](const auto&) { Send(FromServer::ListQuickSlot{character.QuickSlots}); });
    bindings.On<ToServer::QuickSlot>([&](const auto& m) {
        std::erase_if(character.QuickSlots, [&](const QuickSlot& slot) { return slot.Pos == m.number; });
        if (m.id) character.QuickSlots.push_back({m.id, m.isskill, uint8_t(m.number), m.Instance});
        Send(FromServer::QuickSlot{m.number, m.id, m.isskill, m.Instance});
    });
    bindings.On<ToServer::MoveQuickSlot>([&](const auto& m) {
        for (QuickSlot& slot : character.QuickSlots)
            if (slot.Pos == m.ppos) slot.Pos = uint8_t(m.npos);
            else if (slot.Pos == m.npos) slot.Pos = uint8_t(m.ppos);
        Send(m);
    });
}

void StageSession::Command(int command, int towards) {
    constexpr const wchar_t* actions[] = {L"Run", L"Dash", L"Stand", L"AtkA1", L"", L"AtkB1", L"AtkB1", L"DownAtk"};
    // Walking over an active point arrives as a stop with a direction.
    if (command < 0 || command >= int(std::size(actions)) || (command == 2 && towards)) return;
    auto classType = Constants::ClassType(character.Info.ClassType);
    const auto* info = GetData().actionInfoManager.Retrieve(classType, actions[command]);
    if (!info) return;

    // Directions are those of a number pad.
    if (towards >= 1 && towards <= 9 && towards != 5)
        direction = Math::Normalize(Math::Vector3{float((towards - 1) % 3 - 1), 0, float((towards - 1) / 3 - 1)});
    action = info->actionName.hash;
    speed = 0;
    for (const auto& state : info->States)
        if (state.type == StateInfo::MOVE) speed = state.params.num(L"speed");
    stage->Broadcast(DescribeAction());

    for (const auto& state : info->States)
        if (state.type == StateInfo::ATTACK)
            stage->Strike(*this, state.params.num(L"range"), int(GetPower() * state.params.num(L"relativeDmg", 1)));
    if (!info->projectiles.empty()) stage->Strike(*this, ShotLength, int(GetPower()));
}

float StageSession::GetPower() const {
    const TeamMember& info = character.Info;
    const auto* stat = GetData().statusInfoManager.GetStat(info.Level, Constants::GetClassHash(info.ClassType));
    float power = stat ? stat->Str / 3.f : 1;
    for (const ItemSlot& slot : character.Items) {
        const auto* item = slot.Position.Bag == 0 ? GetData().itemInfoManager.Retrieve(slot.Id) : nullptr;
        if (!item) continue;
        for (const auto& state : item->States)
            if (state.params.text(L"category") == L"ATKMIN") power += state.params.num(L"value");
    }
    return power;
}

ItemSlot* StageSession::FindItem(ItemPosition position) {
    auto found = std::ranges::find(character.Items, position, &ItemSlot::Position);
    return found == character.Items.end() ? nullptr : &*found;
}

bool StageSession::Take(uint32_t item) {
    constexpr uint8_t Bag = 1, Size = 24;
    const auto* info = GetData().itemInfoManager.Retrieve(item);
    ItemSlot* slot = nullptr;
    for (ItemSlot& held : character.Items)
        if (info && held.Id == item && held.Position.Bag == Bag && held.Stacked < info->MaxCnt) slot = &held;
    if (slot) ++slot->Stacked;
    for (uint8_t place = 0; !slot && place < Size; ++place)
        if (!FindItem({Bag, place})) slot = &character.Items.emplace_back(ItemSlot{item, {Bag, place}});
    if (!slot) return false;
    Send(FromServer::AcquireItem{item, Bag, slot->Position.Position, slot->Stacked, slot->Instance});
    return true;
}

FromServer::CreatePlayer StageSession::Describe() const {
    const TeamMember& info = character.Info;
    FromServer::CreatePlayer player{.playerserial = serial,
        .classtype = uint32_t(info.ClassType),
        .charactername = info.CharacterName,
        .level = info.Level,
        .pvpLevel = info.PvpLevel,
        .position = position,
        .direction = direction,
        .hp = 1,
        .team = 1,
        .stageLicenses = info.Licenses,
        .lives = 3};
    for (const ItemSlot& slot : character.Items)
        if (slot.Position.Bag == 0) player.Equipments.push_back({slot.Position.Position, slot.Id, slot.Instance});
    return player;
}

FromServer::ChangeAction StageSession::DescribeAction() const { return {serial, action, position, direction}; }

}
