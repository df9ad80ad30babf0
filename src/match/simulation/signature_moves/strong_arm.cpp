/*
 * Gives the player whom the shared deck trigger selects a fixed power bonus on forehand and
 * backhand. There is no clean-up system among the registered ones, in keeping with a move that is
 * decided by the decks and not by strokes.
 */
#include "match/model/components/strong_arm_component.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// The player with the weaker deck strikes harder in the whole match.
namespace match::moves {

namespace {

using G = GameMatcher;
using enum StrokeType;

class StrongArmTriggerSystem : public DeckTriggerSystem {
 public:
  explicit StrongArmTriggerSystem(Contexts& contexts)
      : DeckTriggerSystem(contexts, G::StrongArm, /*ofStrongest=*/false) {}
};

class StrongArmSystem : public BonusSystem {
 public:
  explicit StrongArmSystem(Contexts& contexts) : BonusSystem(contexts, G::StrongArm) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    // The last argument is the accuracy factor, and 1 leaves it neutral. The power factors are
    // used as configured, without scaling by stacks.
    attributes.UpdateStrokeBonus(Forehand, player.strongArm().forehandPowerBuff, 1);
    attributes.UpdateStrokeBonus(Backhand, player.strongArm().backhandPowerBuff, 1);
  }
};

}  // namespace

void RegisterStrongArm(SystemRegistry& registry) {
  AddMove<StrongArmTriggerSystem, StrongArmSystem>(registry, G::StrongArm, "StrongArmSystems",
                                                   "StrongArmVisualSystem");
}

}  // namespace match::moves
