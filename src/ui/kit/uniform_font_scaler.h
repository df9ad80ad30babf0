#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace ui {

class Text;

// Texts that belong together, such as the buttons of a row, take the size of the one that had to shrink most.
// Found anew when its object comes to show with other words, or in other room.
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
    float Size;              // without the others
    std::string Words = {};  // as they were measured, and in what room
    core::Vector2 Room = {};
  };
  static bool HasChanged(const Target& target);
  std::vector<Target> _targets;
  bool _isDone = false;
};

}  // namespace ui
