#pragma once

#include "match/netcode/messages/network_writer.h"

namespace match {

// The encoding of packets, snapshots and replay files: little-endian, without padding or tags. A text begins
// with 16 bits that hold its length in bytes plus one; its UTF-8 bytes follow. An empty text is a 16-bit 0.
class ByteWriter final : public INetworkWriter {
 public:
  using INetworkWriter::Write;
  void StartMessage(GameplayMsg code) override { Append(code); }
  void Write(int16_t value) override { Append(value); }
  void Write(int32_t value) override { Append(value); }
  void Write(int64_t value) override { Append(value); }
  void Write(float value) override { Append(value); }
  void Write(double value) override { Append(value); }
  void Write(bool value) override { Append(static_cast<uint8_t>(value)); }
  void Write(core::Vector3 value) override { Append(value); }
  void Write(std::string_view text) override;
  void WriteBytes(std::span<const uint8_t> bytes) override;
  void WritePackedUInt32(uint32_t value) override { Append(value); }

  std::span<const uint8_t> Bytes() const override { return _bytes; }
  void Clear() { _bytes.clear(); }  // keeps the memory for the next message

 private:
  template <class T>
  void Append(T value) {
    static_assert(std::endian::native == std::endian::little && std::is_trivially_copyable_v<T>);
    const size_t end = _bytes.size();
    _bytes.resize(end + sizeof value);
    std::memcpy(_bytes.data() + end, &value, sizeof value);
  }

  std::vector<uint8_t> _bytes;
};

}  // namespace match
