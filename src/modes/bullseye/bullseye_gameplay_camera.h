#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace animation {
class Timeline;
struct TimelineAsset;
}  // namespace animation
namespace presentation {
class GameplayCamera;
}

namespace modes {

// The shots of the bullseye minigame, between which the match camera shows the player.
class BullseyeGameplayCamera : public core::Behaviour {
 public:
  static BullseyeGameplayCamera& Create(presentation::GameplayCamera& gameCamera);
  presentation::GameplayCamera& GameCamera() const { return *_gameCamera; }

  // Both have player and target in the picture, and end where the match camera is.
  void PlayIntro() { PlayOpening(_cameraIntro); }        // from above
  void PlayStarting() { PlayOpening(_cameraStarting); }  // from near the ground
  void PlaySlow();                                       // around what PlaySlowUpdateTarget names
  void PlaySlowUpdateTarget(core::Vector3 position);
  void SetMainCamera();      // back to the match camera
  bool IsAnimating() const;  // a shot hasn't come to its end, where it stays

 private:
  using Shot = std::shared_ptr<const animation::TimelineAsset>;
  static Shot CreateShot(const char* name, double seconds, std::function<void(float way)> move);
  Shot CreateOpening(const char* name, double seconds, core::Vector3 from, core::Vector3 lookAt);
  void PlayOpening(const Shot& shot);
  void Play(const Shot& shot);

  core::Ref<presentation::GameplayCamera> _gameCamera;
  core::Ref<animation::Timeline> _director;
  core::Ref<core::Transform> _view, _transformSlowTarget;
  Shot _cameraIntro, _cameraStarting, _cameraSlow;
};

}  // namespace modes
