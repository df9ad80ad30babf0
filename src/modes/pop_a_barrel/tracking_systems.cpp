/*
 * Watches the match through events that other systems leave as entities, and turns them into
 * results, HUD values, sounds and statistics. Launches, failed strokes and collisions are the main
 * input. Tracking writes the outcome of each ball into the shared PopABarrelGameState and from
 * time to time passes that state on for a later return; the HUD system then reads time and score
 * from it. The audio and statistics systems go through the same collision events on their own, so
 * neither needs the tracking results.
 */
#include "foundation/client/haptic_service.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/pop_a_barrel_barrel_component.h"
#include "match/model/components/pop_a_barrel_collision_component.h"
#include "match/model/components/pop_a_barrel_end_game_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/pop_a_barrel_hud_component.h"
#include "match/model/components/pop_a_barrel_remote_tracking_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/simulation/config/mini_game_positions.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/pop_a_barrel/collision_systems.h"
#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"
#include "presentation/audio/mode_audio_collections.h"

// Systems that only watch a pop-a-barrel match.
namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using match::PopABarrelCollisionComponent;
using match::PopABarrelGameState;
using TrackingMatcher = match::GameMatcher;
using TrackingStateMatcher = match::GameStateMatcher;

// Looks at the court from above: the height y is dropped, and z becomes the second coordinate.
match::PopABarrelCoordinate OnCourt(core::Vector3 vector) { return {vector.x, vector.z}; }

// Shared by the tracking and HUD systems. A match without all three components is passed over, so
// callers may read them unchecked.
ecs::Group<GameStateEntity> TrackedMatches(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(TrackingStateMatcher::AllOf(TrackingStateMatcher::PopABarrelGameState,
                                                                 TrackingStateMatcher::PopABarrelEndGame,
                                                                 TrackingStateMatcher::Clock));
}

// Counts hits and misses, and reports the match's state to the back end now and then, so that the player can
// return to the match.
class PopABarrelTrackingSystem : public ecs::IExecuteSystem {
 public:
  // Balls need a flight state because the trajectory is read from it; while no ball has one,
  // failed strokes and collisions are not counted. Ball machines are kept out of the players, so
  // their stamina cannot overwrite the player's.
  explicit PopABarrelTrackingSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(TrackedMatches(contexts)),
        _strokeFails(contexts.game.GetGroup(TrackingMatcher::MinigameStrokeFailedEvent)),
        _collisions(contexts.game.GetGroup(TrackingMatcher::PopABarrelCollision)),
        _balls(contexts.game.GetGroup(
            TrackingMatcher::AllOf(TrackingMatcher::Ball, TrackingMatcher::FlightState))),
        _launches(contexts.game.GetGroup(TrackingMatcher::BallMachineLaunch)),
        _barrels(contexts.game.GetGroup(TrackingMatcher::PopABarrelBarrel)),
        _players(contexts.game.GetGroup(TrackingMatcher::Stamina.NoneOf(TrackingMatcher::BallMachine))) {}

  void Execute() override {
    for (const GameStateEntity& match : _matches) {
      const std::shared_ptr<PopABarrelGameState>& state = match.popABarrelGameState().State;
      for (const GameEntity& ball : _balls) {
        // A failed stroke carries no data that is needed here, so the number of events is enough.
        // The null collision marks a ball that the player did not return.
        for (uint32_t fail = 0; fail < _strokeFails.Count(); ++fail)
          TrackTrajectoryOutcome(*state, ball, nullptr);
        for (const GameEntity& event : _collisions)
          TrackTrajectoryOutcome(*state, ball, &event.popABarrelCollision());
        // Takes a last snapshot once the match is over, since no further launch would do so. It
        // comes after the outcomes above, and before PopABarrelGameFinishedSystem hands the state
        // over.
        if (match.popABarrelEndGame().MatchFinished(ball, match.clock().Tick, _contexts.time.FixedStep))
          SampleCurrentGameplayState(*state);
      }
      if (_launches.IsEmpty()) continue;
      SampleCurrentGameplayState(*state);
      // The old count is compared, so a rate of 2 lets two launches pass and reports on the third,
      // and a rate of 0 reports on every launch. The snapshot above is taken at each launch
      // regardless, so a report carries the barrels and stamina of that moment.
      if (_rejoinSampleCount++ < state->RejoinBallLaunchSampleRate) continue;
      _rejoinSampleCount = 0;
      if (match.hasPopABarrelRemoteTracking()) match.popABarrelRemoteTracking().RemoteTrackProgress(state);
    }
  }

 private:
  // `collision` is null if the player has missed the ball.
  static void TrackTrajectoryOutcome(PopABarrelGameState& state, const GameEntity& ball,
                                     const PopABarrelCollisionComponent* collision) {
    // There are three outcomes: no collision means the player missed the ball, a collision with
    // MissedTarget means it was returned but hit nothing that counts, and other collisions are
    // successes. BallLaunch must still describe this ball, as it decides between bomb and ordinary
    // ball.
    match::PopABarrelResult& result = state.Result;
    const bool success = collision && !collision->MissedTarget, isBomb = state.BallLaunch.IsBomb;
    if (success) {
      // A hit that leaves the barrel standing has no BrokenBarrel: it counts as a successful hit
      // but adds nothing to PoppedBarrels.
      if (collision->BrokenBarrel) result.PoppedBarrels.push_back(collision->BrokenBarrel->BarrelTemplate);
      ++(isBomb ? result.SuccessfulBombs : result.SuccessfulBarrelHits);
    } else if (isBomb) {
      ++result.MissedBombs;
      // Each missed bomb is counted twice on purpose: in the total, and on the side where it
      // ended. So MissedBombs grows in step with the sum of the two court counts.
      ++(collision ? result.BombsOnOpponentCourt : result.BombsOnPlayerCourt);
      // Stores the index of the last barrel popped before the miss: 2 after three barrels, -1 when
      // none has been popped. The cast comes before the subtraction because an unsigned size of 0
      // would wrap around.
      if (!collision)  // costs a share of the rewards won so far
        result.MissedRewardsInBarrelTrack.push_back(static_cast<int32_t>(result.PoppedBarrels.size()) - 1);
    } else {
      // For ordinary balls it makes no difference here whether the player missed the ball or the
      // ball missed the barrels; ReceivedBall below keeps the two apart.
      ++result.MissedBalls;
    }

    const auto& trajectory = ball.flightState().Trajectory();
    // Records where the ball's current flight began and which way it went. The direction is
    // normalized before the height is dropped, so it is shorter than 1 for a rising or falling
    // ball: a velocity of (0, 3, 4) becomes (0, 0.6, 0.8) and is stored as (0, 0.8).
    match::PopABarrelProjectileTrajectory shot{
        .Trajectory = {OnCourt(trajectory.PositionAtTime(0)),
                       OnCourt(trajectory.VelocityAtTime(0).Normalized())},
        .SuccessfulHit = success,
        .ReceivedBall = collision != nullptr,
        .Interval = state.BallLaunch.BallLaunchInterval,
        .ShotQueueIndex = state.BallLaunch.ShotQueueIndex};
    // Without a target or a broken barrel the fields keep their defaults, so the pointers must be
    // tested before they are read.
    if (collision && collision->TargetCoordinates) shot.TargetCoordinates = *collision->TargetCoordinates;
    if (collision && collision->BrokenBarrel) shot.BrokenBarrel = *collision->BrokenBarrel;
    state.Validation.Trajectories.push_back(std::move(shot));
  }

  void SampleCurrentGameplayState(PopABarrelGameState& state) const {
    match::PopABarrelMetadata& metadata = state.Metadata;
    // The list is a snapshot, not a history; without the clear, barrels from earlier samples would
    // pile up.
    metadata.SpawnedBarrels.clear();
    for (const GameEntity& entity : _barrels) {
      const match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
      metadata.SpawnedBarrels.push_back({.SpawnInterval = barrel.SpawnInterval,
                                         .QueuePosition = barrel.TemplateQueueIndex,
                                         .HitPoints = barrel.BarrelHitPoints,
                                         .RespawnTick = barrel.BarrelRespawnTick});
    }
    for (const GameEntity& player : _players) {
      metadata.CurrentStamina = player.stamina().CurrentValue;
      metadata.MaximumStamina = player.stamina().MaxValue;
      // The first value above zero is kept for the rest of the match. Samples of 80 and then 60
      // leave the start at 80 and the current value at 60. A state that already holds a start
      // value keeps it when the player returns.
      if (metadata.StartRoundStamina <= 0) metadata.StartRoundStamina = metadata.CurrentStamina;
    }
  }

  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _strokeFails, _collisions, _balls, _launches, _barrels, _players;
  int32_t _rejoinSampleCount = 0;  // shots since the last report
};

class PopABarrelHUDSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelHUDSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(TrackedMatches(contexts)),
        _huds(contexts.game.GetGroup(TrackingMatcher::PopABarrelHUD)) {}

  void Execute() override {
    for (const GameStateEntity& match : _matches) {
      const PopABarrelGameState& state = *match.popABarrelGameState().State;
      const float played = _contexts.time.FixedStep * static_cast<float>(match.clock().Tick);
      // The clock also runs during the countdown, so that time is added back. With 60 seconds of
      // play and a countdown of 3, the display stands at 60 until second 3, and at second 13 it
      // shows 60 + 3 - 13 = 50.
      const float left =
          state.IsGameStarted ? state.TotalGameTime + state.SecondsToBegin - played : state.TotalGameTime;
      for (const GameEntity& holder : _huds) {
        // The controller is dereferenced without a test, so an entity in this group has to carry
        // one.
        IPopABarrelHUD& hud = *holder.popABarrelHUD().HUDViewController;
        hud.SetupTime(left);
        hud.UpdateScoreXp(state.CalculateMatchXp());
      }
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
};

class PopABarrelAudioSystem : public ecs::IExecuteSystem {
 public:
  // Balls need a flight and its parametric time to be in this group. Without such a ball, bomb and
  // hit sounds stay silent, while the soundtrack and the spawn sound do not depend on it.
  explicit PopABarrelAudioSystem(match::Contexts& contexts)
      : _beginnings(contexts.game.GetGroup(TrackingMatcher::PopABarrelInitialized)),
        _spawns(contexts.game.GetGroup(TrackingMatcher::PopABarrelBarrelSpawn)),
        _balls(contexts.game.GetGroup(TrackingMatcher::AllOf(
            TrackingMatcher::Ball, TrackingMatcher::FlightState, TrackingMatcher::WarpedParametricTime))),
        _launches(contexts.game.GetGroup(TrackingMatcher::BallMachineLaunch)),
        _strokeFails(contexts.game.GetGroup(TrackingMatcher::MinigameStrokeFailedEvent)),
        _collisions(contexts.game.GetGroup(TrackingMatcher::PopABarrelCollision)) {}

  void Execute() override {
    // Counts down once per step, outside the loop, so the number of balls does not shorten the
    // pause.
    if (_stepsToBombBounce > 0) --_stepsToBombBounce;
    if (!_beginnings.IsEmpty()) _sounds.PlaySoundtrackAndAmbience();
    // Several barrels that appear in the same step share one sound.
    if (!_spawns.IsEmpty()) _sounds.PlayBarrelSpawn();
    for (const GameEntity& ball : _balls) {
      if (ball.isBomb()) PlayBomb(ball);
      for (const GameEntity& event : _collisions) PlayHit(event.popABarrelCollision(), ball.isBomb());
    }
  }

 private:
  void PlayBomb(const GameEntity& ball) {
    constexpr int32_t betweenBounces = 31;  // steps
    // The counter keeps one landing, or quick small bounces after it, from sounding again and
    // again. After a bounce it is set to 31, so the next can be heard 31 steps later at the
    // earliest. An invisible bomb makes no bounce sound and does not start the pause.
    if (!ball.isInvisible() && _stepsToBombBounce == 0 && HasJustLanded(ball)) {
      _stepsToBombBounce = betweenBounces;
      _sounds.PlayBombBounce();
    }
    if (!_launches.IsEmpty()) _sounds.PlayLaunchBomb();
    // A bomb that the player fails to return goes off on the player's side. There need not be a
    // collision event for it, so PlayHit does not cover this case.
    if (!_strokeFails.IsEmpty()) {
      _sounds.PlayBombExplode();
      foundation::HapticService::PlayPopABarrelBad();
    }
  }

  void PlayHit(const PopABarrelCollisionComponent& collision, bool isBomb) const {
    // A bomb explodes whether or not it hits its target, while an ordinary ball that misses stays
    // silent. The sounds below add to this one: a ball that breaks a barrel plays both the hit and
    // the explosion.
    if (isBomb)
      _sounds.PlayBombExplode();
    else if (!collision.MissedTarget)
      _sounds.PlayBarrelHit();
    if (collision.BombExplodeBarrels) _sounds.PlayBarrelBreak();
    if (collision.BrokenBarrel) _sounds.PlayBarrelExplosion();
    // Any hit on target gives the good haptic and a bomb off target the bad one; an ordinary ball
    // off target gives none.
    if (!collision.MissedTarget)
      foundation::HapticService::PlayPopABarrelGood();
    else if (isBomb)
      foundation::HapticService::PlayPopABarrelBad();
  }

  const presentation::PopABarrelAudioCollection _sounds;
  const ecs::Group<match::GameEntity> _beginnings, _spawns, _balls, _launches, _strokeFails, _collisions;
  int32_t _stepsToBombBounce = 0;  // until the next bounce may be heard
};

// Counts which barrels break, and where.
class PopABarrelStatsAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelStatsAnalyticsSystem(match::Contexts& contexts)
      : _matches(contexts.gameState.GetGroup(TrackingStateMatcher::AllOf(
            TrackingStateMatcher::PopABarrelGameState, TrackingStateMatcher::Rules))),
        _collisions(contexts.game.GetGroup(TrackingMatcher::PopABarrelCollision)) {}

  void Execute() override {
    for (const GameEntity& event : _collisions)
      for (const GameStateEntity& match : _matches) {
        const auto& broken = event.popABarrelCollision().BrokenBarrel;
        if (!broken) continue;
        // The position is stored as a percentage of the negative half, so counts from courts of
        // different size can be compared. The text form serves as a key, which means that only
        // barrels with the same text are counted together.
        const std::string place =
            match::MiniGameHelpers::ConvertPositionToPercentage(
                broken->Position, match.rules().Rules->CourtProperties(), match::HalfCourtSide::Negative)
                .ToString();
        match::PopABarrelStatsAnalytics& stats = match.popABarrelGameState().State->Stats;
        // One broken barrel raises all three tallies by one. Template "A" at place "p" adds to
        // "p", to "A" and to "A:p".
        ++stats.BarrelsPerPosition[place];
        ++stats.BarrelsPerTemplate[broken->BarrelTemplate];
        ++stats.BarrelsPerTemplatePosition[broken->BarrelTemplate + ":" + place];
      }
  }

 private:
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _collisions;
};

}  // namespace

// Called from RegisterPopABarrelSystems, whose feature list also names these four. There the HUD
// follows tracking, so the score it shows includes the hits of the same step.
void RegisterTrackingSystems(match::SystemRegistry& registry) {
  match::AddSystems<PopABarrelTrackingSystem, PopABarrelHUDSystem, PopABarrelAudioSystem,
                    PopABarrelStatsAnalyticsSystem>(registry);
}

}  // namespace modes
