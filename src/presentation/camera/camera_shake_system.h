#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_type.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// The local player's strokes shake the camera, hard ones more. Around the hardest the air quivers, where the
// camera has effects.
class CameraShakeSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraShakeSystem(match::Contexts& contexts);
  void Execute() override;
  static float GetAmplitudeGainWithSpeed(match::StrokeType strokeType);

 private:
  const ecs::Group<match::GameEntity> _collisions, _strokers, _sources, _cameras;
};

}  // namespace presentation
