#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace presentation {

// Runs a glint over the gold of its object when that moves: the faster, the further.
class LunarNewYearGoldEffect : public core::Behaviour {
 public:
  CLONEABLE(LunarNewYearGoldEffect)
  float maxSpeed = 5;              // metres a second
  core::Vector2 minMax = {-1, 1};  // where the glint lies at rest and at `maxSpeed`

 protected:
  void Start() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  core::Vector3 _lastPos;
  float _speed = 0;  // stays when the movement ends
};

}  // namespace presentation
