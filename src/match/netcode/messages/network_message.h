#pragma once

#include "match/netcode/messages/network_connection.h"
#include "match/netcode/messages/network_reader.h"

namespace match {

// A received packet while its handler runs: who sent it, and its body from just after the code.
struct NetworkMessage {
  std::shared_ptr<INetworkConnection> Conn;
  INetworkReader& Reader;

  template <std::derived_from<IGameplayMessage> T>
  T ReadMessage() const {
    return Reader.ReadMessage<T>();
  }
};

}  // namespace match
