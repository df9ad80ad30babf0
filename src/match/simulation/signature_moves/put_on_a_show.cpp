/*
 * Turns an ace into volley and speed bonuses that last for a set number of points. The stacks of
 * the SignatureMoveTrigger are the points left: the trigger system fills them up when a point
 * opens after an ace, and the clean-up system takes one away at each later point. Both act once
 * per point, by remembering the last OfficialRally they handled.
 */
#include "match/model/components/put_on_a_show_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/scored_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// After an ace, the player runs faster and volleys better for some points.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

// While a point is open, a player's Scored component still describes the previous point.
ecs::Group<GameStateEntity> OpenPoints(Contexts& contexts) {
  return contexts.gameState.GetGroup(S::AllOf(S::RallyCounter).NoneOf(S::Point));
}

bool HasAced(const GameEntity& player) { return player.hasScored() && player.scored().Ace; }

class PutOnAShowCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit PutOnAShowCleanUpSystem(Contexts& contexts)
      : _points(OpenPoints(contexts)),
        _players(contexts.game.GetGroup(G::AllOf(G::PutOnAShow, G::Clockable, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (const GameStateEntity& point : _points)
      for (GameEntity& player : _players) CountDown(player, point.rallyCounter().OfficialRally);
  }

 private:
  static void CountDown(GameEntity& player, int32_t point) {
    // The exchange stands first so that the point is noted even if the player has aced. An ace
    // spends no stack, because the trigger system refills them all anyway.
    if (std::exchange(player.putOnAShow().LastCleanupRally, point) != point && !HasAced(player))
      SpendStacks(player);
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players;
};

class PutOnAShowTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit PutOnAShowTriggerSystem(Contexts& contexts)
      : _points(OpenPoints(contexts)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::PutOnAShow, G::Clockable, G::Scored, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (const GameStateEntity& point : _points)
      for (GameEntity& player : _players)
        if (HasAced(player)) Begin(player, point.rallyCounter().OfficialRally);
  }

 private:
  static void Begin(GameEntity& player, int32_t point) {
    PutOnAShowComponent& move = player.putOnAShow();
    // Scored keeps reporting the ace for as long as the point is open, so without this the move
    // would restart and be counted on every run.
    if (std::exchange(move.LastActivationRally, point) == point) return;
    // Marks this point as already paid for, so that the clean-up can't take a stack from it on a
    // later run.
    move.LastCleanupRally = point;
    // Sets the stacks instead of adding to them. With a value of 2 and an ace in point 4, the move
    // starts in point 5 with 2 stacks, has 1 in point 6 and ends when point 7 opens. Another ace
    // brings it back to 2.
    player.ReplaceSignatureMoveTrigger(true, static_cast<float>(move.NumberOfRalliesActivation));
    CountTrigger(player);
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players;
};

class PutOnAShowSystem : public BonusSystem {
 public:
  explicit PutOnAShowSystem(Contexts& contexts) : BonusSystem(contexts, G::PutOnAShow) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const PutOnAShowComponent& move = player.putOnAShow();
    // The buffs apply in full whatever the number of stacks, which only measures how long the move
    // lasts.
    attributes.UpdateStrokeBonus(StrokeType::Volley, move.VolleyPowerBuff, 1);
    attributes.UpdateAgilityBonus(move.SpeedBuff);
  }
};

}  // namespace

void RegisterPutOnAShow(SystemRegistry& registry) {
  AddMove<PutOnAShowCleanUpSystem, PutOnAShowTriggerSystem, PutOnAShowSystem>(
      registry, G::PutOnAShow, "PutOnAShowSystems", "PutOnAShowVisualSystem");
}

}  // namespace match::moves
