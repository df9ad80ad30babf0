#pragma once

#include "engine/core/event.h"
#include "engine/core/numbers.h"

namespace devtools {

// Keeps the frame rate that a developer has chosen, whatever the game's own settings say.
class FPSEnforcer {
 public:
  FPSEnforcer();

  void SetFrameRate(double value) { _framerate = core::TruncToInt32(value); }

 private:
  void SetEnforced(bool enforced);
  void Enforce() const;

  bool _enforced = false, _enableVsync = false;
  int32_t _framerate = 60, _usualInterval = 0;
  core::Connection _step, _page;
};

}  // namespace devtools
