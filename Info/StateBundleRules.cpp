/*
 * Compares an added bundle with the active ones of its sort: those of the same category end, and
 * so does the oldest of the others when they fill the limit.
 */
#include "Info/StateBundleRules.h"

namespace Kesk::Vorxen::Database::Info {

std::vector<const StateBundleInfo*> FindReplaced(
    std::span<const StateBundleInfo* const> active, const StateBundleInfo& added) {
    constexpr size_t Limits[] = {3, 4, 4, 1, 0}; // by sort; 0 stacks without limit
    const size_t limit = added.sort < std::size(Limits) ? Limits[added.sort] : 1;
    std::vector<const StateBundleInfo*> replaced, others;
    for (const StateBundleInfo* bundle : active)
        if (limit && bundle->sort == added.sort)
            (bundle->categoryName.hash == added.categoryName.hash ? replaced : others).push_back(bundle);
    // With sort 0 and three others active, the oldest ends and the new one makes three again.
    if (limit && others.size() >= limit) replaced.push_back(others.front());
    return replaced;
}

}
