#pragma once

#include "engine/core/vector.h"
#include "match/netcode/messages/gameplay_msg.h"

namespace match {

class NetworkReader;
class NetworkWriter;

// The body of a packet, or a part of one: any class that writes its fields and reads them back in the same
// order.
template <class T>
concept GameplayMessage = requires(const T& from, T& to, NetworkWriter& writer, NetworkReader& reader) {
  from.Serialize(writer);
  to.Deserialize(reader);
};

// The one byte encoding of packets, snapshots and replay files: little-endian, nothing padded, nothing
// tagged.
class NetworkWriter {
 public:
  void Write(int16_t value) { Append(value); }
  void Write(int32_t value) { Append(value); }
  void Write(int64_t value) { Append(value); }
  void Write(float value) { Append(value); }
  void Write(double value) { Append(value); }
  void Write(std::same_as<bool> auto value) { Append(static_cast<uint8_t>(value)); }
  void WritePackedUInt32(uint32_t value) { Append(value); }  // always 4 bytes
  void Write(core::Vector3 value) { Append(value); }
  void Write(std::string_view text);  // 65,535 bytes and more don't fit and are written as an empty text
  void WriteBytes(std::span<const uint8_t> bytes);  // up to 65,535, otherwise a core::Argument
  template <GameplayMessage T>
  void Write(const T& message) {
    message.Serialize(*this);
  }

  // Begins a packet.
  void StartMessage(GameplayMsg code) { Append(code); }

  std::span<const uint8_t> Bytes() const { return _bytes; }
  std::vector<uint8_t> ToArray() const { return _bytes; }
  void Clear() { _bytes.clear(); }  // keeps the memory for the next message

 private:
  template <class T>
  void Append(T value) {
    static_assert(std::endian::native == std::endian::little && std::is_trivially_copyable_v<T>);
    const size_t end = _bytes.size();
    _bytes.resize(end + sizeof value);
    std::memcpy(_bytes.data() + end, &value, sizeof value);
  }
  void Append(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }

  std::vector<uint8_t> _bytes;
};

}  // namespace match
