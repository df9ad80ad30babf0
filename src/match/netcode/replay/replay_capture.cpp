/*
 * Records, while a match runs, what a replay needs beyond the inputs themselves. The snapshot
 * system captures the whole match when it sees a new rally number, and the recorder notes where
 * players and ball are whenever Record is called for an input. Both put their result into the
 * replay context as a new entity stamped with the global tick, and otherwise only read the match's
 * state.
 */
#include "match/netcode/replay/replay_capture.h"

#include "engine/core/guard.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/replay_context.h"
#include "match/netcode/replay/replay_snapshot_codec.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

// Gives 0 as long as there is no global clock entity.
static int32_t GlobalTick(Contexts& contexts) {
  const GameEntity* clock = contexts.game.globalClockEntity();
  return clock ? clock->clock().Tick : 0;
}

ServerReplaySnapshotWriterSystem::ServerReplaySnapshotWriterSystem(Contexts& contexts)
    : _contexts(contexts),
      _rallies(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::RallyCounter))) {}

void ServerReplaySnapshotWriterSystem::Execute() {
  for (const GameStateEntity& state : _rallies) {
    const int32_t rally = state.rallyCounter().Rally;
    if (rally == _lastCapturedRally) continue;
    // Set before the capture, so that a rally whose capture fails or yields nothing isn't tried
    // again on each later Execute.
    _lastCapturedRally = rally;
    try {
      // The entity is created only once there is data, so an empty capture leaves nothing behind
      // in the replay context.
      if (const auto data = ReplaySnapshotCodec::Capture(_contexts))
        _contexts.replay.CreateEntity().AddReplaySnapshot(GlobalTick(_contexts), rally, *data);
    } catch (...) {  // a failed replay mustn't end the match
      core::LogCaught("replay snapshot");
      foundation::MetricsReporters::ReportCount("replay_snapshot_capture_failed", {}, 1);
    }
  }
}

ServerReplayInputStateRecorder::ServerReplayInputStateRecorder(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Position, GameMatcher::Clock))),
      _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Clock))) {}

// Call this at the moment the input counts: the positions and ticks are those found during the
// call, and nothing is looked up afterwards.
void ServerReplayInputStateRecorder::Record(InputMessageType inputType, int32_t ownerId) {
  core::Guarded("replay input state",
                [&] { _contexts.replay.CreateEntity().AddReplayInputState(Capture(inputType, ownerId)); });
}

ReplayInputState ServerReplayInputStateRecorder::Capture(InputMessageType inputType, int32_t ownerId) const {
  ReplayInputState state;
  state.globalTick = GlobalTick(_contexts);
  state.inputType = inputType;
  state.ownerId = ownerId;
  for (const GameEntity& player : _players) {
    const core::Vector3& position = player.position().Position;
    state.players.push_back({player.player().Id, player.clock().Tick, position.x, position.z});
  }
  // Sorting by id makes the record independent of the order in which the group yields its players.
  std::ranges::sort(state.players, {}, &ReplayPlayerState::id);
  // There is room for one ball: with several, the last one in the group wins, and with none the
  // fields keep their defaults.
  for (const GameEntity& ball : _balls) {
    state.ballTick = ball.clock().Tick;
    state.ballInPlay = ball.hasFlightState();
    state.ball = BallPosition(ball, inputType, ownerId);
  }
  return state;
}

// Picks the position by priority: the contact point of a stroke, then the start of the flight,
// then the point on the trajectory at the ball's current time.
core::Vector3 ServerReplayInputStateRecorder::BallPosition(const GameEntity& ball, InputMessageType inputType,
                                                           int32_t ownerId) {
  const bool isStroke = inputType == InputMessageType::StrokeInput;
  // Comes before the flight check, so a stroke's contact point counts even when the ball has no
  // flight state.
  if (isStroke && ball.hasStrokeContact()) return ball.strokeContact().StrokePoint;
  // Without a flight there is no trajectory to evaluate; ballInPlay is false in that case.
  if (!ball.hasFlightState()) return {};
  const FlightStateComponent& flight = ball.flightState();
  const core::Vector3 velocity = flight.InitialVelocity();
  // Compares the squared horizontal speed, so the limit is a speed of 0.01. With x = 0.006 and z =
  // 0.007 the sum is 0.000085, which counts as vertical, and the flight's start is used.
  const bool isVertical = velocity.x * velocity.x + velocity.z * velocity.z < 1e-4f;
  // If the ball already belongs to the player whose stroke is recorded, the flight is taken as
  // that stroke's own, and its start is where the ball was hit.
  const bool hasJustBegun = isStroke && ball.hasOwner() && ball.owner().Id == ownerId;
  if (isVertical || hasJustBegun) return flight.InitialPosition();
  return flight.Trajectory().PositionAtTime(ball.ball().ParametricTime);
}

void RegisterReplayCapture(SystemRegistry& registry) {
  AddSystem<ServerReplaySnapshotWriterSystem>(registry, [](MatchBuild& build) {
    // Decided for each match build: the writer exists only if a ReplayCapture service is present
    // and asks for snapshots. The input recorder isn't registered here, as it has no Execute and
    // works through calls to Record.
    const auto capture = build.Services.Find<ReplayCapture>();
    return capture && capture->Snapshots ? std::make_shared<ServerReplaySnapshotWriterSystem>(build.Contexts)
                                         : nullptr;
  });
}

}  // namespace match
