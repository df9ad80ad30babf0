#pragma once

#include "configuration/client_config.h"
#include "engine/core/ordered_map.h"
#include "match/netcode/client/healthcheck_client.h"
#include "match/netcode/messages/game_client.h"

namespace match {

class InputMessage;
struct BullseyeEndMatchMessage;
struct BullseyeGameStateMessage;
struct BullseyeJoinedMessage;
struct EmojiInputComponent;
struct EquippingMessage;
struct GameplayErrorMessage;
struct GameplayFeaturesCheatMessage;
struct GameStateRemoteStateComponent;
struct LatencyLevelMessage;
struct LeftMatchMessage;
struct MatchEndedMessage;
struct PrepareMatchMessage;
struct ReplayMatchEndedMessage;
struct StartGameMessage;

// A player's or spectator's side of one match: connects and joins over a transport, sends what the player
// does, and passes on what the server says. It doesn't retry a failed connection. When a connection is lost,
// it joins again by itself, until it has the match's result.
//
// A handler stays until it is replaced or reset, except where it says "once".
class GameplayClient : public core::Object, public IHealthcheckClient {
 public:
  using Prepared = std::function<void(const PrepareMatchMessage&)>;
  using Refused = std::function<void(const GameplayErrorMessage&)>;
  using StringChoices = core::OrderedMap<int32_t, std::string>;  // by game id

  // `logging` is called whenever there is something to log. If it is null, nothing is logged.
  GameplayClient(ConnectionInfo connectionInfo, std::shared_ptr<IGameClient> client,
                 std::function<configuration::GameplayLoggingConfig()> logging = nullptr);
  ~GameplayClient() override;

  core::Event<> OnDisconnectedHandler;  // connection lost; joining again begins right after
  // After OnUnableToReconnectHandler, the match is over for this player.
  core::Event<> OnReconnectedHandler, OnUnableToReconnectHandler;
  core::Event<> OnConnectErrorHandler;  // joining again failed, but may be retried
  core::Event<> OnErrorHandler;

  void Connect(const std::string& accessToken, std::function<void()> beforeJoinMatch, Prepared success,
               Refused failure, bool consumableSuggestionEnabled);
  void ConnectAsSpectator(Prepared success, Refused failure);
  void Reconnect();
  void Disconnect();               // raises no event
  virtual void ForceDisconnect();  // as if the connection were lost, even if there is none; joins again

  bool IsConnected() const { return _client->IsConnected(); }
  bool IsConnecting() const { return _onConnectFailure != nullptr; }  // until the join is answered
  int32_t JoinMatchConnectionRetries() const {
    return _joinMatchConnectionRetries;
  }  // failures since the last success
  int16_t CurrentLatency() const { return _client->CurrentLatency(); }
  void StartLatencyMonitor(int32_t period, std::function<void(const ILatencyMonitor::Samples&)> onComplete) {
    _client->StartLatencyMonitor(period, std::move(onComplete));
  }
  void StopLatencyMonitor() { _client->StopLatencyMonitor(); }

  // Before the match
  void Equipped(const EquippingMessage& choice);
  void OnEquipped(
      std::function<void(const StringChoices& items, const StringChoices& packs)> callback);  // once
  void SendReadyForMatch();
  void OnMatchStarted(std::function<void(const StartGameMessage&)> callback);  // once
  void SendMatchRejoinCheck();
  void OnMatchRejoinCheckReceived(
      std::function<void(const StringChoices& items, const StringChoices& packs)> callback);

  // During the match
  void SendInputs(const InputMessage& inputs);
  void SendGameplayFeaturesCheatMessage(const GameplayFeaturesCheatMessage& message);
  void OnBallStateChange(std::function<void(INetworkReader&)> callback);  // gets an entity snapshot
  // Gets a flag, then an entity snapshot. If the flag is set, the client forgets its recorded inputs, except
  // boosters.
  void OnPlayerStateChange(std::function<void(INetworkReader&)> callback);
  void OnGameStateChange(std::function<void(const GameStateRemoteStateComponent&)> callback);
  void OnGameStateChange(std::function<void(const BullseyeGameStateMessage&)> callback);
  void OnEmojiReceived(std::function<void(const EmojiInputComponent&)> callback);
  void OnLatencyLevelReceived(std::function<void(const LatencyLevelMessage&)> callback);
  void OnJoinedMatch(std::function<void(const BullseyeJoinedMessage&)> callback);
  void OnLeftMatch(std::function<void(const LeftMatchMessage&)> callback);
  void ResetHandlers();  // removes the handlers for states and for joining players
  void ResetLeftMatchHandler();
  void SendHealthCheck(std::function<void()> response) override;

  // After the match
  void OnMatchEnded(std::function<void(const MatchEndedMessage&)> callback);  // once
  void OnEndMatch(std::function<void(const BullseyeEndMatchMessage&)> callback);
  void OnReplayMatchEnded(std::function<void(const ReplayMatchEndedMessage&)> callback);  // once
  // Once; the client disconnects first. If the match has been cancelled already, the callback comes soon.
  void OnMatchCancelled(std::function<void()> callback);

 private:
  // The request to join, kept for joining again.
  struct Join {
    Packet Request;
    GameplayMsg Refusal;
    std::string FailureText;
  };

  void ConnectAndJoin(std::function<void()> beforeJoinMatch, Prepared success, Refused failure);
  void SendJoin();
  void OnConnectFailed(const NetworkingError& error);
  void OnConnectionLost(const NetworkingError& error);
  void OnTransportError(const NetworkingError& error);
  void Log(const NetworkingError& error);
  void Unsubscribe();
  void Send(const Packet& packet);
  void Send(GameplayMsg code, const IGameplayMessage& message) { Send(Packet(code, message)); }
  template <class Message>
  std::function<void(const Message&)> AsLast(std::function<void(const Message&)> callback);
  template <class Message>
  void On(GameplayMsg code, std::function<void(const Message&)> callback);
  template <class Message>
  void Once(GameplayMsg code, std::function<void(const Message&)> callback);

  const ConnectionInfo _connectionInfo;
  const std::shared_ptr<IGameClient> _client;
  const std::function<configuration::GameplayLoggingConfig()> _logging;
  std::optional<Join> _join;
  Prepared _onPrepared;
  Refused _onConnectFailure;
  int32_t _joinMatchConnectionRetries = 0;
  bool _isCancelled = false;
};

}  // namespace match
