#include "app/client/online_player.h"

#include "app/client/remote_settings.h"
#include "engine/core/delay.h"
#include "engine/core/environment.h"
#include "engine/core/json.h"
#include "foundation/json/simple_json_converter.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/matchmaking/matchmaking_client.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client.h"
#include "net/metagame/metagame_client_queue.h"

namespace app {

namespace {

const metagame::MetagameConfigCollection& Configs() {
  static const auto configs = metagame::MetagameConfigCollection::Offline();
  return configs;
}

// Ends once the server has told what the match is like.
core::Task<match::PrepareMatchMessage> Join(match::GameplayClient& client, const std::string& accessToken) {
  core::CompletionSource<match::PrepareMatchMessage> prepared;
  client.OnMatchCancelled([prepared] { prepared.Fail(core::InvalidOperation("the match was cancelled")); });
  client.Connect(
      accessToken, nullptr,
      [prepared](const match::PrepareMatchMessage& message) { prepared.Complete(message); },
      [prepared](const match::GameplayErrorMessage& error) {
        prepared.Fail(core::InvalidOperation("the match server refused: " + error.Message));
      },
      false);
  return prepared.GetTask();
}

}  // namespace

// Keeps the connection, for as long as it takes, and says when it stands.
class OnlinePlayer::Connection final : public core::Object, public net::IMetagameClientHandler {
 public:
  core::Task<> Stands() const { return _connected.GetTask(); }  // fails when it can't be made for a while
  int32_t Losses() const { return _losses; }

  void OnConnected(net::IMetagameClient&) override { Complete(); }
  void OnFailedToConnect(net::IMetagameClient& client, const net::NetworkError* error) override {
    constexpr int32_t patience = 15;  // times
    if (++_failures % patience == 0)
      std::exchange(_connected, {})
          .Fail(core::InvalidOperation(error ? error->Description : "no connection to the back end"));
    core::RealDelay(1).Then(this, [&client](const core::Task<>&) { client.Reconnect(); });
  }
  void OnReconnected(net::IMetagameClient&) override { Complete(); }
  void OnDisconnected(net::IMetagameClient& client, const net::NetworkError* error) override {
    ++_losses;
    _connected = {};
    Disconnected(client, error);
    client.Reconnect();
  }
  void OnKicked(net::IMetagameClient&) override {}
  void OnApplicationPause(net::IMetagameClient&, bool) override {}
  void SetSkipPauseDisconnect(bool) override {}

 private:
  void Complete() {
    _failures = 0;
    _connected.Complete();
  }

  core::CompletionSource<> _connected;
  int32_t _failures = 0, _losses = 0;
};

OnlinePlayer::OnlinePlayer() : _connection(core::Make<Connection>()) {
  const core::Environment::Address metagame = core::Environment::At("metagame");
  constexpr int32_t retries = 5;
  _client =
      core::Make<net::MetagameClient>(metagame.host, metagame.port, std::make_shared<net::TarrowClient>(),
                                      std::make_shared<foundation::SimpleJsonProcessor>(), retries);
  _lanes = core::Make<net::MetagameClientQueue>(_client);
  _queue = net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(_client, _lanes);
  const auto localize = [](const std::string& name) { return name; };
  _matchmaking = std::make_shared<metagame::MatchmakingClient>(
      metagame::MatchmakingMode::Default,
      metagame::MatchmakingClient::Services{
          std::make_shared<metagame::MetagameRegionCache>(), _client, _queue,
          std::make_shared<match::LocalGameplayMatchFactory>(Configs(), localize)});
  _client->SetHandler(_connection);
  _client->Connect();
}

OnlinePlayer::~OnlinePlayer() { _client->Dispose(); }

core::Task<> OnlinePlayer::SignUp() {
  co_await _connection->Stands();
  const json::Value created = co_await _queue->RequestAsync("metagame.playerHandler.create");
  _id = created["playerPublicID"].Text();
  _accessToken = created["playerAccessToken"].Text();
  ApplyRemoteSettings(created["remoteConfigs"]);
  LoggedIn();
}

// A server that has just been started takes a moment until the back end sends it matches.
core::Task<> OnlinePlayer::WaitForServers() {
  constexpr int32_t tries = 100;
  for (int32_t i = 0; i < tries; ++i) {
    co_await _connection->Stands();
    const json::Value rooms = co_await _queue->RequestAsync("metagame.matchmakingHandler.getRoomsForPing");
    if (rooms["ips"].Size() > 0) co_return;
    co_await core::Delay(0.1);
  }
  throw core::InvalidOperation("no match server is running");
}

core::Task<metagame::FoundMatch> OnlinePlayer::Search(std::string tourId) {
  if (_id.empty()) co_await SignUp();
  co_await WaitForServers();
  // The back end forgets who looks for a match when their connection is lost.
  const core::Connection lost = _connection->Disconnected.Add(
      [matchmaking = _matchmaking](auto&, auto*) { matchmaking->UnsubscribeFromMatchFoundRoute(); });
  const json::Value login = json::Object({{"accessToken", _accessToken}});
  const core::Task<metagame::FoundMatch> search = _matchmaking->RequestMatch(tourId, login);
  co_await search.Ended();
  if (search.IsCancelled()) throw core::InvalidOperation("the connection to the back end was lost");
  co_return search.Get();
}

core::Task<match::ClientMatch::Settings> OnlinePlayer::FindMatch(std::string tourId) {
  core::Task<metagame::FoundMatch> search;
  int32_t losses;
  do {
    losses = _connection->Losses();
    search = Search(tourId);
    co_await search.Ended();
  } while (search.HasFailed() && losses != _connection->Losses());
  const metagame::FoundMatch found = std::move(search).Take();
  const match::PrepareMatchMessage prepared = co_await Join(*found.Client, _accessToken);
  match::ClientMatch::Settings settings;
  settings.Match = match::MatchDataFactory::CreateMatchData(found.Data, prepared, *Configs().MatchesConfig);
  settings.PublicId = _id;
  settings.Client = found.Client;
  settings.RemoteConfig = found.RemoteConfig;
  settings.RemoteConfig.Store();
  settings.Terrain = Configs().TourConfig->GetTerrainTypeByTourId(tourId);
  co_return settings;
}

}  // namespace app
