#pragma once

#include "engine/core/event.h"

namespace input {

// Listens to the program's window for as long as the Connection lives: touches, mouse, keys and typing go to
// Input; focus, minimising and closing to core::Application.
[[nodiscard]] core::Connection ListenToWindow();

inline bool TakesSeveralFingers = true;  // else others don't count while one is down

std::vector<int32_t> RefreshRates();  // that its screen can show, a second

}  // namespace input
