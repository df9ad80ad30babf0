#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
}

namespace presentation {

// Makes the object's particle system emit from all `points` at once, at the system's rate. The system's own
// emission is switched off.
class ParticleSystemEmissionPoints : public core::Behaviour {
 public:
  std::vector<core::Ref<core::Transform>> points;

 protected:
  void Awake() override;
  void Update() override;

 private:
  float _time = 0;  // seconds since the last particles
};

}  // namespace presentation
