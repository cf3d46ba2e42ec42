/*
 * Answers a web request with one line of PvP numbers for the character named in it, each written
 * as key, \a, value and \b.
 */
#include "practice/server/PvpRecord.h"

#include "practice/world/World.h"

#include <charconv>

namespace Kesk::Vorxen::Practice {

static std::wstring GetName(std::string_view request) {
    // Without a '=' find gives npos, and npos + 1 is 0, so the name is read from the start of the
    // request.
    std::string_view encoded = request.substr(request.find('=') + 1);
    encoded = encoded.substr(0, encoded.find_first_of("& "));
    std::string name;
    for (size_t i = 0; i < encoded.size(); ++i) {
        uint8_t byte = encoded[i];
        // %41 becomes the single byte 0x41. Bytes are collected before ToWide, because one letter
        // may take several of them.
        if (byte == '%' && i + 2 < encoded.size()) {
            std::from_chars(&encoded[i + 1], &encoded[i + 2] + 1, byte, 16);
            i += 2;
        }
        name += char(byte);
    }
    return StringUtil::ToWide(name);
}

std::string GetPvpRecord(Characters& characters, std::string_view request) {
    const Character* character = characters.Find(GetName(request));
    if (!character) return "no-data\n";
    const TeamMember& info = character->Info;
    const auto& needed = GetData().statusInfoManager.ExpTable.at(0);
    // A percentage: 50 of 200 points gives 25. Level 0 wraps round to a huge unsigned index and
    // gives 0, as does a level beyond the table.
    int exp = info.PvpLevel - 1u < needed.size() ? int(100.0 * info.PvpExp / needed[info.PvpLevel - 1]) : 0;
    int wins = int(character->Wins), losses = int(character->Losses);
    std::string line = Format("level\a%d\bexp\a%d\bwin\a%d\blose\a%d\brate\a%.1f\b", info.PvpLevel, exp, wins, losses,
        100.0 * wins / std::max(1, wins + losses));

    // The ranks are made up.
    line += Format("personal_ranking\a%d\bpersonal_renking_chanage\a0\b", std::max(1, 500 - 8 * info.Level));
    // With 10 wins the three ranks are 330, 370 and 410.
    for (int rank = 300; const char* kind : {"level", "win", "rate"})
        line += Format("pvp_%s_ranking\a%d\bpvp_%s_ranking_change\a%d\b", kind, std::max(1, (rank += 40) - wins), kind,
            wins - losses);
    return line + '\n';
}

}
