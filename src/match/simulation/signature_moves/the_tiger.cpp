/*
 * Runs the move as a small state machine held in ChosenIndex, LastCheck and the signature move
 * trigger. While the player is receiving, a spot is drawn, and the player's next stroke is judged
 * against it. A hit sets the trigger to true, and the critical buff is then renewed on each
 * Execute. The stroke after the hit sets the trigger to false, which the clean-up takes as the
 * sign to reset the move.
 */
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/signature_moves/moves.h"

// For each ball that comes to the player, a spot on the opponent's half is chosen. A player who returns the
// ball to it strikes the next one with critical power.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class TheTigerCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit TheTigerCleanUpSystem(Contexts& contexts)
      : _ends(contexts.gameState.GetGroup(S::EndGame)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::TheTiger))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      TheTigerComponent& move = player.theTiger();
      // A trigger that is present but no longer set means that the critical stroke has been
      // played: Judge leaves it in this state.
      const bool isSpent = player.hasSignatureMoveTrigger() && !IsTriggered(player);
      // Before the first stroke, a receiver keeps the spot, because it may already have been drawn
      // for the serve that is coming. Other players are reset.
      const bool isPaused = (AwaitsFirstStroke(player) && !player.hasReceiver()) || !_ends.IsEmpty();
      if (!isSpent && !isPaused) continue;
      // A ChosenIndex of -1 stands for no spot, which stops Judge and lets ChooseSpot draw again.
      // With LastCheck at -1, a stroke count from 0 upwards passes as new.
      move.ChosenIndex = move.LastCheck = -1;
      EndCriticalMove(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _ends;
  const ecs::Group<GameEntity> _players;
};

class TheTigerTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheTigerTriggerSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::TheTiger,
                                                 G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // Judging comes before choosing, so a spot drawn in this Execute is first used in a later
      // one.
      for (const GameEntity& ball : _balls)
        if (ball.owner().Id == player.player().Id) Judge(player, ball);
      if (player.hasReceiver()) ChooseSpot(player);
    }
  }

 private:
  static void Judge(GameEntity& player, const GameEntity& ball) {
    TheTigerComponent& move = player.theTiger();
    const int32_t stroke = player.rallyPlayerStrokeCounter().count;
    // Judges a stroke once, however many times Execute runs while the ball is in flight. After
    // stroke 3 is judged, LastCheck is 3 and the method returns here until the count is 4.
    if (move.ChosenIndex < 0 || stroke <= move.LastCheck) return;
    move.LastCheck = stroke;
    // A trigger from an earlier hit is used up by this stroke, wherever the ball lands. A hit with
    // stroke 3 sets it to true, and stroke 4 sets it to false.
    if (player.hasSignatureMoveTrigger()) {
      player.ReplaceSignatureMoveTrigger(false, 0);
      return;
    }
    const TargetPosition& spot = move.TargetPositions->at(move.ChosenIndex);
    // Mirrors the spot to the half across the net. For a center.y of 5, a player at z = -10 aims
    // at 5 and a player at z = 10 aims at -5.
    const float side = player.position().Position.z < 0 ? 1 : -1;
    if (!BallTrajectoryHelper::QuickEvaluateBallTrajectory({spot.center.x, side * spot.center.y},
                                                           0.9f * spot.scale, ball))
      return;
    player.ReplaceSignatureMoveTrigger(true, 1);
    CountTrigger(player);
    ShowEffects(player, SmSfxTriggerType::Start);
  }

  void ChooseSpot(GameEntity& player) const {
    TheTigerComponent& move = player.theTiger();
    // A spot that was missed is kept, since its index is still set. The check for an empty list
    // also protects the modulo below from a division by zero.
    if (player.hasSignatureMoveTrigger() || move.ChosenIndex >= 0 || move.TargetPositions->empty()) return;
    move.ChosenIndex =
        DrawInt(_contexts, player, ++move.RandomCount) % static_cast<int32_t>(move.TargetPositions->size());
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
};

class TheTigerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheTigerSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Clockable, G::TheTiger, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      if (IsTriggered(player)) player.ReplaceCharacterCriticalBuff(player.theTiger().CriticalMultiplier);
  }

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterTheTiger(SystemRegistry& registry) {
  AddMove<TheTigerCleanUpSystem, TheTigerTriggerSystem, TheTigerSystem>(
      registry, G::TheTiger, "TheTigerSystems", "TheTigerVisualSystem");
}

}  // namespace match::moves
