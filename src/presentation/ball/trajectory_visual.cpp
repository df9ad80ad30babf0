/*
 * Turns a computed flight into a line on screen and fades that line. BallTrajectoryPreview samples
 * the flight, SetVisual copies the points to the line renderer, and Show is where visibility and
 * colour reach it, both at once and on each Update of a fade.
 */
#include "presentation/ball/trajectory_visual.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

BallTrajectoryPreview::BallTrajectoryPreview(float samplesPerSecond,
                                             const match::NewRudaraBallTrajectory& trajectory) {
  constexpr size_t kFewest = 10;
  // The path ends at the first bounce, or at the net if the ball is stopped there sooner.
  float end = trajectory.TimeTillNthBounce(1);
  if (!trajectory.ClearsNet() && end > trajectory.CrossNetTime())
    end = std::max(trajectory.CrossNetTime(), 0.f);
  const auto count = size_t(std::max(0, core::TruncToInt32(end * samplesPerSecond)));
  // Short flights still get ten steps: 0.2 s at 30 per second would give 6, so the step becomes
  // 0.02 s. An end of 0 skips the loop and leaves a single point.
  const float step = count >= kFewest ? 1 / samplesPerSecond : end / kFewest;
  Steps.reserve(std::max(count, kFewest) + 2);
  for (float time = 0; time < end; time += step) Steps.push_back({trajectory.PositionAtTime(time), time});
  Steps.push_back({trajectory.PositionAtTime(end), end});
}

TrajectoryVisual& GameplayAssetsFactory::CreateTrajectoryVisual() const {
  core::SceneObject& object = core::SceneObject::Create("TrajectoryVisual");
  auto& line = object.Add<render::LineRenderer>();
  line.SetSharedMaterial(render::BlendedGlow());
  line.startWidth = 0.05f;
  line.endWidth = 0.12f;
  // Hidden at first, to match the visual's starting visibility of 0.
  line.SetEnabled(false);
  return object.Add<TrajectoryVisual>();
}

void TrajectoryVisual::SetVisual(const BallTrajectoryPreview& trajectory, float timeToLand) {
  constexpr size_t kFewestPoints = 3;
  _animDuration = timeToLand;
  _fading = false;
  auto& line = *GetObject().Get<render::LineRenderer>();
  // With fewer than three points the line keeps its former shape, but is still shown in full.
  if (trajectory.Steps.size() >= kFewestPoints) {
    line.points.clear();
    for (const auto& step : trajectory.Steps) line.points.push_back(step.Position);
  }
  Show(1);
}

void TrajectoryVisual::PlayFadeAnimation() { _fading = _visibility > 0; }

void TrajectoryVisual::Update() {
  // Visibility falls from 1 to 0 over _animDuration: at 1.2 s, a frame of 0.06 s takes off 0.05.
  // The lower bound prevents a division by zero.
  if (_fading) Show(_visibility - core::Time::Delta() / std::max(_animDuration, 0.01f));
}

void TrajectoryVisual::Show(float visibility) {
  _visibility = core::Clamp01(visibility);
  _fading = _fading && _visibility > 0;
  auto& line = *GetObject().Get<render::LineRenderer>();
  line.SetEnabled(_visibility > 0);
  line.colors = core::Gradient(
      {{0, _color}}, {{0, 0.15f * _visibility}, {0.5f, 0.7f * _visibility}, {1, 0.25f * _visibility}});
}

}  // namespace presentation
