/*
 * Keeps a connection to the chat topic of the player's current club. A change of club drops the
 * old connection and starts a chain: authorization, broker connection, subscription, then the
 * request for the history. One cancel source covers the chain, so that a newer attempt or a
 * disconnect stops an older one. Messages from the broker and from the history pass through the
 * same reader, which checks and shortens them before the chat manager gets them. Notices among
 * them can make the listener load the club again.
 */
#include "metagame/chat/chat_client.h"

#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/core/ref.h"
#include "engine/core/utf8.h"
#include "engine/http/http_client.h"
#include "foundation/security/crypto.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using net::NetWorkState;
using platform::Logger;

ChatClient::ChatClient(std::shared_ptr<MetagameClubClient> clubClient,
                       std::shared_ptr<const IMetagameClubCacheReadonly> clubCache,
                       std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                       std::shared_ptr<const MetagameChatConfig> metagameChatConfig,
                       std::shared_ptr<const foundation::IClock> clock, ChatEnvironmentData environment)
    : BaseChatClient(clubCache, playerCache, std::move(metagameChatConfig), clock),
      _clubClient(std::move(clubClient)),
      _environment(std::move(environment)),
      _chatListener(clock, [this] { LoadClub().Forget(); }) {
  // A player who is already in a club starts connecting here, without waiting for Subscribe or a
  // change of the cache.
  OnClubCacheChanged(*_clubCache);
}

void ChatClient::Subscribe() {
  _clubCache->AddCacheObserverCallback<&ChatClient::OnClubCacheChanged>(this, true);
}

void ChatClient::Dispose() {
  _clubCache->RemoveObserverCallback<&ChatClient::OnClubCacheChanged>(this);
  // Set before disconnecting and never reset, so that a late retry or a lost connection that calls
  // Connect gets no further.
  _disposed = true;
  Disconnect(true);
}

void ChatClient::OnClubCacheChanged(const IMetagameClubCacheReadonly& club) {
  const std::string clubId = club.ClubId();
  if (clubId == _clubId) return;
  if (!_clubId.empty()) Disconnect(false);
  _clubId = clubId;
  Connect();
}

// Sends only one request at a time, however many notices arrive.
core::Task<> ChatClient::LoadClub() {
  const core::Ref<ChatClient> self = this;
  // Set before the check below, so that a loop that is already running sees it. Three notices
  // during one request lead to one further request, not three.
  _hasClubChanged = true;
  if (std::exchange(_isLoadingClub, true)) co_return;
  // The flag is cleared before the request starts, as a notice during the request may tell of a
  // change that the answer lacks.
  while (self && !_clubId.empty() && std::exchange(_hasClubChanged, false)) {
    const auto loading = _clubClient->GetClub(_clubId);  // which updates the cache
    co_await loading.Ended();
  }
  if (self) _isLoadingClub = false;
}

void ChatClient::Connect() {
  if (_disposed || IsConnected() || _clubId.empty() || !_metagameChatConfig->Enabled) return;
  _connecting.Cancel();  // only the latest attempt counts, as its password replaces all earlier ones
  _connecting = core::CancelSource();
  Authorize(_connecting.Token()).Forget();
}

core::Task<> ChatClient::Authorize(core::CancelToken token) {
  const auto authorizing = _clubClient->AuthorizeInChat();
  co_await authorizing.Ended();
  // Checked before the result is stored: the answer to an outdated attempt mustn't overwrite the
  // access of a newer one.
  if (token.IsCancelled()) co_return;
  try {
    _access = authorizing.Get();
  } catch (const net::MetagameClientResponseException& error) {
    // Only a Forbidden answer is taken as a ban, which isn't retried. Other codes lead to a new
    // authorization after a wait.
    if (error.Code() != foundation::TarrowCodes::Forbidden) {
      TryAgain(token).Forget();
      co_return;
    }
    const auto ban = metagame::BanInfo::FromJson(error.Response.Payload());
    Logger::LogError((ban.IsChildBlocked() ? "Child blocked from chat: " : "Banned from chat with error: ") +
                     error.Code());
    _chatManager.BannedFromChat(ban);
    co_return;
  }
  // If the access comes without a login, the client makes one from the public id and publishes its
  // messages itself.
  _publishesDirectly = _access.Login.empty();
  if (_publishesDirectly) _access.Login = "rudara:" + _playerCache->PublicId();
  _chatManager.AddObserver(&_chatListener);
  ConnectToBroker(token).Forget();
}

// Each further refusal makes the wait longer.
core::Task<> ChatClient::TryAgain(core::CancelToken token) {
  constexpr int32_t slowest = 10;
  // With a timeout of 2000 ms the waits are 2, 4, 6 seconds and so on, up to 20 from the tenth
  // refusal.
  _nRefusals = std::min(_nRefusals + 1, slowest);
  co_await core::RealDelay(_nRefusals * _metagameChatConfig->ReconnectionTimeoutInMs / 1000.0, token);
  Connect();
}

core::Task<> ChatClient::ConnectToBroker(core::CancelToken token) {
  while (true) {
    const NetWorkState state = co_await Attempt();
    // By now a newer attempt may own the client. Without this check, another round would drop its
    // connection.
    token.ThrowIfCancelled();
    if (state == NetWorkState::CONNECTING) break;
    co_await core::RealDelay(_metagameChatConfig->ReconnectionTimeoutInMs / 1000.0, token);
    if (_nReconnectionAttempts > _metagameChatConfig->MaxReconnectionAttempts) {
      const std::string limit = std::to_string(_metagameChatConfig->MaxReconnectionAttempts);
      platform::ObservabilityToolsWrapper::Log(
          "Exception thrown in Mqtt Connect code: Max reconnection attempts " + limit +
          " exceeded..\n Aborting and moving on...");
      co_return;
    }
    ++_nReconnectionAttempts;
  }
  _nReconnectionAttempts = _nRefusals = 0;
}

core::Task<NetWorkState> ChatClient::Attempt() {
  DropClient();
  _client = net::MqttClientFactory::CreateClient(_access.Login, _access.Login, _access.Password);
  _client->Connected.Add<&ChatClient::OnClientConnected>(this);
  _client->Disconnected.Add<&ChatClient::OnClientLost>(this);
  // The history is requested only after the subscription, so that no message in between gets lost.
  _subscribed = _client->Answered.Add([this](int32_t) { GetChatHistory(_connecting.Token()).Forget(); });
  _client->PublishArrived = [this](const net::PublishArrivedArgs& args) { return OnMessageReceived(args); };
  // Turns the callback of InitClient into a task to wait for. The task has to be taken before the
  // source moves into the lambda.
  core::CompletionSource<NetWorkState> source;
  auto state = source.GetTask();
  _client->InitClient(_environment.Server.host, _environment.Server.port, _environment.Tls,
                      [source = std::move(source)](NetWorkState state) { source.Complete(state); });
  return state;
}

void ChatClient::OnClientConnected() {
  _client->Subscribe(Topic(), net::QoS::BestEfforts);
  _chatManager.ChatConnected();
}

void ChatClient::OnClientLost() {
  _chatManager.ChatDisconnected(false);
  // Starts over with authorization instead of using the old password again.
  Connect();
}

// Shortens a text without splitting a character. `longest` is in UTF-16 units, as in the chat's input field.
static void Shorten(std::string& text, int32_t longest) {
  std::string_view rest = text;
  while (!rest.empty()) {
    // `left` counts the bytes from the current character on, so the cut keeps what stands before
    // it. With a limit of 3, two letters and an emoji of 4 bytes count 1 + 1 + 2, which is too
    // long: the 6 bytes shrink to 2.
    const size_t left = rest.size();
    // Characters above 0xFFFF take two units in UTF-16.
    longest -= core::utf8::Take(rest) > 0xFFFF ? 2 : 1;
    if (longest < 0) return text.resize(text.size() - left);
  }
}

// Reads a message that a member's client sent. Returns an empty list if the message is malformed.
std::vector<ChatMessage> ChatClient::Read(const std::string& payload) const {
  // In seconds. A message from further in the future is ignored: it would count as the newest until then, and
  // push others out of the list.
  constexpr int64_t furthest = 3600;
  std::vector<ChatMessage> messages;
  if (payload.size() > ChatMessage::MaxBytes) return messages;
  // A return in here leaves only the lambda, and the list stays empty.
  core::Guarded("chat message", [&] {
    ChatMessage message = ChatMessage::FromJson(payload, _playerCache->PublicId());
    if (message.timestamp > _clock->Now() + furthest) return;
    const int32_t longest = _metagameChatConfig->MessageMaxLength;
    if (message.type == ChatMessage::Type::UserMessage) Shorten(message.message, longest);
    for (ChatUser* user : {&message.requestor, &message.target}) Shorten(user->name, longest);
    if (message.messageContent) {
      auto content = std::make_shared<ReplayMessageContent>(*message.messageContent);
      for (std::string* name : {&content->playerName, &content->opponentName}) Shorten(*name, longest);
      message.messageContent = std::move(content);
    }
    messages.push_back(std::move(message));
  });
  return messages;
}

bool ChatClient::OnMessageReceived(const net::PublishArrivedArgs& args) {
  _chatManager.AddMessage(Read(args.Payload));
  return true;
}

// Asks again if the answer is lost. Otherwise the chat would look empty until the next connection.
core::Task<> ChatClient::GetChatHistory(core::CancelToken token) {
  const std::string url = _environment.HistoryServerUrl + "/history/" + Topic() + "?userid=" + _access.Login +
                          "&limit=" + std::to_string(_metagameChatConfig->MessageStorageLimit);
  const std::string login = "Basic " + foundation::ToBase64(_access.Login + ":" + _access.Password);
  while (true) {
    // Built anew in each round, since sending moves it away.
    http::Request request{.url = url, .patience = 30, .unpacks = true};
    request.headers = {{"Authorization", login}};
    const http::Response response = co_await http::Send(std::move(request), token);
    if (response.IsSuccess()) co_return OnChatHistory(response.body);
    Logger::LogError("Failed to get chat history. Code: {0} {1} url: {2}",
                     {response.status, response.error, url});
    if (!response.IsWorthRepeating()) co_return;
    co_await core::RealDelay(_metagameChatConfig->ReconnectionTimeoutInMs / 1000.0, token);
  }
}

void ChatClient::OnChatHistory(const std::string& text) {
  const json::Value history = json::Parse(text, "chat history");
  std::vector<ChatMessage> messages;
  // Each payload is put at the front, which turns the order round: C, B, A arrives and A, B, C is
  // added. Entries without a text payload are skipped.
  for (const json::Value& entry : history.Items())  // the latest first
    if (const json::Value& payload = entry["payload"]; payload.IsText())
      std::ranges::move(Read(payload.Text()), std::inserter(messages, messages.begin()));
  _chatManager.AddMessage(std::move(messages));
  _chatManager.OnGetHistoryEnd();
}

void ChatClient::Send(const std::string& message, ChatMessage::Type type, bool shouldModerate) {
  if (message.empty() || !IsConnected()) return;
  // Unlike in the mock, nothing is added to the list here: the message appears when it arrives
  // through the topic.
  if (_publishesDirectly)
    _client->Publish(Topic(), MakeMessage(message, type, shouldModerate).ToJson(), net::QoS::BestEfforts,
                     false);
  else
    _clubClient->SayInChat(type, message).Forget();
}

void ChatClient::Disconnect(bool disposing) {
  // Asked before DropClient, which clears the client and so would make the answer false.
  const bool wasConnected = IsConnected();
  _connecting.Cancel();
  DropClient();
  if (disposing && !wasConnected) return;
  _chatManager.RemoveObserver(&_chatListener);
  // Also reached on a change of club when the connection was already lost, so that the old club's
  // messages don't show in the new one.
  _chatManager.Clear();
  _chatManager.ChatDisconnected(disposing);
}

void ChatClient::DropClient() {
  // The member is cleared before Disconnect is called, so code that runs during the call already
  // finds no client. The local pointer keeps the object alive until the call has ended.
  if (const auto client = std::exchange(_client, nullptr)) client->Disconnect();
}

}  // namespace metagame
