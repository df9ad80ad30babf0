#pragma once

#include "engine/core/event.h"
#include "match/assembly/loops/abstract_game_loop.h"
#include "match/netcode/messages/packet.h"
#include "server/host/base_gameplay_match_server.h"
#include "server/host/match_environment.h"
#include "server/host/minigame_create_match_arg.h"

namespace server {

// A minigame of one player. The game itself listens to the events and answers with the Send methods.
class MinigameMatchServer final : public IBaseGameplayMatchServer {
 public:
  // The game is given up once the player has been away for this long, all absences together.
  MinigameMatchServer(MatchEnvironment environment, MinigameCreateMatchArg arg, float disconnectedTimeout);

  core::Event<> OnJoinMatch, OnReadyForMatch, OnDisconnectionTimeout;
  core::Event<match::InputMessage&> OnInput;
  std::shared_ptr<match::AbstractGameLoop> Game;  // starts once the player is ready

  const MinigameCreateMatchArg& Arg() const { return _arg; }
  void SendJoined();
  void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft);
  void SendGameEnd(int32_t score, bool forceEndMatch);

  int32_t RoomIndex() const override { return _arg.RoomIndex; }
  const std::string& MatchId() const override { return _arg.MatchId; }
  const std::string& GetMatchType() const override;
  bool Ended() const override { return _ended; }
  bool CanBeDestroyed() const override { return _destroyable; }
  void Update(double seconds) override;
  void CancelMatch() override;

  bool CanConnect(const std::string& accessToken) const override {
    return !accessToken.empty() && accessToken == _arg.AccessToken;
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
  const MinigameCreateMatchArg _arg;
  double _secondsLeft;  // that the player may be away
  std::vector<int32_t> _connectionIds;
  bool _ended = false, _destroyable = false;
};

}  // namespace server
