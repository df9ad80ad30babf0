/*
 * Keeps two rectangles per player up to date: where the player's strokes must land and where the
 * player may walk. The areas are entities in the game state context, found by player id, and their
 * values come from Rules. The match version chooses by score, team and who has Server; the
 * practice version needs neither score nor Team. Both write the rectangles anew in each run, so a
 * change of server or score needs no event.
 */
#include "match/rules/flow/inbounds_update_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// The area belongs to the player who strikes, so just the server gets the serve area. The receiver
// already has the rally area while the serve is on.
const core::Rect& InboundsArea(const GameStateEntity& state, const GameEntity& player) {
  const Rules& rules = *state.rules().Rules;
  const auto& score = state.score();
  const Team team = player.team().Team;
  return player.hasServer() ? rules.GetServeInboundsRect(score.ScoreTeamA, score.ScoreTeamB, team)
                            : rules.GetRallyInboundsRect(team);
}

// The order of the checks matters: server first, then receiver, then rally. If a player of team A
// has Server, that player gets the server's area and players of team B get the receiver's. A
// teammate of the server without Server falls through to the rally area, as does everyone once
// nobody has Server.
const core::Rect& WalkableArea(GameContext& game, const GameStateEntity& state, const GameEntity& player) {
  const Rules& rules = *state.rules().Rules;
  const auto& score = state.score();
  const Team team = player.team().Team;
  if (player.hasServer()) return rules.GetServerWalkableArea(score.ScoreTeamA, score.ScoreTeamB, team);
  if (TeamIsServing(game, player.team().GetOpponentTeam()))
    return rules.GetServiceReceiverWalkableArea(score.ScoreTeamA, score.ScoreTeamB, team);
  return rules.GetRallyWalkableArea(team);
}

}  // namespace

// False for a team without players.
bool TeamIsServing(GameContext& game, Team team) {
  for (const GameEntity& player : game.GetEntitiesWithTeam(team))
    if (player.hasServer()) return true;
  return false;
}

InboundsUpdateSystem::InboundsUpdateSystem(Contexts& contexts)
    : _contexts(contexts),
      _scores(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::Rules, GameStateMatcher::Score))),
      _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Team))) {}

// Listed last in GameStateFlowSystems, so it works with the score and server that the systems
// before it have left.
void InboundsUpdateSystem::Execute() {
  for (const GameStateEntity& state : _scores) {
    for (const GameEntity& player : _players) {
      const int32_t id = player.player().Id;
      // A player without such an area entity is passed over, because the loop then has no passes.
      for (GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(id))
        area.rect().Value = InboundsArea(state, player);
      for (GameStateEntity& area : _contexts.gameState.GetEntitiesWithWalkArea(id))
        area.rect().Value = WalkableArea(_contexts.game, state, player);
    }
  }
}

PracticeInboundsUpdateSystem::PracticeInboundsUpdateSystem(Contexts& contexts)
    : _contexts(contexts),
      _rules(contexts.gameState.GetGroup(GameStateMatcher::Rules)),
      _players(contexts.game.GetGroup(GameMatcher::Player)) {}

void PracticeInboundsUpdateSystem::Execute() {
  for (const GameStateEntity& state : _rules) {
    const Rules& rules = *state.rules().Rules;
    for (const GameEntity& player : _players) {
      const int32_t id = player.player().Id;
      // Team isn't read here, since the group doesn't require it. Fake players and ball machines
      // take side B, everybody else side A.
      const Team team = player.isFakePlayer() || player.hasBallMachine() ? Team::B : Team::A;
      for (GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(id))
        area.rect().Value = rules.GetRallyInboundsRect(team);
      for (GameStateEntity& area : _contexts.gameState.GetEntitiesWithWalkArea(id))
        area.rect().Value = rules.GetRallyWalkableArea(team);
    }
  }
}

void RegisterInboundsUpdateSystem(SystemRegistry& registry) {
  AddSystems<InboundsUpdateSystem, PracticeInboundsUpdateSystem>(registry);
}

}  // namespace match
