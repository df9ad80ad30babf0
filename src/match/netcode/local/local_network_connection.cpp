/*
 * Passes the server's packets to the loopback. Once the loopback is gone they are dropped, and
 * Send still returns true.
 */
#include "match/netcode/local/local_network_connection.h"

#include "match/netcode/local/loopback.h"

namespace match {

bool LocalNetworkConnection::Send(const Packet& packet) {
  if (_loopback) _loopback->SendToClient(_id, packet);
  return true;
}

}  // namespace match
