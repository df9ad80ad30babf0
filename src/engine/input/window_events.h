#pragma once

#include "engine/core/event.h"

namespace input {

// Listens to the program's window for as long as the Connection lives: touches, mouse, keys and typing go to
// Input; focus, minimising and closing to core::Application.
[[nodiscard]] core::Connection ListenToWindow();

inline bool AllowsMultiTouch = true;  // false: only one finger counts at a time

std::vector<int32_t> RefreshRates();  // that the screen supports, in Hz

}  // namespace input
