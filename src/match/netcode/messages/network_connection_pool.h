#pragma once

#include "match/netcode/messages/network_connection.h"

namespace match {

// The connections of a server.
class INetworkConnectionPool {
 public:
  virtual ~INetworkConnectionPool() = default;
  virtual std::shared_ptr<INetworkConnection> CreateBotConnection() = 0;
  // Never returns null: an unknown id gives a connection that discards its packets.
  virtual std::shared_ptr<INetworkConnection> FindConnection(int32_t connectionId) = 0;
  virtual std::vector<std::shared_ptr<INetworkConnection>> Connections() const = 0;  // without bots
  virtual int32_t ConnectionsCount() const = 0;
  virtual void SetupMatchTags(std::function<MatchTags(int32_t connectionId)> connectionIdToMatchTags) = 0;
};

}  // namespace match
