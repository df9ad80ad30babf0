#include "app/client/local_server.h"

#include "app/server/server_delegate.h"
#include "match/netcode/client/gameplay_client.h"

namespace app {

static std::shared_ptr<ServerDelegate> StartServer(LocalServer::ChangeMatch changeMatch) {
  server::ServerDefines defines = server::ServerDefines::Get();
  defines.listenPort = 0;  // any free port
  return core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone, std::move(changeMatch));
}

LocalServer::LocalServer(ChangeMatch changeMatch) : _server(StartServer(std::move(changeMatch))) {}

LocalServer::~LocalServer() {
  if (_gameplayClient) _gameplayClient->Disconnect();
  _server->End();
}

void LocalServer::SetClient(std::shared_ptr<match::GameplayClient> client) {
  _gameplayClient = std::move(client);
  _clientConnected = true;
}

void LocalServer::DisconnectClient() {
  _clientConnected = false;
  if (_gameplayClient) _gameplayClient->Disconnect();
}
void LocalServer::ReconnectClient() {
  _clientConnected = true;
  if (_gameplayClient) _gameplayClient->ForceDisconnect();  // the client notices it and joins again
}
void LocalServer::ForceClientDisconnection() {
  if (_gameplayClient) _gameplayClient->ForceDisconnect();
}

void LocalServer::ForceServerDisconnection() { _server->DisconnectAllClients(); }
void LocalServer::PauseServer() { _server->SetPaused(true); }
void LocalServer::ResumeServer() { _server->SetPaused(false); }
bool LocalServer::IsServerRunning() const { return !_server->IsPaused(); }

}  // namespace app
