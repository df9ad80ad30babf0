/*
 * Holds what a score step needs at its two ends: the machine's commands, the first ball requests
 * and a fresh score entity at the start, and the removal of such commands and scores once the step
 * is finished.
 */
#include "modes/practice/practice_steps.h"

#include "engine/core/numbers.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/gameplay_tutorial_progress_visual_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ball_machine_systems.h"
#include "presentation/hud/tutorial_progress_view.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

void StartBallMachine(match::Contexts& contexts, const BallMachineCommandsFactory& commands) {
  constexpr float untilFirstBall = 2;  // seconds
  commands.AddCommands();
  // Requests are timed in ticks, so the delay is divided by the fixed step: with 0.02 s, 2 s
  // become 100 ticks.
  for (const match::GameEntity& ball : contexts.game.GetGroup(match::GameMatcher::Ball))
    RequestBall(contexts, ball.ball().Id, core::TruncToInt32(untilFirstBall / contexts.time.FixedStep))
        .isUnlockedPlayerMovement(true);
}

// The entity starts with both streaks at 0, so failures from an earlier step don't carry over into
// its count. It gets no mark here for what earns the score; systems that look for
// PracticeScoreOnTargetHit or PracticeScoreOnStrongStroke pass it by until one is added.
match::GameEntity& AddStepScore(match::Contexts& contexts, int32_t goal, std::string_view singleKey,
                                std::string_view multiKey) {
  match::GameEntity& score = contexts.game.CreateEntity();
  score.AddClock(0);
  score.AddPracticeScoreTarget(goal);
  score.AddPracticeScore(0, 0, 0);
  score.AddPracticeNoStrokeStreak(0);
  score.AddPracticeTargetMissStreak(0);
  const auto withHole = [](std::string_view key) { return ui::Localizer::Localize(key, {"{0}"}).Text; };
  for (const match::GameEntity& progress :
       contexts.game.GetGroup(match::GameMatcher::GameplayTutorialProgressVisual))
    progress.gameplayTutorialProgressVisual().Instance->GoalSetup(goal, withHole(singleKey),
                                                                  withHole(multiKey));
  return score;
}

StepCleanupSystem::StepCleanupSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets,
                                     ecs::Holding<match::GameStateEntity> step,
                                     ecs::Holding<match::GameEntity> othersMark)
    : _targets(std::move(targets)),
      _steps(contexts.gameState.GetGroup(
          match::GameStateMatcher::AllOf(step, match::GameStateMatcher::Finished))),
      _garbage(contexts.game.GetGroup(
          match::GameMatcher::AnyOf(match::GameMatcher::BallMachineCommand, match::GameMatcher::PracticeScore)
              .NoneOf(othersMark))) {}

void StepCleanupSystem::Execute() {
  // A step has to carry both its own component and Finished; until then its targets, commands and
  // scores are left alone.
  if (_steps.IsEmpty()) return;
  _targets->FadeAway();
  for (match::GameEntity& entity : _garbage) entity.Destroy();
}

}  // namespace modes
