/*
 * Describes the skills and skill categories of a class as records whose Fields methods hand the
 * stored members, with their names, to a visitor f that reads or writes them. A group lists its
 * levels by skill name, and once a whole list has been read, LinkSkillInfos turns these names into
 * pointers to the SkillInfo records. The pointers lead into the list's own Skills, so they hold as
 * long as that vector lives and isn't reallocated.
 */
#pragma once

#include "Info/Name.h"

namespace Kesk::Vorxen::Database::Info {

// The skills of one class, whose name the list bears.
struct SkillInfoList {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList";

    // A skill at one level.
    struct SkillInfo {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList::SkillInfo";

        struct PrecedingSkill {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList::SkillInfo::PrecedingSkill";
            Name GroupName;
            int32_t Lv = 0;

            void Fields(auto& f) {
                f(L"GroupName", GroupName);
                f(L"Lv", Lv);
            }
        };

        // An item that a use takes.
        struct Reagent {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList::SkillInfo::Reagent";
            // Written with its namespace because the member Name hides the type Name within this
            // struct.
            Info::Name Name;
            int32_t Cnt = 0;

            void Fields(auto& f) {
                f(L"Name", Name);
                f(L"Cnt", Cnt);
            }
        };

        Info::Name Name, ActionName;
        float Cooldown = 0;
        uint16_t Level = 0; // of the character
        std::vector<PrecedingSkill> PrecedingSkills;
        float Mp = 0, Hp = 0;
        std::vector<Reagent> Reagents;
        std::wstring Description;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"ActionName", ActionName);
            f(L"Cooldown", Cooldown);
            f(L"Level", Level);
            f.Optional(L"PrecedingSkills", PrecedingSkills);
            f.Optional(L"Mp", Mp);
            f.Optional(L"Hp", Hp);
            f.Optional(L"Reagents", Reagents);
            f(L"Description", Description);
        }
    };

    // A skill that can be learnt, with all its levels.
    struct SkillGroup {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList::SkillGroup";

        struct Skill {
            static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillInfoList::SkillGroup::Skill";
            Info::Name Name;
            // Set by LinkSkillInfos and not handed to f. A copy of the list keeps pointers into
            // the Skills of the list it was copied from, until it is linked again.
            const SkillInfo* Info = nullptr; // in the same list, if it is there

            void Fields(auto& f) { f(L"Name", Name); }
        };

        Info::Name Name, Category;
        std::wstring DisplayName, Property;
        // 0 stands for not given, and reading replaces it with SkillCount.
        uint8_t CommonerMaxLv = 0;
        std::vector<uint32_t> PossibleWhenHit;
        std::vector<Skill> Skills; // from level 1
        // Counted from Skills on reading, not stored; eight bits hold up to 255.
        uint8_t SkillCount = 0;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"Category", Category);
            f.Optional(L"DisplayName", DisplayName);
            f.Optional(L"Property", Property);
            f.Optional(L"CommonerMaxLv", CommonerMaxLv);
            f.Optional(L"PossibleWhenHit", PossibleWhenHit);
            f(L"Skills", Skills);
            // The rest derives members from what was just read, so writing stops here and leaves
            // the record as it is.
            if (!f.reading) return;
            SkillCount = uint8_t(Skills.size());
            // Needs SkillCount first: with three skills a 0 becomes 3, while a given 2 stays 2.
            if (!CommonerMaxLv) CommonerMaxLv = SkillCount;
        }
    };

    Info::Name Name;
    std::vector<SkillInfo> Skills;
    std::vector<SkillGroup> SkillGroups;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Skills", Skills);
        f(L"SkillGroups", SkillGroups);
        // Comes last because linking needs Skills filled and no longer growing, and the entries of
        // SkillGroups to write to.
        if (f.reading) LinkSkillInfos();
    }

    const SkillInfo* GetSkillInfo(const std::wstring& name) const;
    // Takes the hash itself and, unlike GetSkillInfo, logs nothing when it is not found.
    const SkillGroup* FindSkillGroup(uint32_t hash) const { return FindNamed(SkillGroups, hash); }
    void LinkSkillInfos();
};

// The skill categories of one class, whose name the list bears.
struct SkillCategoryList {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillCategoryList";

    struct SkillCategoryInfo {
        static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::SkillCategoryList::SkillCategoryInfo";
        Info::Name Name;
        float Cooldown = 0;
        uint16_t Order = 0;

        void Fields(auto& f) {
            f(L"Name", Name);
            f(L"Cooldown", Cooldown);
            f(L"Order", Order);
        }
    };

    Info::Name Name;
    std::vector<SkillCategoryInfo> Categorys;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"Categorys", Categorys);
    }
};

}
