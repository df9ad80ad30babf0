#pragma once

#include "engine/core/time.h"

namespace ui {

// For a button under which something else stands once it was pressed: the second tap of a double one doesn't count.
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
