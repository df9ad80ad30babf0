/*
 * Builds up stacks for strokes whose trajectory meets a court line, and turns them into forehand
 * and backhand power. The trigger system tests the struck ball against the lines of the opposing
 * half and adds stacks, the clean-up system takes a share of them away when the point's number
 * changes, and the bonus system scales the buffs by what is left. The stacks live in the player's
 * SignatureMoveTrigger, so they outlast the point in which they were earned.
 */
#include "engine/core/numbers.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/sniper_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Each stroke onto a line strengthens forehand and backhand. Some of that is lost with every point.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class SniperCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit SniperCleanUpSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(S::RallyCounter)),
        _players(contexts.game.GetGroup(G::AllOf(G::Sniper, G::Clockable))) {}

  void Execute() override {
    for (const GameStateEntity& state : _rallies)
      for (GameEntity& player : _players) {
        // Whether the point's number is odd or even is enough to notice that a new point has begun.
        const bool point = state.rallyCounter().OfficialRally % 2 != 0;
        // The marker is updated even for a player without stacks. Otherwise a move started later
        // in the point would meet an outdated marker and lose stacks at once. Going from point 4
        // to point 5 changes the marker from false to true, which costs stacks once; further runs
        // during point 5 find true and do nothing.
        if (std::exchange(player.sniper().CheckedForResetThisRally, point) != point) LoseStacks(player);
      }
  }

 private:
  static void LoseStacks(GameEntity& player) {
    if (!player.hasSignatureMoveTrigger()) return;
    const SniperComponent& move = player.sniper();
    // The loss is a share of the maximum, not of the stacks held, and the value is a fraction
    // despite its name. With 0.3 and a MaxStack of 10, a player loses 3 stacks whether they hold 9
    // or 4.
    const float lost = move.StackLossPercentPerRally * static_cast<float>(move.MaxStack);
    SpendStacks(player, static_cast<float>(core::RoundToInt32(lost)));
  }

  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _players;
};

class SniperTriggerSystem : public ecs::IExecuteSystem {
 public:
  // A state that already has a Point is left out, so strokes aren't judged after the point is
  // decided. Balls with Serving or Service are left out too, so a serve earns no stacks.
  explicit SniperTriggerSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).NoneOf(S::Point))),
        _players(
            contexts.game.GetGroup(G::AllOf(G::Player, G::Position, G::Sniper, G::SignatureMoveMatchStats))),
        _balls(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::FlightState, G::Owner).NoneOf(G::Serving, G::Service))) {}

  void Execute() override {
    for (const GameStateEntity& point : _points)
      for (GameEntity& player : _players)
        for (const GameEntity& ball : _balls) Judge(player, ball, point.rules().Rules->CourtProperties());
  }

 private:
  static void Judge(GameEntity& player, const GameEntity& ball, const RudaraCourtProperties& court) {
    if (!HasStruck(player) || ball.owner().Id != player.player().Id) return;
    const SniperComponent& move = player.sniper();
    const auto hits = [&](const std::vector<core::Rect>& lines) {
      return std::ranges::any_of(lines, [&](const core::Rect& line) {
        return BallTrajectoryHelper::QuickEvaluateBallTrajectory(line, ball);
      });
    };
    const HalfCourtSide half = GetOpposingHalfCourtSide(player.position().Position);
    // Outer lines are tested first, and a ball that meets both kinds earns the outer value alone.
    // A ball that meets neither leaves the stacks as they are.
    if (hits(court.GetOuterLines(half)))
      AddStacks(player, move.OuterLineStackValue);
    else if (hits(court.GetInnerLines(half)))
      AddStacks(player, move.InnerLineStackValue);
  }

  static void AddStacks(GameEntity& player, int32_t more) {
    const float most = static_cast<float>(player.sniper().MaxStack);
    // The sum is capped: 8 stacks plus 3 with a MaxStack of 10 gives 10. IsMaxedOut comes after
    // the restart, so it judges the new stacks.
    RestartMove(player, std::min(StacksOf(player) + static_cast<float>(more), most));
    if (!IsMaxedOut(player)) CountTrigger(player);
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

class SniperSystem : public BonusSystem {
 public:
  explicit SniperSystem(Contexts& contexts) : BonusSystem(contexts, G::Sniper) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const SniperComponent& move = player.sniper();
    // Both strokes share the same stacks and maximum, and differ just in their highest buff.
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, static_cast<float>(move.MaxStack), StacksOf(player));
    };
    attributes.UpdateStrokeBonus(StrokeType::Forehand, factor(move.ForehandPowerBuff), 1);
    attributes.UpdateStrokeBonus(StrokeType::Backhand, factor(move.BackhandPowerBuff), 1);
  }
};

}  // namespace

void RegisterSniper(SystemRegistry& registry) {
  AddMove<SniperCleanUpSystem, SniperTriggerSystem, SniperSystem>(registry, G::Sniper, "SniperSystems",
                                                                  "SniperVisualSystem");
}

}  // namespace match::moves
