#pragma once

#include "match/assembly/factory/server_match.h"

namespace match {
class GameplayClient;
}

namespace app {

class ServerDelegate;

// A match server in the player's own program, without a back end, to which the player connects over the
// network. For testing how matches cope with bad connections.
class LocalServer : public core::Object {
 public:
  using ChangeMatch = std::function<void(match::ServerMatch::Settings&)>;  // before each match is created
  explicit LocalServer(ChangeMatch changeMatch = nullptr);
  ~LocalServer() override;

  ServerDelegate& Server() const { return *_server; }
  void SetClient(std::shared_ptr<match::GameplayClient> client);  // the client that plays the latest match

  void DisconnectClient();
  void ReconnectClient();
  bool IsClientDisconnected() const { return !_clientConnected; }
  void ForceClientDisconnection();  // as if the connection were lost
  void ForceServerDisconnection();  // disconnects all players
  void PauseServer();
  void ResumeServer();
  bool IsServerRunning() const;

 private:
  const std::shared_ptr<ServerDelegate> _server;
  std::shared_ptr<match::GameplayClient> _gameplayClient;
  bool _clientConnected = false;
};

}  // namespace app
