#pragma once

#include "match/netcode/messages/network_writer.h"
#include "match/netcode/messages/packet_error.h"

namespace match {

// Reads what a NetworkWriter wrote, out of bytes that somebody else keeps. A read past the end is a
// PacketError.
//
// Never reserve memory for a count that was read: a packet may claim any number. Read item by item, the data
// ends soon enough.
class NetworkReader {
 public:
  explicit NetworkReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  int16_t ReadInt16() { return Take<int16_t>(); }
  int32_t ReadInt32() { return Take<int32_t>(); }
  int64_t ReadInt64() { return Take<int64_t>(); }
  float ReadSingle() { return Take<float>(); }
  double ReadDouble() { return Take<double>(); }
  bool ReadBoolean() { return Take<uint8_t>() == 1; }
  core::Vector3 ReadVector3() { return Take<core::Vector3>(); }
  uint16_t ReadUInt16() { return Take<uint16_t>(); }
  uint32_t ReadPackedUInt32() { return Take<uint32_t>(); }
  std::string ReadString();              // always valid UTF-8: broken bytes are replaced
  std::span<const uint8_t> ReadBytes();  // a view into the data
  int32_t ReadCount();                   // 32 bits; a negative one is a PacketError
  template <GameplayMessage T>
  T ReadMessage() {
    T message;
    message.Deserialize(*this);
    return message;
  }

  GameplayMsg ReadMessageType() { return Take<GameplayMsg>(); }
  void SeekZero() { _position = 0; }
  bool EndOfData() const { return _position == _bytes.size(); }

 private:
  std::span<const uint8_t> TakeBytes(size_t count) {
    if (count > _bytes.size() - _position) FailAtEnd(count);
    const auto taken = _bytes.subspan(_position, count);
    _position += count;
    return taken;
  }
  template <class T>
  T Take() {
    T value;
    std::memcpy(&value, TakeBytes(sizeof value).data(), sizeof value);
    return value;
  }
  [[noreturn]] void FailAtEnd(size_t wanted) const;

  std::span<const uint8_t> _bytes;
  size_t _position = 0;
};

}  // namespace match
