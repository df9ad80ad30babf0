#pragma once

#include "engine/core/event.h"

union SDL_Event;

namespace input {

// Reports what this machine's gamepads do to Gamepad.
class Gamepads {
 public:
  Gamepads();
  ~Gamepads();
  void OnEvent(const SDL_Event& event);

 private:
  struct Opened;
  void Use(int32_t id);
  void ReportAxes() const;

  std::vector<std::unique_ptr<Opened>> _opened;
  Opened* _current = nullptr;
  core::Connection _rumble;
};

}  // namespace input
