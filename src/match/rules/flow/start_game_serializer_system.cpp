#include "match/rules/flow/start_game_serializer_system.h"

#include "engine/core/time.h"
#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/i_gameplay_match_server.h"

namespace match {

StartGameSerializerSystem::StartGameSerializerSystem(Contexts& contexts,
                                                     core::Ref<IGameplayMatchServer> server)
    : _server(std::move(server)),
      _startGame(contexts.gameState.GetGroup(GameStateMatcher::StartGame)),
      _startTimes(contexts.game.GetGroup(GameMatcher::MatchStartTimestamp)) {}

void StartGameSerializerSystem::Execute() {
  for (GameStateEntity& state : _startGame) {
    _server->SendStartGame();
    state.isStartGame(false);
    for (GameEntity& start : _startTimes) start.matchStartTimestamp().MatchStartedTime = core::Time::Real();
  }
}

}  // namespace match
