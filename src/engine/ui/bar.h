#pragma once

#include "engine/ui/painter.h"
#include "engine/ui/visual.h"

namespace ui {

// Progress, stamina, experience: how full something is.
class Bar : public Visual {
 public:
  CLONEABLE(Bar)

  float value = 0;                // 0 to 1
  std::optional<float> previous;  // shown pale behind `value`, for what was just lost or will be gained
  Surface track{core::Color{0.024f, 0.094f, 0.247f}, 100};
  Surface filling{Fill(core::Color{0.3f, 0.76f, 1}, core::Color{0.09f, 0.47f, 0.91f}), 100};
  std::optional<Surface> full;  // instead of `filling`, once the bar is full
  float inset = 4;
  int parts = 1;  // the number of parts into which thin lines divide the bar
  bool fromRight = false;

 protected:
  void Paint(Painter& painter) override;
};

}  // namespace ui
