#include "net/bot_network_connection.h"

#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/prepare_match_message.h"

namespace net {

using match::GameplayMsg;
using match::IServer;

bool BotNetworkConnection::Send(const match::Packet& packet) {
  switch (packet.Code()) {
    case GameplayMsg::EndMatch:
    case GameplayMsg::CancelMatch:
      Schedule(0, [](IServer& server, IServer::ConnectionPtr self) { server.OnDisconnectedHandler(self); });
      break;
    case GameplayMsg::PrepareMatch: {
      const auto prepare = match::ByteReader(packet.Body()).ReadMessage<match::PrepareMatchMessage>();
      Schedule(static_cast<float>(prepare.StartDelay), [](IServer& server, IServer::ConnectionPtr self) {
        const auto handler = server.handlers.Find(GameplayMsg::ReadyForMatch);
        match::ByteReader nothing({});
        if (handler) (*handler)({self, nothing});
      });
      break;
    }
    default: break;
  }
  return true;
}

void BotNetworkConnection::Schedule(float afterSeconds, void (*action)(IServer&, IServer::ConnectionPtr)) {
  const auto react = [id = _id, server = _server, runLater = _runLater, action] {
    if (server) action(*server, std::make_shared<BotNetworkConnection>(id, server, runLater));
  };
  _runLater(react, afterSeconds);
}

}  // namespace net
