/*
 * Builds a streak of cross-court strokes and turns it into a backhand bonus. The trigger system
 * looks at the flight of the player's ball: a stroke that qualifies adds a stack, and one that
 * doesn't ends the move. The bonus system reads the stacks back through StacksOf, so the two share
 * no state but the player's own components. The clean-up system takes all its behaviour from its
 * base class.
 */
#include "match/model/components/flight_state_component.h"
#include "match/model/components/the_rockstar_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// Each cross-court stroke strengthens the player's backhand, until a stroke isn't cross-court.
namespace match::moves {

namespace {

using G = GameMatcher;

class TheRockstarTriggerSystem : public StrokeTriggerSystem {
 public:
  explicit TheRockstarTriggerSystem(Contexts& contexts) : StrokeTriggerSystem(contexts, G::TheRockstar) {}

 private:
  bool& JudgedFlag(const GameEntity& player) const override {
    return player.theRockstar().CheckedTriggerThisStroke;
  }
  void Judge(GameEntity& player, const GameEntity& ball, const Rules&) const override {
    // Serves neither extend nor break the streak: the stacks stay as they are.
    if (ball.hasServing() || ball.isService()) return;
    if (IsCrosscourtIn(ball)) {
      AddStack(player, player.theRockstar().MaxStack, SmSfxType::Power);
      // This check runs after AddStack, whereas Unstoppable makes it before.
      if (!IsMaxedOut(player)) CountTrigger(player);
    } else {
      EndMove(player);
    }
  }

  // The product is negative when the ball is struck and bounces on opposite sides of x = 0: 3 and
  // -2 give -6. A value of exactly 0 still counts as cross-court. A let or an invalid trajectory
  // gives false, so it ends the move in Judge.
  static bool IsCrosscourtIn(const GameEntity& ball) {
    const FlightStateComponent& flight = ball.flightState();
    return ball.isValidTrajectory() && !ball.isLet() &&
           flight.Trajectory().BouncePosition(1).x * flight.InitialPosition().x <= 0;
  }
};

class TheRockstarCleanUpSystem : public ServeCleanUpSystem {
 public:
  explicit TheRockstarCleanUpSystem(Contexts& contexts) : ServeCleanUpSystem(contexts, G::TheRockstar) {}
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
  AddMove<TheRockstarTriggerSystem, TheRockstarCleanUpSystem, TheRockstarSystem>(
      registry, G::TheRockstar, "TheRockstarSystems", "TheRockstarVisualSystem");
}

}  // namespace match::moves
