#pragma once

namespace foundation {

struct DPIDragThreshold {
  // How far a finger moves on the glass before its touch is a drag.
  static void UpdatePixelDragThreshold(float mmDragThreshold);
};

}  // namespace foundation
