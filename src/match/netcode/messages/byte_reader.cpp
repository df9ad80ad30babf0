/*
 * Decodes texts and reports data that ends early.
 */
#include "match/netcode/messages/byte_reader.h"

#include "engine/core/utf8.h"

namespace match {

std::string ByteReader::ReadString() {
  // The prefix is the length plus one: "abc" comes as 4 and three bytes, and 0 is the empty text.
  const uint16_t lengthAndOne = ReadUInt16();
  if (lengthAndOne == 0) return {};
  const auto bytes = TakeBytes(lengthAndOne - 1);
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // Invalid UTF-8 doesn't fail the packet; the text is sanitized instead.
  return core::utf8::IsValid(text) ? std::string(text) : core::utf8::Sanitized(text);
}

void ByteReader::FailAtEnd(size_t wanted) const {
  throw PacketError("the data ends early: " + std::to_string(wanted) + " bytes wanted at " +
                    std::to_string(_position) + " of " + std::to_string(_bytes.size()));
}

}  // namespace match
