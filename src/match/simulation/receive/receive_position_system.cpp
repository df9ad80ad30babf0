/*
 * Answers a receive input by choosing where the player runs and, when the ball can be met, which
 * stroke is planned on player and ball. Execute pairs balls in flight with the players that have
 * such an input, and Receive takes one pair through a fixed order: reset the reaction, ask
 * ReceiveStrategy or UnreachableBall for a place, clamp it to the walk area, then convert ticks
 * and plan the stroke. The order matters, because the search reads the response time that was just
 * reset, and PlanStroke compares and stores ticks of the match's own time scale.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_heatmap_debug_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/receive/receive_heatmap_drawer.h"
#include "match/simulation/receive/receive_strategy.h"
#include "match/simulation/receive/unreachable_ball.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

using core::Vector3;

// Restarts the player's response time. A run continues from where the player is.
void ResetReaction(GameEntity& player) {
  // This has to happen before the search, since ReceiveStrategy reads the time left of the
  // response to know how long the player can't react to the new flight.
  const float responseTime = player.gameplayAttributes().CharacterAttributes->ResponseTime();
  player.ReplaceResponseTime(responseTime, responseTime);
  player.isJogging(false);
  if (player.hasMovement()) {
    // Taken by value, because ReplaceMovement rewrites the very component that the target and
    // speed come from.
    const MovementComponent run = player.movement();
    player.ReplaceMovement(player.position().Position, 0, run.TargetPosition, run.Speed);
  }
}

// A ball that has gone past the player counts as a fly-by. Otherwise the player gives up only on a
// ball that lands inbounds; for one that lands out the flag is set to false.
void ShowThatBallIsLost(GameEntity& player, const GameEntity& ball) {
  if (UnreachableBall::IsFlyBy(player, ball))
    player.isFlyBy(true);
  else
    player.isGiveUp(ball.isLandInbounds());
}

// Sends the receiver of a new flight to the right place, and plans the stroke if the ball can be reached.
class ReceivePositionSystem : public ecs::OccasionalSystem {
 public:
  // Players with LockedMovement or Receiver are left out by the group, so an input for them has no
  // effect here. The strategy gets the unscaled fixed step, which is why its ticks must go through
  // SanitizeTicks before they are used in the match.
  ReceivePositionSystem(Contexts& contexts, const GameplayConfig& config,
                        const ReceiveStrategyWrapper& simulation,
                        std::shared_ptr<const EntityCopyHandler> entityCopy)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
        _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Position,
                                                           GameMatcher::Speed, GameMatcher::Clockable)
                                            .NoneOf(GameMatcher::LockedMovement, GameMatcher::Receiver))),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState))),
        _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)),
        _receiveStrategy(config.TrajectoryMath, std::make_shared<ConstantMaxReachWrapper>(),
                         contexts.time.FixedStep, simulation, std::move(entityCopy)) {}

  // The walk area is looked up by the player's id and the rules come from their own group. If
  // either has no entity, the inner loops don't run and the player's state stays as it was.
  void Execute() override {
    for (GameEntity& ball : _balls) {
      for (GameEntity& player : _players) {
        const int32_t id = player.player().Id;
        if (_contexts.input.GetEntitiesWithReceiveBallInput(id).IsEmpty()) continue;
        for (GameStateEntity& walkArea : _contexts.gameState.GetEntitiesWithWalkArea(id)) {
          for (GameStateEntity& state : _rules)
            Receive(ball, player, walkArea.rect().Value, *state.rules().Rules);
        }
      }
    }
  }

  // Converts ticks of time scale 1 to ticks of the match's time scale. −1 stays.
  static int32_t SanitizeTicks(float timeScaleFactor, int32_t ticks) {
    // At a time scale of 2 each tick covers twice the flight, so 30 ticks become 15; at 0.5 they
    // become 60. Negative input is kept apart, since rounding a scaled −1 could give 0, which
    // FreezeData::IsValid takes for a contact.
    return ticks < 0 ? -1 : core::RoundToInt32(static_cast<float>(ticks) / timeScaleFactor);
  }

 private:
  // Of the three branches, only the two for a ball that crosses the net can give a valid contact.
  // They fall back to UnreachableBall when no contact was found, using the place that the strategy
  // tried as the target.
  void Receive(GameEntity& ball, GameEntity& player, const core::Rect& walkArea, const Rules& rules) {
    ResetReaction(player);
    const FlightStateComponent& flight = ball.flightState();
    const float timeScale = _contexts.game.timeScale().Factor;
    FreezeData freeze;
    std::optional<float> letReaction;
    Vector3 position;
    if (!flight.CrossNet()) {
      freeze = ReceiveStrategy::GetFreezeDataWhenDoesNotCrossNet(player, ball);
      position = UnreachableBall::GetNotCrossNetReception(player, ball, freeze.ReceivePosition, walkArea);
    } else if (flight.IsLet()) {
      const LetFreezeData let = _receiveStrategy.GetFreezeDataWithLet(player, ball, walkArea, rules);
      freeze = let;
      // The strategy answers in seconds of time scale 1. With a scale of 2, a net touch after 0.6
      // comes after 0.3 in the match.
      letReaction = let.TimeTillLetReaction / timeScale;
      position = freeze.IsValid()
                     ? freeze.ReceivePosition
                     : UnreachableBall::GetLetReception(player, ball, freeze.ReceivePosition,
                                                        let.BeforeLetReceivePosition, *letReaction);
    } else {
      freeze = _receiveStrategy.GetFreezeDataWithoutLet(player, ball, walkArea, rules);
      position = freeze.IsValid() ? freeze.ReceivePosition
                                  : UnreachableBall::GetChasePosition(player, ball, freeze.ReceivePosition);
    }
    // Without a net crossing there was no search. Candidates() would then still hold the places of
    // an earlier flight, so they must not be drawn, and the player shows neither a fly-by nor
    // giving up.
    const bool searched = flight.CrossNet();
    if (searched && !freeze.IsValid()) ShowThatBallIsLost(player, ball);

    // The court plane is x and z, so z travels through the y of the 2D vector and back, while the
    // height is kept. The clamp comes after all branches, so it also covers a valid contact's
    // place; the stroke point itself isn't moved.
    const core::Vector2 inside = walkArea.Clamped({position.x, position.z});
    position = {inside.x, position.y, inside.y};
    player.ReplaceBallReception(position);
    if (letReaction) player.ReplaceLetReception(*letReaction, position);
    if (searched && player.hasScoreHeatmapDebug())
      if (IReceiveHeatmapDrawer* drawer = player.scoreHeatmapDebug().Drawer.Get())
        drawer->Draw(position, _receiveStrategy.Candidates().BallPositions(),
                     _receiveStrategy.Candidates().Scores());

    // Must come before PlanStroke, which compares these ticks with a bounce counted in scaled
    // steps and adds them to entity clocks. An invalid −1 survives, so IsValid still works there.
    freeze.TicksTillStrokeContact = SanitizeTicks(timeScale, freeze.TicksTillStrokeContact);
    PlanStroke(freeze, ball, player);
  }

  // Expects ticks of the match's time scale. The adjusted score and the expected receiver are
  // written even when there is no contact; only the part after the validity check needs one.
  void PlanStroke(const FreezeData& freeze, GameEntity& ball, GameEntity& player) const {
    player.player().LastInputPosition = {};
    const AdjustedScoreData& adjusted = freeze.AdjustedScore;
    ball.ReplaceBallAdjustedScore(adjusted.BallAngleAdjustment, adjusted.InputPositionAdjustment,
                                  adjusted.StrokePowerAdjustment);
    // While a player is simulated again after a correction, the ball already has its receiver and contact.
    const bool catchingUp = player.hasFastForward();
    if (!catchingUp) ball.ReplaceExpectedReceiver(player.player().Id);
    if (!freeze.IsValid()) return;

    // No stroke is possible before a serve has bounced, nor after a fault has.
    const FlightStateComponent& flight = ball.flightState();
    // Dividing by the ball's power turns flight time into seconds, and the scaled step turns those
    // into match ticks. The result is cut, not rounded, so a bounce at 40.7 ticks counts as 40.
    const int32_t bounceTicks = core::TruncToInt32(flight.Trajectory().TimeTillNthBounce(1) /
                                                   flight.BallPower() / _contexts.ScaledFixedStep());
    // The comparison is strict. With a bounce at tick 40, a contact at 41 is after it, while one
    // at 40 still counts as a volley and ends the play if the ball is a service.
    const bool afterBounce = bounceTicks < freeze.TicksTillStrokeContact;
    const bool fault = !ball.isValidTrajectory() || (ball.isService() && ball.isLet());
    if (afterBounce ? fault : ball.isService()) {
      ball.isInGame(false);
      return;
    }

    const auto plan = [&freeze](GameEntity& entity) {
      // Stores the contact both as a distance and as an absolute tick of the entity's own clock:
      // 45 ticks ahead on a clock at 300 gives 345. Ball and player each use their own clock, so
      // one result serves both.
      entity.ReplaceStrokeContact(freeze.TicksTillStrokeContact,
                                  freeze.TicksTillStrokeContact + entity.clock().Tick, freeze.StrokePoint,
                                  freeze.StrokeType, freeze.ScoreVariables, freeze.LongCatch);
    };
    if (!catchingUp) plan(ball);
    plan(player);
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<GameStateEntity> _rules;
  ReceiveStrategy _receiveStrategy;
};

}  // namespace

void RegisterReceivePositionSystem(SystemRegistry& registry) {
  // Config and ReceiveStrategy are dereferenced here, so both must be set in the MatchBuild before
  // the systems are made.
  AddSystem<ReceivePositionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ReceivePositionSystem>(build.Contexts, *build.Config, *build.ReceiveStrategy,
                                                   build.EntityCopy);
  });
}

}  // namespace match
