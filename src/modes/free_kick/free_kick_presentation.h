#pragma once

#include "modes/practice/ball_machine_presentation.h"

namespace modes {

// Its ball is a football, and words over the player tell what has become of it.
class FreeKickPresentation final : public BallMachinePresentation {
 public:
  using BallMachinePresentation::BallMachinePresentation;
  void CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void CreateStrokeTypeIndicators(match::MatchBuildContext& context, match::GameEntity& player,
                                  match::GameEntity& machine) override;
};

}  // namespace modes
