#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
}

namespace presentation {

// Lets the particle system of its object emit from many places at once, at its rate. Its own emission is off.
class ParticleSystemEmissionPoints : public core::Behaviour {
 public:
  std::vector<core::Ref<core::Transform>> points;

 protected:
  void Awake() override;
  void Update() override;

 private:
  float _time = 0;  // since the last ones
};

}  // namespace presentation
