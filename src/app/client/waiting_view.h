#pragma once

#include "ui/framework/view.h"

namespace app {

// Says what the player waits for, over everything else, until it is destroyed.
class WaitingView : public ui::CanvasView {
 public:
  static WaitingView& Create(std::string_view textKey);
};

}  // namespace app
