#pragma once

#include "assets/characters/victory_camera.h"
#include "engine/animation/constraint.h"

namespace animation {
class Animator;
class Timeline;
}  // namespace animation
namespace render {
class VirtualCamera;
}  // namespace render

namespace presentation {

class CharacterGameplayVisual;

// How a character is shown celebrating a won match: where from, and what it does. Runs while its object is
// active.
class EndMatchCharacterCamera : public animation::Constraint {
 public:
  static constexpr double Seconds = 2.5;  // then comes the result

  // Below the character, which turns towards `audience` while this runs.
  static EndMatchCharacterCamera& Create(CharacterGameplayVisual& visual, core::Vector3 audience,
                                         const assets::VictoryCamera& way = {});

  render::VirtualCamera& FirstCamera() const { return *_firstCamera; }
  core::Vector3 EyePlace() const;  // the first camera's own, as the match ends here
  float PlayableAnimationDuration() const;
  void SetBindings(const animation::Animator& animator);  // whose hands hold the racket

  // Some hold the racket in their left hand meanwhile, at a place in that hand's space.
  bool isOpponent = false;  // each of the two celebrates in his own way
  bool racketInLeftHand = false;
  core::Vector3 leftHandRacketPosition;
  core::Quaternion leftHandRacketRotation;

  void Solve() override;

 protected:
  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void MoveRacket();
  void RestoreRacket();

  core::Ref<render::VirtualCamera> _firstCamera;
  core::Ref<animation::Timeline> _playableDirector;
  core::Ref<core::Transform> _rig, _racketSocket, _leftHand;
  core::Vector3 _audience, _racketSocketLocalPosition;
  core::Quaternion _facing, _towardsAudience, _racketSocketLocalRotation;
  bool _holdingRacketInLeftHand = false;
};

}  // namespace presentation
