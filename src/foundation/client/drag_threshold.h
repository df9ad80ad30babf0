#pragma once

namespace foundation {

struct DPIDragThreshold {
  // Sets how many millimetres a finger must move on the screen before its touch becomes a drag.
  static void UpdatePixelDragThreshold(float mmDragThreshold);
};

}  // namespace foundation
