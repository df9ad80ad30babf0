/*
 * Decides what becomes of each ball and keeps the score. Execute first follows the struck balls
 * along their trajectories, then settles those without a stroke, and last those whose request has
 * expired. Follow tests a ball's latest movement against obstacles, then the goal line, then the
 * limits in IsOver. Whichever way a ball ends, Resolve records it in the shared FreeKickGameState,
 * lets Score change the stage, sends a copy flying on and unpauses the requests for the next ball.
 * The FreeKickBallResolution it adds takes the ball out of the groups, so it counts once.
 */
#include "engine/core/ref.h"
#include "engine/core/scene_object.h"
#include "engine/core/vector.h"
#include "engine/physics/collider.h"
#include "engine/physics/sphere_body.h"
#include "engine/physics/world.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_request_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/free_kick_config_component.h"
#include "match/model/components/free_kick_game_state_component.h"
#include "match/model/components/free_kick_gameplay_assets_factory_component.h"
#include "match/model/components/free_kick_goal_vfx_component.h"
#include "match/model/components/free_kick_obstacle_swapper_component.h"
#include "match/model/components/free_kick_struck_at_component.h"
#include "match/model/components/net_visual_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/free_kick/free_kick_gameplay_assets_factory.h"
#include "modes/free_kick/free_kick_obstacle_swapper.h"
#include "modes/free_kick/free_kick_props.h"
#include "modes/free_kick/free_kick_stages.h"
#include "modes/minigames/object_layers.h"
#include "modes/practice/ball_machine_systems.h"
#include "presentation/aim/net_visual.h"
#include "presentation/aim/target_hit_visual.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/ball_warp_systems.h"
#include "ui/kit/localization/localized_string.h"

namespace modes {

namespace {

using core::Vector3;
using match::FreeKickBallOutcome;
using match::GameEntity;
using match::GameStateEntity;
using GoalMatcher = match::GameMatcher;
using GoalStateMatcher = match::GameStateMatcher;

// Returns what the ball hits on its way, including objects that it touches at the start: in one step, a ball
// can move as far as a goal is deep.
std::optional<physics::Hit> FindOnTheWay(Vector3 from, Vector3 to, float radius, int layer) {
  // The direction is to - from, so callers must make sure that the two points differ.
  return physics::World::SphereCast(
      from, radius, to - from, Distance(from, to),
      {.layers = 1u << layer, .triggers = true, .atStart = physics::Filter::AtStart::Hit});
}

// Follows each struck ball until it is a goal, has hit an obstacle, or will surely be neither.
class FreeKickGoalDetectionSystem : public ecs::IExecuteSystem {
 public:
  // _inPlay holds balls that were struck, _givenUp those marked as having no stroke, and
  // _unresolved both of these and the ones still on their way to the player. All three leave out
  // balls that have a resolution.
  explicit FreeKickGoalDetectionSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _inPlay(contexts.game.GetGroup(GoalMatcher::AllOf(GoalMatcher::Ball, GoalMatcher::FlightState,
                                                          GoalMatcher::WarpedParametricTime,
                                                          GoalMatcher::FreeKickStruckAt, GoalMatcher::InGame)
                                           .NoneOf(GoalMatcher::FreeKickBallResolution))),
        _unresolved(contexts.game.GetGroup(GoalMatcher::AllOf(GoalMatcher::Ball, GoalMatcher::FlightState)
                                               .NoneOf(GoalMatcher::FreeKickBallResolution))),
        _givenUp(contexts.game.GetGroup(
            GoalMatcher::AllOf(GoalMatcher::Ball, GoalMatcher::FlightState, GoalMatcher::MinigameNoStroke)
                .NoneOf(GoalMatcher::FreeKickBallResolution))),
        _factories(contexts.game.GetGroup(GoalMatcher::FreeKickGameplayAssetsFactory)),
        _swappers(contexts.game.GetGroup(GoalMatcher::FreeKickObstacleSwapper)),
        _effects(contexts.game.GetGroup(GoalMatcher::FreeKickGoalVfx)),
        _nets(contexts.game.GetGroup(GoalMatcher::NetVisual)),
        _matches(contexts.gameState.GetGroup(
            GoalStateMatcher::AllOf(GoalStateMatcher::FreeKickGameState, GoalStateMatcher::Rules))),
        _clocks(contexts.gameState.GetGroup(GoalStateMatcher::Clock)),
        _requests(contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest)),
        _expired(ExpiredBallRequests(contexts)) {}

  void Execute() override {
    int32_t tick = 0;
    for (const GameStateEntity& clock : _clocks) tick = clock.clock().Tick;
    for (GameStateEntity& match : _matches) {
      for (GameEntity& ball : _inPlay) Follow(match, ball, tick);
      // An empty Leaving still sends off a copy, with place and velocity taken from the ball.
      for (GameEntity& ball : _givenUp) Resolve(match, ball, FreeKickBallOutcome::Miss, Leaving());
      const match::FreeKickGameState& state = *match.freeKickGameState().State;
      // With as many balls resolved as launched, an expired request has nothing left to settle.
      if (state.BallsResolved >= state.BallsLaunched) continue;
      // Passes nullopt instead of a Leaving, so there is no copy and the ball isn't hidden: it is
      // already in use for the next throw.
      for (const match::TimeoutEntity& request : _expired)  // the machine has thrown the ball again already
        for (GameEntity& ball : _unresolved)
          if (ball.ball().Id == request.ballMachineRequest().BallId)
            Resolve(match, ball, FreeKickBallOutcome::Miss, std::nullopt);
    }
  }

 private:
  struct Way {  // the ball's movement since the last step
    core::Vector3 From, To;
  };
  // How the copy of a resolved ball flies on, only for show. Missing values are taken from the ball itself.
  struct Leaving {
    std::optional<core::Vector3> Velocity, Position;
  };
  // The order matters: a ball stopped by an obstacle must not score in the same step, and one that
  // crosses the line just as its time runs out must still count.
  void Follow(GameStateEntity& match, GameEntity& ball, int32_t tick) {
    const auto& trajectory = ball.flightState().Trajectory();
    const float time = ball.ball().ParametricTime;
    // The minimum keeps the way from running backwards. If the last frame's time is 0.8 but the
    // ball's is 0.1, both ends lie at 0.1 and the way is empty.
    const Way way{
        trajectory.PositionAtTime(std::min(ball.warpedParametricTime().LastFrameParametricTime, time)),
        trajectory.PositionAtTime(time)};
    const float radius =
        ball.hasBallPhysics() ? ball.ballPhysics().Value->ColliderRadius() : ball.ball().RadiusInFlight;
    // An empty way has no direction to cast in. A ball that has hit one obstacle isn't tested
    // against others.
    if (way.From != way.To && !ball.isFreeKickObstacleHit() && MeetObstacle(match, ball, way, radius)) return;
    const FreeKickGoal goal = FreeKickGoal::Of(match.rules().Rules->CourtProperties());
    // Counts a crossing towards positive z once. With the line at z = 12, a move from 11.5 to 12
    // counts, and the next one from 12 to 12.6 doesn't.
    if (way.From.z < goal.Z && goal.Z <= way.To.z) return CrossLine(match, ball, way, radius, goal);
    if (IsOver(ball, tick))
      Resolve(match, ball,
              ball.isFreeKickObstacleHit() ? FreeKickBallOutcome::Blocked : FreeKickBallOutcome::Miss,
              Leaving());
  }

  // Returns true if the ball has hit an obstacle, which is all that happens to it in this step.
  bool MeetObstacle(GameStateEntity& match, GameEntity& ball, const Way& way, float radius) {
    constexpr float rebound = 0.3f, away = 0.05f;
    const auto hit = FindOnTheWay(way.From, way.To, radius, kFreeKickObstacleLayer);
    if (!hit) return false;
    match::FlightStateComponent& flight = ball.flightState();
    const Vector3 before = flight.Trajectory().VelocityAtTime(ball.ball().ParametricTime);
    // Mirrors the velocity at the surface and keeps 0.3 of it. A ball at (0, 0, 20) that meets the
    // normal (0, 0, -1) leaves at (0, 0, -6) and is blocked. One at (0, -4, 20) that skims a top
    // with the normal (0, 1, 0) leaves at (0, 1.2, 6) and may still score.
    const Vector3 velocity = (before - hit->normal * (2 * Dot(before, hit->normal))) * rebound;
    // The ball's centre at the moment of contact, moved 0.05 off the surface so that it doesn't
    // start out touching it.
    const Vector3 place = way.From + (way.To - way.From).Normalized() * hit->distance + hit->normal * away;
    ball.isFreeKickObstacleHit(true);
    // A ball that no longer moves towards the goal is settled at once. Its flight is left as it
    // was, so the copy must be given the rebound's velocity and place.
    if (velocity.z <= 0) {
      Resolve(match, ball, FreeKickBallOutcome::Blocked, Leaving{velocity, place});
      return true;
    }
    // Otherwise the ball starts a new flight from the point of contact. Both times go back to zero
    // with it, or the next step would look up the new trajectory at a time of the old one.
    flight.SetInitialPosition(place);
    flight.SetInitialVelocity(velocity);
    flight.SetBallPower(1);
    ball.ball().ParametricTime = 0;
    ball.ReplaceWarpedParametricTime(0, 0, 0, 0, 0);
    return true;
  }

  void CrossLine(GameStateEntity& match, GameEntity& ball, const Way& way, float radius,
                 const FreeKickGoal& goal) {
    // The point where the centre crosses the line: from z = 11 to 13 with the line at 12 the share
    // is 0.5, and x from 1 to 2 gives 1.5. The caller's test ensures that the divisor is above
    // zero.
    const Vector3 at = Lerp(way.From, way.To, (goal.Z - way.From.z) / (way.To.z - way.From.z));
    // Holds if the ball passes outside the goal. A goal overrides it, even after a touch of an
    // obstacle.
    FreeKickBallOutcome outcome =
        ball.isFreeKickObstacleHit() ? FreeKickBallOutcome::Blocked : FreeKickBallOutcome::Miss;
    if (FindOnTheWay(way.From, way.To, radius, kObjectColliderLayer)) {
      outcome = FreeKickBallOutcome::Goal;
      // The target is looked for only in a goal, so touching it while missing the goal earns
      // nothing.
      if (const auto hit = FindOnTheWay(way.From, way.To, radius, kFreeKickTargetLayer)) {
        outcome = FreeKickBallOutcome::TargetGoal;
        // Keeps later casts from finding this target again while its collider is off. Done before
        // Resolve, which may respawn or advance the stage.
        hit->collider->SetEnabled(false);
        if (const GameEntity* factory = _factories.GetSingleEntity())
          factory->freeKickGameplayAssetsFactory()
              .FreeKickGameplayAssetsFactory->CreateTargetHitVFX()
              .GetTransform()
              .SetPosition(hit->collider->GetTransform().Position());
      }
      ReplayGoalVfx(outcome == FreeKickBallOutcome::TargetGoal);
    }
    Resolve(match, ball, outcome, Leaving(), core::Vector2{at.x, at.y});
  }

  bool IsOver(const GameEntity& ball, int32_t tick) const {
    constexpr int32_t safetyTimeoutTicks = 180;
    constexpr float opponentSideGraceSeconds = 3;
    // Ends a ball whose bounce is long in coming: struck at tick 400, it is over at tick 580 at
    // the latest.
    if (tick - ball.freeKickStruckAt().Tick >= safetyTimeoutTicks) return true;
    const auto& trajectory = ball.flightState().Trajectory();
    const float time = ball.ball().ParametricTime, bounce = trajectory.TimeTillNthBounce(1);
    // A first bounce at z below 0 ends the ball at once; beyond that it has 3 more to roll or
    // bounce in. With the bounce at time 0.9, it is over at 0.9 or at 3.9. After a rebound, the
    // bounce is that of the new flight.
    return time >= bounce &&
           (trajectory.PositionAtTime(bounce).z < 0 || time >= bounce + opponentSideGraceSeconds);
  }

  // Settles a ball for good. Callers pass a ball without a resolution, and a crossing only if it
  // reached the goal line.
  void Resolve(match::GameStateEntity& match, match::GameEntity& ball, match::FreeKickBallOutcome outcome,
               const std::optional<Leaving>& leaving, std::optional<core::Vector2> crossing = std::nullopt) {
    match::FreeKickGameState& state = *match.freeKickGameState().State;
    ball.AddFreeKickBallResolution(outcome);
    state.LastBallOutcome = outcome;
    // Must precede Score, which compares this count with TotalBalls to tell whether another ball
    // will come.
    ++state.BallsResolved;
    const int32_t points = Score(match, outcome);
    if (points > 0) ShowPoints(ball, points);
    const core::Vector2 at = crossing.value_or(core::Vector2());
    // One entry per ball, in the order they ended, which the tutorial relies on for its report.
    // The flag tells a crossing at (0, 0) from none at all.
    state.ScoreTracker.push_back({outcome, points, crossing.has_value(), at.x, at.y});
    // The machine throws the same entity again, and a flag left over would make its next miss a
    // block and let it pass through obstacles.
    ball.isFreeKickObstacleHit(false);
    if (leaving) LaunchBallCopy(ball, *leaving, IsGoal(outcome));
    // Lets the next ball come, now that this one's outcome is known.
    for (match::TimeoutEntity& request : _requests) request.isPaused(false);
  }

  static bool IsGoal(FreeKickBallOutcome outcome) {
    return outcome == FreeKickBallOutcome::Goal || outcome == FreeKickBallOutcome::TargetGoal;
  }

  int32_t Score(GameStateEntity& match, FreeKickBallOutcome outcome) {
    match::FreeKickGameState& state = *match.freeKickGameState().State;
    const bool hasHitTarget = outcome == FreeKickBallOutcome::TargetGoal;
    if (!IsGoal(outcome)) return 0;
    FreeKickObstacleSwapper& stages = *_swappers.Single().freeKickObstacleSwapper().Swapper;
    // Read before the stage changes, as the multiplier belongs to the current one. With a
    // multiplier of 3, the target gives 3 points and any other goal 1.
    const int32_t points = hasHitTarget ? stages.CurrentTargetScoreMultiplier() : 1;
    state.Score += points;
    if (state.IsTutorial) {
      // The tutorial advances its stages itself, so here a target that was hit is just put back.
      if (hasHitTarget) stages.RespawnCurrentStage();
    } else if (state.BallsResolved < match.freeKickConfig().TotalBalls) {  // no stage after the last ball
      stages.AdvanceStage();
    }
    return points;
  }

  void ShowPoints(const GameEntity& ball, int32_t points) {
    constexpr float size = 54;
    const GameEntity* const factory = _factories.GetSingleEntity();
    if (!factory || !ball.hasBallVisual()) return;
    // Created at the first score and reused for later ones.
    if (!_message)
      _message = &factory->freeKickGameplayAssetsFactory().FreeKickGameplayAssetsFactory->CreateMessage();
    const Vector3 place = presentation::PositionAtStep(ball);
    // Shown at ground level beneath the ball, whatever height it scored at.
    _message->PlayHitAnimationText({place.x, 0, place.z}, ui::LocalizedString("+" + std::to_string(points)),
                                   size);
  }

  // Lets a copy of the ball fly on, as the machine throws the ball itself again. Only balls that
  // scored are stopped by the net, and come to rest in it.
  void LaunchBallCopy(GameEntity& ball, const Leaving& leaving, bool isGoal) {
    const GameEntity* const factory = _factories.GetSingleEntity();
    if (factory && ball.hasBallVisual()) {
      const auto& assets = *factory->freeKickGameplayAssetsFactory().FreeKickGameplayAssetsFactory;
      const Vector3 place = leaving.Position.value_or(presentation::PositionAtStep(ball));
      const auto& shown = ball.warpedParametricTime();
      // How fast the shown ball runs through its trajectory. A parametric time that goes from 0.50
      // to 0.53 in a step of 0.02 gives 1.5, so a velocity of 10 becomes 15 and the copy keeps the
      // speed the player saw. The lower bound of 1 stops it from slowing down or standing still.
      const float pace = (shown.NextFrameParametricTime - shown.ParametricTime) / _contexts.time.FixedStep;
      const Vector3 velocity = leaving.Velocity.value_or(
          ball.flightState().Trajectory().VelocityAtTime(ball.ball().ParametricTime) * std::max(pace, 1.f));
      core::SceneObject& visual = assets.CreateFreeKickBallVisual();
      visual.GetTransform().SetPosition(place);
      auto* const body = assets.CreateFreeKickBallPhysics().Get<presentation::BallPhysics>();
      if (isGoal) {
        auto* const collider = body->GetObject().Get<physics::SphereCollider>();
        collider->bounciness = 0.2f;
        collider->friction = 0.5f;
      } else {
        // Clears the net's bit alone, so the copy still collides with the other layers it had.
        body->GetObject().Get<physics::SphereBody>()->layers &= ~(1u << kFreeKickNetLayer);
      }
      body->EnablePhysics(place, velocity);
      // The copy gets neither Ball nor FlightState, so the groups of balls here never pick it up
      // and it can't score.
      GameEntity& copy = _contexts.game.CreateEntity();
      copy.AddBallVisual(visual.Get<presentation::BallVisual>(), place);
      copy.AddBallPhysics(body);
      copy.isPhysics(true);
      for (const GameEntity& net : _nets)
        net.netVisual().Visual->AddBall(copy.ballVisual().Visual->GetClothTriggerCollider());
      ball.ballVisual().Visual->GetObject().SetActive(false);
    }
    // Done even if no copy could be made: the ball itself is out of play until it is thrown again.
    if (ball.hasBallPhysics()) ball.ballPhysics().Value->DisablePhysics();
    ball.isPhysics(false);
    ball.isInvisible(true);
  }

  void ReplayGoalVfx(bool isBonus) {
    for (const GameEntity& effects : _effects) {
      const match::FreeKickGoalVfxComponent& goal = effects.freeKickGoalVfx();
      const core::Ref<core::SceneObject>& effect = isBonus ? goal.BonusVfx : goal.Vfx;
      if (!effect) continue;
      // Switched off first so that an effect still on from the last goal starts over.
      effect->SetActive(false);
      effect->SetActive(true);
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _inPlay, _unresolved, _givenUp, _factories, _swappers, _effects, _nets;
  const ecs::Group<match::GameStateEntity> _matches, _clocks;
  const ecs::Group<match::TimeoutEntity> _requests, _expired;
  core::Ref<presentation::TargetHitVisual> _message;
};

}  // namespace

void RegisterGoalDetection(match::SystemRegistry& registry) {
  match::AddSystem<FreeKickGoalDetectionSystem>(registry);
}

}  // namespace modes
