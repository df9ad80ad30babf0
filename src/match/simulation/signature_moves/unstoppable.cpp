/*
 * Tracks on which side of the opposing half the player's strokes land, and turns alternation into
 * stacks. LastSideHit carries the side from one stroke to the next. When a side is repeated, the
 * trigger system only sets ShouldReset, and the clean-up system ends the move on its next Execute.
 * The bonus system turns the stacks into power for both forehand and backhand.
 */
#include "match/model/components/position_component.h"
#include "match/model/components/unstoppable_component.h"
#include "match/model/court_opponent_side.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Strokes to the left and to the right in turn strengthen forehand and backhand, until the player strikes to
// the same side twice.
namespace match::moves {

namespace {

using G = GameMatcher;
using Side = CourtOpponentSide;

class UnstoppableCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit UnstoppableCleanupSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::Unstoppable))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      UnstoppableComponent& move = player.unstoppable();
      const bool isNextPoint = AwaitsFirstStroke(player);
      // Done even without a trigger, because a single stroke sets the side before there is any
      // stack. The first stroke of the next point would otherwise be compared with it.
      if (isNextPoint) move.LastSideHit = Side::None;
      // Without a trigger there is no move to end. ShouldReset may then stay true, but the next
      // stroke that lands on either side overwrites it.
      if (!player.hasSignatureMoveTrigger() || (!isNextPoint && !move.ShouldReset)) continue;
      // The stroke that broke the run doesn't begin a new one: after left, right, right, the next
      // stroke has no side to alternate with.
      move.LastSideHit = Side::None;
      move.ShouldReset = false;
      EndMove(player);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class UnstoppableTriggerSystem : public StrokeTriggerSystem {
 public:
  explicit UnstoppableTriggerSystem(Contexts& contexts) : StrokeTriggerSystem(contexts, G::Unstoppable) {}

 private:
  bool& JudgedFlag(const GameEntity& player) const override {
    return player.unstoppable().CheckedForBallHitThisStroke;
  }
  void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) const override {
    UnstoppableComponent& move = player.unstoppable();
    const RudaraCourtProperties& court = rules.CourtProperties();
    const HalfCourtSide half = GetOpposingHalfCourtSide(player.position().Position);
    const auto landsIn = [&](const core::Rect& side) {
      return BallTrajectoryHelper::EvaluateBallTrajectory(side, ball).Valid;
    };
    // Both are true for a ball on the shared line. After Left it then counts as Right, and after
    // Right or None as Left.
    const bool left = landsIn(court.GetLeftSide(half)), right = landsIn(court.GetRightSide(half));
    // A ball that lands on neither side leaves the side, the stacks and ShouldReset untouched.
    if (!left && !right) return;

    // A ball on the line between both sides counts for the side that continues the alternation.
    const Side side = (move.LastSideHit == Side::Left ? right : !left) ? Side::Right : Side::Left;
    const Side before = std::exchange(move.LastSideHit, side);
    // On the first stroke the earlier side is None, so there is neither a reset nor a stack. Left,
    // right, left calls AddStack twice, and another left sets ShouldReset.
    move.ShouldReset = side == before;
    // Checked before AddStack, so it sees the stacks from before this stroke.
    if (!IsMaxedOut(player)) CountTrigger(player);
    if (before != Side::None && side != before)
      AddStack(player, static_cast<float>(move.MaxStack), SmSfxType::Power);
  }
};

class UnstoppableSystem : public BonusSystem {
 public:
  explicit UnstoppableSystem(Contexts& contexts) : BonusSystem(contexts, G::Unstoppable) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const UnstoppableComponent& move = player.unstoppable();
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, static_cast<float>(move.MaxStack), StacksOf(player));
    };
    // Forehand and backhand use each other's maximum on purpose.
    attributes.UpdateStrokeBonus(StrokeType::Forehand, factor(move.MaxBackhandPowerBuff), 1);
    // The accuracy argument is a constant 1 for both strokes, so the stacks change power only.
    attributes.UpdateStrokeBonus(StrokeType::Backhand, factor(move.MaxForehandPowerBuff), 1);
  }
};

}  // namespace

void RegisterUnstoppable(SystemRegistry& registry) {
  AddMove<UnstoppableCleanupSystem, UnstoppableTriggerSystem, UnstoppableSystem>(
      registry, G::Unstoppable, "UnstoppableSystems", "UnstoppableVisualSystem");
}

}  // namespace match::moves
