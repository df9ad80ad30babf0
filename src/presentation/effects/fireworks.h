#pragma once

#include "engine/core/scene_object.h"

namespace presentation {

// Effects that are copied and end by themselves; see SceneObject::CreateTemplate.
using EffectTemplates = std::vector<std::shared_ptr<const core::SceneObject>>;

// Sets something off again and again, at irregular intervals.
class FireworksSource : public core::Behaviour {
 public:
  float rate = 1;        // a second
  float randomRate = 0;  // the share of the rate that may be taken off at random

 protected:
  void Start() override;
  void Update() override;
  virtual void Spawn() = 0;

 private:
  double _startTime = 0;
  float _nextSpawnTime = 0;
};

// Explosions anywhere in a box around the object.
class FireworksBox final : public FireworksSource {
 public:
  core::Vector3 size = core::Vector3::One;
  EffectTemplates explosions;

 protected:
  void Spawn() override;
};

// Flies upwards in its own space, falls ever faster, and ends in an explosion.
class FireworksProjectile final : public core::Behaviour {
 public:
  CLONEABLE(FireworksProjectile)
  float velocity = 1, lifetime = 2, gravity = 0;
  EffectTemplates explosions;

 protected:
  void Update() override;

 private:
  float _time = 0;
};

// Sends projectiles into a cone around its upward direction.
class FireworksEmitter final : public FireworksSource {
 public:
  EffectTemplates projectiles;
  float randomAngle = 10;  // degrees

 protected:
  void Spawn() override;
};

}  // namespace presentation
