/*
 * Announces the start of a match through its server as soon as the game state carries StartGame,
 * then takes that flag off and stamps the time into the match's start timestamp. The flag is the
 * trigger for other systems too, such as the one that orders the first rally, so they must see it
 * before this system clears it.
 */
#include "engine/core/ref.h"
#include "engine/core/time.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Tells everyone that the match has started, and remembers when.
class StartGameSerializerSystem : public ecs::IExecuteSystem {
 public:
  StartGameSerializerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server)
      : _server(std::move(server)),
        _startGame(contexts.gameState.GetGroup(GameStateMatcher::StartGame)),
        _startTimes(contexts.game.GetGroup(GameMatcher::MatchStartTimestamp)) {}

  void Execute() override {
    for (GameStateEntity& state : _startGame) {
      _server->SendStartGame();
      // Without this the start would be sent again at the next execution.
      state.isStartGame(false);
      // The stamp is read from the engine's real clock, not from the count of simulation steps.
      for (GameEntity& start : _startTimes) start.matchStartTimestamp().MatchStartedTime = core::Time::Real();
    }
  }

 private:
  const core::Ref<IGameplayMatchServer> _server;
  const ecs::Group<GameStateEntity> _startGame;
  const ecs::Group<GameEntity> _startTimes;
};

}  // namespace

void RegisterStartGameSerializerSystem(SystemRegistry& registry) {
  AddSystem<StartGameSerializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StartGameSerializerSystem>(build.Contexts,
                                                       build.Services.Get<IGameplayMatchServer>());
  });
}

}  // namespace match
