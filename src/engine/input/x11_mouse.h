#pragma once

struct SDL_SysWMmsg;

namespace input {

// Returns how many seconds ago the mouse event happened that SDL reports next. Returns nullopt for other
// events and on other systems.
std::optional<double> AgeOfMouseEvent(const SDL_SysWMmsg& message);

}  // namespace input
