/*
 * Collects stacks from where the player's strokes will land and turns them into stroke power.
 * StrokeTriggerSystem finds each new stroke and calls Judge, with AppliedBuff as its memory. The
 * bonus system derives both power bonuses from the stacks, and the clean-up system ends the move
 * with the point.
 */
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/position_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Each stroke into the opponent's no-man's-land strengthens forehand and backhand until the point is over.
namespace match::moves {

namespace {

using G = GameMatcher;
using enum StrokeType;

class CantKeepUpTriggerSystem : public StrokeTriggerSystem {
 public:
  explicit CantKeepUpTriggerSystem(Contexts& contexts) : StrokeTriggerSystem(contexts, G::CantKeepUp) {}

 private:
  // The reference lets the base class set the flag inside the component, although the player is
  // const here.
  bool& JudgedFlag(const GameEntity& player) const override { return player.cantKeepUp().AppliedBuff; }
  void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const override {
    // The base class has already set the flag by now, so a serve that is skipped here isn't judged
    // again later.
    if (ball.isService()) return;  // a serve that lands there is a fault
    // The half is derived from the player's position at each stroke, so no side is stored that
    // could go stale when players change ends.
    const HalfCourtSide half = GetOpposingHalfCourtSide(player.position().Position);
    AddStackIfLandingIn(rules.CourtProperties().GetNoMansLandSide(half), ball, player,
                        player.cantKeepUp().MaxStack);
  }
};

class CantKeepUpCleanUpSystem : public PointCleanUpSystem {
 public:
  explicit CantKeepUpCleanUpSystem(Contexts& contexts) : PointCleanUpSystem(contexts, G::CantKeepUp) {}
};

class CantKeepUpSystem : public BonusSystem {
 public:
  explicit CantKeepUpSystem(Contexts& contexts) : BonusSystem(contexts, G::CantKeepUp) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const CantKeepUpComponent& move = player.cantKeepUp();
    // The stacks affect only power, as both bonuses below pass a fixed 1 for accuracy.
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxStack, StacksOf(player));
    };
    // Forehand and backhand use each other's maximum on purpose.
    attributes.UpdateStrokeBonus(Forehand, factor(move.MaxBackhandPowerBuff), 1);
    attributes.UpdateStrokeBonus(Backhand, factor(move.MaxForehandPowerBuff), 1);
  }
};

}  // namespace

void RegisterCantKeepUp(SystemRegistry& registry) {
  AddMove<CantKeepUpTriggerSystem, CantKeepUpCleanUpSystem, CantKeepUpSystem>(
      registry, G::CantKeepUp, "CantKeepUpSystems", "CantKeepUpVisualSystem");
}

}  // namespace match::moves
