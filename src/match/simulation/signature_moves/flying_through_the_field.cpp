/*
 * Gives a fixed power bonus to a player whose deck nobody beats. DeckTriggerSystem decides this at
 * a serve and records the answer in the player's trigger, and the bonus system applies the bonus
 * while that trigger is on. No clean-up system is registered here: without the trigger component,
 * the deck would be judged again at the next serve.
 */
#include "match/model/components/flying_through_the_field_component.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Strengthens forehand and backhand for the whole match if nobody brings a stronger deck.
namespace match::moves {

namespace {

using G = GameMatcher;

// Decks of equal power both count as strongest, so two players with this move can both get it.
class FlyingThroughTheFieldTriggerSystem : public DeckTriggerSystem {
 public:
  explicit FlyingThroughTheFieldTriggerSystem(Contexts& contexts)
      : DeckTriggerSystem(contexts, G::FlyingThroughTheField, /*ofStrongest=*/true) {}
};

class FlyingThroughTheFieldSystem : public BonusSystem {
 public:
  explicit FlyingThroughTheFieldSystem(Contexts& contexts)
      : BonusSystem(contexts, G::FlyingThroughTheField) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const FlyingThroughTheFieldComponent& move = player.flyingThroughTheField();
    // The buffs are used unscaled, because this move has just one stack.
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
