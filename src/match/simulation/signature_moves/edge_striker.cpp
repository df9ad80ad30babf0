/*
 * Builds up forehand and backhand power from the place where the player hits the ball.
 * StrokeTriggerSystem calls Judge once for each stroke, with CheckedTriggerThisStroke as its
 * memory, and Judge either adds a stack or ends the move. The bonus system scales the power with
 * the stacks, and the clean-up system ends the move with the point.
 */
#include "match/model/components/edge_striker_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/team_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Each stroke from behind the baseline strengthens forehand and backhand. A stroke from inside the court ends
// the bonus. Serves don't count.
namespace match::moves {

namespace {

using G = GameMatcher;
using enum StrokeType;

class EdgeStrikerTriggerSystem : public StrokeTriggerSystem {
 public:
  explicit EdgeStrikerTriggerSystem(Contexts& contexts) : StrokeTriggerSystem(contexts, G::EdgeStriker) {}

 private:
  bool& JudgedFlag(const GameEntity& player) const override {
    return player.edgeStriker().CheckedTriggerThisStroke;
  }
  void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const override {
    constexpr float kTolerance = 0.1f;
    // Returning here keeps a serve from adding a stack and also from reaching EndMove below.
    if (ball.isService()) return;
    // The start of the ball's flight decides, not the player's position, so it doesn't matter
    // where the player runs after the stroke.
    const core::Vector3 from = ball.flightState().InitialPosition();
    // The test takes place in the ground plane, so the height y is dropped.
    if (rules.IsBehindBaseline({from.x, from.z}, kTolerance, player.team().Team)) {
      AddStack(player, player.edgeStriker().MaxStack, SmSfxType::Power);
      // The check comes after AddStack, so a stroke that brings the move to its maximum isn't
      // counted as a trigger.
      if (!IsMaxedOut(player)) CountTrigger(player);
    } else {
      EndMove(player);
    }
  }
};

class EdgeStrikerCleanUpSystem : public PointCleanUpSystem {
 public:
  explicit EdgeStrikerCleanUpSystem(Contexts& contexts) : PointCleanUpSystem(contexts, G::EdgeStriker) {}
};

class EdgeStrikerSystem : public BonusSystem {
 public:
  explicit EdgeStrikerSystem(Contexts& contexts) : BonusSystem(contexts, G::EdgeStriker) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const EdgeStrikerComponent& move = player.edgeStriker();
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxStack, StacksOf(player));
    };
    attributes.UpdateStrokeBonus(Forehand, factor(move.MaxForehandPowerBuff), 1);
    attributes.UpdateStrokeBonus(Backhand, factor(move.MaxBackhandPowerBuff), 1);
  }
};

}  // namespace

void RegisterEdgeStriker(SystemRegistry& registry) {
  AddMove<EdgeStrikerTriggerSystem, EdgeStrikerCleanUpSystem, EdgeStrikerSystem>(
      registry, G::EdgeStriker, "EdgeStrikerSystems", "EdgeStrikerVisualSystem");
}

}  // namespace match::moves
