#pragma once

#include "match/netcode/messages/gameplay_message.h"
#include "match/netcode/messages/gameplay_msg.h"

namespace match {

// One message as it travels: its code, then its body. Written once and never changed, so copies share the
// bytes and one packet serves any number of recipients.
class Packet {
 public:
  Packet(GameplayMsg code, const IGameplayMessage& body);
  explicit Packet(const INetworkWriter& writer);    // begun with StartMessage
  explicit Packet(std::span<const uint8_t> bytes);  // throws PacketError if there is no code

  GameplayMsg Code() const;
  std::span<const uint8_t> Body() const& { return Bytes().subspan(sizeof(GameplayMsg)); }
  void Body() && = delete;
  std::span<const uint8_t> Bytes() const& { return *_bytes; }
  void Bytes() && = delete;  // a temporary packet may take the bytes with it

 private:
  std::shared_ptr<const std::vector<uint8_t>> _bytes;
};

}  // namespace match
