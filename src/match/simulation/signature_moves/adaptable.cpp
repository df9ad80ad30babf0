/*
 * Lends the power and accuracy of a player's strongest stroke type to their weaker ones while the
 * stroke count is 1. The clean-up system rearms the move at count 0 and ends it at counts other
 * than 1. The trigger system fires once while the player is receiving, and the bonus system then
 * replaces the weaker strokes. The first two share DoneThisRally.
 */
#include "match/model/components/adaptable_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Gives the player's second stroke of each point the quality of their best stroke.
namespace match::moves {

namespace {

using G = GameMatcher;

class AdaptableCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit AdaptableCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Adaptable, G::Clockable, G::RallyPlayerStrokeCounter))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      const int32_t strokes = player.rallyPlayerStrokeCounter().count;
      // Only a count of 0 clears the flag, so the move can fire again in the next point but not
      // twice in this one.
      if (strokes == 0) player.adaptable().DoneThisRally = false;
      if (strokes != 1) EndMove(player);
    }
  }

  const ecs::Group<GameEntity> _players;
};

class AdaptableTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit AdaptableTriggerSystem(Contexts& contexts)
      : _input(contexts.input),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Adaptable, G::Clockable, G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // The move must fire in the tick that plans the stroke, or that stroke would lack the accuracy.
      if (player.rallyPlayerStrokeCounter().count != 1 || !IsReceiving(player, _input)) continue;
      // The exchange sets the flag and returns its old value, so later ticks at count 1 stop here
      // and the trigger is counted once.
      if (std::exchange(player.adaptable().DoneThisRally, true)) continue;
      player.ReplaceSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
  }

 private:
  InputContext& _input;
  const ecs::Group<GameEntity> _players;
};

class AdaptableSystem : public BonusSystem {
 public:
  explicit AdaptableSystem(Contexts& contexts) : BonusSystem(contexts, G::Adaptable) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const PhysicsAttributes& base = attributes.PhysicsAttributes();
    // The array holds copies, so replacing a stroke below can't change the values still to be
    // compared.
    const std::pair<StrokeType, StrokeAttributes> strokes[] = {
        {StrokeType::Forehand, base.ForehandAttributes},
        {StrokeType::Backhand, base.BackhandAttributes},
        {StrokeType::Volley, base.VolleyAttributes}};
    const auto power = [](const auto& stroke) { return stroke.second.Power; };
    StrokeAttributes best = std::ranges::max_element(strokes, {}, power)->second;
    // With powers 50, 40 and 30 and a StatPercent of 0.9, best.Power becomes 45: backhand and
    // volley are replaced, while forehand keeps its 50.
    best.Power *= player.adaptable().StatPercent;
    best.Accuracy *= player.adaptable().StatPercent;
    for (const auto& [type, own] : strokes)
      if (best.Power > own.Power) attributes.ReplaceStroke(type, best.Power, best.Accuracy);
  }
};

}  // namespace

void RegisterAdaptable(SystemRegistry& registry) {
  AddMove<AdaptableCleanUpSystem, AdaptableTriggerSystem, AdaptableSystem>(
      registry, G::Adaptable, "AdaptableSystems", "AdaptableVisualSystem");
}

}  // namespace match::moves
