#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/routine.h"
#include "engine/core/vector.h"

namespace animation {
class Timeline;
}
namespace render {
class Camera;
class Composer;
class DollyPath;
class RenderTarget;
class TrackedDolly;
class VirtualCamera;
}  // namespace render

namespace presentation {

class CharacterGameplayNonDominantHandIK;
class CharacterGameplayVisual;

// Films a character, into a picture of its own, while the camera goes around it and it swings its racket.
class CharacterMatchmakingCinematicController : public core::Behaviour {
 public:
  static CharacterMatchmakingCinematicController& Create();

  void SetCharacter(CharacterGameplayVisual& character);  // where it stands now
  void SetRenderTexture(std::shared_ptr<render::RenderTarget> texture);
  void SetScreenPosition(core::Vector2 position);  // of its chest, from 0 to 1 from the upper left
  void Play() { Play(*_track); }
  void PlayReversed() { Play(*_trackFlipped); }  // round the other side

 protected:
  void Update() override;
  void LateUpdate() override;

 private:
  void Play(render::DollyPath& track);
  core::Routine Swing();
  void SetStroke(bool prepares);

  core::Ref<render::Camera> _camera;
  core::Ref<render::VirtualCamera> _virtualCamera;
  core::Ref<render::TrackedDolly> _trackedDolly;
  core::Ref<render::Composer> _composer;
  core::Ref<render::DollyPath> _track, _trackFlipped;
  core::Ref<core::Transform> _anchorTransform;
  core::Ref<animation::Timeline> _timeline;
  core::Ref<CharacterGameplayVisual> _character;
  core::Ref<CharacterGameplayNonDominantHandIK> _nonDominantHandIK;
};

}  // namespace presentation
