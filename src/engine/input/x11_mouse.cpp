// X11's headers define macros such as None. A folder's sources are compiled together in alphabetical order:
// this file's name must stay the last.
#include "engine/input/x11_mouse.h"

#include <SDL2/SDL_syswm.h>

namespace input {

std::optional<double> AgeOfMouseEvent([[maybe_unused]] const SDL_SysWMmsg& message) {
#ifdef SDL_VIDEO_DRIVER_X11
  if (message.subsystem != SDL_SYSWM_X11) return {};
  const XEvent& event = message.msg.x11.event;
  uint32_t time = 0;  // milliseconds of the system's steady clock
  switch (event.type) {
    case ButtonPress:
    case ButtonRelease: time = static_cast<uint32_t>(event.xbutton.time); break;
    case MotionNotify: time = static_cast<uint32_t>(event.xmotion.time); break;
    default: return {};
  }
  const auto now = std::chrono::duration_cast<std::chrono::milliseconds>(
      std::chrono::steady_clock::now().time_since_epoch());
  const auto age = static_cast<int32_t>(static_cast<uint32_t>(now.count()) - time);
  return age >= 0 ? std::optional(age / 1000.0) : std::nullopt;
#else
  return {};
#endif
}

}  // namespace input
