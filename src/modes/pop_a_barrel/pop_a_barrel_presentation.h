#pragma once

#include "modes/practice/ball_machine_presentation.h"

namespace modes {

// Shows a match whose machine also throws bombs, and which has music of its own.
class PopABarrelPresentation final : public BallMachinePresentation {
 public:
  using BallMachinePresentation::BallMachinePresentation;
  void SetupAudienceAudio(match::MatchBuildContext& context) override;
  void CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void CreateGameplayViewController(match::MatchBuildContext& context, match::GameEntity& player,
                                    match::GameEntity& machine) override;
};

}  // namespace modes
