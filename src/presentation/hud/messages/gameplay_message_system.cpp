/*
 * Turns the state of the match into messages: each run reads the entities that mark a serving
 * player, the start of a rally or a retried serve, and calls the message interface of each view.
 * Nothing remembers what was already announced, so a message is asked for again on each run while
 * its entities exist. Scores and serves are seen from the home side; without a home player nothing
 * is announced.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"
#include "presentation/hud/gameplay_interfaces.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Announces deuce, match point and second serves, and clears the screen for the serve.
class GameplayMessageSystem : public ecs::IExecuteSystem {
 public:
  explicit GameplayMessageSystem(match::Contexts& contexts)
      : _views(contexts.game.GetGroup(G::GameplayMessageVisual)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Name, G::Team))),
        _homePlayers(contexts.game.GetGroup(G::AllOf(G::Player, G::Name, G::Team, G::HomeTeam))),
        _serving(contexts.game.GetGroup(G::Serving)),
        _scores(contexts.gameState.GetGroup(S::Score)),
        _rallyStarts(contexts.gameState.GetGroup(S::AllOf(S::StartRally, S::Rules))),
        _retries(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::RetryServe))) {}

  void Execute() override {
    for (const GameEntity& view : _views) {
      IGameplayMessageInterface& messages = *view.gameplayMessageVisual().Interface;
      // Stands outside the loop over home players, so the screen is cleared for a serve even if
      // there is none.
      if (!_serving.IsEmpty()) messages.HideHuds();
      for (const GameEntity& player : _homePlayers) {
        AnnounceRally(messages, player);
        AnnounceSecondServe(messages, player);
      }
    }
  }

 private:
  void AnnounceRally(IGameplayMessageInterface& messages, const GameEntity& home) const {
    for (const GameStateEntity& start : _rallyStarts)
      for (const GameStateEntity& state : _scores) {
        const int32_t own = state.score().GetTeamScore(home.team().Team);
        const int32_t other = state.score().GetOpponentTeamScore(home.team().Team);
        // One point short of the game is the limit. With 4 points to win it is 3: 2:1 is skipped,
        // 3:3 is deuce, and 3:1 is a match point for the home side.
        if (std::max(own, other) < start.rules().Rules->PointsToWinGame() - 1) continue;
        if (own == other)
          messages.ShowDeuceMessage();
        else
          messages.ShowMatchPointMessage(own > other);
      }
  }

  void AnnounceSecondServe(IGameplayMessageInterface& messages, const GameEntity& home) const {
    if (_retries.IsEmpty()) return;
    for (const GameEntity& player : _players)
      if (player.hasServer() && player.server().TimesTried >= 1)
        messages.Show2ndServeMessage(player.team().Team == home.team().Team);
  }

  const ecs::Group<match::GameEntity> _views, _players, _homePlayers, _serving;
  const ecs::Group<match::GameStateEntity> _scores, _rallyStarts, _retries;
};

}  // namespace

void RegisterGameplayMessageSystem(match::SystemRegistry& registry) {
  match::AddSystem<GameplayMessageSystem>(registry);
}

}  // namespace presentation
