#pragma once

#include <enet/enet.h>

namespace net {

// The library for reliable UDP speaks IPv4 alone: its addresses have 32 bits. The sockets that it gets here speak both,
// and stand for each IPv6 address with a number that no IPv4 host has.

std::vector<ENetAddress> AddressesOf(const std::string& host, uint16_t port);  // in the order to try them
std::string AddressText(const ENetAddress& address);                           // without the port

}  // namespace net
