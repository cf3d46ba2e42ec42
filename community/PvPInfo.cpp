/*
 * Fetches a character's PvP record over HTTP and turns it into display texts. ApplyPvPInfoData
 * clears the state and sends the request, and HttpCompleted later parses the answer into record.
 * GetPvPInfo then builds each text from that map on demand. hasData guards the map: while it is
 * false, each field reads "-", whatever a broken answer may have left behind. The updated callback
 * runs after hasData has changed, so a listener may read the texts at once.
 */
#include "community/PvPInfo.h"

#include "base/Log.h"
#include "base/net/PercentEncode.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static std::wstring GetLabel(const std::wstring& name) {
    return Locale::LocalizeText(L"$UI.Global.Label.CharacterDlg_PvPnRankingPage_" + name + L'$');
}

void PvPInfo::ApplyPvPInfoData(const std::wstring& characterName, int serverCode) {
    Log(Level::Trace, L"PvPInfo - ApplyPvPInfoData()");
    // Replacing the pool destroys the former one together with its requests, so a late answer
    // about the previous character can't fill the new record.
    pool.emplace();
    hasData = false;
    updated();
    const MirvoBase::Info::ServerInfo* server = MirvoBase::DisplayDatabase::Instance().FindServerOrFirst(serverCode);
    // Without a server the texts simply stay at "-", as listeners have already been told.
    if (!server) return;
    Log(Level::Trace, L"PvPInfo - user name = %s", characterName);
    auto query = Format("CharacterName=%s&GameServer=%d", Kesk::Net::Http::PercentEncode(characterName), server->Code);
    pool->Request({.url = StringUtil::ToNarrow(server->GuildPvPInfoAddr), .query = query}, *this);
}

void PvPInfo::HttpCompleted(Kesk::Net::Http::Response& response) {
    Log(Level::Trace, L"PvPInfo - HttpCompleted()");
    record.clear();
    hasData = PvPInfoSetting(response);
    updated();
}

bool PvPInfo::PvPInfoSetting(const Kesk::Net::Http::Response& response) {
    Log(Level::Trace, L"PvPInfo - PvPInfoSetting()");
    // The whole status line is compared, so any other version, code or reason phrase counts as no
    // record.
    if (response.status != "HTTP/1.1 200 OK") return false;
    // Only the first line counts. Without a line break find gives npos, and substr takes the whole
    // body.
    std::wstring line = StringUtil::ToWide(response.body.substr(0, response.body.find('\n')));
    if (line.empty() || line == L"no-data" || line == L"error") return false;
    auto pieces = StringUtil::Split(line, L'\b');
    pieces.pop_back(); // what follows the last separator
    for (const std::wstring& piece : pieces) {
        size_t separator = piece.find(L'\a');
        if (separator == piece.npos) {
            Log(Level::Info, L"PvPInfo - Invalid Token found.");
            return false;
        }
        std::wstring value = piece.substr(separator + 1);
        // A value with a decimal point is kept as it came, and the rest are formatted as whole
        // numbers for the locale.
        record[piece.substr(0, separator)] =
            value.find(L'.') != value.npos ? value : Locale::LocaleInstance().GetNumberText(StringUtil::ToInt(value));
    }
    return true;
}

std::wstring PvPInfo::GetValue(const std::wstring& key) const {
    const std::wstring* value = Find(record, key);
    return value ? *value : L"-";
}

// Puts the change in front of the rank: a change of "3" and a rank of "12" give "(▲3) 12". A
// change of "0" shows the Entered label instead of an arrow, and a negative one keeps its minus
// sign behind the ▼.
std::wstring PvPInfo::GetRanking(const std::wstring& key, const std::wstring& changeKey) const {
    std::wstring change = GetValue(changeKey);
    change = change == L"0" ? GetLabel(L"Entered") : (StringUtil::ToInt(change) > 0 ? L'▲' : L'▼') + change;
    return L'(' + change + L") " + GetValue(key);
}

std::wstring PvPInfo::GetPvPInfo(Field field) const {
    Log(Level::Trace, L"PvPInfo - GetPvPInfo()");
    if (!hasData) return L"-";
    switch (field) {
    case PvpLevel: return Format(L"Lv. %s(EXP : %s%%)", GetValue(L"level"), GetValue(L"exp"));
    case WinLose: return GetValue(L"win") + GetLabel(L"Win") + L'/' + GetValue(L"lose") + GetLabel(L"Lose");
    case Rate: return GetValue(L"rate") + L'%';
    // Keys are compared exactly, so their spelling here has to be that of the page.
    case LevelRanking: return GetRanking(L"personal_ranking", L"personal_renking_chanage");
    case PvpLevelRanking: return GetRanking(L"pvp_level_ranking", L"pvp_level_ranking_change");
    case WinRanking: return GetRanking(L"pvp_win_ranking", L"pvp_win_ranking_change");
    default: return GetRanking(L"pvp_rate_ranking", L"pvp_rate_ranking_change");
    }
}

}
