#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace animation {
class Timeline;
}
namespace render {
class Camera;
class CameraBrain;
class VirtualCamera;
}  // namespace render

namespace presentation {

class CharacterGameplayVisual;
class GameplayCamera;
class WinnerBackdrop;

// Takes the picture over from the match's camera once the match is decided: goes to the winner, watches them
// celebrate, and ends on the shot over which the result is shown.
class EndMatchCamera : public core::Behaviour {
 public:
  static constexpr float PreviousToVictoryBlendDelay = 0.25f, PreviousToVictoryBlendDuration = 0.5f;

  static EndMatchCamera& Create();
  void Setup(CharacterGameplayVisual& player, CharacterGameplayVisual& opponent,
             GameplayCamera& gameplayCamera, core::SceneObject* arena = nullptr);
  void SetupAudioCallback(std::function<void()> onPlayEndMatchStinger) {
    _onPlayEndMatchStinger = std::move(onPlayEndMatchStinger);
  }
  void PlayVictoryAnimationCinematic(std::function<void()> onVictoryAnimationComplete, bool playerWon);
  void PlayEndMatchStinger();

  render::Camera& VictoryCamera() const { return *_mainCamera; }

 private:
  void SetRunning(bool running);
  void SwitchToMainCamera();
  void BlendToVictory();
  void KeepWinnerInPicture(render::CameraBrain& brain);
  core::Vector3 TowardsWinner(const core::Transform& eye) const;
  void OnNotify();

  core::Ref<render::Camera> _mainCamera;
  core::Ref<render::CameraBrain> _brain;
  core::Ref<render::VirtualCamera> _previousCamera, _victoryCamera, _stadiumCamera;
  core::Ref<animation::Timeline> _playableDirector;
  core::Ref<CharacterGameplayVisual> _playerVisual, _opponentVisual, _winner;
  core::Ref<WinnerBackdrop> _backdrop;
  core::Ref<GameplayCamera> _gameplayCamera;
  core::Ref<core::SceneObject> _arena;  // may be null
  double _blendStart = 0;
  core::Vector3 _winnerAtStart;
  std::function<void()> _onPlayEndMatchStinger, _onVictoryAnimationComplete;
};

}  // namespace presentation
