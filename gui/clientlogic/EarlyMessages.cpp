/*
 * Stands as a gate before the stage's message handlers and holds back what comes too early. Take
 * reads whom a message is about and either hands it to Handle or stores a copy in `waiting`.
 * Handle notes created serials and recent messages, then dispatches; after that HandOn looks
 * through the queue again, since the message may have been what others waited for. Update runs the
 * time limits, and SetLoading opens the gate once a stage is loaded.
 */
#include "gui/clientlogic/EarlyMessages.h"

#include "base/Find.h"
#include "gui/clientlogic/DeathManager.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Match.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Party.h"
#include "net/protocol/stage/PlayerStore.h"
#include "net/protocol/stage/Trade.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Kesk::Net::TypeId;
namespace Stage = Net::Protocol::Stage::FromServer;

// When this many wait, a newcomer is dropped and the older ones stay.
constexpr size_t MostWaiting = 4000;
// Both in seconds. Patience limits the wait for a cause and also how long an equal message counts
// as a repeat; LongestWay limits the wait for an object that doesn't come.
constexpr float Patience = 1, LongestWay = 10;

// The handshake, the lists that it asks for, and what the loading page shows.
static const std::set<uint16_t> NeededToLoad = {TypeId<Stage::Way>, TypeId<Stage::Stage>, TypeId<Stage::CharacterInfo>,
    TypeId<Stage::ListSkill>, TypeId<Stage::ListItem>, TypeId<Stage::ListQuickSlot>, TypeId<Stage::LoadEnd>,
    TypeId<Stage::StageMove>, TypeId<Stage::Terminate>, TypeId<Stage::Error>};

// An XpGain that names the hero's serial pays him, and a party takes his team: both need him created.
static const std::set<uint16_t> NeedTheHero = {TypeId<Stage::XpGain>, TypeId<Stage::Party>};

EarlyMessages::EarlyMessages(StageState& state) : Feature(state) {
    Creates<Stage::CreatePlayer>(&Stage::CreatePlayer::playerserial);
    Creates<Stage::CreateNonPlayer>(&Stage::CreateNonPlayer::objectserial);
    Creates<Stage::CreateItem>(&Stage::CreateItem::objectserial);
    Creates<Stage::CreateProjectile>(&Stage::CreateProjectile::objectserial);
    Creates<Stage::CreateStaticObject>(&Stage::CreateStaticObject::objectserial);

    IsAbout<Stage::DestroyObject>(&Stage::DestroyObject::Serial);
    IsAbout<Stage::ChangeAction>(&Stage::ChangeAction::objectserial);
    IsAbout<Stage::ChangeColState>(&Stage::ChangeColState::objectserial);
    IsAbout<Stage::ChangeStatus>(&Stage::ChangeStatus::objectserial);
    IsAbout<Stage::ChangeStage>(&Stage::ChangeStage::serial);
    IsAbout<Stage::Cast>(&Stage::Cast::playerserial);
    IsAbout<Stage::UseItem>(&Stage::UseItem::playerserial);
    IsAbout<Stage::EquipItem>(&Stage::EquipItem::PlayerSerial);
    IsAbout<Stage::LevelUp>(&Stage::LevelUp::playerserial);
    IsAbout<Stage::AcquireLicense>(&Stage::AcquireLicense::serial);
    IsAbout<Stage::PlayerDied>(&Stage::PlayerDied::playerserial);
    IsAbout<Stage::Revive>(&Stage::Revive::playerserial);
    IsAbout<Stage::Tame>(&Stage::Tame::OwnerSerial, &Stage::Tame::TamedSerial);
    IsAbout<Stage::EnterShop>(&Stage::EnterShop::playerserial);
    IsAbout<Stage::LeaveShop>(&Stage::LeaveShop::playerserial);
    IsAbout<Stage::PlayerStore::Open>(&Stage::PlayerStore::Open::PlayerSerial);
    IsAbout<Stage::PlayerStore::Close>(&Stage::PlayerStore::Close::PlayerSerial);
    IsAbout<Stage::KeskGuild::SetPlayer>(&Stage::KeskGuild::SetPlayer::Serial);
    IsAbout<Stage::KeskGuild::Leave>(&Stage::KeskGuild::Leave::Serial);
    IsAbout<Stage::Voice>(&Stage::Voice::playerserial);
    IsAbout<Stage::Invite>(&Stage::Invite::playerserial);
    IsAbout<Stage::Accept>(&Stage::Accept::playerserial);
    IsAbout<Stage::Leave>(&Stage::Leave::playerserial);
    IsAbout<Stage::AcquirePvPItem>(&Stage::AcquirePvPItem::playerserial);
    IsAbout<Stage::UsePvPItem>(&Stage::UsePvPItem::playerserial);
    IsAbout<Stage::DropPvPItem>(&Stage::DropPvPItem::playerserial);
    IsAbout<Stage::Pvp::PlayerDie>(&Stage::Pvp::PlayerDie::ObjectSerial, &Stage::Pvp::PlayerDie::FromSerial);
    IsAbout<Stage::Pvp::PlayerSave>(&Stage::Pvp::PlayerSave::ObjectSerial);
    // Chat can't use IsAbout, because the server's own kinds speak for no player. They give zeros,
    // which IsSubjectHere takes as present, so such lines never wait for a figure.
    subjects[TypeId<Stage::Chat>] = [](Frame frame) {
        auto message = Kesk::Net::StreamReader(frame).Read<Stage::Chat>();
        const int type = int(message.chattype);
        const bool isServer =
            type == Constants::SystemChat || type == Constants::SystemInfoChat || type == Constants::ErrorChat;
        return isServer ? Serials{} : Serials{message.playerserial};
    };

    // The handle sits in the member declared last, so it is released before the maps that Take
    // reads are destroyed.
    gate = state.link.server.GetParser().SetGate([this](Frame frame) { Take(frame); });
}

template <class Message> void EarlyMessages::Creates(auto member) {
    created[TypeId<Message>] = [=](Frame frame) { return Kesk::Net::StreamReader(frame).Read<Message>().*member; };
}

template <class Message> void EarlyMessages::IsAbout(auto... members) {
    // One or two fields fit. With one, the other serial stays 0 and is ignored; with two, as in
    // Tame, both objects must be there.
    subjects[TypeId<Message>] = [=](Frame frame) {
        auto message = Kesk::Net::StreamReader(frame).Read<Message>();
        return Serials{message.*members...};
    };
}

// Lists that came before the first Stage message are kept.
void EarlyMessages::BeginStage() {
    known.clear();
    if (std::exchange(hasStage, true)) waiting.clear();
}

void EarlyMessages::SetLoading(bool on) {
    // HandOn returns at once while `loading` is set, so only switching it off releases messages.
    loading = on;
    HandOn();
}

void EarlyMessages::Update(float seconds) {
    for (auto& [type, last] : done) last.age += seconds;
    // Time spent loading counts against neither limit, though the ages of handled messages go on
    // above.
    if (waiting.empty() || loading) return;
    const bool isThere = state.player.IsCreated() || state.place.spectator; // servers send the hero first
    // The two clocks run one after the other. If a UsePvPItem names a player who comes 3 seconds
    // later, `missed` stops at 3, and only then does the one second of patience for his item
    // begin. When it is used up, the message is handled without the item.
    for (Waiting& message : waiting)
        if (IsSubjectHere(Kesk::Net::Frame{message.frame}.GetTypeId(), message.serials)) message.patience -= seconds;
        else if (isThere) message.missed += seconds;
    // Unlike a missing cause, a missing subject means that the message is dropped unhandled.
    std::erase_if(waiting, [](const Waiting& message) { return message.missed > LongestWay; });
    HandOn();
}

void EarlyMessages::Take(Frame frame) {
    state.link.Heard();
    Serials serials{};
    const uint16_t typeId = Kesk::Net::Frame{frame}.GetTypeId();
    if (auto* read = Find(subjects, typeId)) try {
            serials = (*read)(frame);
        } catch (const Exception&) {} // a damaged message, which its handlers drop
    // This goes before the waiting test, or a repeat without a cause would sit in the queue for
    // its full patience.
    if (IsRepeat(frame)) return;
    if (!MustWait(frame, serials, Patience)) {
        Handle(frame);
        HandOn();
    } else if (waiting.size() < MostWaiting) waiting.push_back({{frame.begin(), frame.end()}, serials, Patience});
    else Log(Level::Data, L"message packet(0x%04x) dropped: too many wait", typeId);
}

void EarlyMessages::Handle(Frame frame) {
    const uint16_t typeId = Kesk::Net::Frame{frame}.GetTypeId();
    if (auto* read = Find(created, typeId)) try {
            // Noted before the dispatch and kept after the object is removed, so late messages
            // about one who has left are still handled at once.
            known.insert((*read)(frame));
        } catch (const Exception&) {}
    // Only types with a registered cause are remembered, since only they can be repeats.
    if (causes.contains(typeId)) done[typeId] = {{frame.begin(), frame.end()}};
    state.link.server.GetParser().Dispatch(frame);
}

// Begins anew after each message: an earlier one may have waited for it.
void EarlyMessages::HandOn() {
    if (loading) return;
    for (size_t i = 0; i < waiting.size();)
        if (const auto& [frame, serials, patience, missed] = waiting[i]; IsRepeat(frame))
            waiting.erase(waiting.begin() + ptrdiff_t(i));
        else if (MustWait(frame, serials, patience)) ++i;
        else {
            // The bytes are moved out and the entry erased before Handle runs: the bindings above
            // point into the queue, and a handler may change it.
            auto next = std::move(waiting[i].frame);
            waiting.erase(waiting.begin() + ptrdiff_t(i));
            Handle(next);
            i = 0;
        }
}

bool EarlyMessages::IsSubjectHere(uint16_t typeId, const Serials& serials) const {
    // A spectator never gets a hero, so for him these messages don't wait.
    if (NeedTheHero.contains(typeId) && !state.player.IsCreated() && !state.place.spectator) return false;
    return std::ranges::none_of(serials, [this](uint32_t serial) {
        // Zero and Nobody stand for no object and count as present. The table is asked as well,
        // for objects that it holds but no creating message has noted here.
        return serial && serial != DeathManager::Nobody && !known.contains(serial) && !state.objects.Find(serial);
    });
}

bool EarlyMessages::HasCause(Frame frame) const {
    const auto* isThere = Find(causes, Kesk::Net::Frame{frame}.GetTypeId());
    try {
        // A type without a check, or a message that can't be read, counts as having its cause and
        // so doesn't wait for one.
        return !isThere || (*isThere)(frame);
    } catch (const Exception&) { return true; }
}

bool EarlyMessages::IsRepeat(Frame frame) const {
    const Done* last = Find(done, Kesk::Net::Frame{frame}.GetTypeId());
    // The cause decides between a repeat and a new event. A second equal DropPvPItem after 0.3
    // seconds is a repeat if the player holds nothing, but is handled if he has picked up another
    // item in between.
    return last && last->age < Patience && std::ranges::equal(last->frame, frame) && !HasCause(frame);
}

bool EarlyMessages::MustWait(Frame frame, const Serials& serials, float patience) const {
    const uint16_t typeId = Kesk::Net::Frame{frame}.GetTypeId();
    if (loading) return !NeededToLoad.contains(typeId);
    // Patience that has run out excuses a missing cause, never a missing subject.
    return !IsSubjectHere(typeId, serials) || (patience > 0 && !HasCause(frame));
}

}
