/*
 * Encodes the fields of variable length, each with a 16-bit prefix: texts store their length plus
 * one, byte fields their plain length.
 */
#include "match/netcode/messages/byte_writer.h"

namespace match {

void ByteWriter::Write(std::string_view text) {
  constexpr size_t kTooLong = std::numeric_limits<uint16_t>::max();
  // The plus one must fit into 16 bits, so 65534 bytes is the longest text stored. Longer ones are
  // written as empty.
  if (text.empty() || text.size() >= kTooLong) return Append(uint16_t{0});
  Append(static_cast<uint16_t>(text.size() + 1));
  _bytes.insert(_bytes.end(), text.begin(), text.end());
}

void ByteWriter::WriteBytes(std::span<const uint8_t> bytes) {
  // Checked before anything is appended, so a field that is too long throws and leaves the buffer
  // unchanged.
  if (bytes.size() > std::numeric_limits<uint16_t>::max()) {
    throw core::Argument(std::to_string(bytes.size()) + " bytes don't fit into one field");
  }
  Append(static_cast<uint16_t>(bytes.size()));
  _bytes.insert(_bytes.end(), bytes.begin(), bytes.end());
}

}  // namespace match
