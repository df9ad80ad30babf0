/*
 * Lets a running match return to a saved starting point as often as needed. StateOverrider copies
 * the play's entities into contexts of its own when it is constructed. ClearState deletes the live
 * ones and builds new ones from that copy, and ForceBroadcast requests a full resend to
 * spectators. ClearState makes no such request itself, so spectators depend on the second call.
 */
#include "match/assembly/factory/sandbox_match.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/spectator_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/netcode/replay/replay.h"
#include "match/simulation/config/rules.h"

namespace match {

namespace {

// The entities that make up a point of play.
auto StatesOf(Contexts& contexts) { return contexts.gameState.GetGroup(GameStateMatcher::GameState); }
// An entity belongs here if it has any one of the three components. Others, such as a spectator
// with none of them, are neither copied nor destroyed.
auto ActorsOf(Contexts& contexts) {
  return contexts.game.GetGroup(
      GameMatcher::AnyOf(GameMatcher::Ball, GameMatcher::Player, GameMatcher::Boosters));
}

// Only adds entities to `to` and removes nothing, so a target that is in use has to be emptied
// first. The areas of players aren't included, as they don't carry the game state flag.
void CopyState(Contexts& from, Contexts& to) {
  for (const GameStateEntity& state : StatesOf(from)) {
    GameStateEntity& copy = to.gameState.CreateEntity();
    copy.CopyComponents(state);
    copy.ReplaceRules(state.rules().Rules->Copy());  // the rules remember who has served
  }
  for (const GameEntity& actor : ActorsOf(from)) to.game.CreateEntity().CopyComponents(actor);
  for (const TimeoutEntity& health : from.timeout.GetGroup(TimeoutMatcher::TimeoutsHealth))
    to.timeout.CreateEntity().CopyComponents(health);
}

}  // namespace

ServerMatch::Settings SandboxMatchSettings(MatchData match, std::shared_ptr<Replay> script,
                                           TerrainType terrain) {
  ServerMatch::Settings settings{
      .Match = std::move(match), .Terrain = terrain, .Kind = ServerMatchKind::Sandbox};
  // The script is shared, not copied. StateOverrider empties the inputs of the script it is given,
  // so it needs this same object to affect the match.
  settings.Services.Provide(std::move(script));
  return settings;
}

StateOverrider::StateOverrider(RudaraContexts& match, std::shared_ptr<Replay> script)
    : _match(match), _script(std::move(script)) {
  // The snapshot is taken here and not renewed, so the match must already hold its starting
  // entities.
  CopyState(_match, _saved);
}

// References to the old state, players or balls are invalid after this call, because the entities
// are destroyed and created anew.
void StateOverrider::ClearState() {
  _match.game.globalClockEntity()->clock().Tick = 0;
  for (GameStateEntity& state : StatesOf(_match)) state.Destroy();
  for (GameEntity& actor : ActorsOf(_match)) actor.Destroy();
  // All timeouts go, but CopyState saved only those of health, so other pending ones don't come
  // back.
  for (TimeoutEntity& timeout : _match.timeout.GetEntities()) timeout.Destroy();
  _script->Inputs.clear();
  // Copying out of `_saved` leaves it intact, with rules of its own, so the next reset starts from
  // the same point.
  CopyState(_saved, _match);
}

void StateOverrider::ForceBroadcast() {
  GameContext& game = _match.game;
  for (const GameEntity& watching : game.GetGroup(GameMatcher::Spectator)) {
    // Each call creates a separate request for the current spectator. With 2 players, 1 ball and 2
    // booster holders, one spectator gets 1 + 2 + 1 + 2 = 6 requests; with no spectators, nothing
    // is created.
    const auto send = [&]() -> RemoteStateEntity& {
      RemoteStateEntity& request = _match.remoteState.CreateEntity();
      request.AddResyncRecipient(watching.spectator().Id);
      return request;
    };
    send().isResyncGameState(true);
    for (const GameEntity& player : game.GetGroup(GameMatcher::Player))
      send().AddResyncPlayer(player.player().Id);
    for (const GameEntity& ball : game.GetGroup(GameMatcher::Ball)) send().AddResyncBall(ball.ball().Id);
    for (const GameEntity& holder : game.GetGroup(GameMatcher::Boosters))
      send().AddResyncBoosters(holder.boosters().GetPlayerBoosterIDs(), holder.boosters().OwnerId);
  }
}

}  // namespace match
