/*
 * Creates the connections of local clients and finds them again by id. Ids are positions in
 * `_connections` plus one, so the lookup needs no map, but entries must not be removed or
 * reordered.
 */
#include "match/netcode/local/local_network_connection_pool.h"

#include "match/netcode/local/local_network_connection.h"
#include "match/netcode/local/loopback.h"

namespace match {

LocalNetworkConnectionPool::ConnectionPtr LocalNetworkConnectionPool::CreateConnection() {
  // The count is taken before the new entry is added: the first connection gets id 1, the second
  // id 2.
  return _connections.emplace_back(
      std::make_shared<LocalNetworkConnection>(ConnectionsCount() + 1, &_loopback));
}

LocalNetworkConnectionPool::ConnectionPtr LocalNetworkConnectionPool::FindConnection(int32_t connectionId) {
  // With two connections, ids 0 and 3 both get a null connection, so callers receive an object
  // rather than a null pointer.
  if (connectionId < 1 || connectionId > ConnectionsCount()) return std::make_shared<NullNetworkConnection>();
  return _connections[connectionId - 1];
}

}  // namespace match
