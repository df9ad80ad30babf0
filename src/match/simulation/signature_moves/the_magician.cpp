/*
 * Rewards a ball that bounces inbounds near an outer line with a limited number of stronger
 * forehands and with speed while receiving. The trigger system judges each returned ball once: a
 * close one refills the stacks, another one uses up a stack. When the last stack is gone, it
 * leaves a trigger set to false, which the clean-up system then ends. VisualEnabled does more than
 * its name says, as it also decides whether strokes are judged at all.
 */
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/the_magician_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/signature_moves/move_systems.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// After a stroke close to an outer line, the player has a stronger forehand for some strokes, and runs faster
// to meet those balls.
namespace match::moves {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

class TheMagicianCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit TheMagicianCleanUpSystem(Contexts& contexts)
      : _ends(contexts.gameState.GetGroup(S::EndGame)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Clockable, G::TheMagician))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      // A receiver isn't paused while awaiting the first stroke, because that player is about to
      // return the serve and may earn the move with it.
      const bool isPaused = (AwaitsFirstStroke(player) && !player.hasReceiver()) || !_ends.IsEmpty();
      if (isPaused) player.theMagician().VisualEnabled = false;
      // This also covers a trigger that Judge has set to false after the last stack. Until the
      // move is ended here, hasSignatureMoveTrigger still holds for that player.
      if (isPaused || !IsTriggered(player)) EndMove(player);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _ends;
  const ecs::Group<GameEntity> _players;
};

class TheMagicianTriggerSystem : public ecs::IExecuteSystem {
 public:
  explicit TheMagicianTriggerSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::Score, S::Rules).NoneOf(S::Point, S::Fault))),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Clockable, G::Team, G::TheMagician, G::SignatureMoveMatchStats))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))) {}

  void Execute() override {
    for (const GameStateEntity& point : _points)
      for (GameEntity& player : _players)
        for (const GameEntity& ball : _balls) Judge(player, ball, *point.rules().Rules);
  }

 private:
  static void Judge(GameEntity& player, const GameEntity& ball, const Rules& rules) {
    TheMagicianComponent& move = player.theMagician();
    // The move becomes active when the player first receives a ball, so that their serve doesn't count.
    if (player.hasReceiver()) {
      move.VisualEnabled = true;
      // LastCheck holds the player's own id once a stroke has been judged. Resetting it to -1 on
      // receiving allows one judgement of the next return.
      move.LastCheck = -1;
    }
    const int32_t id = player.player().Id;
    // The ball stays in the player's ownership after the stroke, so without the LastCheck test the
    // same ball would be judged again in later runs and use up several stacks.
    if (!move.VisualEnabled || ball.owner().Id != id || move.LastCheck == id) return;
    move.LastCheck = id;
    if (IsNearLine(player, ball, rules, move.MaxLineDistanceToActivate)) {
      // This has to come before RestartMove, which gives the player a trigger. As it stands, a
      // close ball during an active move refills the stacks without being counted again.
      if (!player.hasSignatureMoveTrigger()) CountTrigger(player);
      RestartMove(player, static_cast<float>(move.NumberOfStrokesActive));
    } else if (IsTriggered(player)) {
      const float left = StacksOf(player) - 1;
      // With 3 stacks, 2 remain, the trigger stays true and the stroke is counted. With 1 stack,
      // the trigger becomes false with 0 stacks and nothing is counted.
      player.ReplaceSignatureMoveTrigger(left > 0, left);
      if (left > 0) CountTrigger(player);
    }
  }

  static bool IsNearLine(const GameEntity& player, const GameEntity& ball, const Rules& rules,
                         float distance) {
    const core::Rect& inbounds = rules.GetRallyInboundsRect(player.team().Team);
    const auto [position, velocity] = ball.flightState().Trajectory().PositionAndVelocityAtBounce(1);
    const auto mark = official_review::BallEllipse::FromBounce(position, velocity);
    // The far half is the one opposite the player's team, so a team on the negative side aims at
    // the positive half.
    const bool isFarHalfPositive = rules.GetHalfCourtSide(player.team().Team) == HalfCourtSide::Negative;
    // The distance alone wouldn't do, since a ball just outside the line is close to it as well. A
    // distance equal to the limit still qualifies.
    return inbounds.Contains(mark.Position) &&
           official_review::BallDistanceToNearestOuterLine(mark, inbounds, isFarHalfPositive) <= distance;
  }

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players, _balls;
};

class TheMagicianSystem : public BonusSystem {
 public:
  explicit TheMagicianSystem(Contexts& contexts)
      : BonusSystem(contexts, G::TheMagician), _input(contexts.input) {}

 private:
  void Raise(const GameEntity& player, GameplayAttributes& attributes) override {
    const TheMagicianComponent& move = player.theMagician();
    // The full buff applies however many stacks are left; they limit how long it lasts, not its
    // strength.
    attributes.UpdateStrokeBonus(StrokeType::Forehand, move.MaxForehandPowerBuff, 1);
    attributes.UpdateMoveSpeedBonus(IsReceiving(player, _input) ? move.MoveSpeedBuff : 1);
  }

  InputContext& _input;
};

}  // namespace

void RegisterTheMagician(SystemRegistry& registry) {
  AddMove<TheMagicianCleanUpSystem, TheMagicianTriggerSystem, TheMagicianSystem>(
      registry, G::TheMagician, "TheMagicianSystems", "TheMagicianVisualSystem");
}

}  // namespace match::moves
