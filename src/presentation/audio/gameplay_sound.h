#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace presentation {

struct GameplayAudioObjects;

// While the ball hangs in the air, as it does for a late stroke, the arena sounds slower and slower.
class GameplaySound : public core::Behaviour {
 public:
  void Setup(std::shared_ptr<const GameplayAudioObjects> sounds, core::SceneObject& ball);

 protected:
  void Update() override;

 private:
  std::shared_ptr<const GameplayAudioObjects> _sounds;
  core::Ref<core::SceneObject> _ball;
  core::Vector3 _lastPosition;
  float _stillTime = 0;  // seconds
};

}  // namespace presentation
