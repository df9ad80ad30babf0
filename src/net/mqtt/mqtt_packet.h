#pragma once

#include "engine/core/error.h"

namespace net {

enum class QoS : uint8_t { BestEfforts, AtLeastOnce, OnceAndOnceOnly };

enum class MessageType : uint8_t {
  CONNECT = 1,
  CONNACK,
  PUBLISH,
  PUBACK,
  PUBREC,
  PUBREL,
  PUBCOMP,
  SUBSCRIBE,
  SUBACK,
  UNSUBSCRIBE,
  UNSUBACK,
  PINGREQ,
  PINGRESP,
  DISCONNECT
};

// A packet of MQTT 3.1. Numbers are big-endian, texts stand behind their length of two bytes.
struct MqttPacket {
  MessageType type{};
  QoS qos = QoS::BestEfforts;
  bool isDuplicate = false, isRetained = false;
  std::string body;

  MqttPacket& Add(uint16_t number);
  MqttPacket& Add(std::string_view text);
  uint16_t TakeNumber();  // takes it off the body's front; throws core::Format if it is missing
  std::string TakeText();

  void AppendTo(std::string& out) const;
  // Takes the first packet off `bytes`. Returns nullopt until the packet is complete.
  static std::optional<MqttPacket> Take(std::string& bytes);
};

}  // namespace net
