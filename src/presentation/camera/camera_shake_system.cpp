/*
 * Turns stroke collisions into camera shake and, for the strongest strokes, into a distortion of
 * the picture. In each run the system pairs the collisions with the stroking players that have a
 * camera anchor, and takes the place and the strength from the player. The strength then goes to
 * the impulse sources, and the cameras decide by their own settings whether to distort.
 */
#include "engine/render/camera.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/camera_impulse_source_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/stroke_type.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/camera/camera_impulse_source.h"
#include "presentation/camera/i_gameplay_camera.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::StrokeType;
using G = match::GameMatcher;

// The local player's strokes shake the camera, hard ones more. The hardest ones also distort the air around
// them, if the camera has effects.
class CameraShakeSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraShakeSystem(match::Contexts& contexts)
      : _collisions(contexts.game.GetGroup(G::StrokeCollision)),
        _strokers(contexts.game.GetGroup(G::AllOf(G::CameraAnchor, G::Position, G::Stroking))),
        _sources(contexts.game.GetGroup(G::CameraImpulseSource)),
        _cameras(contexts.game.GetGroup(G::GameplayCamera)) {}

  void Execute() override {
    // The collision only says that a stroke happened; nothing is read from it. Without one, no
    // player is looked at and nothing shakes.
    for ([[maybe_unused]] GameEntity& collision : _collisions)
      for (GameEntity& player : _strokers) {
        const core::Vector3 place = player.position().Position;
        const StrokeType type = player.stroking().StrokeType;
        // The upward velocity gives the shake its direction, while the type of stroke gives its
        // amplitude.
        for (GameEntity& source : _sources)
          source.cameraImpulseSource().Source->GenerateImpulseAt(GetAmplitudeGainWithSpeed(type), place,
                                                                 core::Vector3::Up);
        for (GameEntity& camera : _cameras)
          if (auto& post = camera.gameplayCamera().Interface->Camera().post;
              IsSuperStrong(type) && post.bloom.enabled)
            post.distortion.TriggerDistortion(place + core::Vector3::Up);
      }
  }

  // The strong types are tested first and share 0.8, medium ones get 0.3, and the rest a barely
  // visible 0.01 rather than none.
  static float GetAmplitudeGainWithSpeed(StrokeType strokeType) {
    if (IsStrongOrStronger(strokeType)) return 0.8f;
    return IsMedium(strokeType) ? 0.3f : 0.01f;
  }

 private:
  const ecs::Group<match::GameEntity> _collisions, _strokers, _sources, _cameras;
};

}  // namespace

void RegisterCameraShakeSystem(match::SystemRegistry& registry) {
  match::AddSystem<CameraShakeSystem>(registry);
}

}  // namespace presentation
