/*
 * Collects one stack for each valid stroke, up to a maximum, and turns the stacks into running
 * speed while the player is receiving. The trigger system matches the player id in the ball's
 * StrokeCollision with the players who own the move, and the bonus system reads the resulting
 * stacks from SignatureMoveTrigger. The shared MatchCleanUpSystem handles the end of the move.
 */
#include "match/model/components/player_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/the_bastion_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// With each good stroke of the match, the player runs faster to the balls that they receive.
namespace match::moves {

namespace {

using G = GameMatcher;

class TheBastionCleanUpSystem : public MatchCleanUpSystem {
 public:
  explicit TheBastionCleanUpSystem(Contexts& contexts) : MatchCleanUpSystem(contexts, G::TheBastion) {}
};

class TheBastionTriggerSystem : public ecs::IExecuteSystem {
 public:
  // A ball counts while it carries both StrokeCollision and ValidTrajectory. Lets and serves are
  // excluded, so they add no stack.
  explicit TheBastionTriggerSystem(Contexts& contexts)
      : _struckBalls(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::StrokeCollision, G::ValidTrajectory).NoneOf(G::Let, G::Service))),
        // Excludes remote players: the server sends their state.
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::TheBastion, G::SignatureMoveMatchStats).NoneOf(G::Remote))) {}

  void Execute() override {
    for (const GameEntity& ball : _struckBalls)
      for (GameEntity& player : _players)
        if (ball.strokeCollision().PlayerId == player.player().Id) AddStack(player);
  }

 private:
  static void AddStack(GameEntity& player) {
    // At the maximum, the stroke is neither added nor counted as a trigger. With a MaxStack of 5,
    // the fifth stroke goes from 4 to 5 and is counted, and the sixth returns here.
    if (StacksOf(player) >= static_cast<float>(player.theBastion().MaxStack)) return;
    player.ReplaceSignatureMoveTrigger(true, StacksOf(player) + 1);
    CountTrigger(player);
  }

  const ecs::Group<GameEntity> _struckBalls, _players;
};

class TheBastionSystem : public BonusSystem {
 public:
  explicit TheBastionSystem(Contexts& contexts)
      : BonusSystem(contexts, G::TheBastion), _input(contexts.input) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const TheBastionComponent& move = player.theBastion();
    attributes.UpdateMoveSpeedBonus(
        IsReceiving(player, _input)
            ? NormalizeBuff(move.MoveSpeedBuff, static_cast<float>(move.MaxStack), StacksOf(player))
            : 1);
  }

  InputContext& _input;
};

}  // namespace

void RegisterTheBastion(SystemRegistry& registry) {
  AddMove<TheBastionCleanUpSystem, TheBastionTriggerSystem, TheBastionSystem>(
      registry, G::TheBastion, "TheBastionSystems", "TheBastionVisualSystem");
}

}  // namespace match::moves
