#include "presentation/input/swipe_trail.h"

#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::Vector3;

namespace {

constexpr float kHeight = 0.2f;  // above the court
constexpr int kSteps = 30;
constexpr float kTimeToFullPlump = 1.2f, kMaxPlump = 2;  // seconds, and times the width
constexpr float kReturnDelay = 0.2f, kLongestReturn = 1, kReturnPerMetre = 0.5f;

const core::Gradient& StartColors() {
  static const core::Gradient colors({{0, Color{0.35f, 0.86f, 1}}, {1, Color{0.35f, 0.86f, 1}}}, {});
  return colors;
}
const core::Gradient& MidColors() {
  static const core::Gradient colors(
      {{0, Color{0.45f, 0.95f, 0.85f}}, {0.5f, Color{1, 0.85f, 0.24f}}, {1, Color{1, 0.72f, 0.15f}}}, {});
  return colors;
}
const core::Gradient& EndColors() {
  static const core::Gradient colors(
      {{0, Color{0.6f, 1, 0.72f}}, {0.5f, Color{1, 0.62f, 0.1f}}, {1, Color{1, 0.32f, 0.1f}}}, {});
  return colors;
}

}  // namespace

SwipeTrailLineColor& GameplayAssetsFactory::CreateSwipeLineTrailColor() const {
  return core::SceneObject::Create("SwipeLineTrailColor").Add<SwipeTrailLineColor>();
}

std::shared_ptr<SwipeTrailWrapper> GameplayAssetsFactory::CreateSwipeLineTrail() const {
  core::SceneObject& object = core::SceneObject::Create("SwipeLineTrail");
  auto& line = object.Add<render::LineRenderer>();
  line.SetSharedMaterial(render::CoveringGlow());
  line.startWidth = 0.12f;
  line.endWidth = 0.34f;
  line.SetEnabled(false);
  auto& trail = object.Add<SwipeLineTrail>();
  trail._startWidth = line.startWidth;
  trail._endWidth = line.endWidth;
  return std::make_shared<SwipeTrailWrapper>(SwipeTrailWrapper{&trail, &CreateSwipeLineTrailColor()});
}

render::LineRenderer& SwipeLineTrail::Line() const { return *GetObject().Get<render::LineRenderer>(); }

void SwipeLineTrail::Show() { Line().SetEnabled(true); }
void SwipeLineTrail::Hide() { Line().SetEnabled(false); }
void SwipeLineTrail::SetGradient(const core::Gradient& gradient) { Line().colors = gradient; }

Vector3 SwipeLineTrail::OnCourt(core::Vector2 pixel) const {
  const render::Camera* camera = _camera ? _camera.Get() : render::Camera::Main();
  if (!camera) return {};
  const core::Ray ray = camera->ScreenToRay(pixel);
  if (core::Approximately(ray.direction.y, 0)) return ray.origin;
  return ray.origin + ray.direction * ((kHeight - ray.origin.y) / ray.direction.y);
}

void SwipeLineTrail::SetSwipePosition(core::Vector2 position, core::Vector2 startPosition) {
  SetSwipePosition(OnCourt(position), OnCourt(startPosition));
  const float touched = float(core::Time::Now() - _startTouchTime);
  Line().endWidth = core::Lerp(_endWidth, _endWidth * kMaxPlump, touched / kTimeToFullPlump);
}

void SwipeLineTrail::SetSwipePosition(Vector3 end, Vector3 start) {
  _magnitude = Distance(end, start);
  auto& points = Line().points;
  points.resize(kSteps);
  for (int i = 0; i < kSteps; ++i) points[size_t(i)] = Lerp(start, end, float(i) / kSteps);
}

void SwipeLineTrail::Touch() {
  core::Tween::KillAll(*this);
  Line().startWidth = _startWidth;
  Line().endWidth = _endWidth;
  // Said anew in every frame of a swipe: only the first counts.
  if (!_isTouching) _startTouchTime = core::Time::Now();
  _isTouching = true;
}

void SwipeLineTrail::Untouch() {
  if (std::exchange(_isTouching, false)) ReturnToHead();
}

void SwipeLineTrail::ReturnToHead() {
  if (Line().points.empty()) return;
  const float seconds = core::Clamp(_magnitude * kReturnPerMetre, 0.1f, kLongestReturn);
  core::Tween::Run(*this, seconds,
                   [this, points = Line().points, start = Line().startWidth, end = Line().endWidth](float t) {
                     render::LineRenderer& line = Line();
                     line.startWidth = start * (1 - t);
                     line.endWidth = end * (1 - t);
                     for (size_t i = 0; i < points.size() && i < line.points.size(); ++i)
                       line.points[i] = Lerp(points[i], points.back(), t);
                   })
      .Eased(core::Ease::Linear)
      .Delayed(kReturnDelay);
}

void SwipeLineTrail::AnimateLateInput() {
  constexpr float seconds = 0.5f, strength = 0.5f, swings = 15;
  core::Tween::Run(GetObject(), seconds, [this, points = Line().points](float t) {
    const float way = strength * (1 - t) * std::sin(t * swings * 2 * core::kPi);
    auto& shaken = Line().points;
    for (size_t i = 0; i < points.size() && i < shaken.size(); ++i)
      shaken[i] = points[i] + Vector3::Right * way;
  }).Eased(core::Ease::Linear);
}

const core::Gradient& SwipeTrailLineColor::GetGradient(float colorRatio) {
  _end = EndColors().Evaluate(colorRatio);
  _gradient = core::Gradient(
      {{0, StartColors().Evaluate(colorRatio)}, {0.5f, MidColors().Evaluate(colorRatio)}, {1, _end}},
      {{0, 0.25f}, {1, 1}});
  return _gradient;
}

void SwipeTrailLineColor::Touch() { _end = EndColors().Evaluate(0); }

}  // namespace presentation
