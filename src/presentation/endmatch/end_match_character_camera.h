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

// Shows a character who celebrates a won match: moves the camera and plays the celebration while its object
// is active.
class EndMatchCharacterCamera : public animation::Constraint {
 public:
  static constexpr double Seconds = 2.5;  // length of the celebration; the result follows

  // Creates the camera as a child of the character's model. While the camera is active, the character turns
  // towards `audience`.
  static EndMatchCharacterCamera& Create(CharacterGameplayVisual& visual, core::Vector3 audience,
                                         const assets::VictoryCamera& way = {});

  render::VirtualCamera& FirstCamera() const { return *_firstCamera; }
  // Returns the first camera's local position, raised if the net would otherwise block its view.
  core::Vector3 CameraPosition() const;
  float PlayableAnimationDuration() const;
  void SetBindings(const animation::Animator& animator);  // `animator` moves the hands that hold the racket

  // What differs between celebrations. Some characters hold the racket in their left hand meanwhile, at a
  // place in that hand's space.
  bool isOpponent = false;  // the opponent celebrates differently from the local player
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
