#pragma once

#include "base/Find.h"
#include "gui/core/ToolTip.h"
#include "runtime/resource/Resource.h"

#include <algorithm>
#include <set>

// The tables below "ui2/" that windows and self-drawn things read:
//     auto files = LoadUiTable<StringIndexTable>(L"ui2/Stage/Ping/PingAnimationFileTable.xml");
//     if (const StringInfo* file = Find(files, 3)) ...
namespace Kesk::Vorxen::VorxenUIForCEGUI {

template <class Table> Table LoadUiTable(const std::wstring& file) {
    Table table;
    Resource::ResourceInstance().TryRecords(file, [&](Stream& f) { table.Fields(f); });
    return table;
}

// Reads each file once.
template <class Table> const Table& GetUiTable(const std::wstring& file) {
    static std::map<std::wstring, Table> known;
    const Table* table = Find(known, file);
    return table ? *table : known[file] = LoadUiTable<Table>(file);
}

template <size_t size> struct TableName {
    wchar_t text[size];

    consteval TableName(const wchar_t (&name)[size]) { std::copy_n(name, size, text); }
};

// A file that holds one map or list, under this name.
template <class Container, TableName name> struct UiTable : Container {
    void Fields(auto& f) { f(name.text, static_cast<Container&>(*this)); }
};

// A piece of a sheet, in pixels. Tables may name a picture of the interface instead, or a piece of it:
//     <value Picture="Mirvo/bar"/> <value Picture="Mirvo/bar" Position="(0, 0)" Size="(5, 5)"/>
struct SpriteRegion {
    static constexpr auto TypeName = L"SpriteInfo";
    Math::Vector2 Position, Size;

    void Fields(Stream& f);
};

struct SpriteInfo : SpriteRegion {
    std::wstring Material;

    void Fields(auto& f) {
        f(L"Material", Material);
        SpriteRegion::Fields(f);
    }
};

using SpriteInfos = UiTable<std::map<std::wstring, SpriteInfo>, L"SpriteInfos">;
using SpriteInfosFromIndex = UiTable<std::map<uint32_t, SpriteInfo>, L"SpriteInfosFromIndex">;

// Names that a table lacks share its entry "defualt"; null when it has none.
inline const SpriteInfo* FindOrDefault(const SpriteInfos& sprites, const std::wstring& name) {
    const SpriteInfo* sprite = Find(sprites, name);
    return sprite ? sprite : Find(sprites, L"defualt");
}

// A sheet and its pieces, which sprites know by "0", "1" and so on.
struct UiTableEntry {
    struct Sheet {
        static constexpr auto TypeName = L"material";
        std::wstring MaterialName;

        void Fields(auto& f) { f(L"MaterialName", MaterialName); }
    } MaterialInfo;
    std::map<std::wstring, SpriteRegion> SpriteInfos;

    void Fields(auto& f) {
        f(L"MaterialInfo", MaterialInfo);
        f(L"SpriteInfos", SpriteInfos);
    }
};

// How often an animation runs, what is left of it, and which point of it stands on its place (see Anchor).
struct Loop {
    static constexpr auto TypeName = L"Loop";
    int32_t LoopType = 4; // 0 and 2 vanish at the end
    int32_t LoopMax = -1; // without end
    int32_t PositionType = 1;

    void Fields(auto& f) {
        f(L"LoopType", LoopType);
        f(L"LoopMax", LoopMax);
        f(L"PositionType", PositionType);
    }
};

// A step of an animation. Each of its changes reaches its value when the delay is over.
struct ActionInfo {
    static constexpr auto TypeName = L"ActionInfo";
    float Delay = 0;
    int32_t Visible = 1;
    std::wstring Material; // of a picture that is shown from now on
    Math::Vector2 SrcPos, SrcSize;
    int32_t AlphaType = 0; // 0 opaque, 1 at once, 2 from what it was, 3 from 0, others from 255
    uint32_t Alpha = 255;
    int32_t MoveType = 0; // 1 at once, 2 from 0, 3 from where it was, 4 from MoveFrom; beside its place: 5 from 0, 6
    Math::Vector2 MoveFrom, MovePos;
    int32_t ScaleType = 0; // 1 at once, 2 from 1, 3 from 0, 4 from what it was, 5 from ScaleFromValue
    Math::Vector2 ScaleFromValue, ScaleValue;

    void Fields(Stream& f);
};

struct UiTableRecord {
    Loop LoopInfo;
    std::map<int32_t, ActionInfo> ActionTable; // in this order

    void Fields(auto& f) {
        f(L"LoopInfo", LoopInfo);
        f(L"ActionTable", ActionTable);
    }

    // Takes all pictures from another place of their sheet. Unused by the game.
    void SetAllSrcPos(Math::Vector2 to) {
        for (auto& [key, action] : ActionTable) action.SrcPos = to;
    }
    void Save(const std::wstring& path);
};

struct UiNumberRecord : UiTableRecord, UiTableEntry {
    struct Number {
        static constexpr auto TypeName = L"Number";
        std::wstring SpriteFile;
        int32_t NumberWidth = 0; // from one digit to the next

        void Fields(auto& f) {
            f.Optional(L"SpriteFile", SpriteFile);
            f(L"NumberWidth", NumberWidth);
        }
    } NumberInfo;

    void Fields(auto& f) {
        UiTableEntry::Fields(f);
        f(L"LoopInfo", LoopInfo);
        f(L"NumberInfo", NumberInfo);
        f(L"ActionTable", ActionTable);
    }
};

using FontInfoTable = UiTable<std::map<uint32_t, FontInfo>, L"FontInfoTable">;

struct StringInfo {
    static constexpr auto TypeName = L"StringInfo";
    std::wstring WString;

    void Fields(auto& f) { f(L"WString", WString); }
};
using StringIndexTable = UiTable<std::map<int32_t, StringInfo>, L"StringIndexTable">;
using StringMap = UiTable<std::map<std::wstring, StringInfo>, L"StringMap">;

struct StringArray {
    static constexpr auto TypeName = L"StringArray";
    std::wstring name;
    std::vector<std::wstring> strings;

    void Fields(auto& f) {
        f(L"name", name);
        f(L"strings", strings);
    }
};
using StringArrays = UiTable<std::vector<StringArray>, L"StringArrays">;

// Where a help text stands.
struct TipInfo {
    static constexpr auto TypeName = L"TipInfo";
    Math::Vector2 Pos;
    int32_t Width = 0;
    std::wstring Text;

    void Fields(auto& f) {
        f(L"Pos", Pos);
        f(L"Width", Width);
        f(L"Text", Text);
    }
};
using TipInfos = UiTable<std::map<std::wstring, TipInfo>, L"TipInfos">;

// The cell of a skill on its tab.
struct SkillPosInfo {
    static constexpr auto TypeName = L"SkillPosInfo";
    std::wstring SkillId;
    int32_t Pos = 0;

    void Fields(auto& f) {
        f(L"SkillId", SkillId);
        f(L"Pos", Pos);
    }
};
using SkillPosInfos = UiTable<std::map<std::wstring, SkillPosInfo>, L"SkillPosInfos">;

// A phrase that a character says, and where it is heard and seen.
struct VoiceChatInfo {
    static constexpr auto TypeName = L"VoiceChatInfo";
    std::wstring ChatMessage, ChatSound;
    int32_t PingAnimation = -1, ObjectAnimation = -1;
    bool IconBallonDisplay = true, IconArrowDisplay = true, VoiceSoundPlay = true, ChattingListDisplay = true,
         ChattingBallonDisplay = true;

    void Fields(Stream& f);
};
using VoiceChatInfos = UiTable<std::map<int32_t, VoiceChatInfo>, L"VoiceChatInfos">;

struct VoiceInfo {
    static constexpr auto TypeName = L"VoiceInfo";
    int32_t Number = 0; // of the phrase

    void Fields(auto& f) { f(L"Number", Number); }
};

// Phrases of which one is said.
struct VoiceGroup {
    static constexpr auto TypeName = L"VoiceGroup";
    std::vector<VoiceInfo> GroupList;

    void Fields(auto& f) { f(L"GroupList", GroupList); }
};
using VoiceIndexGroupTable = UiTable<std::map<int32_t, VoiceGroup>, L"VoiceIndexGroupTable">;

// What is said to combos.
struct ComboMentData {
    struct DisplayTypes {
        static constexpr auto TypeName = L"ComboMentDisplayType";
        int32_t HealerComboDisplayType = 0, KnightComboDisplayType = 0, WizardComboDisplayType = 0,
                ThiefComboDisplayType = 0;

        void Fields(auto& f) {
            f(L"HealerComboDisplayType", HealerComboDisplayType);
            f(L"KnightComboDisplayType", KnightComboDisplayType);
            f(L"WizardComboDisplayType", WizardComboDisplayType);
            f(L"ThiefComboDisplayType", ThiefComboDisplayType);
        }
    } ComboDisplayTypeInfo;

    struct Comment {
        static constexpr auto TypeName = L"ComboMentInfo";
        float SentinelCount = 0;
        std::wstring SoundFileName;

        void Fields(auto& f) {
            f(L"SentinelCount", SentinelCount);
            f(L"SoundFileName", SoundFileName);
        }
    };
    std::map<std::wstring, Comment> ComboMentInfos;

    void Fields(auto& f) {
        f(L"ComboDisplayTypeInfo", ComboDisplayTypeInfo);
        f(L"ComboMentInfos", ComboMentInfos);
    }
};

// A tab of the chat and the kinds of chat that it shows.
struct ChattingTabPageInfo {
    static constexpr auto TypeName = L"ChattingTabPageInfo";
    std::wstring Command, DisplayName, ToolTip, DefaultString;
    std::set<int> Messages; // chat types, which the file calls by name

    void Fields(Stream& f);
};

struct ChattingTabPagesLoader : UiTable<std::vector<ChattingTabPageInfo>, L"ChattingTabPages"> {
    const ChattingTabPageInfo& GetChattingTabPageInfo(int index) const; // unused by the game
};

// What many of the self-drawn things over the scene look like; loaded once.
struct UiResourceTables {
    static const UiResourceTables& Instance();

    SpriteInfosFromIndex quickIcons = LoadUiTable<SpriteInfosFromIndex>(L"ui2/Stage/Quick/IconTable.xml");
    UiTableEntry chatBalloon = LoadUiTable<UiTableEntry>(L"ui2/stage/ChatBalloon.xml");
    UiTableEntry chatSkyColorBalloon = LoadUiTable<UiTableEntry>(L"ui2/stage/ChatSkyColorBalloon.xml");
    UiTableEntry npcHpGauge = LoadUiTable<UiTableEntry>(L"ui2/Stage/npchpgauge.xml");
    UiTableEntry playerHpGauge = LoadUiTable<UiTableEntry>(L"ui2/Stage/playerhpgauge.xml");
    UiTableEntry playerMpGauge = LoadUiTable<UiTableEntry>(L"ui2/Stage/playermpgauge.xml");
    UiTableEntry arrow = LoadUiTable<UiTableEntry>(L"ui2/Stage/Quick/arrow.xml");
    UiTableEntry blindSkin = LoadUiTable<UiTableEntry>(L"ui2/BlindSkin.xml");
    UiTableEntry storeBalloon =
        LoadUiTable<UiTableEntry>(L"ui2/stage/popup/PlayerStore/PlayerStoreBackBalloonWindowSkin.xml");
    UiTableEntry storeBalloonPressed =
        LoadUiTable<UiTableEntry>(L"ui2/stage/popup/PlayerStore/PlayerStoreBackMouseDownBalloonWindowSkin.xml");
    UiTableEntry guildMark = LoadUiTable<UiTableEntry>(L"ui2/Guild/Mark/DefaultGuildMark.xml");
    UiTableEntry bestGuildMark = LoadUiTable<UiTableEntry>(L"ui2/Guild/Mark/BestGuildMark.xml");
};

// The animations in the files that a "StringIndexTable" lists, in its order.
std::vector<UiTableRecord> LoadWidgetTable(const std::wstring& file);

struct UiAnimationTables {
    static const UiAnimationTables& Instance();

    StringIndexTable minimapVoiceChat = LoadUiTable<StringIndexTable>(L"ui2/Animations/VoiceChat/Minimap/AniTable.xml");
    std::vector<UiTableRecord> levelUp =
        LoadWidgetTable(L"ui2/Animations/CharacterAnimations/Global/LevelUp/LevelUpAni.xml");
};

// What characters say in voice chats, by class.
struct GUIDatabase {
    static const GUIDatabase& Instance();
    GUIDatabase();

    std::map<int, VoiceChatInfos> voiceChatTables;
    std::map<int, VoiceIndexGroupTable> voiceChatIndexGroups;
};

}
