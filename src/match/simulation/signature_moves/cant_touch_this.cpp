/*
 * Rewards strokes that will land in the opponent's serve area with volley power and agility. The
 * shared StrokeTriggerSystem calls Judge once for each stroke and remembers that in AppliedBuff.
 * Judge adds a stack if the predicted landing point fits, the bonus system scales both bonuses
 * with the stacks, and the clean-up system ends the move with the point.
 */
#include "match/model/components/cant_touch_this_component.h"
#include "match/model/components/position_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Each stroke into the opponent's service boxes strengthens the volley and makes the player agile, until the
// point is over.
namespace match::moves {

namespace {

using G = GameMatcher;
using enum StrokeType;

class CantTouchThisTriggerSystem : public StrokeTriggerSystem {
 public:
  explicit CantTouchThisTriggerSystem(Contexts& contexts) : StrokeTriggerSystem(contexts, G::CantTouchThis) {}

 private:
  bool& JudgedFlag(const GameEntity& player) const override { return player.cantTouchThis().AppliedBuff; }
  // Judge makes no exception for serves, so a serve that will land in the area earns a stack too.
  void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const override {
    const HalfCourtSide half = GetOpposingHalfCourtSide(player.position().Position);
    AddStackIfLandingIn(rules.CourtProperties().GetCompleteServeArea(half), ball, player,
                        player.cantTouchThis().MaxStack);
  }
};

class CantTouchThisCleanUpSystem : public PointCleanUpSystem {
 public:
  explicit CantTouchThisCleanUpSystem(Contexts& contexts) : PointCleanUpSystem(contexts, G::CantTouchThis) {}
};

class CantTouchThisSystem : public BonusSystem {
 public:
  explicit CantTouchThisSystem(Contexts& contexts) : BonusSystem(contexts, G::CantTouchThis) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const CantTouchThisComponent& move = player.cantTouchThis();
    // Both bonuses grow with the same stacks and the same MaxStack, so they reach their maximum
    // together.
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxStack, StacksOf(player));
    };
    attributes.UpdateStrokeBonus(Volley, factor(move.MaxVolleyPowerBuff), 1);
    // SpeedBuff goes into the agility bonus and not into UpdateMoveSpeedBonus, which may be called
    // only while the player is receiving.
    attributes.UpdateAgilityBonus(factor(move.SpeedBuff));
  }
};

}  // namespace

void RegisterCantTouchThis(SystemRegistry& registry) {
  AddMove<CantTouchThisTriggerSystem, CantTouchThisCleanUpSystem, CantTouchThisSystem>(
      registry, G::CantTouchThis, "CantTouchThisSystems", "CantTouchThisVisualSystem");
}

}  // namespace match::moves
