/*
 * Fills messages at random through their own Fields methods. Forge picks a type from the server's
 * list, ForgeOne creates it, a Filler visits its fields, and the result is written to a frame.
 * Values follow the type and the lower-cased name of a field, and many ids come from the hashes
 * that the constructor gathers from the game data. Everything draws from the one Dice of the
 * Forger, so an added or dropped draw changes all that follows.
 */
#include "tests/hostile/Forger.h"

#include "Info/InfoDatabase.h"
#include "net/protocol/AllMessages.h"

namespace Kesk::Tests {

using namespace Vorxen;
using Serializer::Key;

// What a record lists its fields to.
struct Filler : Stream {
    explicit Filler(Forger& forger) : Stream(true, Layout::Keyed), forger(forger) {}

    template <class T> void operator()(Key key, T& value) { Fill(StringUtil::ToLower(key.text), value); }
    // Optional fields are filled like the others, never left out.
    template <class T> void Optional(Key key, T& value) { (*this)(key, value); }

    // The order of the cases matters: bool is also an integral type, and strings would otherwise
    // be filled as lists. Numbers are cast to the field's type, so 65535 becomes -1 in a signed
    // 16-bit field, and an enum may get a value it doesn't declare. What fits no other case is
    // taken for a container, with up to 4 elements, or now and then up to 299.
    template <class T> void Fill(const std::wstring& field, T& value) {
        if constexpr (std::is_same_v<T, bool>) value = forger.dice.OneIn(2);
        else if constexpr (std::is_floating_point_v<T>) value = forger.ForgeFloat(1);
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) value = T(forger.ForgeNumber(field));
        else if constexpr (std::is_same_v<T, Math::Vector3>)
            value = {forger.ForgeFloat(1500), forger.ForgeFloat(1), forger.ForgeFloat(600)};
        else if constexpr (std::is_same_v<T, std::wstring>) value = forger.ForgeText(field);
        else if constexpr (std::is_same_v<T, std::string>) value = StringUtil::ToUtf8(forger.ForgeText(field));
        else if constexpr (requires { value.Fields(*this); }) value.Fields(*this);
        else if constexpr (requires { value.second; }) Fill(field, value.first), Fill(field, value.second);
        else
            for (uint32_t count = forger.dice.Below(forger.dice.OneIn(25) ? 300 : 5); count-- && --budget > 0;)
                value.insert(value.end(), Element<T>(field));
    }

    // The key in a map's value_type is const and can't be filled, so the element is made as a pair
    // with a plain key and converted on insertion.
    template <class List> auto Element(const std::wstring& field) {
        if constexpr (requires { typename List::mapped_type; })
            return Element<std::vector<std::pair<typename List::key_type, typename List::mapped_type>>>(field);
        else {
            typename List::value_type element{};
            Fill(field, element);
            return element;
        }
    }

    // For fields that are stored as another type.
    std::string_view GetValue(Key) override { return forger.dice.Pick({"0", "1"}); }

    Forger& forger;
    // Shared by all lists of a message, nested ones too, as the same filler is handed down. After
    // 599 elements every list stops growing, which keeps lists within lists bounded.
    int budget = 600; // elements of lists
};

template <class Message> static Forger::Message ForgeOne(Forger& forger) {
    Message message{};
    Filler filler(forger);
    message.Fields(filler);
    // Written into a buffer of the full size, then cut to what was used, so the parser gets no
    // trailing bytes.
    std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
    frame.resize(Kesk::Net::StreamWriter(frame).Write(message).size());
    return {Serializer::TypeNameOf<Message>.text, frame};
}

template <class... Messages>
static Forger::Message ForgeAny(Forger& forger, Vorxen::Net::Protocol::MessageList<Messages...>) {
    // One function pointer per message type makes each type equally likely, however many fields it
    // has.
    return forger.dice.Pick<Forger::Message (*)(Forger&)>({&ForgeOne<Messages>...})(forger);
}

Forger::Forger() {
    // Each field name gets its own entry with all keys of the table. Empty tables are left out,
    // because picking from an empty list would divide by zero.
    auto add = [&](std::initializer_list<const wchar_t*> fields, const auto& table) {
        std::vector<uint32_t> keys;
        for (const auto& [key, record] : table) keys.push_back(Database::NameHash(key).value);
        for (const wchar_t* field : fields)
            if (!keys.empty()) hashes.emplace_back(field, keys);
    };
    const auto& data = Database::DatabaseInstance();
    add({L"item", L"id"}, data.itemInfoManager.Items);
    add({L"objectname"}, data.npcInfoManager.Npcs);
    add({L"objectname", L"tilename"}, data.miscInfoManager.MISCs);
    add({L"tilename"}, data.projectileInfoManager.Projectiles);
    add({L"quest", L"id"}, data.questInfoManager.quests);
    add({L"state", L"bywhat", L"id"}, data.stateBundleInfoManager.stateBundles);
    add({L"stagegroup"}, data.stageGroupManager.StageGroups);
    for (const auto& [name, actions] : data.actionInfoManager.actionMap) add({L"animation"}, actions.actions);
    // A map only because add expects pairs; the numbers aren't used. Groups that share a name
    // count once.
    std::map<std::wstring, int> skills;
    for (const auto& list : data.skillInfoManager.SkillInfoLists)
        for (const auto& group : list.SkillGroups) skills[group.Name.text];
    add({L"skill", L"id"}, skills);
}

Forger::Message Forger::Forge(Server server) {
    using namespace Vorxen::Net::Protocol;
    // A failed attempt has moved the dice on, so the next one draws something else.
    for (;;) try {
            return server == Lobby ? ForgeAny(*this, Lobby::FromServer::All())
                   : server == Pvp ? ForgeAny(*this, Pvp::FromServer::All())
                                   : ForgeAny(*this, Stage::FromServer::All());
        } catch (const Exception&) {} // too long for a frame
}

int64_t Forger::ForgeNumber(const std::wstring& field) {
    auto has = [&](const std::wstring& part) { return field.find(part) != field.npos; };
    if (dice.OneIn(8))
        return dice.Pick<int64_t>({-1, -2, 24, 100, 255, 32767, 65535, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN});
    // Comes before the search by name, so that a field such as "ownerid" gets a serial and not a
    // hash. 900 to 919 are mostly serials of nobody; the other three in four come from serials,
    // which must not be empty.
    if (has(L"serial") || has(L"whom") || has(L"owner"))
        return dice.OneIn(4) ? 900 + dice.Below(20) : dice.Pick(serials);
    // Each entry whose part occurs in the name offers one key. "itemid" matches "item" once and
    // "id" in the item, quest, state and skill tables, so with none of them empty two of its five
    // candidates are items.
    std::vector<uint32_t> fitting;
    for (const auto& [part, keys] : hashes)
        if (has(part)) fitting.push_back(dice.Pick(keys));
    if (!fitting.empty() && !dice.OneIn(4)) return dice.Pick(fitting);
    if (has(L"result") || has(L"error")) return dice.OneIn(3) ? dice.Below(500) : 0;
    // Mostly 0 to 3, sometimes up to 29, and one time in twelve a real key of any table, whether
    // it suits the field or not.
    return dice.OneIn(12) ? dice.Pick(dice.Pick(hashes).second) : dice.Below(dice.OneIn(4) ? 30 : 4);
}

float Forger::ForgeFloat(float usual) {
    if (dice.OneIn(12)) return dice.Pick({NAN, INFINITY, -INFINITY, 3e38f, -1e12f, 1e-40f, -1.0f});
    // Tenths of the usual value with both ends included: for 1500, a draw of 5 gives 750 and a
    // draw of 10 gives 1500.
    return usual * float(dice.Below(11)) / 10;
}

std::wstring Forger::ForgeText(const std::wstring& field) {
    if (dice.OneIn(40)) return std::wstring(3000, dice.Pick({L'W', L' ', L'\n', L'한', L'$'}));
    if (field.find(L"name") != field.npos && !dice.OneIn(4)) return dice.Pick(names);
    return dice.Pick<std::wstring>({L"", L"Hello there", L"%s%n%d", L"$UI.Global.MessageBox.GoToLobby$", L"../../x",
        L"7", L"[colour='FFFF0000'][image='no/such']", L"&CONTROL&Invite\b1\v2", L"\xD800", L"a\nb\tc\\",
        L"-99999999999"});
}

}
