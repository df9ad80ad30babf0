#include "match/model/components/player_component.h"
#include "match/model/components/relentless_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/moves.h"

// The more tired the opponent, the faster the player and the harder his forehand.
//
// A client knows the opponent's stamina too late to judge it. So the server does, with each stroke of the player,
// and what it found counts from the next ball that he receives: by then his client has heard of it.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

void EndRelentless(GameEntity& player) {
  player.relentless().NormalizedOpponentStamina = 0;
  player.RemoveSignatureMoveTrigger();
}

class RelentlessCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit RelentlessCleanUpSystem(Contexts& contexts)
      : _serves(contexts.gameState.GetGroup(
            S::AnyOf(S::Serve, S::StartRally).NoneOf(S::EndGame, S::Intermission, S::Fault))),
        _players(contexts.game.GetGroup(G::AllOf(G::Relentless, G::SignatureMoveTrigger, G::Clockable))) {}

  void Execute() override {
    if (_serves.IsEmpty()) return;
    for (GameEntity& player : _players) EndRelentless(player);
  }

 private:
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _players;
};

class RelentlessTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit RelentlessTriggerSystem(Contexts& contexts)
      : _serversPlayers(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Relentless, G::SignatureMoveMatchStats).NoneOf(G::Local, G::Remote))),
        _tired(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina))) {}

  void Execute() override {
    for (GameEntity& player : _serversPlayers)
      if (IsStriking(player))
        if (const GameEntity* opponent = GetOpponent(player, _tired)) Judge(player, opponent->stamina());
  }

 private:
  static void Judge(GameEntity& player, const StaminaComponent& opponents) {
    RelentlessComponent& move = player.relentless();
    const float threshold = move.OpponentStaminaPercentageToStartReduction * opponents.RallyValue;
    const bool isTired = threshold > 0 && opponents.CurrentValue <= threshold;
    if (!isTired) {
      if (player.hasSignatureMoveTrigger()) EndRelentless(player);
      return;
    }
    if (!player.hasSignatureMoveTrigger()) {
      player.AddSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
    move.NormalizedOpponentStamina = 1 - std::max(opponents.CurrentValue, 0.f) / threshold;
  }

  const ecs::Group<GameEntity> _serversPlayers, _tired;
};

class RelentlessSystem : public BonusSystem {
 public:
  explicit RelentlessSystem(Contexts& contexts)
      : BonusSystem(contexts, G::Relentless),
        _receives(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    if (!IsReceiving(player, _receives)) return;
    const RelentlessComponent& move = player.relentless();
    const auto factor = [&](float highest) { return (highest - 1) * move.NormalizedOpponentStamina + 1; };
    attributes.UpdateStrokeBonus(StrokeType::Forehand, factor(move.ForehandPowerBuff), 1);
    attributes.UpdateAgilityBonus(factor(move.SpeedBuff));
  }

  const ecs::Group<InputEntity> _receives;
};

}  // namespace

void RegisterRelentless(SystemRegistry& registry) {
  AddMove(
      registry, G::Relentless, "RelentlessSystems",
      {"RelentlessCleanUpSystem", "RelentlessTriggerSystem", "RelentlessSystem", "RelentlessVisualSystem"});
  AddSystem<RelentlessCleanUpSystem>(registry);
  AddSystem<RelentlessTriggerSystem>(registry);
  AddSystem<RelentlessSystem>(registry);
}

}  // namespace match::moves
