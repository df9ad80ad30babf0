/*
 * Runs the client's side of a bullseye match as a state machine whose states are flags on a
 * GameStateEntity. A system picks up the entity by its flag, works over many ticks and then clears
 * the flag, usually setting the next one. GameStarting leads to MatchPrepare and RoundPrepare, and
 * RoundStarting to RoundRunning and RoundEnding. States that go through steps share one
 * BullseyeStateCounter, which has to be back at 0 when such a state begins. A disconnection clears
 * the round's flags, and a reconnection enters again at MatchPrepare.
 */
#include "modes/bullseye/bullseye_client_systems.h"

#include "match/bullseye/bullseye_round_systems.h"
#include "match/ecs/remove_present.h"
#include "match/model/bullseye_hit_result_type.h"
#include "match/model/bullseye_hit_target_type.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/bullseye_balls_left_component.h"
#include "match/model/components/bullseye_balls_left_hud_component.h"
#include "match/model/components/bullseye_camera_component.h"
#include "match/model/components/bullseye_client_component.h"
#include "match/model/components/bullseye_hit_result_component.h"
#include "match/model/components/bullseye_hud_view_component.h"
#include "match/model/components/bullseye_machine_ball.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_message_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_setup_view_component.h"
#include "match/model/components/bullseye_state_counter.h"
#include "match/model/components/bullseye_target_component.h"
#include "match/model/components/bullseye_target_position_component.h"
#include "match/model/components/bullseye_target_view_component.h"
#include "match/model/components/bullseye_turn_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/non_fixed_clock_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/sound_event_type.h"
#include "match/netcode/client/i_gameplay_client.h"
#include "match/netcode/input_message.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_hud.h"
#include "modes/bullseye/bullseye_match.h"
#include "modes/bullseye/bullseye_target.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/ball/ball_physics.h"

namespace modes {

using match::GameEntity;
using match::GameStateEntity;
using BullseyeMatcher = match::GameMatcher;
using BullseyeStateMatcher = match::GameStateMatcher;

namespace {

// Asks for all three components because Open reads each of them. InGame is left out, so that
// closed targets are found too.
ecs::Group<GameEntity> ShownTargets(match::Contexts& contexts) {
  return contexts.game.GetGroup(BullseyeMatcher::AllOf(BullseyeMatcher::BullseyeTarget,
                                                       BullseyeMatcher::BullseyeTargetPosition,
                                                       BullseyeMatcher::BullseyeTargetView));
}
// Matches stopped machines as well, since Start has to find the machine in order to switch it on.
ecs::Group<GameEntity> Machines(match::Contexts& contexts) {
  return contexts.game.GetGroup(
      BullseyeMatcher::AllOf(BullseyeMatcher::BallMachine, BullseyeMatcher::BullseyeMachineBall));
}
// Depends on InGame, so a ball leaves this group as soon as isInGame(false) is set on it.
ecs::Group<GameEntity> FlyingBalls(match::Contexts& contexts) {
  return contexts.game.GetGroup(
      BullseyeMatcher::AllOf(BullseyeMatcher::Ball, BullseyeMatcher::InGame, BullseyeMatcher::FlightState));
}
// ForgetBall removes two of these components, so a player drops out of the group once dealt with.
ecs::Group<GameEntity> AimingPlayers(match::Contexts& contexts) {
  return contexts.game.GetGroup(BullseyeMatcher::AllOf(
      BullseyeMatcher::Player, BullseyeMatcher::StrokeContact, BullseyeMatcher::RecoverMovement));
}

// Cuts the player's ties to a ball that is gone, so that no contact or recovery from it reaches
// the next shot. Start also calls this for players who have none of these components, hence
// RemoveIfPresent.
void ForgetBall(GameEntity& player) {
  ecs::RemoveIfPresent(player, {BullseyeMatcher::StrokeContact, BullseyeMatcher::RecoverMovement,
                                BullseyeMatcher::Receiver, BullseyeMatcher::Server});
  player.isMissedStroke(false);
}

// The ball may still be rolling after the previous shot.
void ResetForNextShot(GameEntity& ball) {
  ball.isInGame(false);
  ball.isPhysics(false);
  // A ball that hasn't been played yet may lack either component. The tests leave it without them
  // rather than adding empty ones.
  if (ball.hasBallPhysics()) ball.ballPhysics().Value->DisablePhysics();
  if (ball.hasWarpedParametricTime()) ball.ReplaceWarpedParametricTime(0, 0, 0, 0, 0);
}

// Takes the position and radii from the entity, so the turn's values must be written there first,
// as the intro does by calling TargetSetup just before.
void Open(GameEntity& target) {
  const match::BullseyeTargetComponent& rings = target.bullseyeTarget();
  target.bullseyeTargetView().View->Enable(target.bullseyeTargetPosition().Position, rings.RadiusA,
                                           rings.RadiusB, rings.RadiusC);
}

}  // namespace

// The connection

BullseyeClientDisconnectedSystem::BullseyeClientDisconnectedSystem(match::Contexts& contexts)
    : _states(contexts.gameState.GetGroup(BullseyeStateMatcher::BullseyeMatchSetup)),
      _starting(contexts.gameState.GetGroup(BullseyeStateMatcher::BullseyeStateGameStarting)),
      _disconnected(contexts.game.GetGroup(BullseyeMatcher::BullseyeClientDisconnected)),
      _pending(contexts.game.GetGroup(BullseyeMatcher::AnyOf(BullseyeMatcher::BullseyeHitResult,
                                                             BullseyeMatcher::BullseyeHitResultFeedback,
                                                             BullseyeMatcher::BullseyeStateSetupMessage))),
      _balls(FlyingBalls(contexts)),
      _targets(ShownTargets(contexts)),
      _players(AimingPlayers(contexts)),
      _machines(Machines(contexts)) {}

// While GameStarting lasts, a disconnection waits for that state to end. After that, Rest runs on
// every call until the client is back, so whatever Rest does must bear repeating.
void BullseyeClientDisconnectedSystem::Execute() {
  if (_disconnected.IsEmpty() || !_starting.IsEmpty()) return;
  Rest();
  for (GameEntity& client : _disconnected) {
    // The connection counts as restored only once this second flag appears. Both are then cleared
    // together, so that the next disconnection starts afresh.
    if (!client.isBullseyeClientReconnected()) continue;
    client.isBullseyeClientDisconnected(false);
    client.isBullseyeClientReconnected(false);
    // Sends the match through MatchPrepare again, which tells the server anew that this client is
    // ready. It follows Rest, so no flag of the broken round is left beside it.
    for (GameStateEntity& state : _states) state.isBullseyeStateMatchPrepare(true);
  }
}

// Stops the round wherever it stands. The flags for the intro, GameStarting and MatchPrepare are
// left alone, since Execute needs MatchPrepare to get back in.
void BullseyeClientDisconnectedSystem::Rest() {
  for (GameStateEntity& state : _states) {
    state.isBullseyeStateRoundPrepare(false);
    state.isBullseyeStateRoundStarting(false);
    state.isBullseyeStateRoundRunning(false);
    state.isBullseyeStateRoundEnding(false);
    state.isBullseyeStateGameEnding(false);
  }
  // Results and messages of the broken round must go, or RoundRunning would apply an old result to
  // a later ball.
  for (GameEntity& pending : _pending) pending.Destroy();
  for (GameEntity& ball : _balls) ball.isInGame(false);
  for (GameEntity& machine : _machines) machine.isInGame(false);
  for (GameEntity& target : _targets) {
    // Without this test, each repeated call during a disconnection would close the target again.
    if (!target.isInGame()) continue;
    target.isInGame(false);
    target.bullseyeTargetView().View->Disable(true);
  }
  for (GameEntity& player : _players) ForgetBall(player);
}

// Ends the run for good rather than until a reconnection. The system is made only to borrow Rest,
// and what Rest leaves is cleared afterwards.
void EndBullseyeRun(match::Contexts& contexts) {
  BullseyeClientDisconnectedSystem(contexts).Rest();
  for (const GameEntity& target : ShownTargets(contexts)) {
    // Covers targets that Rest skipped because they weren't in game, such as one that is still
    // closing. Rest doesn't touch the path either.
    target.bullseyeTargetView().View->Disable(false);
    target.bullseyeTargetView().View->HidePath();
  }
  for (GameStateEntity& state : contexts.gameState.GetGroup(BullseyeStateMatcher::BullseyeMatchSetup)) {
    // If GameStarting stayed set, its system would go on counting and set MatchPrepare, which
    // would start a round after the end.
    state.isBullseyeStateGameStarting(false);
    state.isBullseyeStateMatchPrepare(false);
  }
}

// Before the first turn

BullseyeClientGameIntroSystem::BullseyeClientGameIntroSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(BullseyeStateMatcher::AllOf(
          BullseyeStateMatcher::BullseyeMatchSetup, BullseyeStateMatcher::BullseyeStateGameIntro,
          BullseyeStateMatcher::BullseyeStateCounter))),
      _targets(ShownTargets(contexts)),
      _cameras(contexts.game.GetGroup(BullseyeMatcher::BullseyeCamera)),
      _setups(contexts.game.GetGroup(BullseyeMatcher::BullseyeSetupView)) {}

// Calls Act with the current step on each tick and moves on only when it returns true. Returning
// false therefore means waiting, and the same step is tried again next time. Nothing starts until
// the state, the target and a camera all exist.
void BullseyeClientGameIntroSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  GameEntity* target = _targets.GetSingleEntity();
  if (!state || !target || _cameras.IsEmpty()) return;
  int32_t& step = state->bullseyeStateCounter().Counter;
  if (Act(step, *state, *target)) ++step;
}

bool BullseyeClientGameIntroSystem::Act(int32_t step, GameStateEntity& state, GameEntity& target) const {
  constexpr float seconds = 2;  // from when the target begins to open until the camera moves on
  BullseyeGameplayCamera& camera = *_cameras.Single().bullseyeCamera().Camera;
  BullseyeTarget& view = *target.bullseyeTargetView().View;
  // The intro shows the first turn's target, so the setup must have at least one turn.
  const match::BullseyeSetupTurn& first = state.bullseyeMatchSetup().Setup->Turns().front();
  switch (step) {
    case 0: camera.PlayIntro(); return true;
    case 1: view.ShowPath(first.AnimationKeys); return true;
    case 2:
      if (view.IsShowingPath()) return false;
      // Writes the first turn's values into the target, so it has to come before Open, which reads
      // them.
      match::BullseyeRoundPrepareSystem::TargetSetup(first, target);
      Open(target);
      // The time for case 4 is counted from here, so it includes the opening animation that case 3
      // waits for.
      state.clock().Tick = 0;
      return true;
    case 3:
      if (view.IsAnimPlaying()) return false;
      target.isInGame(true);
      return true;
    // With a fixed step of 0.02 s this is 100 ticks. If the animation took 30 of them, the camera
    // waits for 70 more.
    case 4: return state.clock().Tick >= core::SecondsToTicks(seconds, _contexts.time.FixedStep);
    case 5: camera.PlayStarting(); return true;
    // Reached with step 6, and repeated until the camera has stopped. Clearing the intro's flag
    // takes the state out of _states, so the rest runs once although the counter stays at 6. No
    // next state is set here: the setup view is shown instead.
    default:
      if (camera.IsAnimating()) return false;
      view.Disable(false);
      view.HidePath();
      target.isInGame(false);
      camera.SetMainCamera();
      state.isBullseyeStateGameIntro(false);
      for (const GameEntity& setup : _setups) setup.bullseyeSetupView().View->ShowView();
      return false;
  }
}

BullseyeClientGameStartingSystem::BullseyeClientGameStartingSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(BullseyeStateMatcher::AllOf(
          BullseyeStateMatcher::BullseyeStateGameStarting, BullseyeStateMatcher::BullseyeStateCounter))),
      _huds(contexts.game.GetGroup(BullseyeMatcher::BullseyeHUDView)) {}

void BullseyeClientGameStartingSystem::Execute() {
  constexpr float introduction = 4, all = 6;  // seconds
  const auto ticks = [&](float seconds) { return core::SecondsToTicks(seconds, _contexts.time.FixedStep); };
  for (GameStateEntity& state : _states) {
    // Here the counter counts ticks, not steps. It rises by one on each call, so the tests for
    // equality below each hold exactly once.
    const int32_t step = state.bullseyeStateCounter().Counter++;
    for (const GameEntity& hud : _huds) {
      if (step == 0) hud.bullseyeHUDView().View->IntroStarted();
      // With a fixed step of 0.02 s, the HUD changes at tick 200 and the state ends at tick 300.
      if (step == ticks(introduction)) hud.bullseyeHUDView().View->GameplayStarted();
    }
    // Stands outside the loop over the HUDs, so the match goes on even if there is none.
    if (step < ticks(all)) continue;
    state.isBullseyeStateGameStarting(false);
    state.isBullseyeStateMatchPrepare(true);
  }
}

BullseyeClientMatchPrepareSystem::BullseyeClientMatchPrepareSystem(match::Contexts& contexts)
    : _states(contexts.gameState.GetGroup(BullseyeStateMatcher::BullseyeStateMatchPrepare)),
      _clients(contexts.game.GetGroup(BullseyeMatcher::BullseyeClient)) {}

// Waits as long as there is no client. Clearing the flag in the same pass means that the message
// is sent once for each time the state is entered, which includes every reconnection.
void BullseyeClientMatchPrepareSystem::Execute() {
  if (_clients.IsEmpty()) return;
  for (GameStateEntity& state : _states) {
    _clients.Single().bullseyeClient().Value->SendReadyForMatch();
    state.isBullseyeStateRoundPrepare(true);
    state.isBullseyeStateMatchPrepare(false);
  }
}

// Turns

BullseyeClientRoundStartingSystem::BullseyeClientRoundStartingSystem(match::Contexts& contexts)
    : _states(contexts.gameState.GetGroup(BullseyeStateMatcher::AllOf(
          BullseyeStateMatcher::BullseyeMatchSetup, BullseyeStateMatcher::BullseyeStateCounter,
          BullseyeStateMatcher::BullseyeStateRoundStarting))),
      _targets(ShownTargets(contexts)),
      _machines(Machines(contexts)),
      _huds(contexts.game.GetGroup(BullseyeMatcher::BullseyeHUDView)),
      _cameras(contexts.game.GetGroup(BullseyeMatcher::BullseyeCamera)),
      _players(contexts.game.GetGroup(BullseyeMatcher::AllOf(
          BullseyeMatcher::PracticePlayer, BullseyeMatcher::Player, BullseyeMatcher::Clock))),
      _balls(contexts.game.GetGroup(BullseyeMatcher::Ball)),
      _messages(contexts.game.GetGroup(BullseyeMatcher::BullseyeStateSetupMessage)) {}

// Goes through three steps: show the target's path, open the target, and start the turn once it is
// open. Each step returns early until what it waits for is over, and only a finished one reaches
// the increment at the end.
void BullseyeClientRoundStartingSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  GameEntity* target = _targets.GetSingleEntity();
  if (!state || !target) return;
  BullseyeTarget& view = *target->bullseyeTargetView().View;
  int32_t& step = state->bullseyeStateCounter().Counter;
  if (step == 0) {
    // True if there is no message at all or if its turn has already been announced. The HUD is
    // asked only after that, so the path can't appear before or during the announcement.
    const bool isAnnounced = !state->hasBullseyeMessage() || !state->bullseyeMessage().MessageTurn;
    if (!isAnnounced || _huds.Single().bullseyeHUDView().View->IsDisplayingMessage()) return;
    for (const GameEntity& camera : _cameras) {  // the last ball's slow-motion shot may still be playing
      if (camera.bullseyeCamera().Camera->IsAnimating()) return;
      camera.bullseyeCamera().Camera->SetMainCamera();
    }
    view.ShowPath(state->bullseyeMatchSetup().Setup->Turns().at(state->bullseyeTurn().Turn).AnimationKeys);
  } else if (step == 1) {
    // The target opens only when its path has been shown to the end.
    if (view.IsShowingPath()) return;
    Open(*target);
  } else {
    // Start clears the RoundStarting flag, so it runs once and the counter stays at 2.
    if (!view.IsAnimPlaying()) Start(*state, *target);
    return;
  }
  ++step;
}

void BullseyeClientRoundStartingSystem::Start(GameStateEntity& state, GameEntity& target) const {
  // The result of a shot carries a tick that HasLanded compares with this clock, so both must
  // count from the start of the turn. The player's clock is set back below for the same start.
  state.clock().Tick = 0;
  state.nonFixedClock().Time = 0;
  const size_t next = static_cast<size_t>(state.bullseyeTurn().Turn) + 1;
  GameEntity& machine = _machines.Single();
  // The machine gets the balls of this turn only. With 10 left and 6 reserved for later turns it
  // gets 4; if the turn is repeated after 2 were played, 8 are left and it gets 2. On the last
  // turn, BallCountFrom is asked about the index after the last.
  machine.bullseyeMachineBall().BallCount =
      state.bullseyeBallsLeft().BallsLeft - state.bullseyeMatchSetup().Setup->BallCountFrom(next);
  machine.isInGame(true);
  target.isInGame(true);
  // RoundRunning doesn't reset the ball that ends a turn, so that is done here.
  ResetForNextShot(_balls.Single());
  for (GameEntity& repeated : _messages) repeated.Destroy();  // the server may announce a turn twice

  GameEntity& player = _players.Single();
  player.clock().Tick = 0;
  ForgetBall(player);
  // ForgetBall leaves the stroke itself and the lock on movement. A player caught in the middle of
  // a stroke would otherwise begin the turn unable to move freely.
  ecs::RemoveIfPresent(player, {BullseyeMatcher::Stroking});
  player.isStroker(false);
  player.isLockedMovement(false);
  // The change of state comes last, when the machine, target, ball and player are all ready for
  // RoundRunning.
  state.isBullseyeStateRoundStarting(false);
  state.isBullseyeStateRoundRunning(true);
}

BullseyeClientRoundRunningSystem::BullseyeClientRoundRunningSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(BullseyeStateMatcher::AllOf(
          BullseyeStateMatcher::BullseyeMatchSetup, BullseyeStateMatcher::BullseyeStateRoundRunning,
          BullseyeStateMatcher::BullseyeScore, BullseyeStateMatcher::BullseyeBallsLeftHud))),
      _balls(FlyingBalls(contexts)),
      _targets(ShownTargets(contexts)),
      _machines(Machines(contexts)),
      _results(contexts.game.GetGroup(BullseyeMatcher::BullseyeHitResult)),
      _players(AimingPlayers(contexts)),
      _slowdowns(contexts.game.GetGroup(BullseyeMatcher::BullseyeSlowdownActive)),
      _disconnected(contexts.game.GetGroup(BullseyeMatcher::BullseyeClientDisconnected)) {}

// In slow motion the clock runs ahead of the ball.
bool BullseyeClientRoundRunningSystem::HasLanded(const GameStateEntity& state, const GameEntity& ball,
                                                 int32_t tick) const {
  // At normal speed, the ball is down when the turn's clock reaches the tick of the result.
  if (_slowdowns.IsEmpty()) return state.clock().Tick >= tick;
  // Compares the ball's own time with that of its first bounce, so the result still appears when
  // the ball is seen to land.
  return ball.ball().ParametricTime >= ball.flightState().Trajectory().TimeTillNthBounce(1);
}

// Holds each result back until its ball has landed, then applies it. After the turn's last ball it
// closes the target, and later calls wait in the first branch until RoundEnding can begin.
void BullseyeClientRoundRunningSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  GameEntity *ball = _balls.GetSingleEntity(), *target = _targets.GetSingleEntity();
  if (!state || !target) return;
  if (!target->isInGame()) {  // waits until the target has closed
    // Waits for the slow motion as well as the animation, so the round doesn't end during the last
    // ball's shot.
    if (!_slowdowns.IsEmpty() || target->bullseyeTargetView().View->IsAnimPlaying()) return;
    state->isBullseyeStateRoundRunning(false);
    state->isBullseyeStateRoundEnding(true);
    return;
  }
  // A result without a flying ball stays where it is and is looked at again on the next call.
  if (!ball || _results.IsEmpty()) return;
  GameEntity& entity = *_results.begin();
  // A copy, because the entity is destroyed before the last use of the result.
  const match::BullseyeHitResultComponent result = entity.bullseyeHitResult();
  if (!HasLanded(*state, *ball, result.Tick)) return;
  entity.Destroy();
  ball->isInGame(false);
  // Hits and misses both use up a ball, but only hits score. This count is the HUD's own and falls
  // when the ball lands; Start works with BullseyeBallsLeft instead.
  --state->bullseyeBallsLeftHud().BallsLeft;
  if (result.ResType == match::BullseyeHitResultType::Hit) state->bullseyeScore().Score += result.Score;
  for (GameEntity& player : _players) ForgetBall(player);

  if (result.ResType == match::BullseyeHitResultType::Hit)
    presentation::CreateSoundRequest(_contexts.game, match::SoundEventType::BullsEyeScore)
        .AddSingleIntParameter(static_cast<int32_t>(result.TargetType));
  // While the machine is in game and the client connected, another ball will come, so only the
  // ball is reset and the target stays open. Otherwise this was the turn's last ball and the
  // target closes.
  if (_disconnected.IsEmpty() && _machines.Single().isInGame()) return ResetForNextShot(*ball);
  // From the next call on, this sends Execute into its first branch, which waits for the closing
  // to finish.
  target->isInGame(false);
  target->bullseyeTargetView().View->Disable(true);
  target->bullseyeTargetView().View->HidePath();
}

// Inputs, and the ball machine after a disconnection

BullseyeClientInputSystem::BullseyeClientInputSystem(match::Contexts& contexts)
    : _clients(contexts.game.GetGroup(BullseyeMatcher::AllOf(BullseyeMatcher::BullseyeClient,
                                                             BullseyeMatcher::BullseyeClientAcceptingInput))),
      _strokes(contexts.input.GetGroup(
          match::InputMatcher::AnyOf(match::InputMatcher::StrokeInput, match::InputMatcher::NoStrokeInput))),
      _moves(contexts.input.GetGroup(match::InputMatcher::MoveInput)) {}

// Sends the strokes to the server in one message for all that are present. Moves are destroyed
// before the early return, so they never pile up, even while no client accepts input.
void BullseyeClientInputSystem::Execute() {
  for (match::InputEntity& move : _moves) move.Destroy();
  if (_strokes.IsEmpty() || _clients.IsEmpty()) return;
  match::InputMessage message;
  for (const match::InputEntity& input : _strokes) {
    // The group matches either kind of input, so an entity without NoStrokeInput must have
    // StrokeInput.
    if (input.hasNoStrokeInput())
      message.Inputs.emplace_back(
          match::RallyIdentifiedInputMessage<match::NoStrokeInputComponent>(0, input.noStrokeInput()));
    else
      message.Inputs.emplace_back(
          match::RallyIdentifiedInputMessage<match::StrokeInputComponent>(0, input.strokeInput()));
  }
  for (const GameEntity& client : _clients) client.bullseyeClient().Value->SendInputs(message);
}

BullseyeMachineDisconnectedSystem::BullseyeMachineDisconnectedSystem(match::Contexts& contexts)
    : _disconnected(contexts.game.GetGroup(BullseyeMatcher::BullseyeClientDisconnected)),
      _machines(Machines(contexts)),
      _idleBalls(contexts.game.GetGroup(BullseyeMatcher::Ball.NoneOf(BullseyeMatcher::InGame))) {}

// Keeps the machine from serving while the server can't judge the shots. It waits until a ball is
// out of play, so a shot in the air isn't cut off by this system.
void BullseyeMachineDisconnectedSystem::Execute() {
  if (_disconnected.IsEmpty() || _idleBalls.IsEmpty()) return;
  for (GameEntity& machine : _machines) {
    // Nothing has to be restored later, because Start works out the count anew when the next turn
    // begins.
    machine.bullseyeMachineBall().BallCount = 0;
    machine.isInGame(false);
  }
}

void RegisterBullseyeClientSystems(match::SystemRegistry& registry) {
  match::AddSystems<BullseyeClientDisconnectedSystem, BullseyeClientGameIntroSystem,
                    BullseyeClientGameStartingSystem, BullseyeClientMatchPrepareSystem,
                    BullseyeClientRoundStartingSystem, BullseyeClientRoundRunningSystem,
                    BullseyeClientInputSystem, BullseyeMachineDisconnectedSystem>(registry);
}

}  // namespace modes
