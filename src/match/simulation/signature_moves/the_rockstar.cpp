#include "match/model/components/flight_state_component.h"
#include "match/model/components/the_rockstar_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// Each stroke across the court strengthens the backhand, until one isn't.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class TheRockstarTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheRockstarTriggerSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).NoneOf(S::Point))),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Clockable, G::TheRockstar, G::SignatureMoveMatchStats))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))) {}

  void Execute() override {
    if (_points.IsEmpty()) return;
    for (GameEntity& player : _players)
      for (const GameEntity& ball : _balls) Judge(player, ball);
  }

 private:
  static void Judge(GameEntity& player, const GameEntity& ball) {
    TheRockstarComponent& move = player.theRockstar();
    if (!IsNewStroke(player, ball, move.CheckedTriggerThisStroke)) return;
    move.CheckedTriggerThisStroke = true;
    if (ball.hasServing() || ball.isService()) return;
    if (IsCrosscourtIn(ball)) {
      AddStack(player, move.MaxStack, SmSfxType::Power);
      if (!IsMaxedOut(player)) CountTrigger(player);
    } else if (player.hasSignatureMoveTrigger()) {
      player.ReplaceSignatureMoveTrigger(false, 0);
    }
  }

  static bool IsCrosscourtIn(const GameEntity& ball) {
    const FlightStateComponent& flight = ball.flightState();
    return ball.isValidTrajectory() && !ball.isLet() &&
           flight.Trajectory().BouncePosition(1).x * flight.InitialPosition().x <= 0;
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

class TheRockstarCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit TheRockstarCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Clockable, G::TheRockstar, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      if (!IsTriggered(player) || AwaitsFirstStroke(player)) EndMove(player);
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class TheRockstarSystem : public BonusSystem {
 public:
  explicit TheRockstarSystem(Contexts& contexts) : BonusSystem(contexts, G::TheRockstar) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const TheRockstarComponent& move = player.theRockstar();
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxStack, StacksOf(player));
    };
    attributes.UpdateStrokeBonus(StrokeType::Backhand, factor(move.MaxBackhandPowerBuff),
                                 factor(move.MaxBackhandAccuracyBuff));
  }
};

}  // namespace

void RegisterTheRockstar(SystemRegistry& registry) {
  AddMove(registry, G::TheRockstar, "TheRockstarSystems",
          {"TheRockstarTriggerSystem", "TheRockstarCleanUpSystem", "TheRockstarSystem",
           "TheRockstarVisualSystem"});
  AddSystem<TheRockstarTriggerSystem>(registry);
  AddSystem<TheRockstarCleanUpSystem>(registry);
  AddSystem<TheRockstarSystem>(registry);
}

}  // namespace match::moves
