/*
 * Starts a limited forehand and speed bonus when a player strikes with a low ball score, and uses
 * it up over the strokes that follow. The trigger system either begins the move or, if it is
 * already active, spends stacks, so a second weak stroke doesn't refill it. LastCheck keeps the
 * starting stroke apart from later ones, both when stacks are spent and when the forehand bonus is
 * applied.
 */
#include "match/model/components/ball_score_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/the_clutch_performer_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"

// After a weak stroke, the player has a harder forehand for the next ones, and runs faster for them.
namespace match::moves {

namespace {

using G = GameMatcher;

class TheClutchPerformerCleanUpSystem : public ServeCleanUpSystem {
 public:
  explicit TheClutchPerformerCleanUpSystem(Contexts& contexts)
      : ServeCleanUpSystem(contexts, G::TheClutchPerformer) {}
};

// LastCheck is the tick of the weak stroke.
class TheClutchPerformerTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheClutchPerformerTriggerSystem(Contexts& contexts)
      : _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::TheClutchPerformer, G::SignatureMoveMatchStats).NoneOf(G::Server))),
        _balls(contexts.game.GetGroup(G::AllOf(G::BallScore, G::StrokeContact))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      if (!player.hasSignatureMoveTrigger()) {
        // The move begins while the player is striking, but stacks are spent once they have
        // struck. The weak stroke therefore shows up again one tick later. If it began at tick
        // 100, LastCheck is 100, and at tick 101 the comparison with 101 - 1 keeps it from
        // spending a stack. A stroke completed at tick 160 compares 100 with 159 and does spend.
        if (IsStriking(player) && IsWeak(player)) Begin(player);
      } else if (HasStruck(player) && player.theClutchPerformer().LastCheck != player.clock().Tick - 1) {
        SpendStacks(player);
        // SpendStacks may have used up the move, and then this stroke isn't counted.
        if (IsTriggered(player)) CountTrigger(player);
      }
    }
  }

 private:
  bool IsWeak(const GameEntity& player) const {
    for (const GameEntity& ball : _balls)
      if (ball.ballScore().Score <= player.theClutchPerformer().MaxBallScoreToActivate) return true;
    // Without a scored ball in contact, no stroke counts as weak. A score equal to the maximum
    // does.
    return false;
  }

  static void Begin(GameEntity& player) {
    TheClutchPerformerComponent& move = player.theClutchPerformer();
    move.LastCheck = player.clock().Tick;
    player.AddSignatureMoveTrigger(true, static_cast<float>(move.NumberOfStrokesActive));
    CountTrigger(player);
  }

  const ecs::Group<GameEntity> _players, _balls;
};

class TheClutchPerformerSystem : public BonusSystem {
 public:
  explicit TheClutchPerformerSystem(Contexts& contexts)
      : BonusSystem(contexts, G::TheClutchPerformer), _input(contexts.input) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const TheClutchPerformerComponent& move = player.theClutchPerformer();
    if (player.clock().Tick != move.LastCheck)  // the weak stroke itself gains nothing
      attributes.UpdateStrokeBonus(StrokeType::Forehand, move.MaxForehandPowerBuff, 1);
    // The speed bonus doesn't depend on LastCheck, unlike the forehand bonus above.
    attributes.UpdateMoveSpeedBonus(IsReceiving(player, _input) ? move.MoveSpeedBuff : 1);
  }

  InputContext& _input;
};

}  // namespace

void RegisterTheClutchPerformer(SystemRegistry& registry) {
  AddMove<TheClutchPerformerCleanUpSystem, TheClutchPerformerTriggerSystem, TheClutchPerformerSystem>(
      registry, G::TheClutchPerformer, "TheClutchPerformerSystems", "TheClutchPerformerVisualSystem");
}

}  // namespace match::moves
