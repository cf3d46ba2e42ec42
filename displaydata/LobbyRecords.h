/*
 * Holds the data behind the lobby: service addresses, servers, the tabs of the stage selection and
 * the last PvP choice. Each record hands its members to a serializer through Fields, pairing a key
 * with a member, and has no other logic. A plain call is for a field that the data must have;
 * Optional lets it be missing, and the initializer then serves as the default. Keys are spelled
 * like the members but belong to the data, so renaming a member must not change its key.
 */
#pragma once

#include "base/serializer/Stream.h"

// Where the client connects, and what it chooses there.
namespace Kesk::Vorxen::MirvoBase::Info {

struct ClientBasicInfo {
    static constexpr auto TypeName = L"ClientBasicInfo";
    uint64_t GameCode = 0;
    std::wstring ErrorReportAddress, ServerPopulationAddress;

    void Fields(auto& f) {
        f(L"GameCode", GameCode);
        f(L"ErrorReportAddress", ErrorReportAddress);
        f(L"ServerPopulationAddress", ServerPopulationAddress);
    }
};

struct ServerInfo {
    static constexpr auto TypeName = L"ServerInfo";
    uint8_t Code = 0;
    uint32_t PossibleAge = 0;
    std::wstring Id, Name, DisplayName, DisplayTooltip, Addr;
    uint16_t Port = 0;
    std::wstring CashWebpageAddr, GuildPvPInfoAddr, ShopInfoAddr, PartyServerAddr;
    uint32_t PartyServerPort = 15557;
    std::wstring GuildServerAddr;
    uint32_t GuildServerPort = 0;
    std::wstring GuildIconSource;

    void Fields(auto& f) {
        f(L"Code", Code);
        f(L"PossibleAge", PossibleAge);
        f(L"Id", Id);
        f(L"Name", Name);
        f(L"DisplayName", DisplayName);
        f(L"DisplayTooltip", DisplayTooltip);
        f(L"Addr", Addr);
        f(L"Port", Port);
        f(L"CashWebpageAddr", CashWebpageAddr);
        f(L"GuildPvPInfoAddr", GuildPvPInfoAddr);
        f(L"ShopInfoAddr", ShopInfoAddr);
        f(L"PartyServerAddr", PartyServerAddr);
        // The address of the party server is required but its port is not; without one, 15557
        // stays. The guild server may be left out altogether, which leaves an empty address and
        // port 0.
        f.Optional(L"PartyServerPort", PartyServerPort);
        f.Optional(L"GuildServerAddr", GuildServerAddr);
        f.Optional(L"GuildServerPort", GuildServerPort);
        f.Optional(L"GuildIconSource", GuildIconSource);
    }
};

// A tab of the stage selection.
struct SelectStageGroupInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::SelectStageGroupInfo";
    uint32_t StageGroupHash = 0;
    std::wstring EpisodeTabID, StageGroupName, EndingButtonName;
    uint32_t EndingButtonShowCondition = 0;
    std::wstring TabButtonEnableIcon, TabButtonDisableIcon;

    void Fields(auto& f) {
        f.Optional(L"StageGroupHash", StageGroupHash);
        f.Optional(L"EpisodeTabID", EpisodeTabID);
        f.Optional(L"StageGroupName", StageGroupName);
        f.Optional(L"EndingButtonName", EndingButtonName);
        f.Optional(L"EndingButtonShowCondition", EndingButtonShowCondition);
        f.Optional(L"TabButtonEnableIcon", TabButtonEnableIcon);
        f.Optional(L"TabButtonDisableIcon", TabButtonDisableIcon);
    }
};

// Refers to its stage groups by hash instead of holding them. The list of hashes is the one field
// that must be present.
struct DungeonInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::MirvoBase::Info::DungeonInfo";
    std::wstring TitleId;
    std::vector<uint32_t> StageGroupHashList;
    std::wstring DungeonImagesetName;

    void Fields(auto& f) {
        f.Optional(L"TitleId", TitleId);
        f(L"StageGroupHashList", StageGroupHashList);
        f.Optional(L"DungeonImagesetName", DungeonImagesetName);
    }
};

// The last selections in PvP.
struct UserHistory {
    static constexpr auto TypeName = L"UserHistory";
    // Until a history has been read, the choice is type 1 and map index 0.
    uint32_t LastSelectPvpType = 1;
    int32_t LastSelectPvpMapIndex = 0;

    void Fields(auto& f) {
        f(L"LastSelectPvpType", LastSelectPvpType);
        f(L"LastSelectPvpMapIndex", LastSelectPvpMapIndex);
    }
};

}
