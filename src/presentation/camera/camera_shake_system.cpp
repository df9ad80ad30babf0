#include "presentation/camera/camera_shake_system.h"

#include "engine/render/camera.h"
#include "match/model/components/camera_impulse_source_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/camera/camera_impulse_source.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

using match::GameEntity;
using match::StrokeType;
using G = match::GameMatcher;

CameraShakeSystem::CameraShakeSystem(match::Contexts& contexts)
    : _collisions(contexts.game.GetGroup(G::StrokeCollision)),
      _strokers(contexts.game.GetGroup(G::AllOf(G::CameraAnchor, G::Position, G::Stroking))),
      _sources(contexts.game.GetGroup(G::CameraImpulseSource)),
      _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

float CameraShakeSystem::GetAmplitudeGainWithSpeed(StrokeType strokeType) {
  if (IsStrongOrStronger(strokeType)) return 0.8f;
  return IsMedium(strokeType) ? 0.3f : 0.01f;
}

void CameraShakeSystem::Execute() {
  for ([[maybe_unused]] GameEntity& collision : _collisions)
    for (GameEntity& player : _strokers) {
      const core::Vector3 place = player.position().Position;
      const StrokeType type = player.stroking().StrokeType;
      for (GameEntity& source : _sources)
        source.cameraImpulseSource().Source->GenerateImpulseAt(GetAmplitudeGainWithSpeed(type), place,
                                                               core::Vector3::Up);
      for (GameEntity& camera : _cameras)
        if (auto& post = camera.gameplayCamera().Interface->Camera().post;
            IsSuperStrong(type) && post.bloom.enabled)
          post.distortion.TriggerDistortion(place + core::Vector3::Up);
    }
}

}  // namespace presentation
