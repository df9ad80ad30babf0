#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/quaternion.h"

namespace animation {
class Timeline;
struct TimelineAsset;
}  // namespace animation
namespace presentation {
class GameplayCamera;
}

namespace modes {

// Camera shots for the bullseye minigame. Between them, the match camera shows the player.
class BullseyeGameplayCamera : public core::Behaviour {
 public:
  static BullseyeGameplayCamera& Create(presentation::GameplayCamera& gameCamera);
  presentation::GameplayCamera& GameCamera() const { return *_gameCamera; }

  // These two shots show the player together with the target.
  void PlayIntro() { PlayOpening(_cameraIntro); }        // from above to the player's side
  void PlayStarting() { PlayOpening(_cameraStarting); }  // from the player's side to the match camera's place
  void PlaySlow();                                       // looks at the position set by PlaySlowUpdateTarget
  void PlaySlowUpdateTarget(core::Vector3 position);
  void SetMainCamera();      // back to the match camera
  bool IsAnimating() const;  // false once the shot is at its end, where the camera stays

 private:
  using Shot = std::shared_ptr<const animation::TimelineAsset>;
  static Shot CreateShot(const char* name, double seconds, std::function<void(float way)> move);
  struct View {
    static View Towards(core::Vector3 target, core::Vector3 from) {
      return {from, core::Quaternion::LookRotation(target - from)};
    }
    core::Vector3 Position;
    core::Quaternion Rotation;
  };
  Shot CreateOpening(const char* name, double seconds, View from,
                     std::optional<View> to);  // nullopt: the match camera's
  void PlayOpening(const Shot& shot);
  void Play(const Shot& shot);

  core::Ref<presentation::GameplayCamera> _gameCamera;
  core::Ref<animation::Timeline> _director;
  core::Ref<core::Transform> _view, _transformSlowTarget;
  Shot _cameraIntro, _cameraStarting, _cameraSlow;
};

}  // namespace modes
