#pragma once

#include "engine/core/vector.h"
#include "match/netcode/messages/gameplay_message.h"
#include "match/netcode/messages/gameplay_msg.h"

namespace match {

// Takes the fields of a message. Packets, snapshots and replay files share one encoding, see ByteWriter.
class INetworkWriter {
 public:
  virtual ~INetworkWriter() = default;
  virtual void StartMessage(GameplayMsg code) = 0;  // begins a packet
  virtual void Write(int16_t value) = 0;
  virtual void Write(int32_t value) = 0;
  virtual void Write(int64_t value) = 0;
  virtual void Write(float value) = 0;
  virtual void Write(double value) = 0;
  virtual void Write(bool value) = 0;
  virtual void Write(core::Vector3 value) = 0;
  virtual void Write(std::string_view text) = 0;  // 65,535 bytes and more don't fit: written as an empty text
  virtual void WriteBytes(std::span<const uint8_t> bytes) = 0;  // throws core::Argument for more than 65,535
  virtual void WritePackedUInt32(uint32_t value) = 0;           // 4 bytes, whatever the value

  void Write(const char* text) { Write(std::string_view(text)); }
  void Write(const void*) = delete;  // a pointer would be written as true
  void Write(const IGameplayMessage& message) { message.Serialize(*this); }

  virtual std::span<const uint8_t> Bytes() const = 0;  // valid until the next write
  std::vector<uint8_t> ToArray() const { return {Bytes().begin(), Bytes().end()}; }
};

}  // namespace match
