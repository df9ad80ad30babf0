#pragma once

#include "engine/core/color.h"
#include "engine/core/scene_object.h"

namespace foundation {

// Seats, spectators, flags: each mesh below it gets one of the colours.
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
