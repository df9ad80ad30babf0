#include "match/netcode/messages/packet.h"

namespace match {

Packet::Packet(std::span<const uint8_t> bytes)
    : _bytes(std::make_shared<const std::vector<uint8_t>>(bytes.begin(), bytes.end())) {
  Code();
}

}  // namespace match
