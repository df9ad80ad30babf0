#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/moves.h"

// Each stroke into the opponent's no-man's-land strengthens forehand and backhand until the point is over.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;
using enum StrokeType;

class CantKeepUpTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit CantKeepUpTriggerSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).NoneOf(S::Point))),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::GameplayAttributes, G::CantKeepUp, G::SignatureMoveMatchStats))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))) {}

  void Execute() override {
    for (const GameStateEntity& point : _points)
      for (GameEntity& player : _players)
        for (const GameEntity& ball : _balls) Judge(player, ball, *point.rules().Rules);
  }

 private:
  static void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) {
    CantKeepUpComponent& move = player.cantKeepUp();
    if (ball.owner().Id != player.player().Id) {
      ForgetRequests(player);
      move.AppliedBuff = false;
      return;
    }
    if (move.AppliedBuff) return;
    const HalfCourtSide half = GetOpposingHalfCourtSide(player.position().Position);
    const core::Rect& area = rules.GetCourtProperties().GetNoMansLandSide(half);
    if (!BallTrajectoryHelper::EvaluateBallTrajectory(area, ball).Valid) return;
    if (!IsMaxedOut(player)) CountTrigger(player);
    AddStack(player, move.MaxStack, SmSfxType::Power);
    move.AppliedBuff = true;
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

class CantKeepUpCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit CantKeepUpCleanUpSystem(Contexts& contexts)
      : _serves(contexts.gameState.GetGroup(S::AnyOf(S::Serve, S::UpdateScore))),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::GameplayAttributes, G::CantKeepUp, G::SignatureMoveTrigger))) {}

  void Execute() override {
    if (_serves.IsEmpty()) return;
    for (GameEntity& player : _players) {
      player.RemoveSignatureMoveTrigger();
      GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
      attributes.UpdateStrokeBonus(Forehand, 1, 1);
      attributes.UpdateStrokeBonus(Backhand, 1, 1);
      EndEffects(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _serves;
  const ecs::Group<GameEntity> _players;
};

class CantKeepUpSystem : public ecs::IExecuteSystem {
 public:
  explicit CantKeepUpSystem(Contexts& contexts)
      : _players(
            contexts.game.GetGroup(G::AllOf(G::GameplayAttributes, G::CantKeepUp, G::SignatureMoveTrigger))) {
  }

  void Execute() override {
    for (GameEntity& player : _players) {
      if (!IsTriggered(player)) continue;
      const CantKeepUpComponent& move = player.cantKeepUp();
      const auto factor = [&](float highest) {
        return NormalizeBuff(highest, move.MaxStack, StacksOf(player));
      };
      GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
      attributes.UpdateStrokeBonus(Forehand, factor(move.MaxBackhandPowerBuff), 1);
      attributes.UpdateStrokeBonus(Backhand, factor(move.MaxForehandPowerBuff), 1);
    }
  }

 private:
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterCantKeepUp(SystemRegistry& registry) {
  AddMove(
      registry, G::CantKeepUp, "CantKeepUpSystems",
      {"CantKeepUpTriggerSystem", "CantKeepUpCleanUpSystem", "CantKeepUpSystem", "CantKeepUpVisualSystem"});
  AddSystem<CantKeepUpTriggerSystem>(registry);
  AddSystem<CantKeepUpCleanUpSystem>(registry);
  AddSystem<CantKeepUpSystem>(registry);
}

}  // namespace match::moves
