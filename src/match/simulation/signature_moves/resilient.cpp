/*
 * Gives backhand and speed bonuses in the point that follows one with many strokes by the player.
 * The trigger system watches the stroke counter and stores in nextCleanupRally the point in which
 * the move has to end. Start and end both follow from that number: the move begins one point
 * before it, and the clean-up system removes the trigger once it is reached. The clean-up runs
 * last here, after the trigger and the bonus.
 */
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/resilient_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// After striking often in a point, the player has a better backhand and runs faster in the next one.
namespace match::moves {

namespace {

using G = GameMatcher;

class ResilientTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit ResilientTriggerSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Resilient, G::Clockable, G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (const GameStateEntity& state : _rallies)
      for (GameEntity& player : _players) {
        const int32_t point = state.rallyCounter().OfficialRally;
        CountStroke(player, point);
        // Compares with the stored number instead of reacting to a change of point, so the move
        // also starts if this system first sees the new point late. A running move isn't added
        // twice.
        if (player.resilient().nextCleanupRally == point + 1 && !player.hasSignatureMoveTrigger())
          player.AddSignatureMoveTrigger(true, 1);
      }
  }

 private:
  static void CountStroke(GameEntity& player, int32_t point) {
    ResilientComponent& move = player.resilient();
    const int32_t strokes = player.rallyPlayerStrokeCounter().count;
    // Goes on only when the counter has risen since the last run. A reset counter is stored as
    // well, so the strokes of the next point are noticed again from the first one.
    if (std::exchange(move.NumberOfStrokes, strokes) >= strokes || strokes < move.NumberOfStrokesToActivate)
      return;
    // If enough strokes are reached in point 3, this becomes 5: the move starts in point 4 and
    // ends in point 5. If point 4 has enough strokes too, it becomes 6 and the move runs on
    // through point 5 without a break.
    move.nextCleanupRally = point + 2;
    CountTrigger(player);
  }

  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _players;
};

class ResilientSystem : public BonusSystem {
 public:
  explicit ResilientSystem(Contexts& contexts) : BonusSystem(contexts, G::Resilient) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const ResilientComponent& move = player.resilient();
    attributes.UpdateStrokeBonus(StrokeType::Backhand, move.BackhandPowerBuff, move.BackhandAccuracyBuff);
    attributes.UpdateAgilityBonus(move.SpeedBuff);
  }
};

class ResilientCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit ResilientCleanUpSystem(Contexts& contexts)
      : _rallies(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)),
        _players(contexts.game.GetGroup(G::AllOf(G::Resilient, G::Clockable, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (const GameStateEntity& state : _rallies)
      for (GameEntity& player : _players)
        if (state.rallyCounter().OfficialRally >= player.resilient().nextCleanupRally) EndMove(player);
  }

 private:
  const ecs::Group<GameStateEntity> _rallies;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterResilient(SystemRegistry& registry) {
  AddMove<ResilientTriggerSystem, ResilientSystem, ResilientCleanUpSystem>(
      registry, G::Resilient, "ResilientSystems", "ResilientVisualSystem");
}

}  // namespace match::moves
