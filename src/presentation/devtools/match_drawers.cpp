/*
 * Draws two debug pictures from lines that are added anew in every LateUpdate. Both drawers start
 * on inactive objects, so nothing appears until Draw has stored its data and activated the object.
 * The walk picture then stays until Clear, while the heatmap hides itself when its time is up.
 */
#include "presentation/devtools/match_drawers.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "presentation/devtools/arc_drawer.h"

namespace devtools {

using core::Color;
using core::Vector3;
using render::DebugLines;

namespace {

constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1}, kMagenta{1, 0, 1}, kGrey{0.5f, 0.5f, 0.5f};

template <class T>
T& CreateHidden(const char* name) {
  core::SceneObject& object = core::SceneObject::Create(name);
  T& drawer = object.Add<T>();
  object.SetActive(false);
  return drawer;
}

}  // namespace

AutomaticWalkDrawer& AutomaticWalkDrawer::Create() {
  return CreateHidden<AutomaticWalkDrawer>("AutomaticWalk");
}

void AutomaticWalkDrawer::Draw(Vector3 strokePosition, Vector3 targetPosition, Vector3 walkPosition,
                               Vector3 offsetPosition) {
  _strokePosition = strokePosition;
  _targetPosition = targetPosition;
  _walkPosition = walkPosition;
  _offsetPosition = offsetPosition;
  GetObject().SetActive(true);
}

void AutomaticWalkDrawer::Clear() {
  // Draw resets the four positions but also activates the object, so the deactivation has to come
  // after it.
  Draw({}, {}, {}, {});
  GetObject().SetActive(false);
}

void AutomaticWalkDrawer::LateUpdate() {
  constexpr float radius = 0.2f;
  const Vector3 overGround = Vector3::Up * 0.02f;
  DebugLines::Add(_strokePosition + overGround, _walkPosition + overGround, kGreen);
  DrawSphere(_offsetPosition, radius, kRed);
  DrawSphere(_targetPosition, radius, kMagenta);
  DrawSphere(_walkPosition, radius, kBlue);
}

ReceiveHeatmapDrawer& ReceiveHeatmapDrawer::Create() {
  return CreateHidden<ReceiveHeatmapDrawer>("ScoreHeatmap");
}

void ReceiveHeatmapDrawer::Draw(Vector3 receivePosition, std::span<const match::BallPositionData> balls,
                                std::span<const match::ScoreData> scores) {
  constexpr double seconds = 5;
  // The lists below are appended to, so they must be emptied first. A second Draw within the five
  // seconds replaces the picture and starts the time again.
  Clear();
  _receivePosition = receivePosition;
  for (const match::BallPositionData& ball : balls)
    if (ball.IsValid) _balls.push_back(ball.BallPosition);
  // Scores without a valid ball position are left out. A time surplus of exactly 0 still counts as
  // reached.
  for (const match::ScoreData& score : scores)
    if (score.BallPositionData && score.BallPositionData->IsValid)
      _places.push_back({score.CharacterReceivePosition, score.Score, score.TimeSurplus >= 0});
  _hidesAt = core::Time::Now() + seconds;
  GetObject().SetActive(true);
}

void ReceiveHeatmapDrawer::Clear() {
  _receivePosition = {};
  _balls.clear();
  _places.clear();
}

void ReceiveHeatmapDrawer::LateUpdate() {
  if (core::Time::Now() >= _hidesAt) {
    Clear();
    GetObject().SetActive(false);
    return;
  }
  for (const Vector3 ball : _balls) DrawSphere(ball, 0.05f, kGrey);
  for (const auto& [position, score, isReached] : _places)
    DebugLines::Add(position, position + Vector3::Up * (score / 100), isReached ? kGreen : kRed);
  DrawSphere(_receivePosition, 0.06f, kMagenta);
}

}  // namespace devtools
