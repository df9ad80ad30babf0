#pragma once

#include "engine/ui/visual.h"
#include "ui/theme/widgets.h"

namespace ui {

// Pieces of paper that fall and turn all over their parent, once, and are gone.
class FallingConfetti final : public Visual {
 public:
  CLONEABLE(FallingConfetti)
  static FallingConfetti& Create(theme::Parent parent);

  void Play();

 protected:
  void Update() override;
  void Paint(Painter& painter) override;

 private:
  float _elapsed = 0;
};

}  // namespace ui
