#pragma once

struct SDL_SysWMmsg;

namespace input {

// How many seconds ago the mouse did what SDL reports next. nullopt for other events and on other systems.
std::optional<double> AgeOfMouseEvent(const SDL_SysWMmsg& message);

}  // namespace input
