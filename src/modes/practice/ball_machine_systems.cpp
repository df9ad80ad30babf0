/*
 * Runs the ball machine through timed requests and a queue of commands. A stroke or a receive
 * input creates a timeout entity that holds a ball's id and a number of ticks. When it expires,
 * BallMachineSystem takes the pending command with the lowest order id, launches that ball and
 * counts the command down. Meanwhile the alignment system turns the head towards the next command,
 * and the schedule stretches timers to keep launches apart. The systems work together through
 * entities alone, so the order listed at the end decides what each one sees within a step.
 */
#include "modes/practice/ball_machine_systems.h"

#include "engine/core/random.h"
#include "engine/core/rect.h"
#include "engine/core/transform.h"
#include "match/ecs/remove_present.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_command_component.h"
#include "match/model/components/ball_machine_command_delay_component.h"
#include "match/model/components/ball_machine_component.h"
#include "match/model/components/ball_machine_repetitions_component.h"
#include "match/model/components/ball_machine_request_component.h"
#include "match/model/components/ball_machine_state_component.h"
#include "match/model/components/ball_machine_velocity_component.h"
#include "match/model/components/ball_machine_visual_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/minigame_ball_machine_control_component.h"
#include "match/model/components/minigame_ball_machine_interval_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/ball/ball_launch.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ball_machine.h"
#include "presentation/ball/ball_physics.h"

namespace modes {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using match::TimeoutEntity;
using BallMachineMatcher = match::GameMatcher;
using BallRequestMatcher = match::TimeoutMatcher;

namespace {

ecs::Group<GameEntity> VisibleMachines(match::Contexts& contexts) {
  return contexts.game.GetGroup(BallMachineMatcher::BallMachine.NoneOf(BallMachineMatcher::Invisible));
}

// Spent commands are left out at once, because they live on until BallMachineCommandExpiringSystem
// destroys them and a second request in the same step could otherwise throw from them again.
ecs::Group<GameEntity> PendingCommands(match::Contexts& contexts) {
  return contexts.game.GetGroup(BallMachineMatcher::AllOf(BallMachineMatcher::BallMachineCommand,
                                                          BallMachineMatcher::BallMachineRepetitions)
                                    .NoneOf(BallMachineMatcher::Expired));
}

// Returns null for an empty group. The group needn't be sorted, since the whole of it is searched
// for the lowest order id; on a tie the one met first stays.
GameEntity* FirstCommand(const ecs::Group<GameEntity>& commands) {
  GameEntity* first = nullptr;
  for (GameEntity& command : commands)
    if (!first || command.ballMachineCommand().OrderId < first->ballMachineCommand().OrderId)
      first = &command;
  return first;
}

// Takes into account the match's time scale and the power of the stroke.
float StepsTillBounce(const match::Contexts& contexts, const GameEntity& ball, int bounce) {
  const match::FlightStateComponent& flight = ball.flightState();
  // A bounce 1.2 seconds away, at power 1 and a scaled step of 0.02, is 60 steps off; at power 2
  // it is 30.
  return flight.Trajectory().TimeTillNthBounce(bounce) / (flight.BallPower() * contexts.ScaledFixedStep());
}

// A landing point and flight time worked out from the command alone, with nothing stored between
// aiming and throwing.
struct RandomShot {
  Vector3 Target;
  float TimeToLand;

  // Returns the same shot for the same launch, so that the machine can turn there beforehand.
  static RandomShot Of(const GameEntity& command, const core::Rect& area) {
    // Targets come from the first nine tenths of the area, measured from its x and y corner. Times
    // are in seconds.
    constexpr float used = 0.9f, quickest = 1.5f, slowest = 1.8f;
    const int32_t left = command.hasBallMachineRepetitions() ? command.ballMachineRepetitions().Value : 0;
    // The repetitions left are part of the seed, so every throw of a command gets a draw of its
    // own: order id 1 with 4 left seeds 5, with 3 left it seeds 2. The count must therefore not
    // change between aiming and launching.
    core::SeededRandom random(command.ballMachineCommand().OrderId ^ left);
    const auto draw = [&](float from, float length) {
      return from + length * static_cast<float>(random.NextDouble());
    };
    // The rectangle lies flat on the court, so its y and height become z. The order of the draws,
    // x then z then time, is part of the result: swapping them would change the shots.
    const float x = draw(area.x, used * area.width), z = draw(area.y, used * area.height);
    return {{x, 0, z}, draw(quickest, slowest - quickest)};
  }
};

}  // namespace

// Asks for this ball to be thrown again after the given number of fixed ticks. The request carries
// only the ball's id, so the ball is looked up at launch. It is returned so that the caller can
// flag it further.
TimeoutEntity& RequestBall(match::Contexts& contexts, int32_t ballId, int32_t ticks) {
  TimeoutEntity& request = contexts.timeout.CreateEntity();
  request.AddBallMachineRequest(ballId);
  request.AddFixedTimer(ticks);
  request.isDestroyWhenExpired(true);
  return request;
}

// A paused request doesn't count as expired here, so neither the launch nor the player's stroke
// reset acts on it.
ecs::Group<TimeoutEntity> ExpiredBallRequests(match::Contexts& contexts) {
  return contexts.timeout.GetGroup(
      BallRequestMatcher::AllOf(BallRequestMatcher::BallMachineRequest, BallRequestMatcher::Expired)
          .NoneOf(BallRequestMatcher::Paused));
}

BallMachineSchedule::BallMachineSchedule(match::Contexts& contexts)
    : _delays(contexts.game.GetGroup(BallMachineMatcher::BallMachineCommandDelay)),
      _intervals(contexts.game.GetGroup(BallMachineMatcher::MinigameBallMachineInterval)),
      _clocks(contexts.gameState.GetGroup(match::GameStateMatcher::Clock)) {}

// Lengthens a wanted wait, never shortens it as long as the command delay isn't negative. The
// delay is added first, and the minimum interval is then applied to the sum, so the two don't add
// up.
int32_t BallMachineSchedule::CalculateFixedTimer(int32_t ticks) const {
  if (const GameEntity* delay = _delays.GetSingleEntity())
    ticks += delay->ballMachineCommandDelay().DelayInTicks;
  for (const GameEntity& machine : _intervals)
    for (const GameStateEntity& state : _clocks) {
      const auto& interval = machine.minigameBallMachineInterval();
      if (interval.LastLaunchTick == 0) continue;  // the machine hasn't thrown yet
      // With the last launch at tick 100, an interval of 90 and the clock at 150, at least 40
      // ticks must pass: a wait of 25 becomes 40, and one of 60 stays. Once the interval is over
      // this is zero or less and changes nothing for an ordinary wait.
      const int32_t earliest =
          interval.LastLaunchTick + interval.MinimumLaunchIntervalTicks - state.clock().Tick;
      ticks = std::max(ticks, earliest);
    }
  return ticks;
}

BallMachineStrokeFailCancelSystem::BallMachineStrokeFailCancelSystem(match::Contexts& contexts)
    : _strokes(contexts.input.GetGroup(match::InputMatcher::StrokeInput)),
      _requests(contexts.timeout.GetGroup(BallRequestMatcher::BallMachineRequest)) {}

// A stroke makes the waiting requests out of date, among them those set in case of a miss. All of
// them go, whichever ball they name. This runs ahead of BallMachineRequestCreateSystem, so a
// request made for the stroke itself survives the step.
void BallMachineStrokeFailCancelSystem::Execute() {
  if (_strokes.IsEmpty()) return;
  for (TimeoutEntity& request : _requests) request.Destroy();
}

BallMachineRequestCreateSystem::BallMachineRequestCreateSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _machines(VisibleMachines(contexts)),
      _collisions(contexts.game.GetGroup(BallMachineMatcher::StrokeCollision)),
      _balls(contexts.game.GetGroup(
          BallMachineMatcher::AllOf(BallMachineMatcher::Ball, BallMachineMatcher::FlightState))),
      _schedule(contexts) {}

// Once the ball has been hit, asks for the next throw shortly after its first bounce. The flight
// is the ball's current one, so the stroke must have set it before this runs.
void BallMachineRequestCreateSystem::Execute() {
  constexpr int32_t afterBounce = 3;
  // One pass for each pair of visible machine and stroke collision. If either group is empty the
  // product is zero and nothing is requested.
  for (uint32_t request = 0; request < _machines.Count() * _collisions.Count(); ++request)
    for (const GameEntity& ball : _balls) {
      // The part step is cut off before the extra ticks are added: 40.7 steps give 40 + 3 = 43
      // ticks.
      const int32_t ticks = core::TruncToInt32(StepsTillBounce(_contexts, ball, 1)) + afterBounce;
      RequestBall(_contexts, ball.ball().Id, _schedule.CalculateFixedTimer(ticks));
    }
}

BallMachineAlignmentSystem::BallMachineAlignmentSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _machines(contexts.game.GetGroup(
          BallMachineMatcher::AllOf(BallMachineMatcher::BallMachine, BallMachineMatcher::BallMachineVisual,
                                    BallMachineMatcher::Player, BallMachineMatcher::Position))),
      _commands(contexts.game.GetGroup(BallMachineMatcher::BallMachineCommand)) {}

// Turns the heads a little each step towards the command that is next in line. It only affects the
// visual; the launch works out its velocity by itself.
void BallMachineAlignmentSystem::Execute() {
  constexpr float pace = 2;  // fraction of the remaining turn, per second
  const GameEntity* command = FirstCommand(_commands);
  if (!command) return;
  for (const GameEntity& machine : _machines) {
    const Vector3 aim = Aim(machine, *command);
    // Zero stands for no known target, and a zero vector has no direction to look in, so the head
    // keeps its rotation.
    if (aim == Vector3::Zero) continue;
    core::Transform& head = machine.ballMachineVisual().Visual->HeadTransform();
    // With a fixed step of 0.02 the head makes 0.04 of the remaining turn each time, so it starts
    // fast and eases in.
    head.SetRotation(
        Lerp(head.Rotation(), core::Quaternion::LookRotation(aim), pace * _contexts.time.FixedStep));
  }
}

// Tries the sources in the same order as BallMachineSystem::Velocity: the command's own velocity,
// the minigame control, then a random shot. Keep the two in step, or the head will point away from
// where the ball goes. Only the direction of the result matters, so a velocity and an offset to a
// target both serve.
Vector3 BallMachineAlignmentSystem::Aim(const GameEntity& machine, const GameEntity& command) const {
  if (command.hasBallMachineVelocity()) return command.ballMachineVelocity().Value;
  const Vector3 position = machine.position().Position;
  if (machine.hasMinigameBallMachineControl()) {
    const auto& control = machine.minigameBallMachineControl();
    // The next position is read by index and the machine stays unchanged; at() throws if the index
    // is out of range.
    const core::Vector2 next = control.BallMachineShotPositions.at(control.ControlIndex);
    return Vector3{next.x, 0, next.y} - position;
  }
  Vector3 aim;
  // Without a random command or an inbounds area for the machine's player id, the aim is left as
  // it was constructed. With several areas the last one decides.
  if (command.isBallMachineRandom())
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(machine.player().Id))
      aim = RandomShot::Of(command, area.rect().Value).Target - position;
  return aim;
}

BallMachinePlayerStrokeFailSystem::BallMachinePlayerStrokeFailSystem(match::Contexts& contexts)
    : _machines(VisibleMachines(contexts)),
      _players(contexts.game.GetGroup(
          BallMachineMatcher::AllOf(BallMachineMatcher::Player, BallMachineMatcher::StrokeContact)
              .NoneOf(BallMachineMatcher::FakePlayer))),
      _expired(ExpiredBallRequests(contexts)) {}

// Clears what is left of the player's stroke on the old ball once a request has expired. It comes
// before BallMachineSystem in the order, so the new ball is launched with the old contact already
// gone.
void BallMachinePlayerStrokeFailSystem::Execute() {
  if (_machines.IsEmpty() || _expired.IsEmpty()) return;
  for (GameEntity& player : _players) {
    // Minigame players lose these two as well; only the receiver and the missed flag below are
    // kept for them.
    ecs::RemoveIfPresent(player, {BallMachineMatcher::StrokeContact, BallMachineMatcher::RecoverMovement});
    if (player.isMinigamePlayer())
      continue;  // PracticeMissedBallSystem comes later and needs to know who missed the ball
    if (player.hasReceiver()) player.RemoveReceiver();
    player.isMissedStroke(false);
  }
}

BallMachineSystem::BallMachineSystem(match::Contexts& contexts,
                                     std::shared_ptr<const match::GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _states(contexts.gameState.GetGroup(match::GameStateMatcher::AllOf(
          match::GameStateMatcher::Rules, match::GameStateMatcher::CourtTerrain))),
      _clocks(contexts.gameState.GetGroup(match::GameStateMatcher::Clock)),
      _expired(ExpiredBallRequests(contexts)),
      _machines(contexts.game.GetGroup(BallMachineMatcher::AllOf(
          BallMachineMatcher::BallMachine, BallMachineMatcher::Player, BallMachineMatcher::Position))),
      _switches(contexts.game.GetGroup(BallMachineMatcher::BallMachineState)),
      _commands(PendingCommands(contexts)),
      _intervals(contexts.game.GetGroup(BallMachineMatcher::MinigameBallMachineInterval)),
      _players(contexts.game.GetGroup(BallMachineMatcher::Player)) {}

// Throws once for each combination of rules state, expired request and machine. Unlike the request
// systems it doesn't ask whether the machine is visible.
void BallMachineSystem::Execute() {
  for (const GameStateEntity& state : _states)
    for (const TimeoutEntity& request : _expired)
      for (GameEntity& machine : _machines) {
        // Tested before each throw, and one stopped switch ends the whole run, not just this
        // machine's turn.
        if (IsStopped()) return;
        // Looked up anew each time, since the launch before may have spent the command. With an
        // empty queue the request passes without a throw.
        if (GameEntity* command = FirstCommand(_commands))
          Launch(machine, *command, request.ballMachineRequest().BallId, *state.rules().Rules);
      }
}

bool BallMachineSystem::IsStopped() const {
  for (const GameEntity& machine : _switches)
    if (machine.ballMachineState().StopBallMachine) return true;
  return false;
}

// Carries out one throw. The velocity has to be worked out before the repetitions are counted
// down, because a random shot is seeded with that count and would otherwise differ from the one
// the head was turned to.
void BallMachineSystem::Launch(GameEntity& machine, GameEntity& command, int32_t ballId,
                               const match::Rules& rules) {
  // Notes the launch tick that BallMachineSchedule measures the minimum interval from. All
  // machines with an interval get it, not only the one that throws.
  for (GameEntity& waiting : _intervals)
    for (const GameStateEntity& state : _clocks)
      waiting.minigameBallMachineInterval().LastLaunchTick = state.clock().Tick;
  for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(ballId)) {
    match::LaunchBall(_contexts, ball, machine, Velocity(machine, command), rules, *_config);
    Release(ball);
  }
  int32_t& left = command.ballMachineRepetitions().Value;
  // A command with 1 repetition goes to 0 and is spent after this ball. It is only marked here; a
  // later system destroys it, so the reference stays good throughout the launch.
  if (--left <= 0) command.isExpired(true);
  // A marker for this throw, which the sound system counts.
  GameEntity& launch = _contexts.game.CreateEntity();
  launch.isBallMachineLaunch(true);
  launch.isFixedLateDestroy(true);
}

// Gives the ball's starting velocity. A scripted velocity is used as it is; the other two sources
// give a target and a flight time, from which the velocity is solved.
Vector3 BallMachineSystem::Velocity(GameEntity& machine, const GameEntity& command) const {
  if (command.hasBallMachineVelocity()) return command.ballMachineVelocity().Value;
  const auto towards = [&](Vector3 target, float timeToLand) {
    // The flight starts at the spawn point, which is relative to the machine's position, so moving
    // the machine moves the start too.
    return _config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *_config->WorldConstants, machine.position().Position + machine.ballMachine().SpawnPoint, target,
        timeToLand);
  };
  if (machine.hasMinigameBallMachineControl()) {
    auto& control = machine.minigameBallMachineControl();
    return towards(control.GetControlShotPosition(), control.TimeToLand);
  }
  Vector3 velocity;
  if (command.isBallMachineRandom())
    for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(machine.player().Id)) {
      // The order id and the repetitions left are still what the alignment system saw, so this is
      // the very shot that the head was turned to.
      const RandomShot shot = RandomShot::Of(command, area.rect().Value);
      velocity = towards(shot.Target, shot.TimeToLand);
    }
  return velocity;
}

// Makes the ball visible again, takes it out of physics and clears what the previous ball left
// behind on the players.
void BallMachineSystem::Release(GameEntity& ball) {
  ball.isInvisible(false);
  ball.isPhysics(false);
  // The flag and the physics object are switched off together; a ball without such an object only
  // loses the flag.
  if (ball.hasBallPhysics()) ball.ballPhysics().Value->DisablePhysics();
  for (GameEntity& player : _players) {
    // Read before the two flags are cleared, because it decides about the movement lock
    // afterwards.
    const bool hasGivenUp = player.isGiveUp() || player.isFlyBy();  // on the previous ball
    player.isGiveUp(false);
    player.isFlyBy(false);
    // Other players keep their lock, as it may have another cause. Minigame players are unlocked
    // further down in any case.
    if (hasGivenUp) player.isLockedMovement(false);
    if (!player.isMinigamePlayer()) continue;
    // Belongs to the ball but is cleared inside the player loop, so it is only touched when a
    // minigame player takes part.
    ball.isMinigameNoStroke(false);
    player.isMinigameNoStroke(false);
    player.isMissedStroke(false);
    player.isMinigameResetAnimation(false);
    player.isLockedMovement(false);
  }
}

BallMachineCommandExpiringSystem::BallMachineCommandExpiringSystem(match::Contexts& contexts)
    : _spent(contexts.game.GetGroup(
          BallMachineMatcher::AllOf(BallMachineMatcher::BallMachineCommand, BallMachineMatcher::Expired))) {}

// Listed after BallMachineSystem, so a command spent in a step is also removed in that step.
void BallMachineCommandExpiringSystem::Execute() {
  for (GameEntity& command : _spent) command.Destroy();
}

// The two ball groups exclude each other by stroke contact, so a ball gets either the planned or
// the unplanned timeout for an input, not both.
BallMachineStrokeFailRequestCreateSystem::BallMachineStrokeFailRequestCreateSystem(
    match::Contexts& contexts, std::shared_ptr<match::GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _receives(contexts.input.GetGroup(match::InputMatcher::ReceiveBallInput)),
      _planned(contexts.game.GetGroup(
          BallMachineMatcher::AllOf(BallMachineMatcher::Ball, BallMachineMatcher::FlightState,
                                    BallMachineMatcher::BallScore, BallMachineMatcher::StrokeContact))),
      _unplanned(contexts.game.GetGroup(BallMachineMatcher::AllOf(BallMachineMatcher::Ball,
                                                                  BallMachineMatcher::FlightState,
                                                                  BallMachineMatcher::BallScore)
                                            .NoneOf(BallMachineMatcher::StrokeContact))),
      _popABarrel(contexts.gameState.GetGroup(match::GameStateMatcher::PopABarrelGameState)),
      _schedule(contexts) {}

// Runs once for each receive input, and each run makes its own requests. They are set in case the
// ball is missed; a stroke input destroys them before they expire.
void BallMachineStrokeFailRequestCreateSystem::Execute() {
  for (uint32_t input = 0; input < _receives.Count(); ++input) Schedule();
}

void BallMachineStrokeFailRequestCreateSystem::Schedule() {
  constexpr float margin = 0.2f;  // seconds
  const float step = _contexts.time.FixedStep;
  for (const GameEntity& ball : _planned) {
    const float tolerance = match::GameplayParameters::StrokeToleranceForEntity(ball, *_remoteConfig, step);
    // Waits until the planned contact is surely past. With contact in 30 ticks, a tolerance of 0.1
    // and a step of 0.02, the extra 0.3 seconds are about 15 ticks, which makes about 45.
    const int32_t ticks =
        ball.strokeContact().TicksFromInitialPosition + core::SecondsToTicks(tolerance + margin, step);
    // Only requests for a planned stroke get this flag; those for unplanned balls below stay
    // without it.
    RequestBall(_contexts, ball.ball().Id, _schedule.CalculateFixedTimer(ticks))
        .isBallMachineStrokeFail(true);
  }
  // Stays at 1 outside the barrel game, which leaves the wait at the full time till the second
  // bounce.
  float multiplier = 1;
  for (const GameStateEntity& state : _popABarrel)
    multiplier = state.popABarrelGameState().EarlyMissedTimeoutMultiplier;
  for (const GameEntity& ball : _unplanned)
    RequestBall(_contexts, ball.ball().Id,
                _schedule.CalculateFixedTimer(GetTimeoutTicksDuration(ball, multiplier)));
}

// Waits for the second bounce, scaled by the multiplier but no shorter than the time till the
// first. With bounces at 50 and 80 steps, a multiplier of 0.75 gives 60, while 0.5 gives 40 and is
// raised to 50.
int32_t BallMachineStrokeFailRequestCreateSystem::GetTimeoutTicksDuration(const GameEntity& ball,
                                                                          float multiplier) const {
  const int32_t second = core::RoundToInt32(StepsTillBounce(_contexts, ball, 2) * multiplier);
  return multiplier == 1 ? second : std::max(second, core::RoundToInt32(StepsTillBounce(_contexts, ball, 1)));
}

BallMachineRequestCleanUpSystem::BallMachineRequestCleanUpSystem(match::Contexts& contexts)
    : _orders(contexts.timeout.GetGroup(BallRequestMatcher::BallMachineRequestCleanUp)),
      _requests(contexts.timeout.GetGroup(
          BallRequestMatcher::AllOf(BallRequestMatcher::BallMachineRequest, BallRequestMatcher::FixedTimer))),
      _commands(PendingCommands(contexts)) {}

// Each order is used up and takes away one waiting request and one command, so two orders in a
// step skip two throws.
void BallMachineRequestCleanUpSystem::Execute() {
  for (TimeoutEntity& order : _orders) {
    order.Destroy();
    RemoveOldestBallMachineAction();
  }
}

void BallMachineRequestCleanUpSystem::RemoveOldestBallMachineAction() {
  // Removes just the first request that the group yields; with none waiting, the command below is
  // still removed.
  for (TimeoutEntity& request : _requests) {
    request.Destroy();
    break;
  }
  // The whole command goes, with all the repetitions it had left, so the next order id takes over.
  if (GameEntity* command = FirstCommand(_commands)) command->Destroy();
}

void RegisterBallMachineSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // Order matters here: cancelling comes before creating, so a stroke's new request isn't wiped;
  // the stroke reset comes before the launch; and expiring comes after it, when the command is no
  // longer in use. The ball machine group itself is listed last, behind the player and ball
  // simulation.
  static const match::FeatureOrder features[] = {
      {"PracticeSimulationSystems",
       "Practice Simulation Systems",
       {"InboundsUpdateSystem", "PlayerSimulationSystems", "BallSimulationSystems", "CleanServeSystem",
        "BallMachineSystems"}},
      {"BallMachineSystems",
       "Ball Machine Systems",
       {"BallMachineStrokeFailCancelSystem", "BallMachineRequestCreateSystem", "BallMachineAlignmentSystem",
        "BallMachinePlayerStrokeFailSystem", "BallMachineSystem", "BallMachineVisualTrailSystem",
        "BallMachineCommandExpiringSystem", "BallMachineStrokeFailRequestCreateSystem",
        "BallMachineRequestCleanUpSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterBallMachineSoundRequestSystem);
  AddSystem<BallMachineStrokeFailCancelSystem>(registry);
  AddSystem<BallMachineRequestCreateSystem>(registry);
  AddSystem<BallMachineAlignmentSystem>(registry);
  AddSystem<BallMachinePlayerStrokeFailSystem>(registry);
  AddSystem<BallMachineSystem>(registry);
  AddSystem<BallMachineCommandExpiringSystem>(registry);
  AddSystem<BallMachineStrokeFailRequestCreateSystem>(registry);
  AddSystem<BallMachineRequestCleanUpSystem>(registry);
}

}  // namespace modes
