/*
 * Runs the practice in which hits on ground targets earn points, from the coach's explanation to
 * the finish. A starting step locks the players, shows the first targets and gets a score, to
 * which hits then add. The score drives two things: its share of the goal moves the target
 * sequence on, and reaching the goal marks the step finished, which the end handler passes on. The
 * systems do not call one another but meet through components, above all the PracticeScore marked
 * with PracticeScoreOnTargetHit.
 */
#include "modes/practice/practice_points_systems.h"

#include "match/model/components/movement_component.h"
#include "match/model/components/onboard_handler_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/practice_points_setup_component.h"
#include "match/model/components/practice_points_target_step_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_score_target_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "modes/practice/practice_steps.h"
#include "modes/tutorial/onboard_handler.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

using match::GameEntity;
using match::GameStateEntity;
using PointsMatcher = match::GameMatcher;
using PointsStepMatcher = match::GameStateMatcher;

// Shared by the begin and setup systems, so that both act on the same steps.
static ecs::Group<GameStateEntity> StartingPointsSteps(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(
      PointsStepMatcher::AllOf(PointsStepMatcher::PracticePointsSetup, PointsStepMatcher::Start));
}

// A player leaves this group as soon as the move input is locked, which both the begin and the end
// system do.
static ecs::Group<GameEntity> SteeredPlayers(match::Contexts& contexts) {
  return contexts.game.GetGroup(PointsMatcher::AllOf(PointsMatcher::Local, PointsMatcher::Player)
                                    .NoneOf(PointsMatcher::LockedMoveInput));
}

PracticePointsBeginSystem::PracticePointsBeginSystem(match::Contexts& contexts,
                                                     std::shared_ptr<GroundTargets> targets,
                                                     std::shared_ptr<ICoach> coach,
                                                     std::shared_ptr<analytics::RudaraAnalytics> analytics)
    : _contexts(contexts),
      _targets(std::move(targets)),
      _coach(std::move(coach)),
      _analytics(std::move(analytics)),
      _steps(StartingPointsSteps(contexts)),
      _players(SteeredPlayers(contexts)) {}

void PracticePointsBeginSystem::Execute() {
  for (const GameStateEntity& step : _steps) {
    // Locked before the explanation begins, so that nobody walks about while the coach is talking.
    for (GameEntity& player : _players) player.isLockedMoveInput(true);
    _targets->Show(step.practicePointsSetup().TargetFactory->GenerateNextTarget());
    Explain(step.practicePointsSetup());
  }
}

// Builds the explanation as a chain of callbacks, written last part first: the coach says two
// lines, then showGoal shows the score to reach, and then start sets the ball machine going. The
// service may be absent, so each use of it is tested.
void PracticePointsBeginSystem::Explain(const match::PracticePointsSetupComponent& setup) {
  if (_analytics) _analytics->SetOnboardingStartMemory();
  // The callback holds copies of the service pointer and the commands factory, so it needs neither
  // this call nor the setup component when it runs. The contexts are captured by reference and
  // must outlive it.
  const auto start = [&contexts = _contexts, analytics = _analytics, commands = setup.CommandsFactory] {
    StartBallMachine(contexts, *commands);
    contexts.timeout.CreateEntity().AddStopwatch(false, false, 0, 0);
    if (analytics) analytics->TutorialStartTrainingMatch();
  };
  const auto showGoal = [coach = _coach, analytics = _analytics, start, goal = setup.ScoreTarget] {
    coach->ShowGoal(ui::Localizer::Localize("tutorial_goal_score", {goal}), start);
    if (!analytics) return;
    analytics->SetOnboardMemory(2);
    analytics->TutorialLetsHitBallsScreen();
  };
  _coach->Say({ui::Localizer::Localize("tutorial_dialog_welcome_alternative"),
               ui::Localizer::Localize("tutorial_dialog_score_alternative")},
              showGoal);
}

PracticePointsSetupSystem::PracticePointsSetupSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _steps(StartingPointsSteps(contexts)),
      _players(contexts.game.GetGroup(PointsMatcher::Player.NoneOf(PointsMatcher::BallMachine))) {}

void PracticePointsSetupSystem::Execute() {
  constexpr int32_t ballScore = 90;  // the same for every stroke, so that fast balls don't spoil the aim
  for (const GameStateEntity& step : _steps) {
    // The mark on the score entity puts it into the groups of the score, sequence and end systems.
    // Without it, hits would add nothing and the targets would not move on.
    AddStepScore(_contexts, step.practicePointsSetup().ScoreTarget, "tutorial_progress_score_ongoing_label",
                 "tutorial_progress_score_done_label")
        .isPracticeScoreOnTargetHit(true);
    // The ball machine is a player too, but _players leaves it out, so its balls get no override
    // here.
    for (GameEntity& player : _players) player.ReplaceBallScoreOverride(player.player().Id, ballScore);
  }
}

PracticePointsEndSystem::PracticePointsEndSystem(match::Contexts& contexts)
    : _scores(contexts.game.GetGroup(PointsMatcher::AllOf(PointsMatcher::PracticeScore,
                                                          PointsMatcher::PracticeScoreOnTargetHit,
                                                          PointsMatcher::PracticeScoreTarget))),
      _players(SteeredPlayers(contexts)),
      _steps(contexts.gameState.GetGroup(
          PointsStepMatcher::AllOf(PointsStepMatcher::PracticePointsSetup, PointsStepMatcher::Current))) {}

// Finishes the step when the score reaches its target and sends the players from where they stand
// to the home position, at their own speed.
void PracticePointsEndSystem::Execute() {
  constexpr core::Vector3 home(0, 0, -12);
  for (const GameEntity& score : _scores) {
    // Reaching the target exactly is enough: with a target of 1000, a score of 990 goes on and
    // 1000 finishes.
    if (score.practiceScore().Score < score.practiceScoreTarget().Target) continue;
    // Current together with Finished is what PracticePointsEndHandlerSystem looks for.
    for (GameStateEntity& step : _steps) step.isFinished(true);
    for (GameEntity& player : _players) {
      // The lock also takes the player out of _players, so a later run with the score still at its
      // target does not start the walk afresh.
      player.isLockedMoveInput(true);
      player.ReplaceMovement(player.position().Position, 0, home, player.speed().Value);
    }
  }
}

PracticePointsEndHandlerSystem::PracticePointsEndHandlerSystem(match::Contexts& contexts)
    : _steps(contexts.gameState.GetGroup(PointsStepMatcher::AllOf(
          PointsStepMatcher::PracticePointsSetup, PointsStepMatcher::Current, PointsStepMatcher::Finished))),
      _handlers(contexts.gameState.GetGroup(PointsStepMatcher::OnboardHandler)) {}

// Only the number of finished steps counts, as the handlers get nothing from the step. The call is
// repeated in each run that still finds a step both Current and Finished.
void PracticePointsEndHandlerSystem::Execute() {
  for (uint32_t step = 0; step < _steps.Count(); ++step)
    for (const GameStateEntity& handler : _handlers) handler.onboardHandler().Value->FinishPointsPractice();
}

PracticePointsCleanupSystem::PracticePointsCleanupSystem(match::Contexts& contexts,
                                                         std::shared_ptr<GroundTargets> targets)
    : StepCleanupSystem(contexts, std::move(targets), PointsStepMatcher::PracticePointsSetup,
                        PointsMatcher::PracticeScoreOnStrongStroke) {}

PracticePointsScoreSystem::PracticePointsScoreSystem(match::Contexts& contexts)
    : _hits(contexts.game.GetGroup(PointsMatcher::TargetHitEvent)),
      _scores(contexts.game.GetGroup(
          PointsMatcher::AllOf(PointsMatcher::PracticeScore, PointsMatcher::PracticeScoreOnTargetHit))),
      _visuals(contexts.game.GetGroup(PointsMatcher::TargetHitVisual)) {}

// Adds the points of each hit to the score. The loop over the visuals is there for the switch on
// their entity, which chooses between base and total points. GroundTargets creates such an entity,
// and without one no points are added.
void PracticePointsScoreSystem::Execute() {
  for (const GameEntity& target : _hits) {
    const match::TargetHitEventComponent& hit = target.targetHitEvent();
    for (GameEntity& score : _scores)
      for (const GameEntity& visual : _visuals)
        score.practiceScore().Score +=
            visual.isPracticeNoPointsPerInputMultiplier() ? hit.BasePoints : hit.GetTotalPoints();
  }
}

PracticePointsTargetSequenceSystem::PracticePointsTargetSequenceSystem(match::Contexts& contexts,
                                                                       std::shared_ptr<GroundTargets> targets)
    : _contexts(contexts),
      _targets(std::move(targets)),
      _steps(contexts.gameState.GetGroup(PointsStepMatcher::PracticePointsSetup)),
      _sequences(contexts.gameState.GetGroup(PointsStepMatcher::PracticePointsTargetStep)),
      _scores(contexts.game.GetGroup(
          PointsMatcher::AllOf(PointsMatcher::PracticeScore, PointsMatcher::PracticeScoreOnTargetHit))) {}

// Compares the score with the goal and, when the next threshold is passed, records the round
// change and swaps the targets.
void PracticePointsTargetSequenceSystem::Execute() {
  for (const GameStateEntity& step : _steps)
    for (const GameEntity& score : _scores)
      for (GameStateEntity& entity : _sequences) {
        const match::PracticePointsSetupComponent& setup = step.practicePointsSetup();
        match::PracticePointsTargetStepComponent& sequence = entity.practicePointsTargetStep();
        const auto count = static_cast<int32_t>(sequence.TargetSequenceSteps.size());
        // Both are converted before the division, as whole numbers would give 0 until the goal is
        // reached. 300 of 1000 gives 0.3. ScoreTarget must not be 0.
        const float ratio =
            static_cast<float>(score.practiceScore().Score) / static_cast<float>(setup.ScoreTarget);
        // A step equal to count means that the sequence is over. An empty sequence ends here as
        // well.
        if (sequence.TargetStep >= count) continue;
        const int32_t next = GetNextStepIndex(sequence.TargetSequenceSteps, ratio, sequence.TargetStep);
        if (next == sequence.TargetStep) continue;
        // exchange stores the new step and returns the old one, so the change carries the round
        // just played: going from 0 to 1 reports 0.
        _contexts.gameState.CreateEntity().AddPracticeRoundChange(true,
                                                                  std::exchange(sequence.TargetStep, next));
        // The old targets must go before new ones are shown, because FadeAway removes every target
        // there is. After the last step nothing takes their place.
        _targets->FadeAway();
        if (next < count) _targets->Show(setup.TargetFactory->GenerateTarget(next));
      }
}

// Expects rising thresholds and returns the last step whose threshold the ratio has reached, never
// one before current. With steps 0, 0.25, 0.5 and 0.75, a ratio of 0.6 and current 0, the search
// stops at 0.75 and returns 2, so a step can be skipped. The threshold of the current step is not
// read again.
int32_t PracticePointsTargetSequenceSystem::GetNextStepIndex(std::span<const float> steps, float ratio,
                                                             int32_t current) {
  const auto count = static_cast<int32_t>(steps.size());
  for (int32_t next = current + 1; next < count; ++next)
    if (steps[next] > ratio) return next - 1;
  // No threshold is left above the ratio. The last step then lasts until the whole goal is
  // reached: with four steps, 0.8 gives 3 and 1 gives 4, which ends the sequence.
  return ratio >= 1 ? count : count - 1;
}

void RegisterPracticePointsSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  static const match::FeatureOrder features[] = {
      {"PracticePointsSystems",
       "Practice Points Systems",
       {"PracticePointsBeginSystem", "PracticePointsSetupSystem", "PracticePointsEndSystem",
        "PracticePointsEndHandlerSystem", "PracticePointsCleanupSystem", "PracticePointsScoreSystem",
        "PracticePointsTargetSequenceSystem"}},
  };
  RegisterFeatures(registry, features);
  // The way of adding follows the constructor: the begin system also needs the coach, the targets
  // and the analytics, the cleanup and sequence systems need the targets, and the rest need only
  // the contexts.
  AddExplainingSystem<PracticePointsBeginSystem>(registry);
  AddSystem<PracticePointsSetupSystem>(registry);
  AddSystem<PracticePointsEndSystem>(registry);
  AddSystem<PracticePointsEndHandlerSystem>(registry);
  AddTargetSystem<PracticePointsCleanupSystem>(registry);
  AddSystem<PracticePointsScoreSystem>(registry);
  AddTargetSystem<PracticePointsTargetSequenceSystem>(registry);
}

}  // namespace modes
