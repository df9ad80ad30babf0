#pragma once

#include "app/studies/ball_study.h"
#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace render {
class TextRenderer;
}

namespace app {

// Where a swipe with a given direction and length sends the ball.
class ComputeTargetPositionManualTest final : public BallStudy {
 public:
  using BallStudy::BallStudy;
  void Read(const json::Value& fields) override;
  void Update() override;

 private:
  core::Vector3 _strokePoint, _direction, _target;
  core::Rect _inbounds;
  float _gizmosRadius = 0;
};

// Shows over the ground how good a stroke from there would be.
class ScoreStudyView : public core::Behaviour {
 public:
  static ScoreStudyView& Create();
  void SetPosition(core::Vector2 ground);
  void SetScoreArriving(float score) { Show(score, true); }
  void SetScoreNotArriving(float score) { Show(score, false); }  // the player would come too late

 private:
  void Show(float score, bool arrives);
  core::Ref<render::TextRenderer> _label;
};

// From where a player could receive a ball.
class ScoreStudy final : public BallStudy {
 public:
  using BallStudy::BallStudy;
  ~ScoreStudy() override { Clear(); }
  void Read(const json::Value& fields) override;
  void Update() override;

 private:
  void Clear();

  core::Vector3 _receiver;
  std::unique_ptr<match::NewRudaraBallTrajectory> _flight;
  std::vector<core::Ref<ScoreStudyView>> _marks;
};

}  // namespace app
