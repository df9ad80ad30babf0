#pragma once

struct SDL_SysWMmsg;

namespace input {

// How many seconds ago the mouse did what SDL tells next. Nothing for other events, and on other systems.
std::optional<double> AgeOfMouseEvent(const SDL_SysWMmsg& message);

}  // namespace input
