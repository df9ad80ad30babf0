#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"
#include "engine/core/rect.h"

namespace foundation {

// Devices whose safe areas can be simulated.
ENUM(SimulatedDeviceType, uint8_t, None, iPhoneX, iPhoneXsMax, Pixel3XL, OneVision, Notchless)

// The part of the screen that the device leaves free, as beside a notch. See ui::Canvas::SafeArea for layout
// units.
struct SafeAreaUtils {
  static void Simulate(SimulatedDeviceType device);
  static core::Rect GetNormalizedSafeArea();  // shares of the screen
};

struct SafeAreaSide {
  bool enabled = false;
  bool reverse = false;           // counts from the screen's edge instead of the parent's
  float safeAreaExtraOffset = 0;  // layout units
};

// Keeps chosen edges of its rectangle inside the safe area.
class SafeArea : public core::Behaviour {
 public:
  CLONEABLE(SafeArea)
  SafeAreaSide top, bottom, left, right;

  // Called automatically when this is enabled and when the screen changes. Call it yourself if sides are set
  // later, or if the layout is measured earlier.
  void Fit();

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace foundation
