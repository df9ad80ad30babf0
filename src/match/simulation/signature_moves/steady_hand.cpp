#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/steady_hand_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/moves.h"

// After a stroke with extra power the next ones are more accurate.
namespace match::moves {

namespace {

using G = GameMatcher;

class SteadyHandCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit SteadyHandCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            G::AllOf(G::SteadyHand, G::Clockable, G::RallyPlayerStrokeCounter, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      if (AwaitsFirstStroke(player)) player.RemoveSignatureMoveTrigger();
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class SteadyHandTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit SteadyHandTriggerSystem(Contexts& contexts)
      : _strokers(
            contexts.game.GetGroup(G::AllOf(G::SteadyHand, G::Clockable, G::Stroking, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (GameEntity& player : _strokers) {
      const int32_t stroke = player.stroking().StartTick;
      if (std::exchange(player.steadyHand().LastCheck, stroke) != stroke) JudgeStroke(player);
    }
  }

 private:
  static void JudgeStroke(GameEntity& player) {
    if (player.hasPowerBuff() || player.hasCharacterCriticalBuff())
      player.ReplaceSignatureMoveTrigger(
          true, static_cast<float>(player.steadyHand().NumberOfStrokesActive));
    else if (player.hasSignatureMoveTrigger())
      SpendStack(player);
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
  AddMove(
      registry, G::SteadyHand, "SteadyHandSystems",
      {"SteadyHandCleanUpSystem", "SteadyHandTriggerSystem", "SteadyHandSystem", "SteadyHandVisualSystem"});
  AddSystem<SteadyHandCleanUpSystem>(registry);
  AddSystem<SteadyHandTriggerSystem>(registry);
  AddSystem<SteadyHandSystem>(registry);
}

}  // namespace match::moves
