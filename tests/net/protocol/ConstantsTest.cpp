/*
 * Checks the lookups that turn numbers for classes, chat types and equipment parts into text and
 * back. Known values pin the names, while wrong numbers and misspelt names show which lookups
 * throw and which give a mild answer.
 */
#include "net/protocol/Constants.h"
#include "base/Exception.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Constants {

TEST(Constants, NamesClasses) {
    for (int type = Duz; type < ClassCount; ++type) EXPECT_EQ(GetClassHash(type), StringUtil::Hash(GetClassStr(type)));
    EXPECT_EQ(GetClassHash(Duz), 6539u);
    EXPECT_EQ(GetClassLocaleKey(Vire), L"$UI.Global.CharacterName.Vire$");
    EXPECT_FALSE(IsCreatableClass(SlimeCharacter));
    EXPECT_TRUE(IsCreatableClass(Zazaz));
    // Neither -1 nor 7 is a class: the name and the hash throw for them, whereas IsCreatableClass
    // just answers false.
    for (int wrong : {-1, 7}) {
        EXPECT_THROW(GetClassStr(wrong), Exception);
        EXPECT_THROW(GetClassHash(wrong), Exception);
        EXPECT_FALSE(IsCreatableClass(wrong));
    }
}

TEST(Constants, ReadsChatTypes) {
    EXPECT_EQ(ConvertStringToChatTypes(L"OneToOneChat"), OneToOneChat);
    EXPECT_EQ(ConvertStringToChatTypes(L"SystemInfoChat"), 13);
    EXPECT_THROW(ConvertStringToChatTypes(L"teamchat"), Exception);
}

// Cash parts share the default of the plain part, as CashWeapon and Weapon do for Duz. An unknown
// class or part, or one without a default, gives an empty name and no exception.
TEST(Constants, NamesDefaultParts) {
    struct {
        int classType, part;
        const wchar_t* name;
    } cases[] = {{Duz, Weapon, L"Duz_Weapon_000"}, {Duz, CashWeapon, L"Duz_Weapon_000"},
        {Zazaz, CashFoot, L"Zazaz_Foot_000"}, {Vazuz, Support, L"Vazuz_Support_000"}, {Dore, Support, L""},
        {Dore, CashSupport, L""}, {SlimeCharacter, CashBody, L"CSlime"}, {SlimeCharacter, Head, L""},
        {Duz, Necklace, L""}, {Duz, Mask, L""}, {Duz, -1, L""}, {7, Weapon, L""}};
    for (auto& [classType, part, name] : cases)
        EXPECT_EQ(GetDefaultPartName(classType, part), name) << classType << ", " << part;
}

}
