#pragma once

#include "engine/core/event.h"
#include "ui/screens/wheel/wheel_stage.h"
#include "ui/sound/wheel_audio_collection.h"

namespace core {
class Tween;
}

namespace ui {

// Plays a spin on its stage: the camera comes near, the wheel speeds up, the player serves at the button, and
// the wheel stops on what was drawn. Each spin has a stage of its own.
class AceWheelAnimations : public core::Behaviour {
 public:
  static AceWheelAnimations& Create(const WheelLook& look, const assets::Look& server);

  core::Event<int32_t> Counted;          // 3, 2, 1
  core::Event<> IntroRotationCompleted;  // now the player may swipe
  core::Event<> ServeCompleted;          // the ball comes down to the racket
  core::Event<> SpinCompleted;           // the player has seen the prize

  const WheelStage& Stage() const { return _stage; }

  void Setup();  // starts the animation
  void StartServe();
  // The wheel stops on this wedge once the ball has hit the button.
  void OnReceiveSpinResultFromBackend(int32_t wedgeIndex, bool isJackpot);

 protected:
  void Update() override;
  void OnDestroy() override;

 private:
  struct Result {
    int32_t WedgeIndex;
    bool IsJackpot;
  };

  void WheelIntroRotation();
  void PlayCountdown();
  void WheelLoopRotation();
  void EnableSwipe();
  void OnBallServe();
  void OnServeHit();
  void OnBallHit();
  void GlowStopButton();
  void ShakeCamera();
  void AnimateStopButtonColor();
  void StopWheelIfKnown();
  void OnSpinCompleted(bool isJackpot);
  void PlayPrizeAnimation(bool isJackpot);
  void SprayFromBulbs();

  void Turn(float from, float degrees, float seconds, const std::function<void(core::Tween&)>& shape);
  core::Tween& Zoom(float fieldOfView, float seconds);

  WheelStage _stage;
  const WheelAudioCollection _audio;
  core::Ref<core::Tween> _turning, _zooming;
  float _angle = 0;  // the wheel's, counterclockwise
  bool _ballHitButton = false;
  std::optional<Result> _result;
};

}  // namespace ui
