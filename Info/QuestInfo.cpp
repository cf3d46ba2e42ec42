/*
 * Checks the conditions of a quest and works out its state from counted events. The table of kinds
 * links each objective type to the event it counts and to the result of a full counter.
 * UpdateParameter raises the caller's counters, one for each objective, and then combines the
 * single results.
 */
#include "Info/QuestInfo.h"

#include <algorithm>

namespace Kesk::Vorxen::Database::Info {

namespace {

struct ObjectiveKind {
    std::wstring_view type, event;
    QuestInfo::Result result; // of a full counter
    bool final;               // for the whole quest, whatever the other objectives say
};

constexpr ObjectiveKind Kinds[] = {
    {L"DefeatNpcs", L"DestroyObject", QuestInfo::Success, false},
    {L"ProtectNpc", L"DestroyObject", QuestInfo::Failure, true},
};

}

void QuestInfo::Objective::CheckType() const {
    // An unknown type stops the reading or writing of the objective with an exception.
    if (std::ranges::find(Kinds, Type, &ObjectiveKind::type) == std::end(Kinds))
        throw Fail(L"invalid obective type : [%s]", Type);
}

bool QuestInfo::Condition::IsSatisfied(const PlayerValues& values) const {
    // Both ends of each range count: with Level 10 and MaxLevel 20 the levels 10 and 20 pass.
    return Level <= values.Level && values.Level <= MaxLevel && PvpLevel <= values.PvpLevel &&
           values.PvpLevel <= PvpMaxLevel && Life <= values.Life && Money <= values.Money &&
           (Class == EveryClass || Class == values.Class);
}

QuestInfo::Result QuestInfo::UpdateParameter(
    std::wstring_view event, uint32_t target, uint32_t count, std::vector<uint32_t>& counters) const {
    // Grows the list so that every objective has a counter, and never shortens it.
    counters.resize(std::max(counters.size(), Objectives.size()));
    int results[3] = {};
    for (size_t i = 0; i < Objectives.size(); ++i) {
        const auto& [type, condition] = Objectives[i];
        const auto* kind = std::ranges::find(Kinds, type, &ObjectiveKind::type);
        if (kind == std::end(Kinds)) continue;
        // Adding in 64 bits keeps a large count from wrapping around. With 4 counted, 3 more and a
        // Count of 5 the counter stops at 5.
        if (event == kind->event && std::ranges::count(condition.Targets, target))
            counters[i] = uint32_t(std::min<uint64_t>(uint64_t(counters[i]) + count, condition.Count));

        Result result = counters[i] == condition.Count ? kind->result : Undecided;
        // Leaves at once, so the objectives behind this one do not count the event.
        if (result && kind->final) return result;
        ++results[result];
    }
    if (results[Undecided]) return Undecided;
    // Also the answer for a quest without objectives of a known kind.
    if (!results[Failure]) return Success;
    if (results[Success]) Log(Level::Data, L"unalbe to decide the quest result. temporarily treated as FAIL");
    return Failure;
}

}
