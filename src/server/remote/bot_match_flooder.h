#pragma once

#include "server/host/gameplay_match_remote_handler.h"
#include "server/remote/server_matchmaking_data_factory.h"

namespace server {

class GameplayMatchMapState;

// Fills a match server with matches of bots, to find its limits. Needs neither back end nor clients.
class BotMatchFlooder {
 public:
  BotMatchFlooder(std::shared_ptr<IGameplayMatchRemoteHandler> remoteHandler,
                  std::shared_ptr<const GameplayMatchMapState> mapState,
                  ServerMatchmakingDataFactory gameplayMatchFactory, int32_t max)
      : _remoteHandler(std::move(remoteHandler)),
        _mapState(std::move(mapState)),
        _gameplayMatchFactory(std::move(gameplayMatchFactory)),
        _max(max) {}

  void StartFlooding();  // until the server has `max` matches, or refuses one
  bool CreateMatch();

 private:
  int32_t FreeRoom() const;

  const std::shared_ptr<IGameplayMatchRemoteHandler> _remoteHandler;
  const std::shared_ptr<const GameplayMatchMapState> _mapState;
  const ServerMatchmakingDataFactory _gameplayMatchFactory;
  const int32_t _max;
};

}  // namespace server
