/*
 * Joins a match over a transport, keeps the join alive and translates between typed messages and
 * packets. Connect() and ConnectAsSpectator() store their request in _join and go through
 * ConnectAndJoin(), which opens the transport, then SendJoin(), which waits for either acceptance
 * or refusal. A lost connection leads through OnConnectionLost() to Reconnect(), which sends the
 * stored request again. Two members steer this: a set _onConnectFailure means that a join is
 * unanswered, and an empty _join means that there is nothing to restore. The rest registers one
 * handler per message code, some of which remove themselves after the first message.
 */
#include "match/netcode/client/gameplay_client.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/ref.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/bullseye_messages.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/latency_level_message.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace match {

GameplayClient::GameplayClient(ConnectionInfo connectionInfo, std::shared_ptr<IGameClient> client,
                               std::function<configuration::GameplayLoggingConfig()> logging)
    : _connectionInfo(std::move(connectionInfo)), _client(std::move(client)), _logging(std::move(logging)) {}

GameplayClient::~GameplayClient() = default;

// Connecting

void GameplayClient::Connect(const std::string& accessToken, std::function<void()> beforeJoinMatch,
                             Prepared success, Refused failure, bool consumableSuggestionEnabled) {
  JoinMatchMessage request;
  request.MatchId = _connectionInfo.MatchId;
  request.AccessToken = accessToken;
  request.ConsumableSuggestionEnabled = consumableSuggestionEnabled;
  // Replaces the request of any earlier join. Reconnect() sends it again unchanged, so the match
  // id and the access token stay those of this call.
  _join = {
      {GameplayMsg::JoinMatch, request}, GameplayMsg::JoinMatchError, "Couldn't connect to other player"};
  ConnectAndJoin(std::move(beforeJoinMatch), std::move(success), std::move(failure));
}

void GameplayClient::ConnectAsSpectator(Prepared success, Refused failure) {
  JoinSpectatorMessage request;
  request.MatchId = _connectionInfo.MatchId;
  _join = {{GameplayMsg::JoinSpectatorMatch, request},
           GameplayMsg::JoinSpectatorMatchError,
           "Couldn't connect to match as spectator"};
  ConnectAndJoin(nullptr, std::move(success), std::move(failure));
}

void GameplayClient::ConnectAndJoin(std::function<void()> beforeJoinMatch, Prepared success,
                                    Refused failure) {
  _onPrepared = std::move(success);
  // Never left null here, because IsConnecting() tests this member. A caller without a failure
  // callback gets one that does nothing.
  _onConnectFailure = failure ? std::move(failure) : [](const GameplayErrorMessage&) {};
  // This runs again for every new attempt, so the old subscriptions go first; otherwise one error
  // could be handled twice.
  Unsubscribe();
  _client->OnErrorHandler.Add<&GameplayClient::OnTransportError>(this);
  _client->OnDisconnectedHandler.Add<&GameplayClient::OnConnectionLost>(this);
  if (_join->Request.Code() == GameplayMsg::JoinMatch)  // spectators have no handlers for many messages
    _client->OnUnregisteredMessageErrorHandler.Add<&GameplayClient::Log>(this);

  const core::Ref<GameplayClient> self(this);
  _client->Connect(
      _connectionInfo,
      [self, before = std::move(beforeJoinMatch)] {
        if (!self) return;
        // Counts from the moment the transport connects, not from the acceptance of the join, so a
        // refused join also leaves the count at 0.
        self->_joinMatchConnectionRetries = 0;
        if (before) before();
        // Checked a second time because the callback before it may have destroyed this client.
        if (self) self->SendJoin();
      },
      [self](const NetworkingError& error) {
        if (self) self->OnConnectFailed(error);
      });
}

void GameplayClient::SendJoin() {
  const core::Ref<GameplayClient> self(this);
  const GameplayMsg refusal = _join->Refusal;
  // Acceptance and refusal exclude each other, so whichever comes first removes the handlers of
  // both.
  const auto answered = [self, refusal] {
    self->_client->RemoveHandler(GameplayMsg::PrepareMatch);
    self->_client->RemoveHandler(refusal);
  };
  On<PrepareMatchMessage>(GameplayMsg::PrepareMatch, [self, answered](const auto& match) {
    if (!self) return;
    self->Send(GameplayMsg::PreparingMatch, NullMessage());
    answered();
    // Ends the connecting state before the callback runs. From here on, a lost connection makes
    // Reconnect() report through the events instead of the caller's callbacks.
    self->_onConnectFailure = nullptr;
    // Taken out of the member before the call, so that the callback can start another join without
    // its new callbacks being cleared afterwards.
    if (const auto success = std::exchange(self->_onPrepared, nullptr)) success(match);
  });
  On<GameplayErrorMessage>(refusal, [self, answered](const auto& error) {
    if (!self) return;
    answered();
    // A refusal closes the transport before the caller hears of it. _join stays, so Reconnect()
    // can still repeat the request.
    self->Disconnect();
    if (const auto failure = std::exchange(self->_onConnectFailure, nullptr)) failure(error);
  });
  Send(_join->Request);
}

void GameplayClient::OnConnectFailed(const NetworkingError& error) {
  ++_joinMatchConnectionRetries;
  Disconnect();
  // Unlike a refusal, this leaves the callback in the member: IsConnecting() stays true, and a
  // following Reconnect() passes the same callbacks on.
  const auto failure = _onConnectFailure;  // a copy, because the callback may connect again
  // The transport's own message wins. If it is empty, a player gets "Couldn't connect to other
  // player" and a spectator the text for spectators.
  if (failure) failure({error.Code, error.Message.empty() ? _join->FailureText : error.Message});
}

void GameplayClient::Unsubscribe() {
  _client->OnErrorHandler.Remove<&GameplayClient::OnTransportError>(this);
  _client->OnDisconnectedHandler.Remove<&GameplayClient::OnConnectionLost>(this);
  _client->OnUnregisteredMessageErrorHandler.Remove<&GameplayClient::Log>(this);
}

void GameplayClient::Disconnect() {
  // Must come first. If the transport reported its closing to OnConnectionLost(), a deliberate
  // disconnect would make the client join again.
  Unsubscribe();
  _client->Disconnect();
}

void GameplayClient::ForceDisconnect() { OnConnectionLost(NetworkingError("Force disconnect was called")); }

void GameplayClient::OnConnectionLost(const NetworkingError& error) {
  Log(error);
  Disconnect();
  const core::Ref<GameplayClient> self(this);
  OnDisconnectedHandler();
  // A handler of the event may have destroyed this client, so the reference is checked before
  // going on. Handlers run while the client is disconnected, before the new attempt starts.
  if (self) Reconnect();
}

void GameplayClient::Reconnect() {
  // Empty before the first connect and after the server's last message, see AsLast().
  if (!_join) return;
  // The first join wasn't answered, so its callbacks get the answer to the new one.
  if (IsConnecting()) return ConnectAndJoin(nullptr, _onPrepared, _onConnectFailure);
  const core::Ref<GameplayClient> self(this);
  ConnectAndJoin(
      nullptr, [self](const PrepareMatchMessage&) { self->OnReconnectedHandler(); },
      [self](const GameplayErrorMessage& error) {
        // Reached after a refusal as well as after a failed connection. Codes 403 and 404 are
        // final; another code, such as 500, raises OnConnectErrorHandler, and since _join is kept,
        // Reconnect() may be called again.
        if (error.Code == 403 || error.Code == 404) return self->OnUnableToReconnectHandler();
        self->Disconnect();
        self->OnConnectErrorHandler();
      });
}

void GameplayClient::OnTransportError(const NetworkingError& error) {
  Log(error);
  // Once the join is answered, an error is just passed on and the connection stays as it is.
  // Before that, it ends the attempt.
  if (!IsConnecting()) return OnErrorHandler();
  Disconnect();
  // Not null, since IsConnecting() was true above. Clearing the member ends the connecting state
  // before the callback runs.
  const auto failure = std::exchange(_onConnectFailure, nullptr);
  failure({error.Code, error.Message.empty() ? "Unknown error" : error.Message});
}

void GameplayClient::Log(const NetworkingError& error) {
  using platform::ObservabilityToolsWrapper;
  const configuration::GameplayLoggingConfig logging =
      _logging ? _logging() : configuration::GameplayLoggingConfig();
  // IsConnecting() is read at this moment, so callers must log before they clear
  // _onConnectFailure.
  const ObservabilityToolsWrapper::Properties properties = {
      {"matchId", _connectionInfo.MatchId}, {"errorOnConnection", IsConnecting() ? "True" : "False"}};
  // An error with an exception falls through to the plain log if only enableLogError is set. That
  // log reads, for example, "timeout (7)" for the message "timeout" and code 7.
  if (error.HasException && logging.enableLogException)
    ObservabilityToolsWrapper::LogException(core::Error(error.Message), properties);
  else if (logging.enableLogError)
    ObservabilityToolsWrapper::LogError(error.Message + " (" + std::to_string(error.Code) + ")", properties);
}

// Messages

// Drops packets while the connection is being restored: the match goes on, but sending would cause a
// transport error, which ends the attempt to reconnect.
void GameplayClient::Send(const Packet& packet) {
  if (_client->IsConnected()) _client->Send(packet);
}

template <class Message>
void GameplayClient::On(GameplayMsg code, std::function<void(const Message&)> callback) {
  _client->On<Message>(code, std::move(callback));
}

template <class Message>
void GameplayClient::Once(GameplayMsg code, std::function<void(const Message&)> callback) {
  // The handler is stored in the transport, so it holds a plain pointer to it; a shared one would
  // keep the transport alive through its own handler.
  On<Message>(code, [transport = _client.get(), code, callback = std::move(callback)](const auto& message) {
    // Removed before the callback runs, so a handler that the callback registers for the same code
    // isn't removed with it.
    transport->RemoveHandler(code);
    callback(message);
  });
}

// Wraps the handler of the server's last message. Once it has arrived, a lost connection isn't restored.
template <class Message>
std::function<void(const Message&)> GameplayClient::AsLast(std::function<void(const Message&)> callback) {
  return [self = core::Ref<GameplayClient>(this), callback = std::move(callback)](const Message& message) {
    // Cleared before the callback, which may itself close the connection. The callback runs even
    // if this client is gone.
    if (self) self->_join.reset();
    callback(message);
  };
}

void GameplayClient::Equipped(const EquippingMessage& choice) { Send(GameplayMsg::Equipped, choice); }
void GameplayClient::SendReadyForMatch() { Send(GameplayMsg::ReadyForMatch, NullMessage()); }
void GameplayClient::SendMatchRejoinCheck() { Send(GameplayMsg::MatchRejoinCheck, NullMessage()); }
void GameplayClient::SendInputs(const InputMessage& inputs) { Send(GameplayMsg::Input, inputs); }
// Without an access token in the message, sends the one with which this player joined.
void GameplayClient::SendGameplayFeaturesCheatMessage(const GameplayFeaturesCheatMessage& message) {
  GameplayFeaturesCheatMessage sent = message;
  // The token isn't stored apart from the join request, so it is read back from the packet's body.
  // For a spectator, or after _join has been cleared, the message goes out with its token empty.
  if (sent.AccessToken.empty() && _join && _join->Request.Code() == GameplayMsg::JoinMatch)
    sent.AccessToken = ByteReader(_join->Request.Body()).ReadMessage<JoinMatchMessage>().AccessToken;
  Send(GameplayMsg::GameplayFeaturesCheat, sent);
}

void GameplayClient::SendHealthCheck(std::function<void()> response) {
  // Without a connection, neither a handler is set nor a message sent, so the response never
  // comes. ConnectionMonitor relies on its own timer to notice that.
  if (!_client->IsConnected()) return;
  // Replaces the handler of the previous check. Answers carry nothing that ties them to a check,
  // so a late answer to an earlier one calls the newest response.
  On<NullMessage>(GameplayMsg::Healthcheck, [response = std::move(response)](const auto&) { response(); });
  Send(GameplayMsg::Healthcheck, NullMessage());
}

void GameplayClient::OnEquipped(std::function<void(const StringChoices&, const StringChoices&)> callback) {
  Once<EquippedMessage>(GameplayMsg::Equipped, [callback = std::move(callback)](const auto& message) {
    callback(message.PlayerItemIds, message.PlayerPackIds);
  });
}
void GameplayClient::OnMatchRejoinCheckReceived(
    std::function<void(const StringChoices&, const StringChoices&)> callback) {
  On<MatchRejoinCheckResponseMessage>(GameplayMsg::MatchRejoinCheck,
                                      [callback = std::move(callback)](const auto& message) {
                                        callback(message.PlayerItemIds, message.PlayerPackIds);
                                      });
}
void GameplayClient::OnMatchStarted(std::function<void(const StartGameMessage&)> callback) {
  Once(GameplayMsg::StartMatch, std::move(callback));
}
void GameplayClient::OnMatchEnded(std::function<void(const MatchEndedMessage&)> callback) {
  // Shares its code with OnEndMatch(), which expects a different message type. A client uses one
  // of the two, because a later registration replaces the earlier one.
  Once(GameplayMsg::EndMatch, AsLast(std::move(callback)));
}
void GameplayClient::OnEndMatch(std::function<void(const BullseyeEndMatchMessage&)> callback) {
  On(GameplayMsg::EndMatch, AsLast(std::move(callback)));
}
void GameplayClient::OnReplayMatchEnded(std::function<void(const ReplayMatchEndedMessage&)> callback) {
  Once(GameplayMsg::EndReplayMatch, AsLast(std::move(callback)));
}
void GameplayClient::OnMatchCancelled(std::function<void()> callback) {
  // The message won't come a second time, so the flag answers late registrations. Posting lets the
  // caller finish before its callback runs.
  if (_isCancelled) return core::DispatchQueue::Post(std::move(callback));
  const core::Ref<GameplayClient> self(this);
  Once<NullMessage>(GameplayMsg::CancelMatch, [self, callback = std::move(callback)](const auto&) {
    if (self) {
      self->_isCancelled = true;
      // Raises no event and starts no new join, as OnConnectionLost() would.
      self->Disconnect();
    }
    callback();
  });
}

void GameplayClient::OnBallStateChange(std::function<void(INetworkReader&)> callback) {
  // Passes the reader on undecoded, so the callback has to read the snapshot itself.
  _client->On(GameplayMsg::StateChangeBall, std::move(callback));
}
void GameplayClient::OnPlayerStateChange(std::function<void(INetworkReader&)> callback) {
  _client->On(GameplayMsg::StateChangePlayer, std::move(callback));
}
void GameplayClient::OnGameStateChange(std::function<void(const GameStateRemoteStateComponent&)> callback) {
  // Uses the same code as the overload for BullseyeGameStateMessage, so only the one registered
  // last receives game states.
  On(GameplayMsg::StateChangeGameState, std::move(callback));
}
void GameplayClient::OnGameStateChange(std::function<void(const BullseyeGameStateMessage&)> callback) {
  On(GameplayMsg::StateChangeGameState, std::move(callback));
}
void GameplayClient::OnEmojiReceived(std::function<void(const EmojiInputComponent&)> callback) {
  On(GameplayMsg::Emoji, std::move(callback));
}
void GameplayClient::OnLatencyLevelReceived(std::function<void(const LatencyLevelMessage&)> callback) {
  On(GameplayMsg::LatencyLevel, std::move(callback));
}
void GameplayClient::OnJoinedMatch(std::function<void(const BullseyeJoinedMessage&)> callback) {
  On(GameplayMsg::JoinedMatch, std::move(callback));
}
void GameplayClient::OnLeftMatch(std::function<void(const LeftMatchMessage&)> callback) {
  On(GameplayMsg::LeftMatch, std::move(callback));
}

void GameplayClient::ResetHandlers() {
  // Handlers for other codes, such as emojis, latency levels and the match's end, stay in place.
  for (const GameplayMsg code : {GameplayMsg::JoinedMatch, GameplayMsg::StateChangeBall,
                                 GameplayMsg::StateChangePlayer, GameplayMsg::StateChangeGameState})
    _client->RemoveHandler(code);
}
void GameplayClient::ResetLeftMatchHandler() { _client->RemoveHandler(GameplayMsg::LeftMatch); }

}  // namespace match
