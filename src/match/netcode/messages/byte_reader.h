/*
 * Reads values from a span of bytes, front to back. Every read ends in TakeBytes, which checks the
 * remaining length and advances `_position`, so a short packet throws PacketError instead of
 * reading past the end. The caller must read the same types in the same order as they were
 * written, because the data has no tags.
 */
#pragma once

#include "match/netcode/messages/network_reader.h"

namespace match {

// Reads what a ByteWriter wrote. The bytes must outlive the reader.
class ByteReader final : public INetworkReader {
 public:
  explicit ByteReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  GameplayMsg ReadMessageType() override { return Take<GameplayMsg>(); }
  int16_t ReadInt16() override { return Take<int16_t>(); }
  uint16_t ReadUInt16() override { return Take<uint16_t>(); }
  int32_t ReadInt32() override { return Take<int32_t>(); }
  int64_t ReadInt64() override { return Take<int64_t>(); }
  float ReadSingle() override { return Take<float>(); }
  double ReadDouble() override { return Take<double>(); }
  // Only 1 is true; any other byte reads as false.
  bool ReadBoolean() override { return Take<uint8_t>() == 1; }
  core::Vector3 ReadVector3() override { return Take<core::Vector3>(); }
  std::string ReadString() override;
  // The result points into the source bytes and isn't a copy, so it is valid only as long as they
  // are.
  std::span<const uint8_t> ReadBytes() override { return TakeBytes(ReadUInt16()); }
  // Takes four bytes whatever the value, as ByteWriter writes them.
  uint32_t ReadPackedUInt32() override { return Take<uint32_t>(); }

  void SeekZero() override { _position = 0; }
  bool EndOfData() const override { return _position == _bytes.size(); }

 private:
  std::span<const uint8_t> TakeBytes(size_t count) {
    // `_position` never exceeds the size, so the subtraction can't wrap, whereas adding a huge
    // `count` to the position could. At position 8 of 10, asking for 4 fails because only 2 are
    // left.
    if (count > _bytes.size() - _position) FailAtEnd(count);
    const auto taken = _bytes.subspan(_position, count);
    _position += count;
    return taken;
  }
  template <class T>
  T Take() {
    T value;
    // Copied rather than cast, because a value may start at any offset, aligned or not.
    std::memcpy(&value, TakeBytes(sizeof value).data(), sizeof value);
    return value;
  }
  [[noreturn]] void FailAtEnd(size_t wanted) const;

  std::span<const uint8_t> _bytes;
  size_t _position = 0;
};

}  // namespace match
