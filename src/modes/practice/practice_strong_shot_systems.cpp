/*
 * Runs a lesson step that is passed by hitting targets with strong strokes. When the step starts,
 * the coach begins to explain it and its score is created in the same tick, while the ball machine
 * and the targets wait for the coach's last callback. From then on, target hits are paired with
 * the PracticeStroke entity that the stroke systems keep, and strong ones raise the score. Once
 * the score reaches its target, it is destroyed, the onboard handlers are told and the current
 * step is marked finished.
 */
#include "engine/core/scene_object.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/onboard_handler_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_score_target_component.h"
#include "match/model/components/practice_stroke_component.h"
#include "match/model/components/practice_strong_shot_setup_component.h"
#include "match/model/components/swipe_to_serve_visual_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/simulation/systems/system_registry.h"
#include "modes/practice/practice_steps.h"
#include "modes/practice/practice_util.h"
#include "modes/tutorial/onboard_handler.h"
#include "presentation/input/swipe_helper.h"
#include "ui/kit/localization/localizer.h"

// A step of a lesson in which only strong strokes score. The step's entity says how many are needed, what the
// machine throws and which targets there are.
namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using StrongShotMatcher = match::GameMatcher;
using StrongShotStepMatcher = match::GameStateMatcher;

// Shared by the begin and setup systems so that both act on the same steps in the same tick. Start
// has to be gone by the next tick, or the step would be explained again and given a second score.
ecs::Group<GameStateEntity> StartingStrongShotSteps(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(StrongShotStepMatcher::AllOf(
      StrongShotStepMatcher::PracticeStrongShotSetup, StrongShotStepMatcher::Start));
}

// Explains the step. Targets and the first ball come once the player has understood.
class PracticeStrokesBeginSystem : public ecs::IExecuteSystem {
 public:
  PracticeStrokesBeginSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets,
                             std::shared_ptr<ICoach> coach,
                             std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _contexts(contexts),
        _targets(std::move(targets)),
        _coach(std::move(coach)),
        _analytics(std::move(analytics)),
        _steps(StartingStrongShotSteps(contexts)),
        _guides(contexts.game.GetGroup(StrongShotMatcher::SwipeToServeVisual)) {}

  void Execute() override {
    for (const GameStateEntity& step : _steps) {
      ResetSwipeGuides();
      Explain(step);
      if (_analytics) _analytics->TutorialHitStrongShotsScreen();
    }
  }

 private:
  // Puts the swipe guides into a hidden, idle state, whatever they were doing when the step began.
  // The entity's flag and the scene object are both switched off, so that the state and the screen
  // agree.
  void ResetSwipeGuides() {
    for (GameEntity& entity : _guides) {
      match::SwipeToServeVisualComponent& guide = entity.swipeToServeVisual();
      entity.isExpired(false);
      entity.isVisible(false);
      if (entity.hasFixedTimer()) entity.RemoveFixedTimer();
      guide.TicksRemaining = 0;
      // The largest int32 value keeps a guide from coming back by countdown during the lesson: at
      // 50 ticks a second, 2147483647 ticks take about 497 days.
      guide.TicksCooldown = std::numeric_limits<int32_t>::max();
      guide.Visual->GetObject().SetActive(false);
    }
  }

  void Explain(const GameStateEntity& step) {
    const match::PracticeStrongShotSetupComponent& setup = step.practiceStrongShotSetup();
    // Holds its own copies of the targets and the two factories, because the coach may call back
    // after the step's entity is gone, and a reference to its setup would then dangle. The
    // contexts are held by reference and have to outlive the dialog.
    const auto start = [&contexts = _contexts, targets = _targets, commands = setup.CommandsFactory,
                        factory = setup.TargetFactory] {
      StartBallMachine(contexts, *commands);
      targets->Show(factory->GenerateNextTarget());
    };
    // The start travels through two callbacks: Say gets the lambda that shows the goal, and
    // ShowGoal gets the start itself. Calling it directly here would throw balls during the
    // explanation.
    _coach->Say({ui::Localizer::Localize("tutorial_dialog_shots_alternative"),
                 ui::Localizer::Localize("tutorial_dialog_shots_explained")},
                [coach = _coach, start] {
                  // The goal text names kDrillStrongShots, while the score counts up to the
                  // setup's ScoreTarget. Whoever changes one has to keep the other in step, or the
                  // player is told a wrong number.
                  coach->ShowGoal(ui::Localizer::Localize("tutorial_goal_shots", {kDrillStrongShots}), start);
                });
  }

  match::Contexts& _contexts;
  const std::shared_ptr<GroundTargets> _targets;
  const std::shared_ptr<ICoach> _coach;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameStateEntity> _steps;
  const ecs::Group<match::GameEntity> _guides;
};

// Creates the score as soon as the step starts, without waiting for the coach, so that it is in
// place before the first hit.
class PracticeStrokesSetupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesSetupSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _steps(StartingStrongShotSteps(contexts)),
        _messages(contexts.game.GetGroup(StrongShotMatcher::TargetHitVisual)) {}

  void Execute() override {
    for (const GameStateEntity& step : _steps) {
      // The flag set on the returned entity ties the score to this step: the end and score systems
      // look for it, and a score without it is neither raised nor completed by them.
      AddStepScore(_contexts, step.practiceStrongShotSetup().ScoreTarget,
                   "tutorial_progress_shots_label_single", "tutorial_progress_shots_ongoing_label")
          .isPracticeScoreOnStrongStroke(true);
      // Strong strokes count now, not points, so hits no longer show a multiplier for the stroke's strength.
      for (GameEntity& message : _messages) message.isPracticeNoPointsPerInputMultiplier(true);
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _steps;
  // Messages present when the step starts; one created later is not flagged by this system.
  const ecs::Group<match::GameEntity> _messages;
};

// In the feature's order this comes before PracticeStrokesScoreSystem, so the hit that completes
// the score ends the step in the next tick.
class PracticeStrokesEndSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesEndSystem(match::Contexts& contexts)
      : _scores(contexts.game.GetGroup(StrongShotMatcher::AllOf(
            StrongShotMatcher::PracticeScore, StrongShotMatcher::PracticeScoreOnStrongStroke,
            StrongShotMatcher::PracticeScoreTarget))),
        _steps(contexts.gameState.GetGroup(StrongShotStepMatcher::AllOf(
            StrongShotStepMatcher::PracticeStrongShotSetup, StrongShotStepMatcher::Current))),
        _handlers(contexts.gameState.GetGroup(StrongShotStepMatcher::OnboardHandler)) {}

  void Execute() override {
    for (GameEntity& score : _scores) {
      // Reaching the target is enough: with a target of 3, a score of 2 goes on and 3 ends the
      // step, as does 4 if a hit overshoots.
      if (score.practiceScore().Score < score.practiceScoreTarget().Target) continue;
      // Without this, the score would stay at its target and the handlers would be told again in
      // the next tick. The score must not be read after this line.
      score.Destroy();
      for (const GameStateEntity& handler : _handlers)
        handler.onboardHandler().Value->FinishStrongStrokesPractice();
      for (GameStateEntity& step : _steps) step.isFinished(true);
    }
  }

 private:
  const ecs::Group<match::GameEntity> _scores;
  const ecs::Group<match::GameStateEntity> _steps, _handlers;
};

class PracticeStrokesCleanupSystem : public StepCleanupSystem {
 public:
  PracticeStrokesCleanupSystem(match::Contexts& contexts, std::shared_ptr<GroundTargets> targets)
      : StepCleanupSystem(contexts, std::move(targets), StrongShotStepMatcher::PracticeStrongShotSetup,
                          StrongShotMatcher::PracticeScoreOnTargetHit) {}
};

// Adds the target's BasePoints, with no multiplier for strength: a score of 2 and a hit worth 1
// give 3. Nothing marks a hit as counted, so its event has to be gone before the next tick, or it
// would score twice.
class PracticeStrokesScoreSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokesScoreSystem(match::Contexts& contexts)
      : _hits(contexts.game.GetGroup(StrongShotMatcher::TargetHitEvent)),
        _scores(contexts.game.GetGroup(StrongShotMatcher::AllOf(
            StrongShotMatcher::PracticeScore, StrongShotMatcher::PracticeScoreOnStrongStroke))),
        _strokes(contexts.game.GetGroup(StrongShotMatcher::PracticeStroke)) {}

  void Execute() override {
    // With no remembered stroke the inner loops do not run and the hit scores nothing, so the
    // PracticeStroke entity has to last until the ball reaches the target.
    for (const GameEntity& target : _hits)
      for (const GameEntity& stroke : _strokes)
        if (PracticeUtil::IsStrongShot(
                PracticeUtil::GetStrokeStrength(stroke.practiceStroke().NormalizedSpeed)))
          for (GameEntity& score : _scores) score.practiceScore().Score += target.targetHitEvent().BasePoints;
  }

 private:
  const ecs::Group<match::GameEntity> _hits, _scores, _strokes;
};

}  // namespace

void RegisterPracticeStrongShotSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // Setup comes before scoring so that the score exists when a hit is counted. The feature's own
  // name is an entry in the PracticeSystems order, which places the whole group within the tick.
  static const match::FeatureOrder features[] = {
      {"PracticeStrokesSystems",
       "Practice Strokes Systems",
       {"PracticeStrokesBeginSystem", "PracticeStrokesSetupSystem", "PracticeStrokesEndSystem",
        "PracticeStrokesCleanupSystem", "PracticeStrokesScoreSystem"}},
  };
  RegisterFeatures(registry, features);
  AddExplainingSystem<PracticeStrokesBeginSystem>(registry);
  AddSystem<PracticeStrokesSetupSystem>(registry);
  AddSystem<PracticeStrokesEndSystem>(registry);
  AddTargetSystem<PracticeStrokesCleanupSystem>(registry);
  AddSystem<PracticeStrokesScoreSystem>(registry);
}

}  // namespace modes
