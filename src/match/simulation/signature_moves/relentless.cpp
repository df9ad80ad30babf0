/*
 * Strengthens the player's forehand and running by how far the opponent's stamina has dropped
 * below a threshold. The trigger system judges this one tick after the ball has left the player's
 * racket and stores the result in NormalizedOpponentStamina, from 0 at the threshold to 1 at no
 * stamina. The bonus system reads that value on its own schedule, so it stays in force until the
 * next judgement. The clean-up system resets it before the first stroke of a point.
 */
#include "match/model/components/relentless_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// The more tired the opponent, the faster the player runs and the harder their forehand.
//
// A client learns the opponent's stamina too late to judge it. So the server does that after each stroke of
// the player. The result counts for the next ball: by then the player's client knows it, too.
namespace match::moves {

namespace {

using G = GameMatcher;

void EndRelentless(GameEntity& player) {
  // Removing the trigger leaves the component as it is, so the stored value must be reset too, or
  // an old one would still feed the factors in Raise.
  player.relentless().NormalizedOpponentStamina = 0;
  EndMove(player);
}

class RelentlessCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit RelentlessCleanUpSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::Relentless, G::SignatureMoveTrigger, G::Clockable))) {}

  void Execute() override {
    for (GameEntity& player : _players)
      if (AwaitsFirstStroke(player)) EndRelentless(player);
  }

 private:
  const ecs::Group<GameEntity> _players;
};

class RelentlessTriggerSystem : public ecs::IExecuteSystem {
 public:
  // Players marked Local or Remote are left out, which limits the judgement to the server.
  explicit RelentlessTriggerSystem(Contexts& contexts)
      : _serversPlayers(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Relentless, G::SignatureMoveMatchStats).NoneOf(G::Local, G::Remote))),
        _tired(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina))) {}

  void Execute() override {
    for (GameEntity& player : _serversPlayers)
      if (HasStruck(player))
        if (const GameEntity* opponent = GetOpponent(player, _tired)) Judge(player, opponent->stamina());
  }

 private:
  static void Judge(GameEntity& player, const StaminaComponent& opponents) {
    RelentlessComponent& move = player.relentless();
    // The share refers to RallyValue, not to a fixed maximum. With a share of 0.5 and a RallyValue
    // of 80, the opponent is tired at 40 or less.
    const float threshold = move.OpponentStaminaPercentageToStartReduction * opponents.RallyValue;
    // A threshold of 0 never counts as tired, which also keeps the division below from dividing by
    // zero.
    const bool isTired = threshold > 0 && opponents.CurrentValue <= threshold;
    if (!isTired) {
      if (player.hasSignatureMoveTrigger()) EndRelentless(player);
      return;
    }
    // Later strokes against a tired opponent only update the strength. The move counts as one
    // trigger until it ends.
    if (!player.hasSignatureMoveTrigger()) {
      player.AddSignatureMoveTrigger(true, 1);
      CountTrigger(player);
    }
    // With a threshold of 40, a stamina of 10 gives 1 - 10 / 40 = 0.75, and 40 gives 0. Values
    // below zero are raised to zero, so the result can't exceed 1.
    move.NormalizedOpponentStamina = 1 - std::max(opponents.CurrentValue, 0.f) / threshold;
  }

  const ecs::Group<GameEntity> _serversPlayers, _tired;
};

class RelentlessSystem : public BonusSystem {
 public:
  explicit RelentlessSystem(Contexts& contexts)
      : BonusSystem(contexts, G::Relentless), _input(contexts.input) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const RelentlessComponent& move = player.relentless();
    // A highest factor of 1.2 at a stored value of 0.75 gives 0.2 * 0.75 + 1 = 1.15.
    const auto factor = [&](float highest) { return (highest - 1) * move.NormalizedOpponentStamina + 1; };
    attributes.UpdateStrokeBonus(StrokeType::Forehand, factor(move.ForehandPowerBuff), 1);
    // The extra speed is meant for reaching the ball only, so the factor falls back to 1 when the
    // player isn't receiving.
    attributes.UpdateAgilityBonus(IsReceiving(player, _input) ? factor(move.SpeedBuff) : 1);
  }

  InputContext& _input;
};

}  // namespace

void RegisterRelentless(SystemRegistry& registry) {
  AddMove<RelentlessCleanUpSystem, RelentlessTriggerSystem, RelentlessSystem>(
      registry, G::Relentless, "RelentlessSystems", "RelentlessVisualSystem");
}

}  // namespace match::moves
