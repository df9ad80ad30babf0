#pragma once

#include "engine/core/vector.h"
#include "match/netcode/messages/gameplay_message.h"
#include "match/netcode/messages/gameplay_msg.h"
#include "match/netcode/messages/packet_error.h"

namespace match {

// Reads what an INetworkWriter wrote. Throws PacketError at the end of the data.
//
// Never reserve memory for a 32-bit count that was read: a packet may claim any number. Read item by item
// instead, which fails where the data ends.
class INetworkReader {
 public:
  virtual ~INetworkReader() = default;
  virtual GameplayMsg ReadMessageType() = 0;
  virtual int16_t ReadInt16() = 0;
  virtual uint16_t ReadUInt16() = 0;
  virtual int32_t ReadInt32() = 0;
  virtual int64_t ReadInt64() = 0;
  virtual float ReadSingle() = 0;
  virtual double ReadDouble() = 0;
  virtual bool ReadBoolean() = 0;
  virtual core::Vector3 ReadVector3() = 0;
  virtual std::string ReadString() = 0;              // always valid UTF-8: broken bytes are replaced
  virtual std::span<const uint8_t> ReadBytes() = 0;  // a view into the data
  virtual uint32_t ReadPackedUInt32() = 0;

  template <std::derived_from<IGameplayMessage> T>
  T ReadMessage() {
    T message;
    message.Deserialize(*this);
    return message;
  }

  virtual void SeekZero() = 0;
  virtual bool EndOfData() const = 0;
};

}  // namespace match
