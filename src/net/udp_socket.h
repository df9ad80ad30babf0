#pragma once

#include <enet/enet.h>

namespace net {

// ENet, the library for reliable UDP, only knows IPv4 addresses, which have 32 bits. udp_socket.cpp replaces
// ENet's socket functions: they support IPv6, too, and servers answer from the address that a game has sent
// to. What doesn't fit into ENet's addresses is represented by a number that no IPv4 host has.

std::vector<ENetAddress> AddressesOf(const std::string& host, uint16_t port);  // in the order to try them
std::string AddressText(const ENetAddress& address);                           // without the port
// Returns a number that identifies the owner of an address, as far as possible: with IPv6, each customer has
// a whole network of addresses.
uint64_t NetworkOf(const ENetAddress& address);
// Keeps the number of a connection's address, if it has one. Call this again and again while the connection
// lasts, because 65,536 new addresses replace all others.
void KeepAddress(const ENetAddress& address);

}  // namespace net
