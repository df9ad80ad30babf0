#pragma once

#include "match/netcode/messages/network_reader.h"

namespace match {

// One message as it travels: its code, then its body. Written once and never changed, so copies share the
// bytes and one packet serves any number of recipients.
class Packet {
 public:
  template <GameplayMessage T>
  Packet(GameplayMsg code, const T& body) {
    NetworkWriter writer;
    writer.StartMessage(code);
    writer.Write(body);
    *this = Packet(writer);
  }
  explicit Packet(const NetworkWriter& writer) : Packet(writer.Bytes()) {}  // begun with StartMessage
  explicit Packet(std::span<const uint8_t> bytes);  // a PacketError when it has no code

  std::span<const uint8_t> Bytes() const { return *_bytes; }
  GameplayMsg Code() const { return NetworkReader(*_bytes).ReadMessageType(); }
  std::span<const uint8_t> Body() const { return Bytes().subspan(sizeof(GameplayMsg)); }

 private:
  std::shared_ptr<const std::vector<uint8_t>> _bytes;
};

}  // namespace match
