/*
 * Runs the chat over an MQTT connection and two web services, one for registration and one for
 * history. Connect may register the player first, then ConnectOnce opens a client, waits for the
 * broker and subscribes again to the rooms in `_rooms`. Subscribe and Unsubscribe join a room with
 * its first observer and leave it with its last. Incoming messages and history go through the same
 * IsAllowed filter. Requests that the broker answers wait in `_awaited` under their message id
 * until OnAnswered, a lost connection or DropConnection ends the wait.
 */
#include "platform/chat/chat_client.h"

#include "engine/core/delay.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "engine/http/url.h"
#include "foundation/security/unique_id.h"
#include "net/mqtt/mqtt.h"
#include "net/stream/byte_stream.h"
#include "platform/chat/chat_requests.h"
#include "platform/http/platform_service_hosts.h"

namespace platform {

namespace {

// The usual port for MQTT over TLS, matching the TLS context that ReachBroker passes. A
// CustomServer brings its own port.
constexpr uint16_t kBrokerPort = 8883;

// The handle that Subscribe returns. It keeps the observer alive while the subscription is active,
// and a null observer marks it as disposed. Destroying the handle ends the subscription, so a
// caller has to keep it for as long as it wants notices.
class ChatRoomSubscription final : public IChatRoomSubscription {
 public:
  ChatRoomSubscription(core::Ref<ChatClient> client, std::string roomId,
                       std::shared_ptr<IChatRoomObserver> observer)
      : _client(client), _roomId(std::move(roomId)), _observer(std::move(observer)) {}
  ~ChatRoomSubscription() override { Dispose(); }

  const std::string& RoomId() const override { return _roomId; }
  bool IsActive() const override { return _observer != nullptr; }
  void Dispose() override {
    // The observer is taken out before the client is called. Unsubscribe may call OnRoomLeft, and
    // if the observer disposes this handle again from there, the second call finds null and does
    // nothing. The local pointer keeps the observer alive until the call returns.
    const auto observer = std::exchange(_observer, nullptr);
    if (ChatClient* const client = _client.Get(); client && observer)
      client->Unsubscribe(std::string(_roomId), observer);  // a copy, as the observer may destroy this object
  }

 private:
  const core::Ref<ChatClient> _client;
  const std::string _roomId;
  std::shared_ptr<IChatRoomObserver> _observer;
};

ChatException ChatError(ChatErrorType type, const std::string& message, ChatException::Details context,
                        ExceptionPtr inner = nullptr) {
  return ChatException(type, message, std::move(inner), std::move(context));
}

// The counters stay null when the telemetry offers no metrics, so callers go through here instead
// of testing each one.
void Count(const std::shared_ptr<ICounter>& counter) {
  if (counter) counter->Add(1);
}

core::Task<> Pause(const RetrySettings& retry, const core::CancelToken& token) {
  // The delay is in seconds. Dividing by 1000.0 keeps the fraction, so 1500 ms becomes 1.5 s.
  return core::Delay(retry.RetryIntervalInMilliseconds / 1000.0, token);
}

}  // namespace

// The later initializers read `_services` and not the `services` parameter, which has been moved
// from by then. In the comma expression WithPrefix runs first and its result is dropped; the value
// is the new middleware.
ChatClient::ChatClient(ChatOptions options, Services services, IPlatformTelemetry& telemetry)
    : _options(std::move(options)),
      _services(std::move(services)),
      _logger(_services.Logger),
      _mutedPlayers(
          (_logger->WithPrefix("[Chat]"), std::make_shared<MutedPlayersMiddleware>(
                                              _logger, _services.Identification->ProjectId, PlayerId()))),
      _middlewares{_mutedPlayers} {
  // The muted players' filter stays in front, and the middlewares from the options follow in their
  // own order. IsAllowed stops at the first refusal, so these don't see messages of muted players.
  _middlewares.insert(_middlewares.end(), _options.Middlewares.begin(), _options.Middlewares.end());
  IPlatformMetrics* const metrics = telemetry.Metrics();
  // Without metrics the histogram and the counters stay null, which Count and Disconnect both
  // check for.
  if (!metrics) return;
  const std::string prefix = "orvane.platform.sdk.chat.";
  _connectionDuration = metrics->CreateHistogram(prefix + "connection_duration_seconds",
                                                 "Duration of chat connection sessions", "seconds");
  _reconnections = metrics->CreateCounter(prefix + "reconnection_attempts_total",
                                          "Total number of chat reconnection attempts", "attempts");
  _sent = metrics->CreateCounter(prefix + "messages_sent_successfully",
                                 "Total number of chat messages sent successfully", "messages");
  _notSent = metrics->CreateCounter(prefix + "messages_sent_failed",
                                    "Total number of chat messages that failed to send", "messages");
  _received = metrics->CreateCounter(prefix + "messages_received", "Total number of chat messages received",
                                     "messages");
}

std::string ChatClient::TopicOf(const std::string& roomId) const {
  return ChatUtils::GetTopicFromRoomId(_services.Identification->ProjectId, roomId);
}

void ChatClient::SetStatus(ChatConnectionStatus status) {
  // The new status is stored before the event goes out, so a handler that asks for the status sees
  // the new one. Setting the same status again raises no event.
  const ChatConnectionStatus old = std::exchange(_status, status);
  if (old != status) OnConnectionStatusChanged(old, status);
}

std::vector<std::string> ChatClient::MutedPlayers() const {
  // The caller gets a copy, which later changes to the middleware's set don't touch.
  const auto& muted = _mutedPlayers->MutedPlayers();
  return {muted.begin(), muted.end()};
}

core::Task<Result<>> ChatClient::Connect(std::string username, std::string password,
                                         core::CancelToken token) {
  if (_mqtt && _mqtt->IsConnected()) {
    _logger->LogInfo("Already connected");
    co_return Result<>();
  }
  // A newer Connect replaces a pending one. The new source is built on the caller's token, so the
  // attempt can be ended by the caller as well as by Disconnect, Dispose or the next Connect,
  // which cancel `_connecting`.
  _connecting.Cancel();
  _connecting = core::CancelSource{token};
  token = _connecting.Token();
  if (_options.AutoRegistration) {
    _logger->LogInfo("AutoRegistration is enabled, attempting to register user");
    // Runs on each Connect that gets this far, not just the first. That works because Register
    // treats an existing player as success. A failure here ends Connect before the broker is
    // tried.
    const Result<> registered = co_await Register(username, password, token);
    if (!registered.IsSuccessful()) {
      _logger->LogError(*registered.Exception(), "AutoRegistration failed");
      co_return registered;
    }
  }
  const RetrySettings& retry = _options.ConnectionRetry;
  if (!retry.Enabled) co_return co_await ConnectOnce(username, password, token);
  // MaxRetries counts the first attempt too: with 3 there are at most three calls of ConnectOnce,
  // with two pauses and two counted reconnections between them. With 0 the loop is skipped and the
  // error below is returned.
  for (int32_t attempt = 1; attempt <= retry.MaxRetries; ++attempt) {
    _logger->LogInfo("Connection attempt {0}/{1}", {attempt, retry.MaxRetries});
    const Result<> connected = co_await ConnectOnce(username, password, token);
    if (connected.IsSuccessful()) co_return connected;
    // Leaves before the pause, as no attempt would follow it.
    if (attempt == retry.MaxRetries) break;
    Count(_reconnections);
    _logger->LogWarning("Retrying in {0}ms...", {retry.RetryIntervalInMilliseconds});
    co_await Pause(retry, token);
  }
  _logger->LogError("Failed to connect after {0} attempts", {retry.MaxRetries});
  const std::string attempts = std::to_string(retry.MaxRetries);
  // The causes of the single failures are in the log, written by ConnectOnce. This error carries
  // just the number of attempts.
  co_return Result<>::Error(ChatError(ChatErrorType::NetworkError,
                                      "Failed to connect after " + attempts + " attempts",
                                      {{"operation", "Connect"}, {"attempts", attempts}}));
}

core::Task<Result<>> ChatClient::Register(std::string username, std::string password,
                                          core::CancelToken token) {
  ChatException::Details context{{"operation", "AutoRegisterUser"}};
  try {
    const std::string custom = _options.CustomServer ? _options.CustomServer->ChatAuthBaseUrl : "";
    NetworkRequest request = ChatUserRequest(ChatServiceUrl(custom, PlatformServiceHosts().ChatAuthHost),
                                             _services.Identification->ProjectId, username, "register",
                                             json::Object({{"password", password}}));
    // Kept for the logs and the error details, because the request is moved away in the next
    // statement.
    const std::string url = request.Url;
    const auto answer =
        co_await SendChatRequest<std::string>(*_services.NetworkClient, std::move(request), token);
    const int32_t status = answer.StatusCode;
    // The conflict status means that the player exists already, which is the state that
    // registration is meant to reach, so Connect can go on.
    if (status == 409) {
      _logger->LogInfo("Player {0} already registered", {username});
      co_return Result<>();
    }
    if (status > 0 && !HasFailed(answer)) {
      _logger->LogInfo("Player {0} successfully registered", {username});
      co_return Result<>();
    }
    const std::string reason = answer.Error ? answer.Error->Message : "";
    context["playerId"] = username;
    context["statusCode"] = std::to_string(status);
    context["url"] = url;
    // A positive status means that the server answered and refused. Otherwise there was no HTTP
    // answer, and the error below speaks of the network instead.
    if (status > 0) {
      _logger->LogError("Registration failed with status {0}: {1}", {status, reason});
      co_return Result<>::Error(
          ChatError(ChatErrorType::NetworkError, "Register failed: " + ReasonOf(answer), std::move(context)));
    }
    _logger->LogError("Network error during registration. URL: {0}, Error: {1}",
                      {url, reason.empty() ? "Unknown" : reason});
    context["error"] = reason.empty() ? "null" : reason;
    co_return Result<>::Error(
        ChatError(ChatErrorType::NetworkError,
                  "Network error during registration: " + (reason.empty() ? "Server not responding" : reason),
                  std::move(context)));
  } catch (const core::Cancelled&) {
    co_return Result<>::Error(
        ChatError(ChatErrorType::OperationCancelled, "Register was cancelled", std::move(context)));
  } catch (const std::exception& error) {
    _logger->LogError(error, "Register error");
    context["playerId"] = username;
    co_return Result<>::Error(ChatError(ChatErrorType::Unknown,
                                        "An unexpected error occurred during registration",
                                        std::move(context), MakeException(error)));
  }
}

core::Task<Result<>> ChatClient::ConnectOnce(std::string username, std::string password,
                                             core::CancelToken token) {
  // Starts from a clean state: the client of an earlier attempt is dropped and its waiting tasks
  // are cancelled before a new one is made. `_rooms` is left alone, so the observers outlive a
  // reconnection.
  DropConnection();
  SetStatus(ChatConnectionStatus::Connecting);
  // ReachBroker isn't a coroutine, so it has run to its end and set `_mqtt` when this call
  // returns. Just the broker's reply is still to come, and the copy below can therefore be taken
  // before the wait.
  const auto reached = ReachBroker(username, password, token);
  // Marks which client belongs to this attempt. During the waits below another Connect may put a
  // different one in `_mqtt`, and `fail` compares the two.
  const std::shared_ptr<net::IMqtt> mqtt = _mqtt;
  // If another call has connected meanwhile, its connection stays.
  const auto fail = [&](const ChatException& error) {
    if (mqtt == _mqtt) {
      DropConnection();
      SetStatus(ChatConnectionStatus::Disconnected);
    }
    return Result<>::Error(error);
  };
  try {
    const std::string refusal = co_await reached;
    if (!refusal.empty()) {
      _logger->LogError("Connection failed with result code: {0}", {refusal});
      co_return fail(ChatError(ChatErrorType::NetworkError, "MQTT connection failed: " + refusal,
                               {{"operation", "Connect"}, {"resultCode", refusal}}));
    }
    // The broker has forgotten the rooms: each session is a new one.
    std::vector<net::Subscription> rooms;
    for (const auto& [roomId, observers] : _rooms) rooms.push_back({TopicOf(roomId), net::QoS::BestEfforts});
    // The rooms go out in one request with one message id, so a single answer covers the list. The
    // status becomes Connected after that answer, and until then JoinOrLeave and SendOnce refuse
    // with NotConnected.
    if (!rooms.empty()) co_await WaitForAnswer(mqtt->Subscribe(rooms), token);
  } catch (const std::exception& error) {
    _logger->LogError(error, "Connection error");
    co_return fail(ChatError(ChatErrorType::Unknown, "An unexpected error occurred during connection",
                             {{"operation", "Connect"}}, MakeException(error)));
  }
  _logger->LogInfo("Successfully connected");
  // Disconnect measures the length of the session from here.
  _connectedAt = std::chrono::steady_clock::now();
  SetStatus(ChatConnectionStatus::Connected);
  co_return Result<>();
}

// Returns the reason if the broker can't be reached, else an empty string.
core::Task<std::string> ChatClient::ReachBroker(const std::string& username, const std::string& password,
                                                const core::CancelToken& token) {
  const std::optional<CustomServer>& custom = _options.CustomServer;
  const std::string host =
      custom && !custom->Host.empty() ? custom->Host : PlatformServiceHosts().ChatBrokerHost;
  const auto port = custom ? static_cast<uint16_t>(custom->Port) : kBrokerPort;

  // The handlers below share this source, and the first result settles the task: an empty string
  // for a connection, "Timeout" or "Error" for a failure. Cancelling the token ends the wait too.
  core::CompletionSource<std::string> source;
  source.CancelWith(token);
  const auto reached = source.GetTask();
  // The client id is the project id and the username joined by a colon: project "p1" and user
  // "ann" give "p1:ann".
  _mqtt = net::MqttClientFactory::CreateClient(username, _services.Identification->ProjectId + ":" + username,
                                               password);
  // The handlers are attached before InitClient starts the connection, so that no early event is
  // missed.
  _mqtt->Disconnected.Add<&ChatClient::OnConnectionLost>(this);
  _mqtt->Answered.Add<&ChatClient::OnAnswered>(this);
  _mqtt->PublishArrived = [this](const net::PublishArrivedArgs& args) {
    OnArrived(args);
    return true;
  };
  // The connection of this handler is kept in `_connected`, so that DropConnection can detach it
  // from the client.
  _connected = _mqtt->Connected.Add([source] { source.Complete(""); });
  _mqtt->InitClient(host, port, net::TlsContext::ForClient(),
                    [source = std::move(source)](net::NetWorkState state) {
                      if (state == net::NetWorkState::CONNECTING) return;  // `Connected` follows
                      source.Complete(state == net::NetWorkState::TIMEOUT ? "Timeout" : "Error");
                    });
  return reached;
}

void ChatClient::DropConnection() {
  // `_mqtt` is already null when the old client is told to disconnect, so code that runs in
  // response doesn't take it for the current one.
  if (const auto mqtt = std::exchange(_mqtt, nullptr)) mqtt->Disconnect();
  _connected.Disconnect();
  // The map is swapped for an empty one first. A task that resumes on its cancellation may then
  // register a new wait without changing the map that is being cleared.
  std::exchange(_awaited, {}).clear();  // cancels the tasks that wait
}

void ChatClient::OnConnectionLost() {
  _logger->LogWarning("The connection is lost");
  // The waits fail here, while DropConnection cancels them. JoinOrLeave therefore reports a lost
  // connection as NetworkError and a deliberate drop as OperationCancelled. The exchange empties
  // `_awaited` before a resumed task can add to it.
  for (const auto& [message, source] : std::exchange(_awaited, {}))
    source.Fail(core::InvalidOperation("the connection is lost"));
  // While the status is Connecting, ConnectOnce is still at work and sets the outcome itself.
  if (_status == ChatConnectionStatus::Connected) SetStatus(ChatConnectionStatus::Disconnected);
}

core::Task<Result<>> ChatClient::Disconnect(core::CancelToken) {
  _connecting.Cancel();  // or a pending Connect would go on
  // Having nothing to disconnect counts as success. An attempt that is still under way isn't
  // dropped here; the cancel above is left to end it.
  if (!_mqtt || !_mqtt->IsConnected()) {
    _logger->LogInfo("Already disconnected");
    return core::Task<Result<>>::Completed();
  }
  DropConnection();
  _logger->LogInfo("Successfully disconnected");
  const std::chrono::duration<double> duration = std::chrono::steady_clock::now() - _connectedAt;
  if (_connectionDuration) _connectionDuration->Observe(duration.count());
  SetStatus(ChatConnectionStatus::Disconnected);
  return core::Task<Result<>>::Completed();
}

// Unlike Disconnect, this drops the client whether or not it is connected, and it records no
// duration.
void ChatClient::Dispose() {
  _connecting.Cancel();
  DropConnection();
  SetStatus(ChatConnectionStatus::Disconnected);
}

// Takes the id that a subscribe or unsubscribe call has just returned. The source is stored before
// this method returns, so the caller must not wait for anything between sending the request and
// calling it, or the answer could arrive with no entry to complete.
core::Task<> ChatClient::WaitForAnswer(int32_t message, const core::CancelToken& token) {
  core::CompletionSource<> source;
  source.CancelWith(token);
  const auto answered = source.GetTask();
  _awaited.insert_or_assign(message, std::move(source));
  return answered;
}

void ChatClient::OnAnswered(int32_t message) {
  // The entry leaves the map before its task is completed, so the resumed code finds it gone. An
  // id that nobody waits for gives an empty result and is ignored.
  if (const auto awaited = _awaited.extract(message)) awaited.mapped().Complete();
}

core::Task<std::shared_ptr<IChatRoomSubscription>> ChatClient::Subscribe(
    std::string roomId, std::shared_ptr<IChatRoomObserver> observer, core::CancelToken token) {
  if (!observer)
    throw ChatError(ChatErrorType::InvalidInput, "Observer cannot be null",
                    {{"operation", "Subscribe"}, {"parameter", "observer"}});
  if (core::IsBlank(roomId))
    throw ChatError(ChatErrorType::InvalidInput, "Room ID cannot be null or empty",
                    {{"operation", "Subscribe"}, {"parameter", "roomId"}});
  // A room has an entry in `_rooms` while it has observers, so a missing entry means that the
  // broker must be asked first. If joining fails, the exception leaves `_rooms` without the room
  // and the observer unregistered.
  if (!_rooms.contains(roomId)) {
    const Result<> joined = co_await JoinOrLeave(true, roomId, token);
    if (!joined.IsSuccessful())
      throw ChatError(ChatErrorType::NetworkError,
                      "Failed to automatically join room '" + roomId + "' when subscribing observer",
                      {{"operation", "Subscribe"}, {"roomId", roomId}}, joined.Exception());
    _logger->LogDebug("Automatically joined room '{0}' via Subscribe", {roomId});
  }
  // Looked up after the wait, since `_rooms` may have changed in the meantime. The entry is
  // created here at the earliest, after the broker has answered.
  Observers& observers = _rooms[roomId];
  // Duplicates aren't filtered: an observer that subscribes twice is listed twice and gets each
  // message twice, until one of its handles is disposed.
  observers.push_back(observer);
  _logger->LogDebug("Added observer to room '{0}'. Total observers: {1}", {roomId, observers.size()});
  const auto subscription = std::make_shared<ChatRoomSubscription>(this, roomId, observer);
  // OnRoomJoined goes to the first observer of a room. A second one joins a room that is already
  // open and gets no such notice.
  if (observers.size() == 1)
    Tell(*observer, "OnRoomJoined", [&](IChatRoomObserver& first) { first.OnRoomJoined(roomId); });
  co_return subscription;
}

void ChatClient::Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer) {
  if (!observer)
    throw ChatError(ChatErrorType::InvalidInput, "Observer cannot be null",
                    {{"operation", "Unsubscribe"}, {"parameter", "observer"}});
  const auto room = _rooms.find(roomId);
  if (room == _rooms.end()) {
    _logger->LogDebug("Attempted to unsubscribe from room '{0}' but no observers exist", {roomId});
    return;
  }
  Observers& observers = room->second;
  // Removes one entry, so an observer that subscribed twice stays registered once. An observer
  // that isn't in the list changes nothing.
  if (const auto known = std::ranges::find(observers, observer); known != observers.end())
    observers.erase(known);
  _logger->LogDebug("Removed observer from room '{0}'. Remaining observers: {1}", {roomId, observers.size()});
  if (!observers.empty()) return;
  // Ends the life of `observers` and `room`, which must not be used below. The room goes before
  // the leave request is sent, so a later Subscribe joins again and a reconnection doesn't bring
  // it back.
  _rooms.erase(room);
  // Nobody waits for the result. JoinOrLeave takes the id by value, so it can finish after this
  // method has returned, and it turns a failed request into a Result instead of throwing. Without
  // a connection it just returns NotConnected.
  JoinOrLeave(false, roomId, {}).Forget();
  _logger->LogDebug("Automatically left room '{0}' (no more observers)", {roomId});
  Tell(*observer, "OnRoomLeft", [&](IChatRoomObserver& last) { last.OnRoomLeft(roomId); });
}

core::Task<Result<>> ChatClient::JoinOrLeave(bool joins, std::string roomId, core::CancelToken token) {
  const std::string what = joins ? "join" : "leave";
  const ChatException::Details context{{"operation", joins ? "JoinChatRoom" : "LeaveChatRoom"},
                                       {"roomId", roomId}};
  // Comes before `_mqtt` is used, because DropConnection leaves that pointer null.
  if (_status != ChatConnectionStatus::Connected)
    co_return Result<>::Error(ChatError(ChatErrorType::NotConnected,
                                        joins ? "ChatClient is not connected" : "Not connected", context));
  try {
    const std::string topic = TopicOf(roomId);
    const int32_t message =
        joins ? _mqtt->Subscribe(topic, net::QoS::BestEfforts) : _mqtt->Unsubscribe(topic);
    // Joining and leaving count as done when the broker has answered this message id, not when the
    // request is sent.
    co_await WaitForAnswer(message, token);
    co_return Result<>();
  } catch (const core::Cancelled&) {
    co_return Result<>::Error(ChatError(ChatErrorType::OperationCancelled,
                                        (joins ? "Join" : "Leave") + std::string(" chat room was cancelled"),
                                        context));
  } catch (const std::exception& error) {
    const std::string failure = "Failed to " + what + " chat room " + roomId;
    _logger->LogError(error, "Failed to {0} chat room {1}", {what, roomId});
    co_return Result<>::Error(ChatError(ChatErrorType::NetworkError, failure, context, MakeException(error)));
  }
}

core::Task<Result<>> ChatClient::SendMessage(OutgoingChatMessage message, core::CancelToken token) {
  const RetrySettings& retry = _options.MessageRetry;
  if (!retry.Enabled) co_return SendOnce(message, token);
  // As in Connect, the first attempt counts: MaxRetries of 2 gives two sends with one pause.
  // NotConnected is retried as well, which gives a reconnection time to finish.
  for (int32_t attempt = 1; attempt <= retry.MaxRetries; ++attempt) {
    const Result<> sent = SendOnce(message, token);
    // A cancelled token ends the loop with the result of this attempt, so the caller sees its
    // error and not the general one below.
    if (sent.IsSuccessful() || token.IsCancelled()) co_return sent;
    if (attempt == retry.MaxRetries) break;
    _logger->LogWarning("Message send failed (attempt {0}/{1}), retrying in {2}ms...",
                        {attempt, retry.MaxRetries, retry.RetryIntervalInMilliseconds});
    co_await Pause(retry, token);
  }
  _logger->LogError("Failed to send message after {0} attempts", {retry.MaxRetries});
  const std::string attempts = std::to_string(retry.MaxRetries);
  // Replaces the error of the last attempt, so the type is NetworkError even if that attempt found
  // no connection.
  co_return Result<>::Error(
      ChatError(ChatErrorType::NetworkError, "Failed to send message after " + attempts + " attempts",
                {{"operation", "SendMessage"}, {"attempts", attempts}, {"roomId", message.RoomId}}));
}

Result<> ChatClient::SendOnce(const OutgoingChatMessage& message, const core::CancelToken& token) {
  const ChatException::Details context{{"operation", "SendMessage"}, {"roomId", message.RoomId}};
  if (_status != ChatConnectionStatus::Connected)
    return Result<>::Error(ChatError(ChatErrorType::NotConnected, "Not connected", context));
  if (token.IsCancelled()) {
    Count(_notSent);
    return Result<>::Error(
        ChatError(ChatErrorType::OperationCancelled, "Send message was cancelled", context));
  }
  try {
    const std::string topic = TopicOf(message.RoomId);
    _logger->LogDebug("Sending message to topic: {0}", {topic});
    // Made anew for each attempt, so a message that is sent again carries a different id.
    const std::string id = foundation::UniqueId::Generate().ToString();
    _mqtt->Publish(topic, json::Write(ChatMessage::From(message, id, PlayerId()).Payload()),
                   net::QoS::BestEfforts, false);
    // Publishing with BestEfforts isn't followed by a wait for an answer. The count and the
    // success mean that the client took the message, not that somebody received it.
    Count(_sent);
    return {};
  } catch (const std::exception& error) {
    Count(_notSent);
    _logger->LogError(error, "Failed to send message");
    return Result<>::Error(
        ChatError(ChatErrorType::NetworkError, "Failed to send message", context, MakeException(error)));
  }
}

// The try covers the whole body, so a payload that can't be parsed, or a middleware or handler
// that throws, costs this one message and is logged. The exception doesn't reach the MQTT client
// that called.
void ChatClient::OnArrived(const net::PublishArrivedArgs& args) try {
  json::Value received = json::Parse(args.Payload, args.Topic);
  if (received.IsNull()) {
    _logger->LogError("Failed to deserialize message from topic: {0}", {args.Topic});
    return;
  }
  // The topic comes with the packet and not in the payload, so it is added before Read turns the
  // value into a message.
  received.Set("topic", args.Topic);
  ChatMessage message = ChatMessage::Read(received);
  if (IsAllowed(message)) {
    Count(_received);
    // Listeners of the client as a whole hear of the message before the observers of its room.
    OnNewMessage(message);
    NotifyRoomObservers(message.RoomId, "OnMessageReceived",
                        [&](IChatRoomObserver& observer) { observer.OnMessageReceived(message); });
  } else if (message.PlayerId == PlayerId()) {
    // Just the author learns that a message was refused. Refused messages of other players are
    // dropped without a notice, and the reason given is the same whichever check in IsAllowed
    // failed.
    constexpr BlockReason reason = BlockReason::CustomFilter;
    OnMessageBlocked(message, reason);
    NotifyRoomObservers(message.RoomId, "OnMessageBlocked",
                        [&](IChatRoomObserver& observer) { observer.OnMessageBlocked(message, reason); });
  }
} catch (const std::exception& error) {
  _logger->LogError(error, "Error handling incoming message");
}

void ChatClient::NotifyRoomObservers(const std::string& roomId, const char* notice,
                                     const std::function<void(IChatRoomObserver&)>& tell) {
  const auto room = _rooms.find(roomId);
  if (room == _rooms.end()) return;
  // Goes through a copy of the list. An observer may unsubscribe while it is told, which changes
  // the list or erases the room, and the copy also keeps the observers alive. One that is removed
  // during the loop still gets this notice.
  for (const auto& observer : Observers(room->second)) Tell(*observer, notice, tell);
}

void ChatClient::Tell(IChatRoomObserver& observer, const char* notice,
                      const std::function<void(IChatRoomObserver&)>& tell) {
  // An exception from one observer is logged here, so the others still get the notice and the
  // client's own work goes on.
  try {
    tell(observer);
  } catch (const std::exception& error) {
    _logger->LogError(error, "Observer threw exception in {0}", {notice});
  }
}

bool ChatClient::IsAllowed(ChatMessage& message) const {
  // The checks run from the message's own data to the middlewares, and the first refusal decides.
  // An empty message is refused without a log entry.
  if (message.Message.empty()) return false;
  if (message.IsBlocked) {
    _logger->LogDebug("Message {0} was blocked by backend moderation", {message.Id});
    return false;
  }
  for (const auto& middleware : _middlewares) {
    if (middleware->Process(message)) continue;
    _logger->LogDebug("Message {0} from player {1} was filtered out by middleware",
                      {message.Id, message.PlayerId});
    return false;
  }
  return true;
}

core::Task<Result<std::vector<ChatMessage>>> ChatClient::GetMessageHistory(std::string roomId,
                                                                           std::string username,
                                                                           int32_t limit,
                                                                           std::optional<int64_t> from,
                                                                           core::CancelToken token) {
  using History = Result<std::vector<ChatMessage>>;
  ChatException::Details context{{"roomId", roomId}};
  try {
    const std::string custom = _options.CustomServer ? _options.CustomServer->HistoryBaseUrl : "";
    NetworkRequest request{.Method = HTTPMethod::Get,
                           .Url = ChatServiceUrl(custom, PlatformServiceHosts().ChatHistoryHost) +
                                  "/v2/history/" + http::PercentEncoded(TopicOf(roomId), "/"),
                           .QueryParameters = {{"limit", std::to_string(limit)}, {"userid", username}}};
    // Without a start the parameter is left out, so the service chooses where the history begins.
    if (from) request.QueryParameters.emplace_back("from", std::to_string(*from));
    // Copied for the log and the error details before the request is moved into the call.
    const std::string url = request.Url;
    const auto answer =
        co_await SendChatRequest<json::Value>(*_services.NetworkClient, std::move(request), token);
    if (answer.Error) {
      _logger->LogError(
          "Failed to retrieve message history: {0} | StatusCode: {1} | Items: {2} | URL: {3}",
          {answer.Error->Message, answer.StatusCode, answer.Data.IsArray() ? answer.Data.Size() : 0, url});
      context["statusCode"] = std::to_string(answer.StatusCode);
      context["url"] = url;
      co_return History::Error(ChatError(ChatErrorType::NetworkError,
                                         "Failed to retrieve message history: " + answer.Error->Message,
                                         std::move(context)));
    }
    std::vector<ChatMessage> messages;
    // The answer may be unreadable as a whole, or one of its entries may be. Both end in the same
    // SerializationFailed error, so a single bad entry fails the request and no partial history is
    // returned.
    ExceptionPtr unreadable = answer.DeserializationException;
    if (!unreadable) try {
        for (const json::Value& entry : answer.Data.Items()) messages.push_back(ChatMessage::Read(entry));
      } catch (const core::Error& error) {
        unreadable = MakeException(error);
      }
    if (unreadable) {
      _logger->LogError(*unreadable, "Failed to deserialize history response");
      co_return History::Error(ChatError(ChatErrorType::SerializationFailed,
                                         "Failed to deserialize message history response", std::move(context),
                                         unreadable));
    }
    // History passes the same filter as live messages, so muted players are missing from it too.
    // The caller can get fewer messages than it asked for: with a limit of 50 and 3 refused, at
    // most 47 remain. Observers aren't told about the refused ones.
    std::erase_if(messages, [this](ChatMessage& message) {
      if (IsAllowed(message)) return false;
      _logger->LogDebug("Historical message from '{0}' was filtered out", {message.PlayerId});
      return true;
    });
    co_return History(std::move(messages));
  } catch (const core::Cancelled&) {
    co_return History::Error(
        ChatError(ChatErrorType::OperationCancelled, "History request was cancelled", std::move(context)));
  } catch (const std::exception& error) {
    _logger->LogError(error, "Unexpected error retrieving message history");
    co_return History::Error(ChatError(ChatErrorType::Unknown,
                                       "An unexpected error occurred while retrieving message history",
                                       std::move(context), MakeException(error)));
  }
}

}  // namespace platform
