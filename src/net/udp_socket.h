#pragma once

#include <enet/enet.h>

namespace net {

// The library for reliable UDP speaks IPv4 alone: its addresses have 32 bits. The sockets that it gets here speak both,
// and stand for each IPv6 address with a number that no IPv4 host has.

std::vector<ENetAddress> AddressesOf(const std::string& host, uint16_t port);  // in the order to try them
std::string AddressText(const ENetAddress& address);                           // without the port
// Whose address it is, as far as anybody can tell: with IPv6 each customer has a whole network of them.
uint64_t OwnerOf(const ENetAddress& address);

}  // namespace net
