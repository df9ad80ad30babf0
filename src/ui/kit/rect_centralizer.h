#pragma once

#include "engine/core/behaviour.h"

namespace ui {

class RectTransform;

// Brings the target to the middle of its bounds from the moment when it stands out at a side, and keeps it there: what
// grows and shrinks again shouldn't jump to and fro.
class RectCentralizer : public core::Behaviour {
 public:
  core::Ref<RectTransform> Bounds, Target;

 protected:
  void Update() override;

 private:
  bool _overflew = false;
};

}  // namespace ui
