#pragma once

#include "engine/core/behaviour.h"

namespace animation {
class Animator;
}
namespace ui {
class Text;
}

namespace devtools {

// Names the clips that a character plays, with their weights, a line for each layer.
class AnimationTrackerView : public core::Behaviour {
 public:
  static AnimationTrackerView& Create(core::Transform& screen, animation::Animator& animator);

 protected:
  void Update() override;

 private:
  core::Ref<ui::Text> _label;
  core::Ref<animation::Animator> _animator;
};

}  // namespace devtools
