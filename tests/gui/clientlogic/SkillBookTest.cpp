/*
 * Checks how long skills cool down after a cast and when the client refuses to cast at all. Each
 * test enters a stage and then has the server list the skills, as the skill book has to know them
 * before a cast. Time passes only through state.Update, which lets the tests step just over a
 * limit.
 */
#include "gui/clientlogic/SkillBook.h"

#include "Info/InfoDatabase.h"
#include "net/protocol/stage/Combat.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::Hash;

struct SkillBookTest : Tests::StateTest {
    static constexpr uint32_t Slash = Hash(L"Slash"), Whirl = Hash(L"Whirl"), Guard = Hash(L"Guard");

    void Learn() { server.Tell(FromServer::ListSkill{{{Slash, 1}, {Whirl, 1}, {Guard, 1}}}); }

    // Of Slash, Whirl, which is of the same kind, and Guard.
    std::vector<bool> Cooling() const {
        std::vector<bool> cooling;
        for (uint32_t skill : {Slash, Whirl, Guard}) cooling.push_back(state.skills.GetCoolDown(skill).IsRunning());
        return cooling;
    }
};

TEST_F(SkillBookTest, ACastHoldsItsKindUpForAMomentAndItselfUntilItsTimeOrAReset) {
    Enter(L"000101");
    AddPlayer(2, L"Finn");
    Learn();
    server.Tell(FromServer::Cast{2, Slash, 1});
    EXPECT_EQ(Cooling(), (std::vector{false, false, false})) << "it was somebody else's";
    // A status change carries the reset as a flag and counts only for the player whose serial it
    // bears.
    auto struck = [this](uint32_t serial) {
        server.Tell(FromServer::ChangeStatus{
            .objectserial = serial, .hp = 1, .mp = 1, .flag = FromServer::ChangeStatus::ResetsCoolDowns});
    };
    // Three ways to end the cooldown that remains: its own time, a reset and the player's death.
    // With the 1.1 seconds already gone, 3 more make 4.1, enough for Slash.
    const std::function<void()> ends[] = {[&] { state.Update(3); }, [&] { struck(Me); },
        [&] {
            server.Tell(FromServer::PlayerDied{Me, 0});
        }};
    for (const auto& end : ends) {
        server.Tell(FromServer::Cast{Me, Slash, 1});
        EXPECT_EQ(Cooling(), (std::vector{true, true, false}));
        // A reset meant for Finn must leave the player's skills cooling.
        struck(2);
        state.Update(1.1f);
        // The hold on the whole kind is over after 1.1 seconds and frees Whirl, while Slash goes
        // on with its own longer time.
        EXPECT_EQ(Cooling(), (std::vector{true, false, false}));
        end();
        EXPECT_EQ(Cooling(), (std::vector{false, false, false}));
    }
}

TEST_F(SkillBookTest, WhoMayNotCastReadsWhy) {
    // The stage where casting is allowed comes last on purpose: the hare below is tried there, so
    // that only the morph can refuse.
    for (auto [stage, refusal] : {std::pair(L"square", L"Square_UseSkill_Impossible"),
             {L"Tidering", L"PvP_UnStart_UseSkill_Impossible"}, {L"000101", L""}}) {
        Enter(stage);
        Learn();
        boxes.clear();
        state.skills.CheckUseSkill(Slash);
        EXPECT_EQ(boxes, *refusal ? std::vector{BoxText(refusal)} : std::vector<std::wstring>());
        EXPECT_EQ(server.Take<ToServer::Cast>().size(), *refusal ? 0u : 1u);
    }
    Database::Info::StateBundleInfo hare{.name = L"TestHare", .level = 1, .categoryName = L"TestHare", .duration = 60};
    hare.states.push_back({.type = Database::Info::StateInfo::MORPH});
    // Read before the bundle is moved into the database, after which its name can no longer be
    // relied on.
    const uint32_t hash = hare.name.hash;
    Database::DatabaseInstance().stateBundleInfoManager.stateBundles.Put(hash, std::move(hare));
    for (bool isHare : {true, false}) {
        // The last number is 1 to put the state on the player and 0 to take it off, which gives
        // him his skill back.
        server.Tell(FromServer::ChangeStage{Me, hash, uint16_t(isHare)});
        state.skills.CheckUseSkill(Slash);
        EXPECT_EQ(server.Take<ToServer::Cast>().size(), isHare ? 0u : 1u) << "a hare has no sword";
    }
}

}
