#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/one_hit_one_point_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/moves.h"

// The further the player is behind, the better he serves and volleys.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

// The score of the last point counts from the next one on.
ecs::Group<GameStateEntity> Scores(Contexts& contexts) {
  return contexts.gameState.GetGroup(S::AllOf(S::Score).NoneOf(S::Point));
}

class OneHitOnePointCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit OneHitOnePointCleanUpSystem(Contexts& contexts)
      : _scores(Scores(contexts)),
        _players(contexts.game.GetGroup(G::AllOf(G::OneHitOnePoint, G::Clockable, G::Team, G::SignatureMoveTrigger))) {}

  void Execute() override {
    for (const GameStateEntity& score : _scores)
      for (GameEntity& player : _players)
        if (ScoreDeficit(player, score) <= 0) player.RemoveSignatureMoveTrigger();
  }

 private:
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

class OneHitOnePointTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit OneHitOnePointTriggerSystem(Contexts& contexts)
      : _scores(Scores(contexts)),
        _players(contexts.game.GetGroup(G::AllOf(G::OneHitOnePoint, G::Clockable, G::Team, G::SignatureMoveMatchStats))) {}

  void Execute() override {
    for (const GameStateEntity& score : _scores)
      for (GameEntity& player : _players) Follow(player, ScoreDeficit(player, score));
  }

 private:
  static void Follow(GameEntity& player, int32_t deficit) {
    OneHitOnePointComponent& move = player.oneHitOnePoint();
    if (std::exchange(move.LastScoreDifference, deficit) == deficit || deficit <= 0) return;
    const float before = StacksOf(player),
                stacks = std::min(move.MaxPointDiference, static_cast<float>(deficit));
    player.ReplaceSignatureMoveTrigger(true, stacks);
    if (stacks > before && !IsMaxedOut(player)) CountTrigger(player);
  }

  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

class OneHitOnePointSystem : public BonusSystem {
 public:
  explicit OneHitOnePointSystem(Contexts& contexts) : BonusSystem(contexts, G::OneHitOnePoint) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const OneHitOnePointComponent& move = player.oneHitOnePoint();
    const auto factor = [&](float highest) {
      return NormalizeBuff(highest, move.MaxPointDiference, StacksOf(player));
    };
    attributes.UpdateStrokeBonus(StrokeType::Service, factor(move.MaxPowerBuff),
                                 factor(move.MaxAccuracyBuff));
    attributes.UpdateStrokeBonus(StrokeType::Volley, factor(move.MaxVolleyPowerBuff), 1);
  }
};

}  // namespace

void RegisterOneHitOnePoint(SystemRegistry& registry) {
  AddMove(registry, G::OneHitOnePoint, "OneHitOnePointSystems",
          {"OneHitOnePointCleanUpSystem", "OneHitOnePointTriggerSystem", "OneHitOnePointSystem",
           "OneHitOnePointVisualSystem"});
  AddSystem<OneHitOnePointCleanUpSystem>(registry);
  AddSystem<OneHitOnePointTriggerSystem>(registry);
  AddSystem<OneHitOnePointSystem>(registry);
}

}  // namespace match::moves
