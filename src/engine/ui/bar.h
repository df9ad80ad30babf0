#pragma once

#include "engine/ui/painter.h"
#include "engine/ui/visual.h"

namespace ui {

// Progress, stamina, experience: how full something is.
class Bar : public Visual {
 public:
  CLONEABLE(Bar)

  float value = 0;                // 0 to 1
  std::optional<float> previous;  // shows pale behind it, such as what was just lost or will be gained
  Surface track{core::Color{0.024f, 0.094f, 0.247f}, 100};
  Surface filling{Fill(core::Color{0.3f, 0.76f, 1}, core::Color{0.09f, 0.47f, 0.91f}), 100};
  std::optional<Surface> full;  // instead, once it is full
  float inset = 4;
  int parts = 1;  // thin lines divide it
  bool fromRight = false;

 protected:
  void Paint(Painter& painter) override;
};

}  // namespace ui
