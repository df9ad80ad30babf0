#pragma once

#include "engine/core/time.h"

namespace ui {

// Ignores the second tap of a double tap. For buttons that are replaced by another one as soon as they are
// pressed.
//
//   void OnAccept() { if (_taps.Count()) Accept(NextRequest()); }
class DoubleTapGuard final {
 public:
  bool Count() {
    constexpr double pause = 0.4;  // seconds
    const double now = core::Time::UnscaledNow();
    if (now < _countsFrom) return false;
    _countsFrom = now + pause;
    return true;
  }

 private:
  double _countsFrom = 0;
};

}  // namespace ui
