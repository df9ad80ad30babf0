/*
 * Turns the points that a player is behind into an agility bonus. DeficitSystem hands the same
 * deficit to the trigger and the clean-up: the first stores it as stacks, the second ends the move
 * at 0 or less. The bonus system reads the stacks whenever it runs.
 */
#include "match/model/components/back_on_my_feet_component.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Makes the player more agile with each point that they are behind.
namespace match::moves {

namespace {

using G = GameMatcher;

class BackOnMyFeetCleanUpSystem : public DeficitCleanUpSystem {
 public:
  explicit BackOnMyFeetCleanUpSystem(Contexts& contexts) : DeficitCleanUpSystem(contexts, G::BackOnMyFeet) {}
};

// The template argument names the accessor of the component that holds LastScoreDifference and
// MaxPointDiference.
class BackOnMyFeetTriggerSystem : public DeficitTriggerSystem<&GameEntity::backOnMyFeet> {
 public:
  explicit BackOnMyFeetTriggerSystem(Contexts& contexts) : DeficitTriggerSystem(contexts, G::BackOnMyFeet) {}
};

class BackOnMyFeetSystem : public BonusSystem {
 public:
  explicit BackOnMyFeetSystem(Contexts& contexts) : BonusSystem(contexts, G::BackOnMyFeet) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const BackOnMyFeetComponent& move = player.backOnMyFeet();
    // The trigger caps the stacks at the same MaxPointDiference, so 5 points behind with a maximum
    // of 3 arrive here as 3.
    attributes.UpdateAgilityBonus(NormalizeBuff(move.MaxSpeedBuff, move.MaxPointDiference, StacksOf(player)));
  }
};

}  // namespace

void RegisterBackOnMyFeet(SystemRegistry& registry) {
  AddMove<BackOnMyFeetCleanUpSystem, BackOnMyFeetTriggerSystem, BackOnMyFeetSystem>(
      registry, G::BackOnMyFeet, "BackOnMyFeetSystems", "BackOnMyFeetVisualSystem");
}

}  // namespace match::moves
