#pragma once

#include "engine/core/color.h"
#include "engine/core/scene_object.h"

namespace foundation {

// Gives each mesh below it one of the colours: seats, spectators, flags.
class RandomizeColors : public core::Behaviour {
 public:
  CLONEABLE(RandomizeColors)
  std::vector<core::Color> colors;

  void Randomize();
  void Clear();

 protected:
  void Awake() override { Randomize(); }
};

}  // namespace foundation
