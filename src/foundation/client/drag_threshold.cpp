/*
 * Turns a distance in millimetres into whole pixels for the UI's drag threshold: at 254 DPI, 2 mm
 * become 20 pixels.
 */
#include "foundation/client/drag_threshold.h"

#include "engine/input/input.h"
#include "engine/ui/pointers.h"

namespace foundation {

void DPIDragThreshold::UpdatePixelDragThreshold(float mmDragThreshold) {
  constexpr float mmToInches = 0.0393701f;
  const float pixels = std::nearbyint(mmDragThreshold * mmToInches * input::Input::Dpi());
  // Stays at one pixel or more, even if the DPI is tiny or zero.
  ui::Pointers::DragThresholdInPixels = std::max(pixels, 1.f);
}

}  // namespace foundation
