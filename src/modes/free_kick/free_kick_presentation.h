#pragma once

#include "modes/practice/ball_machine_presentation.h"

namespace modes {

// Shows a match whose ball is a football.
class FreeKickPresentation final : public BallOutcomePresentation {
 public:
  using BallOutcomePresentation::BallOutcomePresentation;
  void CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void CreateBallPhysics(match::MatchBuildContext& context, match::GameEntity& ball) override;
};

}  // namespace modes
