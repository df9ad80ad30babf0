/*
 * Grants forehand and backhand accuracy for a limited number of strokes after one made with a
 * power or critical buff. The trigger system looks at each new stroke once and either refills the
 * stacks or spends from them, and the bonus system applies fixed accuracy factors that don't
 * depend on how many stacks remain. Clean-up is left to the shared ServeCleanUpSystem.
 */
#include "match/model/components/steady_hand_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// After a stroke with extra power, the player's next ones are more accurate.
namespace match::moves {

namespace {

using G = GameMatcher;

class SteadyHandCleanUpSystem : public ServeCleanUpSystem {
 public:
  explicit SteadyHandCleanUpSystem(Contexts& contexts) : ServeCleanUpSystem(contexts, G::SteadyHand) {}
};

class SteadyHandTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit SteadyHandTriggerSystem(Contexts& contexts)
      : _strokers(contexts.game.GetGroup(
            G::AllOf(G::SteadyHand, G::Clockable, G::Stroking, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (GameEntity& player : _strokers) {
      const int32_t stroke = player.stroking().StartTick;
      // The start tick identifies a stroke. Stroking can stay on the player for several runs, and
      // without this check one stroke would spend stacks in each of them.
      if (std::exchange(player.steadyHand().LastCheck, stroke) != stroke) JudgeStroke(player);
    }
  }

 private:
  static void JudgeStroke(GameEntity& player) {
    // Refilling takes precedence over spending, so a buffed stroke during an active move sets the
    // stacks back to NumberOfStrokesActive instead of using one up.
    if (player.hasPowerBuff() || player.hasCharacterCriticalBuff())
      RestartMove(player, static_cast<float>(player.steadyHand().NumberOfStrokesActive));
    else if (player.hasSignatureMoveTrigger())
      SpendStacks(player);
    // Tested after the change above, so a stroke that leaves the player without a trigger isn't
    // counted.
    if (player.hasSignatureMoveTrigger()) CountTrigger(player);
  }

  const ecs::Group<GameEntity> _strokers;
};

class SteadyHandSystem : public BonusSystem {
 public:
  explicit SteadyHandSystem(Contexts& contexts) : BonusSystem(contexts, G::SteadyHand) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const SteadyHandComponent& move = player.steadyHand();
    attributes.UpdateStrokeBonus(StrokeType::Forehand, 1, move.ForehandAccuracyBuff);
    attributes.UpdateStrokeBonus(StrokeType::Backhand, 1, move.BackhandAccuracyBuff);
  }
};

}  // namespace

void RegisterSteadyHand(SystemRegistry& registry) {
  AddMove<SteadyHandCleanUpSystem, SteadyHandTriggerSystem, SteadyHandSystem>(
      registry, G::SteadyHand, "SteadyHandSystems", "SteadyHandVisualSystem");
}

}  // namespace match::moves
