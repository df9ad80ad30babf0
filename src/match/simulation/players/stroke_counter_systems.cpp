#include "match/ecs/reactive_system.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

ecs::Group<GameEntity> CountedPlayers(GameContext& game) {
  return game.GetGroup(GameMatcher::AllOf(GameMatcher::RallyPlayerStrokeCounter, GameMatcher::Player));
}
ecs::Group<GameEntity> OwnedBalls(GameContext& game) {
  return game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Owner));
}

// Counts each player's strokes, one whenever the ball changes hands, and adds them up for the whole rally. A
// client may learn of a stroke from the server's count, before it sees the ball change hands.
class StrokeCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeCounterSystem(Contexts& contexts)
      : _players(CountedPlayers(contexts.game)),
        _balls(OwnedBalls(contexts.game)),
        _rallies(contexts.game.GetGroup(GameMatcher::RallyStrokeCounter)) {}

  void Execute() override {
    int32_t strokes = 0;
    for (GameEntity& player : _players) {
      const bool owns = OwnsStrokedBall(player.player().Id);
      int32_t& count = player.rallyPlayerStrokeCounter().count;
      if (owns && !player.isRallyPlayerStrokeCounted()) ++count;
      strokes += count;
      player.isRallyPlayerStrokeCounted(owns);
    }
    for (GameEntity& rally : _rallies) rally.rallyStrokeCounter().Count = strokes;
  }

 private:
  bool OwnsStrokedBall(int32_t playerId) const {
    for (GameEntity& ball : _balls) {
      const bool isInHand = ball.hasServing() && !ball.isService();
      if (ball.owner().Id == playerId && !isInHand) return true;
    }
    return false;
  }

  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _rallies;
};

// Restarts the count with every serve.
class StrokeCounterResetSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit StrokeCounterResetSystem(Contexts& contexts)
      : ReactiveSystem(contexts.gameState,
                       {GameStateMatcher::Serve.Added(), GameStateMatcher::RetryServe.Added()}),
        _players(CountedPlayers(contexts.game)),
        _balls(OwnedBalls(contexts.game)) {}

 private:
  bool Filter(GameStateEntity& state) override { return state.hasServe() || state.hasRetryServe(); }

  void ExecuteOn(const std::vector<GameStateEntity*>&) override {
    for (GameEntity& player : _players) {
      player.rallyPlayerStrokeCounter().count = 0;
      player.isRallyPlayerStrokeCounted(OwnsBall(player.player().Id));
    }
  }

  bool OwnsBall(int32_t playerId) const {
    for (GameEntity& ball : _balls) {
      if (ball.owner().Id == playerId) return true;
    }
    return false;
  }

  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
};

// Keeps the count of a rally that has ended.
class PreviousRallyStrokeCounterSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  explicit PreviousRallyStrokeCounterSystem(Contexts& contexts)
      : ReactiveSystem(contexts.gameState, {GameStateMatcher::Intermission.Added()}),
        _rallies(contexts.game.GetGroup(GameMatcher::RallyStrokeCounter)) {}

 private:
  bool Filter(GameStateEntity& state) override { return state.isIntermission(); }
  void ExecuteOn(const std::vector<GameStateEntity*>&) override {
    for (GameEntity& rally : _rallies)
      rally.ReplacePreviousRallyStrokeCounter(rally.rallyStrokeCounter().Count);
  }

  const ecs::Group<GameEntity> _rallies;
};

}  // namespace

void RegisterStrokeCounterSystems(SystemRegistry& registry) {
  AddSystems<StrokeCounterSystem, StrokeCounterResetSystem, PreviousRallyStrokeCounterSystem>(registry);
}

}  // namespace match
