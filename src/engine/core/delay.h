#pragma once

#include "engine/core/task.h"

namespace core {

// Ends after so many seconds of game time, at the earliest in the next frame; as cancelled when the token is
// first.
Task<> Delay(double seconds, const CancelToken& token = {});
// The same in real time, also while the game stands still.
Task<> RealDelay(double seconds, const CancelToken& token = {});

}  // namespace core
