/*
 * Turns MQTT packets into bytes and back. The Add methods build a body piece by piece, and
 * TakeNumber and TakeText consume one from its front, so parts must be taken in the order in which
 * they were added. AppendTo writes the header before the body, and Take reads both.
 */
#include "net/mqtt/mqtt_packet.h"

namespace net {

MqttPacket& MqttPacket::Add(uint16_t number) {
  body += static_cast<char>(number >> 8);
  body += static_cast<char>(number);
  return *this;
}

MqttPacket& MqttPacket::Add(std::string_view text) {
  if (text.size() > UINT16_MAX)
    throw core::Argument("too long for MQTT: " + std::string(text.substr(0, 100)));
  Add(static_cast<uint16_t>(text.size()));
  body += text;
  return *this;
}

uint16_t MqttPacket::TakeNumber() {
  if (body.size() < 2) throw core::Format("End of stream reached whilst filling buffer");
  // The casts to uint8_t keep bytes from 0x80 on from being sign-extended where char is signed.
  const auto number =
      static_cast<uint16_t>(static_cast<uint8_t>(body[0]) << 8 | static_cast<uint8_t>(body[1]));
  body.erase(0, 2);
  return number;
}

std::string MqttPacket::TakeText() {
  const size_t size = TakeNumber();
  if (body.size() < size) throw core::Format("End of stream reached whilst filling buffer");
  std::string text = body.substr(0, size);
  body.erase(0, size);
  return text;
}

void MqttPacket::AppendTo(std::string& out) const {
  // Four length bytes of seven bits each hold at most 2^28 - 1.
  if (body.size() >= 1 << 28) throw core::Argument("too large for MQTT");
  out += static_cast<char>(static_cast<int>(type) << 4 | isDuplicate << 3 | static_cast<int>(qos) << 1 |
                           isRetained);
  // 321 becomes 0xC1 0x02: its low seven bits are 0x41, marked with 0x80 as continued, and 2 is
  // left. An empty body still writes one 0.
  for (size_t rest = body.size();;) {  // seven bits a byte
    const auto part = static_cast<char>(rest & 0x7F);
    rest >>= 7;
    out += rest ? static_cast<char>(part | 0x80) : part;
    if (!rest) break;
  }
  out += body;
}

// `bytes` stays untouched until a whole packet is there, so the caller can append more and ask
// again.
std::optional<MqttPacket> MqttPacket::Take(std::string& bytes) {
  size_t size = 0, head = 1;
  for (;; ++head) {
    if (head > 4) throw core::Format("no MQTT packet");
    if (head >= bytes.size()) return {};
    const auto part = static_cast<uint8_t>(bytes[head]);
    size |= static_cast<size_t>(part & 0x7F) << (7 * (head - 1));
    if (part < 0x80) break;
  }
  ++head;
  if (bytes.size() < head + size) return {};
  const auto first = static_cast<uint8_t>(bytes[0]);
  const int type = first >> 4, qos = first >> 1 & 3;
  if (type < 1 || type > 14 || qos > 2) throw core::Format("Unsupported Message Type");
  MqttPacket packet{static_cast<MessageType>(type), static_cast<QoS>(qos), (first & 8) != 0, (first & 1) != 0,
                    bytes.substr(head, size)};
  bytes.erase(0, head + size);
  return packet;
}

}  // namespace net
