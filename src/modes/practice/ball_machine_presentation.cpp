/*
 * Sets up what the client shows when a player faces a ball machine, on top of the usual match
 * presentation. The machine's visual is placed from its entity's position and then stored on that
 * entity, where the camera setup reads it back, so the visual has to exist before the camera is
 * set up. The view and the ground targets are likewise null until the methods that create them
 * have run.
 */
#include "modes/practice/ball_machine_presentation.h"

#include "engine/core/scene_object.h"
#include "match/assembly/client/match_build_context.h"
#include "match/model/components/ball_machine_visual_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "modes/practice/ball_machine.h"
#include "modes/practice/ground_targets.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"

namespace modes {

void BallMachinePresentation::CreateClientMatchObjects(match::MatchBuildContext& context) {
  MatchPresentation::CreateClientMatchObjects(context);
  // The same targets object is kept for Targets() and provided as a service, so both lead to
  // shared state.
  _targets = std::make_shared<GroundTargets>(context.Build.Contexts.game);
  context.Build.Services.Provide(_targets);
}

// Virtual, so that a kind of match can supply a machine of its own while the pooling and placing
// below stay the same.
BallMachine& BallMachinePresentation::CreateBallMachine() const { return BallMachine::Create(); }

// Dereferences the view, so CreateGameplayViewController must have run first.
ui::CanvasView& BallMachinePresentation::Overlay() const { return *_view; }

// The ball waits out of sight until the machine throws it.
void BallMachinePresentation::CreateBallVisual(match::MatchBuildContext& context, match::GameEntity& ball) {
  MatchPresentation::CreateBallVisual(context, ball);
  // Has to follow the base call, since it moves the visual that the ball entity holds by then.
  ball.ballVisual().SetPosition({0, -100, 0});
}

void BallMachinePresentation::CreateBallMachineVisual(match::MatchBuildContext&, match::GameEntity& machine) {
  BallMachine& visual = Pool(CreateBallMachine());
  visual.GetTransform().SetPosition(machine.position().Position);
  machine.AddBallMachineVisual(&visual);
  machine.AddRootTransform(&visual.GetTransform());
}

void BallMachinePresentation::CreateGameplayViewController(match::MatchBuildContext& context,
                                                           match::GameEntity&, match::GameEntity&) {
  _view = &presentation::GameplayBasicView::Create();
  context.Build.Contexts.game.CreateEntity().AddGameplayAssetsFactory(_assets);
}

void BallMachinePresentation::SetupInitialGameplayCameraState(match::MatchBuildContext& context,
                                                              match::GameEntity& player,
                                                              match::GameEntity& machine) {
  MatchPresentation::SetupInitialGameplayCameraState(context, player, machine);
  // Replaces the opponent transform with the point above the funnel, so the camera follows the top
  // of the machine and not its base.
  _camera->SetOpponentTransform(machine.ballMachineVisual().Visual->TopTransform());
}

// The player alone gets an indicator; the machine's entity is ignored.
void BallOutcomePresentation::CreateStrokeTypeIndicators(match::MatchBuildContext& context,
                                                         match::GameEntity& player, match::GameEntity&) {
  constexpr core::Vector3 overPlayer{-50, 350, 0};
  CreateStrokeTypeIndicator(context, player.player().Id, overPlayer);
}

}  // namespace modes
