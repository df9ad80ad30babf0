#pragma once

#include "engine/core/task.h"

namespace core {

// Ends after `seconds` of game time, but not before the next frame. Ends as cancelled if the token is
// cancelled first.
Task<> Delay(double seconds, const CancelToken& token = {});
// The same in real time, also while the game stands still.
Task<> RealDelay(double seconds, const CancelToken& token = {});

}  // namespace core
