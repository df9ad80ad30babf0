#pragma once

#include "engine/ui/visual.h"

namespace ui {

// A spinner, to show while something loads.
class LoadingCircle : public Visual {
 public:
  CLONEABLE(LoadingCircle)
  static LoadingCircle& Create(core::Transform& parent, float size = 120);

  float rotateSpeed = 300;  // degrees a second

 protected:
  void Update() override;
  void Paint(Painter& painter) override;
};

}  // namespace ui
