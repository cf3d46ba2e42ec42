#pragma once

#include "base/net/ConnectionPool.h"

#include <functional>
#include <map>
#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A character's PvP record, as the web page of the selected server tells it: one line of key, U+0007, value, U+0008.
class PvPInfo : Kesk::Net::HttpListener {
public:
    enum Field { PvpLevel, WinLose, Rate, LevelRanking, PvpLevelRanking, WinRanking, RateRanking, Fields };

    // The function hears when the texts have changed.
    explicit PvPInfo(std::function<void()> updated) : updated(std::move(updated)) {}

    // Forgets the last character, and any answer about it that is still to come.
    void ApplyPvPInfoData(const std::wstring& characterName, int serverCode);

    // Translated; "-" without a record.
    std::wstring GetPvPInfo(Field field) const;
    bool HasData() const { return hasData; }

private:
    void HttpCompleted(Kesk::Net::Http::Response& response) override;
    bool PvPInfoSetting(const Kesk::Net::Http::Response& response);
    std::wstring GetValue(const std::wstring& key) const;
    std::wstring GetRanking(const std::wstring& key, const std::wstring& changeKey) const;

    std::function<void()> updated;
    std::map<std::wstring, std::wstring> record;
    bool hasData = false;
    std::optional<Kesk::Net::Http::ConnectionPool> pool;
};

}
