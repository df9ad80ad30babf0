/*
 * Adds stacks for hard serves and spends them on the player's other strokes, with a fixed forehand
 * bonus for power and accuracy while the move is active. The trigger system sorts each completed
 * stroke by type: serves can only add stacks, and other strokes can only spend them. The shared
 * MatchCleanUpSystem is used for clean-up, not the one for serves, which suits stacks that carry
 * over between points.
 */
#include "match/model/components/stroking_component.h"
#include "match/model/components/the_pioneer_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// Hard serves improve the forehand of the player's next strokes. Unused stacks carry over to the next points.
namespace match::moves {

namespace {

using G = GameMatcher;

class ThePioneerCleanUpSystem : public MatchCleanUpSystem {
 public:
  explicit ThePioneerCleanUpSystem(Contexts& contexts) : MatchCleanUpSystem(contexts, G::ThePioneer) {}
};

class ThePioneerTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit ThePioneerTriggerSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Player, G::ThePioneer, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // This test comes before stroking() is read, as the group itself doesn't require Stroking.
      if (!HasStruck(player)) continue;
      if (IsService(player.stroking().StrokeType))
        JudgeServe(player);
      else if (IsTriggered(player))
        SpendStacks(player);
    }
  }

 private:
  static void JudgeServe(GameEntity& player) {
    const ThePioneerComponent& move = player.thePioneer();
    const bool isGood = !player.hasServer();  // otherwise the player has to serve again
    // A serve that fails here leaves the stacks untouched, so a soft serve costs nothing. A swipe
    // exactly at the minimum is hard enough.
    if (!isGood || player.stroking().SwipeNormalizedSpeed < move.MinSwipeStrength) return;
    // New stacks are added to the remaining ones and then capped. With 2 left, 3 per serve and a
    // maximum of 4, the player gets 4, not 5.
    const float stacks = StacksOf(player) + static_cast<float>(move.NumberOfStrokesActive);
    player.ReplaceSignatureMoveTrigger(true,
                                       std::min(stacks, static_cast<float>(move.MaxNumberOfStrokesActive)));
    ShowEffects(player, SmSfxTriggerType::Start);  // each good, hard serve starts the move anew
    CountTrigger(player);
  }

  const ecs::Group<GameEntity> _players;
};

class ThePioneerSystem : public BonusSystem {
 public:
  explicit ThePioneerSystem(Contexts& contexts) : BonusSystem(contexts, G::ThePioneer) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    attributes.UpdateStrokeBonus(StrokeType::Forehand, player.thePioneer().ForehandPowerBuff,
                                 player.thePioneer().ForehandAccuracyBuff);
  }
};

}  // namespace

void RegisterThePioneer(SystemRegistry& registry) {
  AddMove<ThePioneerCleanUpSystem, ThePioneerTriggerSystem, ThePioneerSystem>(
      registry, G::ThePioneer, "ThePioneerSystems", "ThePioneerVisualSystem");
}

}  // namespace match::moves
