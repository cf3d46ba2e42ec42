/*
 * Turns a chat line into an action on the player who typed it. SayWord looks first among the words
 * bound to this player, then among those of the realm, and last splits the line and runs the
 * matching entry of Words, which gets the next two parts as its Arguments. DescribeWords lists the
 * same table, so a new entry is described as soon as it can be used.
 */
#include "practice/stage/Words.h"

#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"
#include "net/protocol/stage/Enchant.h"
#include "net/protocol/stage/Party.h"
#include "practice/stage/Stage.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

namespace {

// What follows a word.
struct Arguments {
    std::wstring first, second;

    // Empty text gives `missing`. The result is held between 0 and 1,000,000, so 5000000 becomes
    // 1000000 and a negative number becomes 0 before it turns unsigned.
    static uint32_t Number(const std::wstring& text, int missing) {
        return std::clamp(text.empty() ? missing : StringUtil::ToInt(text), 0, 1'000'000);
    }
};

void Go(Player& player, const Arguments& arguments) {
    StageLocation location{Hash(arguments.first), uint16_t(Arguments::Number(arguments.second, 0))};
    bool isSquare = arguments.first == SquareGroup;
    Realm& realm = player.stage.realm;
    // A square is looked up together with the name of the first of Squares, while any other stage
    // is opened. If either gives null, the player stays where he is and is told so.
    auto stage = isSquare ? realm.FindStage(location, Squares[0].name) : realm.OpenStage(location);
    if (stage) player.Transfer(stage);
    else player.Refuse(Errors::ErrorCode(L"UnableToJoinStage"));
}

void Give(Player& player, const Arguments& arguments) {
    if (!GetData().itemInfoManager.Retrieve(arguments.first))
        player.Send(FromServer::Chat{0, Constants::ErrorChat,
            Locale::LocalizeText(L"$Practice.NoSuchItem$", {{L"Runtime.Name", arguments.first}})});
    else if (!player.Give(Hash(arguments.first), Arguments::Number(arguments.second, 1)))
        player.Refuse(Errors::ErrorCode(L"InventoryFull"));
}

void Win(Player& player, const Arguments&) {
    for (Actor* other : player.stage.GetActors())
        if (other->team != player.team && other->type != Constants::Misc) other->Kill(&player);
}

// An unknown name brings nobody, but SayWord still counts the line as carried out.
void Bring(Player& player, const Arguments& arguments) {
    if (const Resident* resident = FindResident(arguments.first)) player.stage.Bring(*resident, {player.team}, &player);
}

// Sends messages that nothing else in this server causes.
void Show(Player& player, const Arguments& arguments) {
    constexpr float Moment = 3;
    const std::wstring& what = arguments.first;
    uint32_t number = Arguments::Number(arguments.second, 0);
    // Sends `on` now and `off` three seconds later. `off` is copied into the work, because this
    // function has long returned when the timer runs.
    auto forAMoment = [&](auto on, auto off) {
        player.Send(on);
        player.timers.After(Moment, [&player, off] { player.Send(off); });
    };
    if (what == L"pause") forAMoment(FromServer::Pause{true}, FromServer::Pause{false});
    else if (what == L"collision")
        forAMoment(FromServer::ChangeColState{player.serial, true, player.position},
            FromServer::ChangeColState{player.serial, false, player.position});
    else if (what == L"blind") player.AddBundle(L"Blind", player);
    else if (what == L"frozen") player.AddBundle(L"Frozen", player);
    else if (what == L"terminate") player.Send(FromServer::Terminate{number});
    else if (what == L"error") player.Refuse(int32_t(number));
    else if (what == L"festival") player.Send(FromServer::Chat{0, Constants::SystemChat, L"Festival"});
    else if (what == L"text") player.Send(FromServer::DisplayText{number, Locale::LocalizeText(L"$Practice.Notice$")});
    else if (what == L"ping") {
        // Both messages carry this same value, so the one sent ten seconds later names the ping
        // that it removes.
        constexpr uint32_t Ping = 2;
        player.Send(FromServer::AddMinimapPing{Ping, player.position + player.direction * 300, number});
        player.timers.After(10, [&player] { player.Send(FromServer::RemoveMinimapPing{Ping}); });
    } else if (const ItemSlot* weapon = player.character.Items.Find({Bags::Worn, Bags::WeaponPlace});
               weapon && what == L"magic")
        player.Send(FromServer::AttachMagic{{weapon->Position, weapon->Id, weapon->Instance}});
}

// An entry with null work is listed by DescribeWords but skipped by SayWord's loop. The whole
// phrase has to be bound elsewhere, as Membership binds "ask guild" in player.words.
constexpr struct Word {
    const wchar_t *name, *arguments, *meaning;
    void (*work)(Player&, const Arguments&);
} Words[] = {
    {L"go", L"GROUP LEVEL", L"takes you to a stage: Square 0, NormalScenario 0 to 2, Sandbank 0, Vaults 0 to 1", Go},
    {L"give", L"ITEM COUNT", L"puts items into your bags", Give},
    {L"xp", L"POINTS", L"gives experience",
        [](Player& player, const Arguments& arguments) { player.Gain(Arguments::Number(arguments.first, 100)); }},
    {L"win", L"", L"defeats all enemies", Win},
    {L"die", L"", L"kills you",
        [](Player& player, const Arguments&) {
            if (!player.stage.IsSquare()) player.Kill();
        }},
    {L"bring", L"NAME", L"Tova, Bram or Nils comes to fight at your side", Bring},
    {L"ask", L"WHAT", L"Tova asks you: trade, party, guild, vote, team; in the PvP chat: duel", nullptr},
    {L"show", L"WHAT NUMBER",
        L"pause, collision, magic, terminate, error, lobbyerror, festival, text, ping, blind, frozen", Show},
};

}

bool SayWord(Player& player, const std::wstring& line) {
    // The bool serves as the start index: 1 skips a leading period and 0 keeps the line, so ".win"
    // and "win" are the same word.
    std::wstring said = line.substr(line.starts_with(L'.'));
    // Bound words are compared with the whole line, spaces included, which is why they are tried
    // before it is split.
    if (auto* own = Find(player.words, said)) return (*own)(), true;
    if (auto* far = Find(player.stage.realm.words, said)) return (*far)(player), true;

    std::vector<std::wstring> parts = StringUtil::Split(said, L' ');
    // Makes sure of three parts: "win" gets two empty ones, and whatever follows the third part is
    // dropped.
    parts.resize(3);
    for (const Word& word : Words)
        if (word.work && parts[0] == word.name) return word.work(player, {parts[1], parts[2]}), true;
    return false;
}

std::wstring DescribeWords() {
    std::wstring lines;
    for (const Word& word : Words) lines += Format(L"  .%-6s %-12s %s\n", word.name, word.arguments, word.meaning);
    return lines;
}

}
