/*
 * Keeps the normalized speed of the latest stroke in one PracticeStroke entity, and turns stroke
 * inputs into hit events for analytics. The create system writes the entity when a swing makes
 * contact, and the cleanup system destroys it once a ball is out of game. In between, other
 * systems can read it, as strong-shot scoring does when a target is hit. The watcher does not use
 * that entity: it joins the input, score, local player and struck ball of the tick into an event.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// What drills know of the player's strokes.
namespace modes {

namespace {

using match::GameEntity;
using StrokeMatcher = match::GameMatcher;

// Remembers how hard the last stroke was until the ball is out of play.
class PracticeStrokeCreateSystem : public ecs::IExecuteSystem {
 public:
  PracticeStrokeCreateSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _game(contexts.game),
        _config(std::move(config)),
        _swings(contexts.game.GetGroup(
            StrokeMatcher::AllOf(StrokeMatcher::StrokeInfo, StrokeMatcher::StrokeContact))),
        _strokes(contexts.game.GetGroup(StrokeMatcher::PracticeStroke)) {}

  void Execute() override {
    for (const GameEntity& player : _swings) {
      // Looked up inside the loop so that a second swing in the same tick finds the entity made
      // for the first: with normalized speeds of 0.4 and then 0.7, one entity remains and holds
      // 0.7.
      GameEntity* stroke = _strokes.GetSingleEntity();
      if (!stroke) stroke = &_game.CreateEntity();
      stroke->ReplacePracticeStroke(
          _config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(player.strokeInfo().SwipeSpeed));
    }
  }

 private:
  match::GameContext& _game;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _swings, _strokes;
};

class PracticeStrokeCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokeCleanupSystem(match::Contexts& contexts)
      : _idleBalls(contexts.game.GetGroup(StrokeMatcher::Ball.NoneOf(StrokeMatcher::InGame))),
        _strokes(contexts.game.GetGroup(StrokeMatcher::PracticeStroke)) {}

  void Execute() override {
    // One ball out of game is enough to drop the stroke, even if another is still in play.
    // PracticeSystems lists this system ahead of PracticeStrokeCreateSystem, so a stroke recorded
    // in this tick is still there for the scoring that follows.
    if (_idleBalls.IsEmpty()) return;
    for (GameEntity& stroke : _strokes) stroke.Destroy();
  }

 private:
  const ecs::Group<match::GameEntity> _idleBalls, _strokes;
};

// Records each stroke for PracticeBallHitAnalyticsSystem, which adds its points.
class PracticeHitBallWatcherSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeHitBallWatcherSystem(match::Contexts& contexts)
      : _game(contexts.game),
        _inputs(contexts.input.GetGroup(match::InputMatcher::StrokeInput)),
        _balls(
            contexts.game.GetGroup(StrokeMatcher::AllOf(StrokeMatcher::StrokeContact, StrokeMatcher::Ball))),
        _scores(contexts.game.GetGroup(StrokeMatcher::PracticeScore)),
        _players(contexts.game.GetGroup(StrokeMatcher::AllOf(
            StrokeMatcher::Player, StrokeMatcher::LocalPlayer, StrokeMatcher::Position))) {}

  void Execute() override {
    // An event needs an entity from all four groups, so nothing is recorded while no practice
    // score exists. The loops multiply: one input, one score and one local player with two struck
    // balls give two events.
    for (const match::InputEntity& input : _inputs)
      for (const GameEntity& score : _scores)
        for (const GameEntity& player : _players)
          for (const GameEntity& ball : _balls) {
            const match::ScoreVariables& stroke = ball.strokeContact().ScoreVariables;
            // The second value is the length of the launch velocity, without its direction: (3, 0,
            // 4) gives 5.
            _game.CreateEntity().AddPracticeHitBallEvent(
                stroke.BallSpeedAtStrokePosition, input.strokeInput().InitialVelocity.Magnitude(),
                stroke.StrokeDistance, stroke.BallHeight, stroke.BallRelativeHeight,
                player.position().Position, ball.flightState().Trajectory().BouncePosition(1),
                ball.isLandInbounds(), score.practiceScore().Score);
          }
  }

 private:
  match::GameContext& _game;
  const ecs::Group<match::InputEntity> _inputs;
  const ecs::Group<match::GameEntity> _balls, _scores, _players;
};

}  // namespace

void RegisterPracticeStrokeSystems(match::SystemRegistry& registry) {
  match::AddSystems<PracticeStrokeCreateSystem, PracticeStrokeCleanupSystem, PracticeHitBallWatcherSystem>(
      registry);
}

}  // namespace modes
