#pragma once

#include "engine/core/behaviour.h"

namespace ui {

class RectTransform;

// Centres the target in its bounds once it has overflowed them at a side. From then on the target stays
// centred even if it shrinks again, so that it doesn't jump to and fro.
class RectCentralizer : public core::Behaviour {
 public:
  core::Ref<RectTransform> Bounds, Target;

 protected:
  void Update() override;

 private:
  bool _overflew = false;
};

}  // namespace ui
