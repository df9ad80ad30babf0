/*
 * Moves a bullseye game through its turns by switching phase flags on the game state. The prepare
 * system waits for a setup message, copies its turn, score and balls left into the state, lays out
 * the target and opens the turn. The ending system advances the turn and either asks for another
 * preparation or enters the game-ending phase. The game-ending system then waits for the end
 * message, which carries the final score. Each step clears its own flag as it sets the next, so a
 * message that is late only holds the game in its current phase.
 */
#include "match/bullseye/bullseye_round_systems.h"

#include "match/bullseye/bullseye_result.h"
#include "match/bullseye/minigame_server.h"
#include "match/model/components/bullseye_balls_left_component.h"
#include "match/model/components/bullseye_balls_left_hud_component.h"
#include "match/model/components/bullseye_end_match_message_component.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_message_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_state_counter.h"
#include "match/model/components/bullseye_state_setup_message.h"
#include "match/model/components/bullseye_turn_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using core::Vector2;
using G = GameMatcher;
using S = GameStateMatcher;

BullseyeRoundPrepareSystem::BullseyeRoundPrepareSystem(Contexts& contexts)
    : _states(contexts.gameState.GetGroup(S::AllOf(S::BullseyeMatchSetup, S::BullseyeScore, S::BullseyeTurn,
                                                   S::BullseyeBallsLeft, S::BullseyeStateRoundPrepare))),
      _targets(contexts.game.GetGroup(G::BullseyeTarget)),
      _messages(contexts.game.GetGroup(G::BullseyeStateSetupMessage)),
      _ends(contexts.game.GetGroup(G::BullseyeEndMatchMessage)) {}

void BullseyeRoundPrepareSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  // The end message is left in place, because BullseyeGameEndingSystem needs it to finish the
  // game.
  if (state && !_ends.IsEmpty()) {  // the player rejoined while the last ball landed: no turn is left
    state->isBullseyeStateRoundPrepare(false);
    state->isBullseyeStateGameEnding(true);
    return;
  }
  GameEntity *target = _targets.GetSingleEntity(), *message = _messages.GetSingleEntity();
  // The phase flag stays set, so this is tried again on the next run until the message and the
  // target are there.
  if (!state || !target || !message) return;
  // Copied by value, since the message's entity is destroyed before the values are used.
  const BullseyeStateSetupMessage round = message->bullseyeStateSetupMessage();
  message->Destroy();
  state->bullseyeTurn().Turn = round.Turn;
  state->bullseyeScore().Score = round.Score;
  state->bullseyeBallsLeft().BallsLeft = round.BallsLeft;
  if (state->hasBullseyeBallsLeftHud()) state->bullseyeBallsLeftHud().BallsLeft = round.BallsLeft;
  // Turns count from 0 in the state and from 1 in the message: turn 0 is shown as 1.
  if (state->hasBullseyeMessage() && round.BallsLeft > 0)
    state->bullseyeMessage().MessageTurn = round.Turn + 1;
  if (state->hasBullseyeStateCounter()) state->bullseyeStateCounter().Counter = 0;

  state->isBullseyeStateRoundPrepare(false);
  // With no balls left there is nothing to play, so the starting and running phases are skipped.
  // The turn check also keeps the at() below within range.
  if (round.BallsLeft < 1 || round.Turn >= std::ssize(state->bullseyeMatchSetup().Setup->Turns())) {
    state->isBullseyeStateRoundEnding(true);
  } else {
    TargetSetup(state->bullseyeMatchSetup().Setup->Turns().at(round.Turn), *target);
    state->isBullseyeStateRoundStarting(true);
  }
}

// The target moves at constant speed from key to key, and from the last one back to the first.
void BullseyeRoundPrepareSystem::TargetSetup(const BullseyeSetupTurn& turn, GameEntity& target) {
  const std::vector<Vector2>& keys = turn.AnimationKeys;
  std::vector<Vector2> ways;
  float length = 0;
  // The modulo closes the loop: three keys give the ways 0 to 1, 1 to 2 and 2 to 0. A single key
  // gives one way of zero length.
  for (size_t i = 0; i < keys.size(); ++i) {
    ways.push_back(keys[(i + 1) % keys.size()] - keys[i]);
    length += ways.back().Magnitude();
  }
  std::vector<float> starts, ends;
  float gone = 0;
  // Each way gets a share of AnimationTime in proportion to its length. Keys (0, 0) and (3, 0)
  // with a time of 6 give two ways of length 3, lasting from 0 to 3 and from 3 to 6. A way starts
  // at exactly the value where the one before ended, so there is no gap between them. If all keys
  // coincide the length is 0, and the check avoids dividing by it.
  for (const Vector2 way : ways) {
    starts.push_back(length > 0 ? turn.AnimationTime / length * gone : 0);
    gone += way.Magnitude();
    ends.push_back(length > 0 ? turn.AnimationTime / length * gone : 0);
  }
  target.ReplaceBullseyeTargetAnim(turn.AnimationTime, 0, 0, keys, ways, starts, ends);
  // A turn needs at least one key; front() on an empty list is undefined.
  target.ReplaceBullseyeTargetPosition(keys.front());
  // The radii are cumulative, as the ring test in BullseyeBallHitResultSystem expects. A
  // TargetRadius of 2 with percentages 0.2 and 0.3 gives 0.4, 1 and 2.
  target.ReplaceBullseyeTarget(turn.TargetPercentA * turn.TargetRadius,
                               (turn.TargetPercentA + turn.TargetPercentB) * turn.TargetRadius,
                               turn.TargetRadius);
}

BullseyeRoundEndingSystem::BullseyeRoundEndingSystem(Contexts& contexts,
                                                     std::shared_ptr<IMinigameServer> server)
    : _contexts(contexts),
      _server(std::move(server)),
      _states(contexts.gameState.GetGroup(
          S::AllOf(S::BullseyeMatchSetup, S::BullseyeTurn, S::BullseyeScore, S::BullseyeStateRoundEnding))) {}

void BullseyeRoundEndingSystem::Execute() {
  for (GameStateEntity& state : _states) {
    state.isBullseyeStateRoundEnding(false);
    // The turn is advanced before the comparison. With three turns, ending turn 2 makes it 3, and
    // the game ends.
    if (++state.bullseyeTurn().Turn < std::ssize(state.bullseyeMatchSetup().Setup->Turns())) {
      state.isBullseyeStateRoundPrepare(true);
      continue;
    }
    state.isBullseyeStateGameEnding(true);
    if (!_server) continue;
    const int32_t score = state.bullseyeScore().Score;
    // The server leaves itself the same kind of message that clients wait for, so
    // BullseyeGameEndingSystem runs on both sides. A reward of -1 stands for no prize.
    _contexts.game.CreateEntity().AddBullseyeEndMatchMessage(score, -1, "");
    _server->SendGameEnd(score, false);
  }
}

BullseyeGameEndingSystem::BullseyeGameEndingSystem(Contexts& contexts,
                                                   std::shared_ptr<IBullseyeResult> result)
    : _result(std::move(result)),
      _states(contexts.gameState.GetGroup(S::AllOf(S::BullseyeScore, S::BullseyeStateGameEnding))),
      _messages(contexts.game.GetGroup(G::BullseyeEndMatchMessage)) {}

void BullseyeGameEndingSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  GameEntity* message = _messages.GetSingleEntity();
  // Phase and message may come in either order; nothing happens until both are there.
  if (!state || !message) return;
  const BullseyeEndMatchMessageComponent end = message->bullseyeEndMatchMessage();
  message->Destroy();
  // The message's score replaces the one kept locally.
  state->bullseyeScore().Score = end.Score;
  state->isBullseyeStateGameEnding(false);
  // A view that is already open is left alone.
  if (_result && !_result->Open()) _result->ShowView(end.Score, end.Reward);
}

void RegisterBullseyeRoundSystems(SystemRegistry& registry) {
  AddSystem<BullseyeRoundPrepareSystem>(registry);
  // The lookup uses Find because either service may be null: both systems check for that before
  // using it.
  AddSystem<BullseyeRoundEndingSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeRoundEndingSystem>(build.Contexts,
                                                       build.Services.Find<IMinigameServer>());
  });
  AddSystem<BullseyeGameEndingSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BullseyeGameEndingSystem>(build.Contexts, build.Services.Find<IBullseyeResult>());
  });
}

}  // namespace match
