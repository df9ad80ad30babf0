#pragma once

#include "match/assembly/factory/server_match.h"

namespace match {
class GameplayClient;
}

namespace app {

class ServerDelegate;

// A match server in the player's own program, without a back end, and his way to it over the network: for those who look
// at how a match stands bad connections.
class LocalServer : public core::Object {
 public:
  using ChangeMatch = std::function<void(match::ServerMatch::Settings&)>;  // of each, before it is created
  explicit LocalServer(ChangeMatch changeMatch = nullptr);
  ~LocalServer() override;

  ServerDelegate& Server() const { return *_server; }
  void SetClient(std::shared_ptr<match::GameplayClient> client);  // of the latest match

  void DisconnectClient();
  void ReconnectClient();
  bool IsClientDisconnected() const { return !_clientConnected; }
  void ForceClientDisconnection();  // as if it were lost
  void ForceServerDisconnection();  // of all its players
  void PauseServer();
  void ResumeServer();
  bool IsServerRunning() const;

 private:
  const std::shared_ptr<ServerDelegate> _server;
  std::shared_ptr<match::GameplayClient> _gameplayClient;
  bool _clientConnected = false;
};

}  // namespace app
