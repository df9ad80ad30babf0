/*
 * Fixes the byte layout of the message that carries a player's inputs, and checks how it is read
 * back. A message is a 32-bit count followed by the inputs, where a 32-bit kind precedes the
 * fields of each input. The tests compare exact bytes, send the nine kinds through reader and
 * writer, and then try unknown kinds and impossible counts.
 */
#include "match/netcode/input_message.h"

#include <gtest/gtest.h>

#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"

namespace match {
namespace {

using Bytes = std::vector<uint8_t>;

Bytes Written(const IGameplayMessage& message) {
  ByteWriter writer;
  writer.Write(message);
  return writer.ToArray();
}

TEST(InputMessage, HasTheseBytes) {
  EXPECT_EQ(Written(InputMessage()), (Bytes{0, 0, 0, 0}));
  const RallyIdentifiedInputMessage move(3, MoveInputComponent(120, 1, {0, 0, -5.5f}));
  // In order: count 1, kind 4, rally 3, tick 120, player 1 and the three coordinates. Numbers are
  // little-endian, so -5.5, which is 0xc0b00000 as a float, ends in b0 c0.
  EXPECT_EQ(Written(InputMessage({move})), (Bytes{1, 0, 0, 0, 4, 0, 0, 0, 3, 0, 0, 0, 120, 0, 0,    0,
                                                  1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,   0, 0xb0, 0xc0}));
  // Tick 300 is 0x12c and becomes 2c 01 00 00, and player -1 becomes four bytes of ff.
  EXPECT_EQ(Written(InputMessage({ForfeitInputComponent(300, -1)})),
            (Bytes{1, 0, 0, 0, 2, 0, 0, 0, 0x2c, 1, 0, 0, 0xff, 0xff, 0xff, 0xff}));
}

TEST(InputMessage, EveryKindArrivesAsItself) {
  InputMessage all;
  std::vector<size_t> sizes;
  for (int32_t type = 0; type <= 8; ++type) {
    Bytes bytes(100);  // long enough for any kind of input; zeros mean empty texts
    bytes[0] = 1;
    bytes[4] = static_cast<uint8_t>(type);
    const auto one = ByteReader(bytes).ReadMessage<InputMessage>();
    EXPECT_EQ(TypeOf(one.Inputs.at(0)), InputMessageType(type));
    // The count's four bytes are taken off, which leaves the kind and its fields.
    sizes.push_back(Written(one).size() - 4);
    all.Inputs.push_back(one.Inputs[0]);
  }
  // A forfeit, kind 2, shows the sum: 4 bytes each for kind, tick and player make 12.
  EXPECT_EQ(sizes, (std::vector<size_t>{18, 14, 12, 80, 28, 16, 20, 20, 16}));
  const Bytes bytes = Written(all);
  EXPECT_EQ(Written(ByteReader(bytes).ReadMessage<InputMessage>()), bytes);
}

TEST(InputMessage, ReadsOddBytesSafely) {
  // Kind 9 is unknown and takes up just its own four bytes. The reader goes on right behind them,
  // with a forfeit of tick 7 by player 1.
  const Bytes unknownKindThenForfeit = {2, 0, 0, 0, 9, 0, 0, 0, 2, 0, 0, 0, 7, 0, 0, 0, 1, 0, 0, 0};
  const auto read = ByteReader(unknownKindThenForfeit).ReadMessage<InputMessage>();
  EXPECT_EQ(TypeOf(read.Inputs.at(0)), InputMessageType::InvalidInput);
  EXPECT_EQ(std::get<ForfeitInputComponent>(read.Inputs.at(1)).SimulationTick, 7);

  // Read as a signed number the count is -1, which gives an empty message and no error.
  const Bytes negative(4, 0xff);
  EXPECT_TRUE(ByteReader(negative).ReadMessage<InputMessage>().Inputs.empty());
  Bytes tooMany(400);
  // An input of kind 0 with empty texts takes 18 bytes, so the 396 bytes after the count hold 22
  // of them and not 33.
  tooMany[0] = 33;
  EXPECT_THROW(ByteReader(tooMany).ReadMessage<InputMessage>(), PacketError);
}

}  // namespace
}  // namespace match
