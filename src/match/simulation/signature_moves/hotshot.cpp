/*
 * Keeps a stock of strengthened strokes as stacks on the player's trigger. The trigger system
 * refills the stock while a point is starting and spends from it when the player's stroke count
 * rises, except for their own serve. The bonus system strengthens all stroke types for as long as
 * the trigger is on.
 */
#include "match/model/components/hotshot_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Strengthens the serve and the first strokes of each point.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

// A state that also carries EndGame, Intermission or Fault isn't in _starts, so it refills
// nothing.
class HotshotTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit HotshotTriggerSystem(Contexts& contexts)
      : _starts(contexts.gameState.GetGroup(
            S::AnyOf(S::Serve, S::StartRally).NoneOf(S::EndGame, S::Intermission, S::Fault))),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::GameplayAttributes, G::Hotshot,
                                                 G::SignatureMoveMatchStats, G::RallyPlayerStrokeCounter))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::Owner))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      const int32_t strokes = player.rallyPlayerStrokeCounter().count;
      // The exchange stores the new count and returns the one from the previous run. A higher
      // count means a new stroke; a reset to 0 isn't higher and so spends nothing.
      const int32_t before = std::exchange(player.hotshot().NumberOfStrokes, strokes);
      if (!_starts.IsEmpty() && strokes == 0) Refill(player);
      // HasServed keeps the serve from using up the stock that is meant for the strokes after it.
      if (strokes <= before || !IsTriggered(player) || HasServed(player)) continue;
      SpendStacks(player);
      // If the move is still on after the spending, the next stroke is strengthened too and counts
      // as another trigger.
      if (IsTriggered(player)) CountTrigger(player);
    }
  }

 private:
  static void Refill(GameEntity& player) {
    const auto full = static_cast<float>(player.hotshot().NumberOfStrokesActive);
    // Refill is called on each run while the point is starting, so without this check the trigger
    // would be counted again each time. Comparing floats exactly works, as the stacks were set
    // from the same converted integer.
    if (StacksOf(player) == full) return;
    player.ReplaceSignatureMoveTrigger(true, full);
    CountTrigger(player);
  }

  bool HasServed(const GameEntity& player) const {
    for (const GameEntity& ball : _balls)
      if (ball.isService() && ball.owner().Id == player.player().Id) return true;
    return false;
  }

  const ecs::Group<GameStateEntity> _starts;
  const ecs::Group<GameEntity> _players, _balls;
};

class HotshotSystem : public BonusSystem {
 public:
  explicit HotshotSystem(Contexts& contexts) : BonusSystem(contexts, G::Hotshot) {}

 private:
  // The stacks only decide how long the bonus lasts. They don't scale it, so the last strengthened
  // stroke gets as much as the first.
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const HotshotComponent& move = player.hotshot();
    for (const StrokeType stroke :
         {StrokeType::Forehand, StrokeType::Backhand, StrokeType::Service, StrokeType::Volley})
      attributes.UpdateStrokeBonus(stroke, move.StrokesPowerBuff, move.StrokesAccuracyBuff);
  }
};

}  // namespace

void RegisterHotshot(SystemRegistry& registry) {
  AddMove<HotshotTriggerSystem, HotshotSystem>(registry, G::Hotshot, "HotshotSystems", "HotshotVisualSystem");
}

}  // namespace match::moves
