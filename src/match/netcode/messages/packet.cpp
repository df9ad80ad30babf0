/*
 * Builds packets by copying finished bytes into a shared buffer; the other constructors end in the
 * one that takes a span.
 */
#include "match/netcode/messages/packet.h"

#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"

namespace match {

Packet::Packet(GameplayMsg code, const IGameplayMessage& body) {
  ByteWriter writer;
  writer.StartMessage(code);
  writer.Write(body);
  *this = Packet(writer);
}

Packet::Packet(const INetworkWriter& writer) : Packet(writer.Bytes()) {}

Packet::Packet(std::span<const uint8_t> bytes)
    : _bytes(std::make_shared<const std::vector<uint8_t>>(bytes.begin(), bytes.end())) {
  // Called only for its check: it throws here, so no packet without a code comes into being.
  Code();
}

GameplayMsg Packet::Code() const { return ByteReader(*_bytes).ReadMessageType(); }

}  // namespace match
