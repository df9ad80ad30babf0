#include "engine/core/numbers.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/strong_arm_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// The player with the weaker deck strikes harder in the whole match.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;
using enum StrokeType;

// Decides once, at the first serve: with the stronger deck the trigger stays unset.
class StrongArmTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit StrongArmTriggerSystem(Contexts& contexts)
      : _serves(contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::RetryServe))),
        _decks(contexts.game.GetGroup(G::AllOf(G::Player, G::DeckPower))),
        _unjudged(contexts.game.GetGroup(G::AllOf(G::StrongArm, G::DeckPower, G::SignatureMoveMatchStats)
                                             .NoneOf(G::SignatureMoveTrigger))) {}

  void Execute() override {
    if (_serves.IsEmpty()) return;
    for (GameEntity& player : _unjudged) {
      const bool isWeaker = !core::Approximately(player.deckPower().DeckPower, StrongestDeck());
      player.AddSignatureMoveTrigger(isWeaker, 1);
      if (isWeaker) CountTrigger(player);
    }
  }

 private:
  float StrongestDeck() const {
    float strongest = 0;
    for (const GameEntity& player : _decks) strongest = std::max(strongest, player.deckPower().DeckPower);
    return strongest;
  }

  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _decks, _unjudged;
};

class StrongArmSystem : public BonusSystem {
 public:
  explicit StrongArmSystem(Contexts& contexts) : BonusSystem(contexts, G::StrongArm) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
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
