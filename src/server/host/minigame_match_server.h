#pragma once

#include "match/assembly/data/match_token.h"
#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/loops/server_game_loop.h"
#include "match/bullseye/minigame_server.h"
#include "match/netcode/messages/packet.h"
#include "platform/modules/enrichers.h"
#include "server/host/base_gameplay_match_server.h"
#include "server/host/match_environment.h"

namespace server {

// A minigame of one player: connects the game itself with the transport and the back end.
class MinigameMatchServer final : public IBaseGameplayMatchServer, public match::IMinigameServer {
 public:
  // The game is given up once the player's absences add up to `disconnectedTimeout` seconds, or once it has
  // lasted much longer than anybody needs. It then ends with its score, or is cancelled and costs nothing if
  // the player never joined.
  MinigameMatchServer(MatchEnvironment environment, match::MinigameCreateMatchArg arg,
                      float disconnectedTimeout);

  void SetGame(std::shared_ptr<match::ServerGameLoop> game);  // starts once the player is ready

  void SendJoined() override;
  void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) override;
  void SendGameEnd(int32_t score, bool forceEndMatch) override;

  int32_t RoomIndex() const override { return _arg.RoomIndex; }
  const std::string& MatchId() const override { return _arg.MatchId; }
  const std::string& GetMatchType() const override;
  const logging::Enricher& LogContext() const override { return _logContext; }
  bool Ended() const override { return _ended; }
  bool CanBeDestroyed() const override { return _destroyable; }
  void Update(double seconds) override;
  void CancelMatch() override;

  bool CanConnect(const std::string& accessToken) const override {
    return match::IsTokenOf(_arg.AccessToken, _arg.MatchId, accessToken);
  }
  void AddConnection(const std::string& accessToken, int32_t connectionId) override;
  void RemoveConnection(int32_t connectionId) override { std::erase(_connectionIds, connectionId); }
  std::string FindPlayerId(int32_t) const override { return _arg.PlayerId; }

  void ReceivedJoinMatch(int32_t connectionId, bool consumableSuggestionEnabled) override;
  void ReceivedReadyForMatch(int32_t connectionId) override;
  void ReceivedInputs(int32_t, match::InputMessage& inputs) override { OnInput(inputs); }

 private:
  void SendToAll(const match::Packet& packet);

  const MatchEnvironment _environment;
  const match::MinigameCreateMatchArg _arg;
  const platform::MatchServerEnricher _logContext{_arg.MatchId, {_arg.PlayerId}};
  double _secondsLeft;  // for which the player may still be away
  double _age = 0;      // seconds
  bool _hasBeenJoined = false;
  std::vector<int32_t> _connectionIds;
  bool _ended = false, _destroyable = false;
  // True if the player has reported ready since they last joined. Otherwise their game shows the result only
  // if the end is sent as a forced one.
  bool _isReady = false;
  std::shared_ptr<match::ServerGameLoop> _game;
};

}  // namespace server
