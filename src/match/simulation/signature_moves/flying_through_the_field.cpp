#include "engine/core/numbers.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/flying_through_the_field_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Strengthens forehand and backhand for the whole match if nobody brings a stronger deck.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class FlyingThroughTheFieldTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit FlyingThroughTheFieldTriggerSystem(Contexts& contexts)
      : _serves(contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::RetryServe))),
        _undecided(contexts.game.GetGroup(
            G::AllOf(G::FlyingThroughTheField, G::DeckPower, G::SignatureMoveMatchStats)
                .NoneOf(G::SignatureMoveTrigger))),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::DeckPower))) {}

  void Execute() override {
    if (_serves.IsEmpty()) return;
    for (GameEntity& player : _undecided) {
      const bool isStrongest = HasStrongestDeck(player);
      player.ReplaceSignatureMoveTrigger(isStrongest, 1);
      if (isStrongest) CountTrigger(player);
    }
  }

 private:
  bool HasStrongestDeck(const GameEntity& player) const {
    const float own = player.deckPower().DeckPower;
    for (const GameEntity& other : _players) {
      const float power = other.deckPower().DeckPower;
      if (power > own && !core::Approximately(power, own)) return false;
    }
    return true;
  }

  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _undecided, _players;
};

class FlyingThroughTheFieldSystem : public BonusSystem {
 public:
  explicit FlyingThroughTheFieldSystem(Contexts& contexts)
      : BonusSystem(contexts, G::FlyingThroughTheField) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const FlyingThroughTheFieldComponent& move = player.flyingThroughTheField();
    attributes.UpdateStrokeBonus(StrokeType::Forehand, move.forehandPowerBuff, 1);
    attributes.UpdateStrokeBonus(StrokeType::Backhand, move.backhandPowerBuff, 1);
  }
};

}  // namespace

void RegisterFlyingThroughTheField(SystemRegistry& registry) {
  AddMove<FlyingThroughTheFieldTriggerSystem, FlyingThroughTheFieldSystem>(
      registry, G::FlyingThroughTheField, "FlyingThroughTheFieldSystems",
      "FlyingThroughTheFieldVisualSystem");
}

}  // namespace match::moves
