#pragma once

#include <functional>

namespace Kesk::Tests {

// Polls the socket service until the condition holds, and fails the test when it never does.
void PollUntil(const std::function<bool()>& done);

}
