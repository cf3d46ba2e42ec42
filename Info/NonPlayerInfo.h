/*
 * Defines the records for non-players, for the resistances of races and for the growth of stats by
 * level. Each stored type has a Fields template that hands its members with their keys to a
 * stream, so the same list serves reading and writing, and nested types are reached through the
 * Fields of their owner. Two of them do more while reading: NonPlayerInfo fills in a missing start
 * action, and BasicStatInfo derives its level table from the rows just read.
 */
#pragma once

#include "Info/ActionInfo.h"

namespace Kesk::Vorxen::Database::Info {

struct NonPlayerInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NonPlayerInfo";

    // MiscInfo uses this type and Jewel for its own lists, so a new field here changes both kinds
    // of records.
    struct Item {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NonPlayerInfo::Item";
        float Probability = 0;
        Info::Name Name;

        void Fields(auto& f) {
            f(L"Probability", Probability);
            f(L"Name", Name);
        }
    };

    struct Jewel {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NonPlayerInfo::Jewel";
        uint8_t Type = 0;
        uint16_t Cnt = 0;

        void Fields(auto& f) {
            // Passed to the stream as 16 bits although the member has 8, so the stored width must
            // not be taken from the member.
            As<uint16_t>(f, L"Type", Type);
            f(L"Cnt", Cnt);
        }
    };

    struct OffensiveSkillList {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NonPlayerInfo::OffensiveSkillList";

        struct SkillList {
            static constexpr auto TypeName =
                L"Kesk::Vorxen::Database::Info::NonPlayerInfo::OffensiveSkillList::SkillList";

            struct Skill {
                static constexpr auto TypeName =
                    L"Kesk::Vorxen::Database::Info::NonPlayerInfo::OffensiveSkillList::SkillList::Skill";
                Name SkillName;
                float Probability = 0;

                void Fields(auto& f) {
                    f.Optional(L"SkillName", SkillName);
                    f.Optional(L"Probability", Probability);
                }
            };

            // Belongs to the whole list, while each skill in it has a probability of its own.
            float Range = 0;
            std::vector<Skill> Skills;

            void Fields(auto& f) {
                f.Optional(L"Range", Range);
                f.Optional(L"Skills", Skills);
            }
        };

        float AggressiveMode = 0;
        // Two lists of the same shape under different keys; each entry is a SkillList with its own
        // Range.
        std::vector<SkillList> NormalSkills, AggressiveSkills;

        void Fields(auto& f) {
            f.Optional(L"AggressiveMode", AggressiveMode);
            f.Optional(L"NormalSkills", NormalSkills);
            f.Optional(L"AggressiveSkills", AggressiveSkills);
        }
    };

    // The member Name hides the type of the same name inside the struct, hence the qualified
    // Info::Name for the members.
    Info::Name Name, TemplateName, ActionListName;
    int32_t Class = 0;
    std::wstring DisplayName;
    int32_t Race = 0, NpcType = 0;
    std::vector<Item> Items;
    std::vector<Info::Name> UnidentifiedItems;
    std::vector<Jewel> Jewels;
    uint32_t Lv = 0, Exp = 0;
    float Radius = 0, Sight = 0, TribeSight = 0, AttackRange = 0;
    OffensiveSkillList OffensiveSkills;
    Math::Vector3 Scale;
    Info::Name StartAction;
    std::wstring BasicStat, AnimationPath, EffectCategory;
    std::vector<int32_t> Resists;
    std::vector<ActionInfo::State> States;
    std::wstring Description;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"TemplateName", TemplateName);
        f(L"ActionListName", ActionListName);
        f.Optional(L"Class", Class);
        f(L"DisplayName", DisplayName);
        f(L"Race", Race);
        f(L"NpcType", NpcType);
        f(L"Items", Items);
        f(L"UnidentifiedItems", UnidentifiedItems);
        f(L"Jewels", Jewels);
        f(L"Lv", Lv);
        f(L"Exp", Exp);
        f(L"Radius", Radius);
        f(L"Sight", Sight);
        f(L"TribeSight", TribeSight);
        f(L"AttackRange", AttackRange);
        f(L"OffensiveSkills", OffensiveSkills);
        f(L"Scale", Scale);
        f.Optional(L"StartAction", StartAction);
        // Runs only while reading, so writing never changes the record. The assignment builds a
        // whole Name, which sets the text and its hash together; setting the text alone would
        // leave the hash of the empty one.
        if (f.reading && StartAction.text.empty()) StartAction = L"Stand";
        f(L"BasicStat", BasicStat);
        f(L"AnimationPath", AnimationPath);
        f(L"EffectCategory", EffectCategory);
        f(L"Resists", Resists);
        f(L"States", States);
        f.Optional(L"Description", Description);
    }
};

// How much of each kind of damage every race resists.
struct BasicResist {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NPCInfoManager::BasicResist";

    struct Resist {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::NPCInfoManager::BasicResist::Resist";
        // The order ties each key to its index in values: FIRE is 0, WATER is 1, INDEPENDENCE is
        // 10. Moving a key changes the meaning of the indexes and the order in which the fields
        // are stored.
        static constexpr Serializer::Key Kinds[] = {L"FIRE", L"WATER", L"ICE", L"LIGHTNING", L"LAND", L"WIND",
            L"POISON", L"LIGHT", L"CURSE", L"PHYSICAL", L"INDEPENDENCE"};
        float values[std::size(Kinds)] = {};

        void Fields(auto& f) {
            // The array of keys sets the size of values too, so the loop covers both without a
            // separate count.
            for (size_t kind = 0; kind < std::size(Kinds); ++kind) f(Kinds[kind], values[kind]);
        }
    };

    // Works like Kinds, one level up: rows[3].values[1] is what DEMON resists of WATER.
    static constexpr Serializer::Key Races[] = {L"MONSTER", L"ANIMAL", L"HUMAN", L"DEMON", L"UNDEAD", L"PLANT",
        L"GIANT", L"FAIRY", L"DRAGON", L"INSTRUMENT", L"SUMMONED"};
    Resist rows[std::size(Races)];

    void Fields(auto& f) {
        for (size_t race = 0; race < std::size(Races); ++race) f(Races[race], rows[race]);
    }
};

// The values of a class or a non-player at one level.
struct StatusInfo {
    // BuildLevels starts from this 0 and counts the member up as its loop variable, so the first
    // row is added before level 1.
    uint16_t Level = 0;
    int32_t Str = 0, Int = 0, Dex = 0, Vit = 0, Hp = 0, Mp = 0;
};

// The first row of Stats holds the values at level 0, the others what the levels add, again and again.
struct BasicStatInfo {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::BasicStatInfo";

    struct Stat {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::BasicStatInfo::Stat";
        // The order differs from the one in StatusInfo, so values have to be carried over by name
        // and not by position.
        int32_t Str = 0, Dex = 0, Vit = 0, Int = 0;

        void Fields(auto& f) {
            f(L"Str", Str);
            f(L"Dex", Dex);
            f(L"Vit", Vit);
            f(L"Int", Int);
        }
    };

    Info::Name Name;
    std::vector<Stat> Stats;
    // Derived from Stats and not stored. Level 1 is at index 0 and level 99 at index 98; the list
    // is empty if Stats has less than two rows.
    std::vector<StatusInfo> Levels; // from level 1

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Stats", Stats);
        // Has to come after Stats is read. Code that changes Stats later must call BuildLevels
        // itself, or GetStat goes on returning the old sums.
        if (f.reading) BuildLevels();
    }

    void BuildLevels();

    // Null outside the levels 1 to 99.
    const StatusInfo* GetStat(int level) const;
};

}
