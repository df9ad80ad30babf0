#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/the_gladiator_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/moves.h"

// Whoever has struck often enough in a point has a better forehand for the rest of it.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

ecs::Group<GameStateEntity> PointsEnds(Contexts& contexts) {
  return contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::RetryServe, S::EndGame));
}

class TheGladiatorCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit TheGladiatorCleanUpSystem(Contexts& contexts)
      : _ends(PointsEnds(contexts)),
        _players(contexts.game.GetGroup(G::AllOf(G::TheGladiator, G::SignatureMoveTrigger, G::Clockable))) {}

  void Execute() override {
    if (_ends.IsEmpty()) return;
    for (GameEntity& player : _players) player.RemoveSignatureMoveTrigger();
  }

 private:
  const ecs::Group<GameStateEntity> _ends;
  const ecs::Group<GameEntity> _players;
};

class TheGladiatorTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheGladiatorTriggerSystem(Contexts& contexts)
      : _ends(PointsEnds(contexts)),
        _players(contexts.game.GetGroup(
            G::AllOf(G::TheGladiator, G::RallyPlayerStrokeCounter, G::SignatureMoveMatchStats, G::Clockable)
                .NoneOf(G::SignatureMoveTrigger))) {}

  void Execute() override {
    if (!_ends.IsEmpty()) return;
    for (GameEntity& player : _players) {
      if (player.rallyPlayerStrokeCounter().count < player.theGladiator().StrokesToActivate) continue;
      player.AddSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _ends;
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
  AddMove(registry, G::TheGladiator, "TheGladiatorSystems",
          {"TheGladiatorCleanUpSystem", "TheGladiatorTriggerSystem", "TheGladiatorSystem",
           "TheGladiatorVisualSystem"});
  AddSystem<TheGladiatorCleanUpSystem>(registry);
  AddSystem<TheGladiatorTriggerSystem>(registry);
  AddSystem<TheGladiatorSystem>(registry);
}

}  // namespace match::moves
