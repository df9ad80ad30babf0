#pragma once

#include "engine/core/vector.h"

namespace match {

enum class InputMessageType : int32_t;

struct ReplayPlayerState {
  int32_t id = 0;
  int32_t tick = 0;
  float x = 0, z = 0;
};

// Where players and ball were right after an input had been applied.
struct ReplayInputState {
  int32_t globalTick = 0;
  InputMessageType inputType{};
  int32_t ownerId = 0;
  std::vector<ReplayPlayerState> players;
  int32_t ballTick = 0;
  core::Vector3 ball;
  bool ballInPlay = false;
};

}  // namespace match
