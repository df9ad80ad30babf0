#pragma once

#include "engine/core/rect.h"

namespace match {
class GameEntity;
class NewRudaraBallTrajectory;
}  // namespace match

// Whether a shot is good: it crosses the net, and its first bounce touches an area or a round target.
// BallWillLandInBounds checks only the bounce.
namespace match::BallTrajectoryHelper {

struct Evaluation {
  bool Valid = false;
  bool LandsInside = false;
};
Evaluation EvaluateBallTrajectory(const core::Rect& inboundsRect, const GameEntity& ballEntity);

bool BallWillLandInBounds(const core::Rect& inboundsRect, const NewRudaraBallTrajectory& trajectory);
bool BallWillLandInBounds(core::Vector2 targetCenter, float targetRadius,
                          const NewRudaraBallTrajectory& trajectory);
bool QuickEvaluateBallTrajectory(const core::Rect& inboundsRect, const GameEntity& ballEntity);
bool QuickEvaluateBallTrajectory(core::Vector2 targetCenter, float targetRadius,
                                 const GameEntity& ballEntity);

}  // namespace match::BallTrajectoryHelper
