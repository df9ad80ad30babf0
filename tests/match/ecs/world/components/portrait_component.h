/*
 * Keeps the angle at zero or above, because only the checking setter can write it.
 */
#pragma once

#include "match/ecs/error.h"
#include "match/ecs/world/label.h"

namespace ecs_test {

class Picture;

struct PortraitComponent {
  ecs_test::Label Label;
  std::shared_ptr<ecs_test::Picture> Picture;

  int32_t Angle() const { return _angle; }
  // Checks before it stores, so a refused angle changes nothing.
  void SetAngle(int32_t angle) {
    if (angle < 0) throw ecs::Error("a portrait doesn't turn left");
    _angle = angle;
  }

 private:
  int32_t _angle = 0;
};

}  // namespace ecs_test
