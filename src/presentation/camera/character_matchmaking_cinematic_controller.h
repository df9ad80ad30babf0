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

// Films a character who swings their racket, while the camera goes around them. The picture goes to a
// texture.
class CharacterMatchmakingCinematicController : public core::Behaviour {
 public:
  static CharacterMatchmakingCinematicController& Create();

  void SetCharacter(CharacterGameplayVisual& character);  // where the character stands now
  void SetRenderTexture(std::shared_ptr<render::RenderTarget> texture);
  // `position` is where the character's chest shows, from 0 to 1 from the upper left.
  void SetScreenPosition(core::Vector2 position);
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
