#include "presentation/hud/messages/gameplay_message_system.h"

#include "match/model/components/gameplay_message_visual_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "presentation/hud/gameplay_interfaces.h"

namespace presentation {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

GameplayMessageSystem::GameplayMessageSystem(match::Contexts& contexts)
    : _views(contexts.game.GetGroup(G::GameplayMessageVisual)),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Name, G::Team))),
      _localPlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::Name, G::Team, G::LocalPlayer))),
      _serving(contexts.game.GetGroup(G::Serving)),
      _scores(contexts.gameState.GetGroup(S::Score)),
      _rallyStarts(contexts.gameState.GetGroup(S::AllOf(S::StartRally, S::Rules))),
      _retries(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::RetryServe))) {}

void GameplayMessageSystem::Execute() {
  for (const GameEntity& view : _views) {
    IGameplayMessageInterface& messages = *view.gameplayMessageVisual().Interface;
    if (!_serving.IsEmpty()) messages.HideHuds();
    for (const GameEntity& player : _localPlayers) {
      AnnounceRally(messages, player);
      AnnounceSecondServe(messages, player);
    }
  }
}

void GameplayMessageSystem::AnnounceRally(IGameplayMessageInterface& messages,
                                          const GameEntity& localPlayer) const {
  for (const GameStateEntity& start : _rallyStarts)
    for (const GameStateEntity& state : _scores) {
      const int32_t own = state.score().GetTeamScore(localPlayer.team().Team);
      const int32_t other = state.score().GetOpponentTeamScore(localPlayer.team().Team);
      if (std::max(own, other) < start.rules().Rules->PointsToWinGame() - 1) continue;
      if (own == other)
        messages.ShowDeuceMessage();
      else
        messages.ShowMatchPointMessage(own > other);
    }
}

void GameplayMessageSystem::AnnounceSecondServe(IGameplayMessageInterface& messages,
                                                const GameEntity& localPlayer) const {
  if (_retries.IsEmpty()) return;
  for (const GameEntity& player : _players)
    if (player.hasServer() && player.server().TimesTried >= 1)
      messages.Show2ndServeMessage(player.team().Team == localPlayer.team().Team);
}

}  // namespace presentation
