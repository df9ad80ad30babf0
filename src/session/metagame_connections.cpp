#include "session/metagame_connections.h"

#include "liveops/api/liveops_tools.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/session_clients.h"
#include "net/metagame/i_metagame_client.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/support/connection_ui_handler.h"

namespace session {

void MetagameConnections::ListenToMetagame(bool listen) {
  if (!_services) return;
  net::IMetagameClient& client = *_services->MetagameClient;
  client.SetHandler(listen ? _handler : std::make_shared<net::NullMetagameClientHandler>());
  if (listen) {
    // A connection that was made during the match has no login yet.
    if (IsInitialized())
      _handler->OnDisconnected(client, nullptr);
    else if (!_wasConnected)
      client.TryDisconnect();
    return;
  }
  _wasConnected = client.IsConnected();
  // Nothing else would dismiss these messages about a lost connection, which would cover the match.
  _services->ConnectionUiHandler->DismissConnectionErrorPopup();
  _services->Wireframe->DismissLoading(kMetagameLoading);
}

void MetagameConnections::ConnectChat(bool connect) {
  if (!_services) return;
  metagame::IChatClient& chat = *_services->Clients->Chat;
  connect ? chat.Connect() : chat.Disconnect(false);
}

void MetagameConnections::SetLiveopsToolsActive(bool active) {
  if (_services) _services->LiveopsTools->SetToolsActive(active);
}

bool MetagameConnections::IsInitialized() const {
  return _services && _services->MetagameClient->IsInitialized();
}
bool MetagameConnections::IsConnected() const {
  return !_services || _services->MetagameClient->IsConnected();
}

}  // namespace session
