#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace ui {

class Text;

// Gives texts that belong together, such as those of a row's buttons, one size: that of the text that had to
// shrink most. If a text or its room has changed, they are measured again when this object is next enabled.
class UniformFontScaler : public core::Behaviour {
 public:
  CLONEABLE(UniformFontScaler)

  void SetTargets(std::vector<core::Ref<Text>> targets);

 protected:
  void OnEnable() override { _isDone = false; }
  void LateUpdate() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  struct Target {
    core::Ref<ui::Text> Text;
    float Size;              // the text's original font size
    std::string Words = {};  // text and room when last measured
    core::Vector2 Room = {};
  };
  static bool HasChanged(const Target& target);
  std::vector<Target> _targets;
  bool _isDone = false;
};

}  // namespace ui
