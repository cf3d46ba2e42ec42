#pragma once

#include "Info/StateBundleInfo.h"

#include <span>

namespace Kesk::Vorxen::Database::Info {

// Which of the active bundles, the oldest first, one more ends. Each `sort` holds one of a category, and only so many.
std::vector<const StateBundleInfo*> FindReplaced(
    std::span<const StateBundleInfo* const> active, const StateBundleInfo& added);

}
