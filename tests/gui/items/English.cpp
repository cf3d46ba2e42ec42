#include "runtime/config/Config.h"

#include <gtest/gtest.h>

namespace {

// The language in which these tests read what the player is told.
struct English : testing::Environment {
    void SetUp() override { Kesk::Config::ConfigInstance().Set(L"Locale", L"Language", L"English"); }
};

const auto* const environment = testing::AddGlobalTestEnvironment(new English);

}
