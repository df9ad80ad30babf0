/*
 * Runs a bullseye game on the server, where the player's messages drive the course of play. The
 * server's events become message entities, which the systems consume when the game is ready for
 * them. A ready message starts the preparation of a turn, and its state goes both to the player
 * and to the shared prepare system. The starting system then loads the machine and resets clocks
 * and player, input messages become strokes, and the running system adds each result to the score
 * once its tick is reached. Apart from the timeout, these systems communicate only through
 * entities and the phase flags on the game state.
 */
#include "engine/core/log.h"
#include "match/bullseye/bullseye_ids.h"
#include "match/bullseye/minigame_server.h"
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/bullseye_hit_result_type.h"
#include "match/model/components/bullseye_balls_left_component.h"
#include "match/model/components/bullseye_hit_result_component.h"
#include "match/model/components/bullseye_input_message_component.h"
#include "match/model/components/bullseye_machine_ball.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_turn_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/non_fixed_clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/netcode/input_message.h"
#include "match/netcode/server/received_input_check.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/systems/add_system.h"

// The server's side of a bullseye game.
namespace match {

namespace {

using G = GameMatcher;
using S = GameStateMatcher;

constexpr uint32_t kMaxMessages = 16;  // waiting at a time; an honest client sends one per ball

void AddMessage(GameContext& game, const InputMessage& message) {
  // At the limit the new message is dropped and the waiting ones are kept.
  if (game.GetGroup(G::BullseyeInputMessage).Count() >= kMaxMessages) return;
  // The entity outlives the callback that received the message by reference, so it holds a copy of
  // its own.
  game.CreateEntity().AddBullseyeInputMessage(std::make_shared<InputMessage>(message));
}

// Reports the score reached so far. It expects exactly one game state with a score.
void GiveUp(Contexts& contexts, IMinigameServer& server) {
  GameStateEntity& state = contexts.gameState.GetGroup(S::BullseyeScore).Single();
  server.SendGameEnd(state.bullseyeScore().Score, false);
  // The systems that carry a turn forward each require one of these flags, so clearing them all
  // stops the game where it is.
  state.isBullseyeStateRoundPrepare(false);
  state.isBullseyeStateRoundStarting(false);
  state.isBullseyeStateRoundRunning(false);
  state.isBullseyeStateRoundEnding(false);
  state.isBullseyeStateGameEnding(false);
}

// Receives what the player does, and ends the game if they stay away.
class BullseyeServerStateSystem : public ecs::IExecuteSystem {
 public:
  // The handlers hold a plain pointer to the server. A shared pointer stored in the server's own
  // events would make the server keep itself alive. The contexts are captured by reference and
  // must outlive the handlers.
  BullseyeServerStateSystem(Contexts& contexts, const std::shared_ptr<IMinigameServer>& server)
      : _onJoin(server->OnJoinMatch.Add([server = server.get()] { server->SendJoined(); })),
        _onReady(server->OnReadyForMatch.Add(
            [&contexts] { contexts.game.CreateEntity().isBullseyeReadyMessage(true); })),
        _onInput(server->OnInput.Add(
            [&contexts](const InputMessage& message) { AddMessage(contexts.game, message); })),
        _onTimeout(server->OnDisconnectionTimeout.Add(
            [&contexts, server = server.get()] { GiveUp(contexts, *server); })) {}
  // There is nothing to do per tick: the handlers connected in the constructor do the work.
  void Execute() override {}

 private:
  const core::Connection _onJoin, _onReady, _onInput, _onTimeout;
};

// Prepares a turn when the player is ready. After a reconnection the turn begins again, with the balls that
// are left.
class BullseyeServerReadyMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerReadyMessageSystem(Contexts& contexts)
      : _states(contexts.gameState.GetGroup(S::BullseyeMatchSetup)),
        _messages(contexts.game.GetGroup(G::BullseyeReadyMessage)),
        _results(contexts.game.GetGroup(G::BullseyeHitResult)) {}

  void Execute() override {
    // The ready message isn't lost while a result is waiting. It stays in the group and is looked
    // at again on the next run.
    if (_messages.IsEmpty() || !_results.IsEmpty()) return;  // the last ball must be counted first
    // All waiting messages are used up together, so a player who reports ready twice gets one
    // preparation.
    for (GameEntity& message : _messages) message.Destroy();
    for (GameStateEntity& state : _states) {
      // A reconnection can come in any phase of a turn, so the other flags of the turn are cleared
      // along with setting this one. Two phases at once would let their systems work against each
      // other.
      state.isBullseyeStateRoundPrepare(true);
      state.isBullseyeStateRoundStarting(false);
      state.isBullseyeStateRoundRunning(false);
      state.isBullseyeStateRoundEnding(false);
    }
  }

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _messages, _results;
};

// Turns one message at a time into the player's strokes. The match's clock follows the player's.
class BullseyeServerInputSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerInputSystem(Contexts& contexts)
      : _contexts(contexts),
        _states(contexts.gameState.GetGroup(S::AllOf(S::BullseyeMatchSetup, S::Clock))),
        _messages(contexts.game.GetGroup(G::BullseyeInputMessage)),
        _strokes(contexts.input.GetGroup(
            InputMatcher::AnyOf(InputMatcher::StrokeInput, InputMatcher::NoStrokeInput))) {}

  void Execute() override {
    // A message waits until the strokes from the one before are gone from the input context.
    if (_messages.IsEmpty() || !_strokes.IsEmpty()) return;
    // It also waits while the player is still marked as the stroker.
    if (_contexts.game.GetEntitiesWithPlayer(kBullseyePlayer).Single().isStroker()) return;
    GameEntity& entity = *_messages.begin();
    // Shares ownership of the message, because destroying the entity on the next line gives up the
    // entity's own hold on it.
    const auto message = entity.bullseyeInputMessage().Message;
    entity.Destroy();
    for (const InputPayload& payload : message->Inputs) {
      // The clock is read anew for each payload, because an accepted stroke moves it. A second
      // payload in the same message is thus checked against the tick of the first.
      const char* fault = FindFault(payload, _contexts, _states.Single().clock().Tick);
      if (fault) {
        // Only this payload is refused; the rest of the message is still handled. A payload that
        // passes the check but is neither a stroke nor a missed one is ignored.
        logging::Warning("Refuse input of type {inputType}: it is {fault}", {TypeOf(payload), fault});
      } else if (const auto* stroke =
                     std::get_if<RallyIdentifiedInputMessage<StrokeInputComponent>>(&payload)) {
        Apply(stroke->Input);
      } else if (const auto* missed =
                     std::get_if<RallyIdentifiedInputMessage<NoStrokeInputComponent>>(&payload)) {
        Apply(missed->Input);
      }
    }
  }

 private:
  void Apply(const StrokeInputComponent& stroke) {
    // Input under another owner's id is ignored, since the only player here is kBullseyePlayer.
    if (stroke.OwnerId != kBullseyePlayer) return;
    _contexts.input.CreateEntity().AddStrokeInput(stroke.SimulationTick, stroke.OwnerId, stroke);
    // Both the player's and the match's clock jump to the tick of the stroke. The hit system
    // computes the landing time from the match's clock, and with it where the moving target will
    // be, so the result matches what the player aimed at.
    _contexts.game.GetEntitiesWithPlayer(kBullseyePlayer).Single().clock().Tick = stroke.SimulationTick;
    _states.Single().clock().Tick = stroke.SimulationTick;
  }

  void Apply(const NoStrokeInputComponent& noStroke) {
    if (noStroke.OwnerId != kBullseyePlayer) return;
    // Unlike a stroke this leaves the clocks alone: BullseyeNoStrokeHitResultSystem counts its
    // delay from the match's current tick.
    _contexts.input.CreateEntity().AddNoStrokeInput(noStroke.SimulationTick, noStroke.OwnerId);
  }

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _messages;
  const ecs::Group<InputEntity> _strokes;
};

// Sends the player the state of the game before each turn.
class BullseyeServerRoundPrepareSystem : public ecs::IExecuteSystem {
 public:
  BullseyeServerRoundPrepareSystem(Contexts& contexts, std::shared_ptr<IMinigameServer> server)
      : _contexts(contexts),
        _server(std::move(server)),
        _states(contexts.gameState.GetGroup(S::AllOf(S::BullseyeMatchSetup, S::BullseyeScore, S::BullseyeTurn,
                                                     S::BullseyeBallsLeft, S::BullseyeStateRoundPrepare))),
        _results(contexts.game.GetGroup(G::BullseyeHitResult)) {}

  void Execute() override {
    for (GameStateEntity& state : _states) {
      // Such a result is added without waiting for its tick, because the clock starts at 0 again
      // with the turn. Misses and missed strokes carry a score of 0, so the result type needs no
      // check.
      for (GameEntity& result : _results) {  // from a ball struck just before the player rejoined
        state.bullseyeScore().Score += result.bullseyeHitResult().Score;
        result.Destroy();
      }
      // Read after the loop above, so that the score includes the results just added.
      const int32_t turn = state.bullseyeTurn().Turn, score = state.bullseyeScore().Score,
                    ballsLeft = state.bullseyeBallsLeft().BallsLeft;
      // The same three values go to BullseyeRoundPrepareSystem here and to the player. That system
      // clears the prepare flag once it has taken the message, which ends the sending for this
      // turn.
      _contexts.game.CreateEntity().AddBullseyeStateSetupMessage(turn, score, ballsLeft);
      _server->SendStateChangeGameState(turn, score, ballsLeft);
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<IMinigameServer> _server;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _results;
};

// Loads the machine and clears what the last ball left behind.
class BullseyeServerRoundStartingSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerRoundStartingSystem(Contexts& contexts)
      : _states(
            contexts.gameState.GetGroup(S::AllOf(S::BullseyeMatchSetup, S::BullseyeTurn, S::BullseyeBallsLeft,
                                                 S::BullseyeStateRoundStarting, S::Clock))),
        _targets(contexts.game.GetGroup(G::BullseyeTarget)),
        _machines(contexts.game.GetGroup(G::AllOf(G::BallMachine, G::BullseyeMachineBall))),
        _players(contexts.game.GetGroup(G::AllOf(G::PracticePlayer, G::Player, G::Clock))),
        _balls(contexts.game.GetGroup(G::Ball)) {}

  void Execute() override {
    GameStateEntity* state = _states.GetSingleEntity();
    if (!state) return;
    // The target's position is computed from this clock, so setting it to 0 also puts the target
    // back at the start of its animation.
    state->clock().Tick = 0;
    state->nonFixedClock().Time = 0;
    const BullseyeMatchSetup& setup = *state->bullseyeMatchSetup().Setup;
    const int32_t turn = state->bullseyeTurn().Turn;
    // BallsLeft covers the whole game, so the balls of the later turns are taken off. With 5 left,
    // 3 of them for later turns, the machine gets 2.
    GameEntity& machine = _machines.Single();
    // A turn that begins again has only the balls that are left.
    machine.bullseyeMachineBall().BallCount =
        state->bullseyeBallsLeft().BallsLeft - setup.BallCountFrom(static_cast<size_t>(turn) + 1);
    // A machine in game and a ball out of game are what BullseyeMachineShotSystem needs for the
    // first shot.
    machine.isInGame(true);
    _targets.Single().isInGame(true);
    _balls.Single().isInGame(false);

    GameEntity& player = _players.Single();
    player.clock().Tick = 0;
    // The turn may have been cut off in the middle of a stroke, so any of these components may or
    // may not be there.
    ecs::RemoveIfPresent(player, {G::StrokeContact, G::RecoverMovement, G::Stroking, G::Receiver, G::Server});
    player.isMissedStroke(false);
    player.isStroker(false);
    player.isLockedMovement(false);  // the player may have left while about to receive a ball
    state->isBullseyeStateRoundStarting(false);
    // From here on a missed stroke can be counted: BullseyeNoStrokeHitResultSystem works only in
    // the running phase.
    state->isBullseyeStateRoundRunning(true);
  }

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _targets, _machines, _players, _balls;
};

// Counts a ball once it has landed, and makes way for the next.
class BullseyeServerRoundRunningSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeServerRoundRunningSystem(Contexts& contexts)
      : _states(contexts.gameState.GetGroup(
            S::AllOf(S::BullseyeMatchSetup, S::BullseyeScore, S::BullseyeStateRoundRunning, S::Clock))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::InGame, G::FlightState))),
        _targets(contexts.game.GetGroup(G::AllOf(G::BullseyeTarget, G::InGame))),
        _machines(contexts.game.GetGroup(G::AllOf(G::BallMachine, G::BullseyeMachineBall))),
        _results(contexts.game.GetGroup(G::BullseyeHitResult)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::StrokeContact, G::RecoverMovement))) {}

  void Execute() override {
    GameStateEntity* state = _states.GetSingleEntity();
    GameEntity *ball = _balls.GetSingleEntity(), *target = _targets.GetSingleEntity();
    if (!state || !ball || !target || _results.IsEmpty()) return;
    GameEntity& entity = *_results.begin();
    const BullseyeHitResultComponent result = entity.bullseyeHitResult();
    // The result was written ahead of the landing and is held until its tick. A result for tick
    // 371 is left alone at tick 370 and counted at 371.
    if (state->clock().Tick < result.Tick) return;
    entity.Destroy();
    // Makes the ball idle again, so the machine can shoot it if it has shots left.
    ball->isInGame(false);
    // Only a hit scores. A miss or a ball let pass goes through the same steps but adds nothing.
    if (result.ResType == BullseyeHitResultType::Hit) state->bullseyeScore().Score += result.Score;
    for (GameEntity& player : _players) {
      ecs::RemoveIfPresent(player, {G::StrokeContact, G::RecoverMovement, G::Receiver, G::Server});
      player.isMissedStroke(false);
    }
    // The machine leaves the game as it shoots its last ball. If it is still in, more balls
    // follow; if it is out, the ball just counted was the turn's last.
    if (_machines.Single().isInGame()) return;
    target->isInGame(false);
    state->isBullseyeStateRoundRunning(false);
    state->isBullseyeStateRoundEnding(true);
  }

 private:
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _balls, _targets, _machines, _results, _players;
};

}  // namespace

void RegisterBullseyeServerSystems(SystemRegistry& registry) {
  AddSystems<BullseyeServerReadyMessageSystem, BullseyeServerInputSystem, BullseyeServerRoundStartingSystem,
             BullseyeServerRoundRunningSystem>(registry);
  // The server must exist here: the constructor connects to its events without a null check, and
  // BullseyeServerRoundPrepareSystem sends through it in the same way.
  AddSystem<BullseyeServerStateSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeServerStateSystem>(build.Contexts, build.Services.Get<IMinigameServer>());
  });
  AddSystem<BullseyeServerRoundPrepareSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeServerRoundPrepareSystem>(build.Contexts,
                                                              build.Services.Get<IMinigameServer>());
  });
}

}  // namespace match
