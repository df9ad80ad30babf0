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

  void PlayIntro() { Play(_cameraIntro); }        // over the court to the player
  void PlayStarting() { Play(_cameraStarting); }  // from beside him to behind him
  void PlaySlow() { Play(_cameraSlow); }          // around what PlaySlowUpdateTarget names
  void PlaySlowUpdateTarget(core::Vector3 position);
  void SetMainCamera();      // back to the match camera
  bool IsAnimating() const;  // a shot hasn't come to its end, where it stays

 private:
  using Shot = std::shared_ptr<const animation::TimelineAsset>;
  struct Path {
    core::Vector3 from, to, lookFrom, lookTo;
  };
  Shot CreateShot(const char* name, double seconds, Path path);
  void Play(const Shot& shot);

  core::Ref<presentation::GameplayCamera> _gameCamera;
  core::Ref<animation::Timeline> _director;
  core::Ref<core::Transform> _view, _transformSlowTarget;
  Shot _cameraIntro, _cameraStarting, _cameraSlow;
};

}  // namespace modes
