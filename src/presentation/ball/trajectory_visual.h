#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/vector.h"

namespace match {
class NewRudaraBallTrajectory;
}

namespace presentation {

// Points of a coming flight, from the stroke to the first bounce or to the net that stops it.
struct BallTrajectoryPreview {
  BallTrajectoryPreview(float samplesPerSecond, const match::NewRudaraBallTrajectory& trajectory);

  struct TrajectoryStep {
    core::Vector3 Position;
    float Time = 0;
  };
  std::vector<TrajectoryStep> Steps;
};

class ITrajectoryVisual {
 public:
  virtual ~ITrajectoryVisual() = default;
  virtual void Hide() = 0;
  virtual void SetVisual(const BallTrajectoryPreview& trajectory, float timeToLand) = 0;
  virtual void SetColor(core::Color color) = 0;
  virtual core::SceneObject& Object() const = 0;
  virtual void PlayFadeAnimation() = 0;
};

// The line along which the stroke being aimed would fly.
class TrajectoryVisual : public core::Behaviour, public ITrajectoryVisual {
 public:
  void Hide() override { PlayFadeAnimation(); }
  void SetVisual(const BallTrajectoryPreview& trajectory, float timeToLand) override;
  void SetColor(core::Color color) override { _color = color; }
  core::SceneObject& Object() const override { return GetObject(); }
  void PlayFadeAnimation() override;  // over the flight's time

 protected:
  void Update() override;

 private:
  void Show(float visibility);

  core::Color _color = core::Color::White;
  float _animDuration = 1;  // seconds
  float _visibility = 0;
  bool _fading = false;
};

}  // namespace presentation
