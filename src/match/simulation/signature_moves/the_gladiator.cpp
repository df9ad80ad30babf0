/*
 * Counts a player's strokes and, at a set number, switches on a fixed forehand bonus for power and
 * accuracy. The trigger system keeps the count in the component and adds SignatureMoveTrigger,
 * which takes the player out of its own group, so counting stops while the move is active. The
 * clean-up system resets both the count and the move before the first stroke of a point and at the
 * end of the game.
 */
#include "match/model/components/the_gladiator_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// A player who has struck often enough in a point has a better forehand for the rest of it.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class TheGladiatorCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit TheGladiatorCleanUpSystem(Contexts& contexts)
      : _ends(contexts.gameState.GetGroup(S::EndGame)),
        _players(contexts.game.GetGroup(G::AllOf(G::TheGladiator, G::Clockable))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // Either condition is enough for a reset: an EndGame state exists, or the player awaits the
      // first stroke.
      if (_ends.IsEmpty() && !AwaitsFirstStroke(player)) continue;
      // The count has to be cleared together with the move. If it stayed at its threshold, the
      // first stroke of the next point would start the move again.
      player.theGladiator().StrokeCount = 0;
      EndMove(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _ends;
  const ecs::Group<GameEntity> _players;
};

class TheGladiatorTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheGladiatorTriggerSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            G::AllOf(G::TheGladiator, G::SignatureMoveMatchStats).NoneOf(G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      TheGladiatorComponent& move = player.theGladiator();
      // The count rises only if HasStruck holds, because the right side of the test isn't
      // evaluated otherwise. With StrokesToActivate at 3, the first two strokes bring it to 1 and
      // 2 and go on to the next player; the third reaches 3 and starts the move.
      if (!HasStruck(player) || ++move.StrokeCount < move.StrokesToActivate) continue;
      player.AddSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class TheGladiatorSystem : public BonusSystem {
 public:
  explicit TheGladiatorSystem(Contexts& contexts) : BonusSystem(contexts, G::TheGladiator) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    attributes.UpdateStrokeBonus(StrokeType::Forehand, player.theGladiator().ForehandPower,
                                 player.theGladiator().ForehandAccuracy);
  }
};

}  // namespace

void RegisterTheGladiator(SystemRegistry& registry) {
  AddMove<TheGladiatorCleanUpSystem, TheGladiatorTriggerSystem, TheGladiatorSystem>(
      registry, G::TheGladiator, "TheGladiatorSystems", "TheGladiatorVisualSystem");
}

}  // namespace match::moves
