/*
 * Decodes the parts of the data that carry their own length or count, and reports reads that go
 * past the end.
 */
#include "match/netcode/messages/network_reader.h"

#include "engine/core/utf8.h"

namespace match {

std::string NetworkReader::ReadString() {
  // The length travels plus one: 5 announces 4 bytes, while 0 and 1 both give an empty text. Zero
  // has to return first, or the subtraction would ask for −1 bytes.
  const uint16_t lengthAndOne = ReadUInt16();
  if (lengthAndOne == 0) return {};
  const auto bytes = TakeBytes(lengthAndOne - 1);
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  return core::utf8::IsValid(text) ? std::string(text) : core::utf8::Sanitized(text);
}

std::span<const uint8_t> NetworkReader::ReadBytes() { return TakeBytes(ReadUInt16()); }

int32_t NetworkReader::ReadCount() {
  const int32_t count = ReadInt32();
  if (count < 0) throw PacketError("a count is negative: " + std::to_string(count));
  return count;
}

void NetworkReader::FailAtEnd(size_t wanted) const {
  throw PacketError("the data ends early: " + std::to_string(wanted) + " bytes wanted at " +
                    std::to_string(_position) + " of " + std::to_string(_bytes.size()));
}

}  // namespace match
