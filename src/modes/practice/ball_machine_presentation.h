#pragma once

#include "presentation/assembly/match_presentation.h"

namespace presentation {
class GameplayBasicView;
}

namespace modes {

class BallMachine;
class GroundTargets;

// Shows a match of one player and a ball machine: no score, no umpire, no winner. Each kind of match puts its
// own things on the view.
class BallMachinePresentation : public presentation::MatchPresentation {
 public:
  using MatchPresentation::MatchPresentation;
  using MatchPresentation::Pool;  // public, for objects that a kind of match adds

  presentation::GameplayBasicView& View() const { return *_view; }
  GroundTargets& Targets() const { return *_targets; }

  void CreateClientMatchObjects(match::MatchBuildContext& context) override;
  void CreateScoreVisualEntities(match::MatchBuildContext&) override {}
  void CreateArenaAnimationVisualEntities(match::MatchBuildContext&) override {}
  void CreateLineRefereeVisualEntities(match::MatchBuildContext&) override {}
  void CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) override;
  void CreateBallMachineVisual(match::MatchBuildContext& context, match::GameEntity& machine) override;
  void CreateGameplayViewController(match::MatchBuildContext& context, match::GameEntity& player,
                                    match::GameEntity& machine) override;
  void CreateStrokeTypeIndicators(match::MatchBuildContext&, match::GameEntity&,
                                  match::GameEntity&) override {}
  void SetupInitialGameplayCameraState(match::MatchBuildContext& context, match::GameEntity& player,
                                       match::GameEntity& machine) override;
  void SetupGameplayScoreView(match::MatchBuildContext&) override {}
  void CreateSignatureMoveCourt(match::MatchBuildContext&) override {}
  void CreateServeAreaGlow(match::MatchBuildContext&) override {}
  void SetupUmpireVOGroup(match::MatchBuildContext&) override {}

 protected:
  virtual BallMachine& CreateBallMachine() const;
  ui::CanvasView& Overlay() const override;
  match::CameraMode FirstCameraMode(const match::MatchBuildContext&) const override {
    return match::CameraMode::RallyCamera;
  }

 private:
  core::Ref<presentation::GameplayBasicView> _view;
  std::shared_ptr<GroundTargets> _targets;
};

// Also shows words beside the player that say how each ball ended.
class BallOutcomePresentation : public BallMachinePresentation {
 public:
  using BallMachinePresentation::BallMachinePresentation;
  void CreateStrokeTypeIndicators(match::MatchBuildContext& context, match::GameEntity& player,
                                  match::GameEntity& machine) override;
};

}  // namespace modes
