#pragma once

#include "match/netcode/messages/networking_config.h"
#include "match/netcode/messages/server.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace server {

// Connects the match server with its players, and counts and logs what comes through. Only the match router
// knows to which match a connection belongs.
class GameplayServer final : public core::Object {
 public:
  using ConnectionPtr = match::IServer::ConnectionPtr;
  using Handler = match::IServer::Handlers::Handler;
  using TagsOf = std::function<match::MatchTags(int32_t connectionId)>;

  GameplayServer(std::shared_ptr<match::IServer> server, match::NetworkingConfig connectionConfig,
                 const match::GameplayRemoteConfig& remoteConfig);

  core::Event<const ConnectionPtr&> OnDisconnectedHandler;
  const match::NetworkingConfig ConnectionConfig;
  const match::GameplayRemoteConfig GameplayRemoteConfig;

  void Initialize(int32_t port);  // throws a core::InvalidOperation if the port can't be had
  void Update();                  // call every frame: handles everything that has come in
  void DisconnectAllClients();    // they may join again
  void Stop();

  void SetupMatchTags(TagsOf getTags);
  void RegisterHandler(match::GameplayMsg code, Handler handler);
  void UnregisterHandler(match::GameplayMsg code) { _server->UnregisterHandler(code); }
  void Send(const match::Packet& packet, std::span<const int32_t> connectionIds);

  match::INetworkConnectionPool& ConnectionPool() { return _server->ConnectionPool(); }

 private:
  match::MatchTags TagsFor(int32_t connectionId) const {
    return _getTags ? _getTags(connectionId) : match::MatchTags();
  }
  void OnConnected(ConnectionPtr connection);
  void OnConnectError(int32_t connectionId, const match::NetworkingError& error);
  void OnDisconnected(ConnectionPtr connection);
  void OnDataError(ConnectionPtr connection, const match::NetworkingError& error);
  void OnUnknownMessageType(ConnectionPtr connection, const match::NetworkingError& error);

  void ReportHandled();

  // Messages handled since the last update. Equal ones are reported to the metrics together.
  struct Handled {
    int32_t connection = 0;
    match::GameplayMsg code{};
    int32_t status = 0;
    std::string error;
    auto operator<=>(const Handled&) const = default;
  };
  struct Count {
    match::MatchTags tags;
    int64_t messages = 0;
  };
  void CountHandled(const Handled& handled);

  // Refusals cost time and lines in the log, so a connection with this many in a row is ignored.
  static constexpr int32_t kMaxRefusals = 20;
  bool IsIgnored(int32_t connection) const;

  const std::shared_ptr<match::IServer> _server;
  TagsOf _getTags;
  std::map<Handled, Count> _handled;
  std::unordered_map<int32_t, int32_t> _refusals;  // in a row, by connection
};

}  // namespace server
