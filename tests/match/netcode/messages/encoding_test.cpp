/*
 * Fixes how single values are laid out in bytes and how the reader treats input that is short or
 * malformed. Values are written into a byte buffer and compared as hex text, or read back from
 * hand-made bytes. Numbers are little-endian, and a text carries a 16-bit prefix that is one more
 * than its length in bytes, with 0 for an empty text.
 */
#include <gtest/gtest.h>

#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/netcode/messages/packet.h"

namespace match {
namespace {

std::string Hex(std::span<const uint8_t> bytes) {
  std::string out;
  for (const uint8_t byte : bytes) {
    constexpr char digits[] = "0123456789abcdef";
    if (!out.empty()) out += ' ';
    (out += digits[byte >> 4]) += digits[byte & 15];
  }
  return out;
}

template <class T>
std::string Written(const T& value) {
  ByteWriter writer;
  writer.Write(value);
  return Hex(writer.Bytes());
}

TEST(Encoding, HasTheseBytes) {
  EXPECT_EQ(Written("abc"), "04 00 61 62 63");
  // The length counts bytes and not characters: this letter takes two bytes in UTF-8, so the
  // prefix is 3.
  EXPECT_EQ(Written("é"), "03 00 c3 a9");
  EXPECT_EQ(Written(""), "00 00");
  EXPECT_EQ(Written(core::Vector3{1, 2, 3}), "00 00 80 3f 00 00 00 40 00 00 40 40");
  // The type of the argument decides the width, here two bytes, so callers have to pass the exact
  // integer type.
  EXPECT_EQ(Written(int16_t{-2}), "fe ff");
  EXPECT_EQ(Written(int64_t{1} << 40), "00 00 00 00 00 01 00 00");
  EXPECT_EQ(Written(true), "01");
  ByteWriter writer;
  writer.WritePackedUInt32(5);
  writer.StartMessage(GameplayMsg::Input);
  writer.WriteBytes(std::array<uint8_t, 2>{7, 8});
  // The number 5 takes four bytes in spite of the method's name. Then come the message code, 3000
  // or 0xbb8, and the byte array behind its own 16-bit length.
  EXPECT_EQ(Hex(writer.Bytes()), "05 00 00 00 b8 0b 02 00 07 08");
}

TEST(Encoding, TextsThatDontFitAreEmpty) {
  // With one added, 65534 gives 65535, the highest prefix that 16 bits can hold. A length of 65535
  // would wrap round to 0, so such a text is written as an empty one, with none of its characters
  // left behind.
  for (const size_t length : {65534, 65535}) {
    ByteWriter writer;
    writer.Write(std::string(length, 'x'));
    ByteReader reader(writer.Bytes());
    EXPECT_EQ(reader.ReadString().size(), length == 65534 ? length : 0);
    EXPECT_TRUE(reader.EndOfData());
  }
}

TEST(Encoding, ReadsOddBytesSafely) {
  // After the boolean, the prefix 3 announces two bytes. The byte ff can't occur in UTF-8 and is
  // replaced by U+FFFD, which is ef bf bd, while the letter is kept.
  const std::vector<uint8_t> bytes = {2, 3, 0, 0xff, 'a'};
  ByteReader reader(bytes);
  EXPECT_FALSE(reader.ReadBoolean()) << "only 1 is true";
  // The literal is in two pieces because the letter a would otherwise be read as part of the last
  // hex escape.
  EXPECT_EQ(reader.ReadString(),
            "\xef\xbf\xbd"
            "a")
      << "broken UTF-8 must not reach logs and documents";
}

TEST(Encoding, AReadPastTheEndTakesNothing) {
  const std::vector<uint8_t> bytes = {9, 0, 1};
  ByteReader reader(bytes);
  // Four bytes are asked for and three are there. The position must not move, so that the next
  // read still finds the 9 at the start.
  EXPECT_THROW(reader.ReadInt32(), PacketError);
  EXPECT_EQ(reader.ReadInt16(), 9);
  reader.SeekZero();
  // Read as a prefix, 9 announces eight bytes, but one is left.
  EXPECT_THROW(reader.ReadString(), PacketError);
  // A packet starts with a two-byte message code, so a single byte can't be one.
  EXPECT_THROW(Packet(std::span(bytes).first(1)), PacketError);
}

TEST(GameplayMsg, NamesForLogs) {
  // A number outside the known codes must still give a printable name, since logs may show
  // whatever code arrived.
  EXPECT_EQ(GetMsgName(GameplayMsg::LatencyLevel), "LatencyLevel");
  EXPECT_EQ(GetMsgName(GameplayMsg(1234)), "unknown");
}

}  // namespace
}  // namespace match
