#include "engine/render/gif.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

namespace render {
namespace {

std::string FromHex(std::string_view hex) {
  std::string bytes;
  for (size_t i = 0; i < hex.size(); i += 2)
    bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
  return bytes;
}

std::vector<AnimationFrame> Decode(const std::string& file) {
  return DecodeFrames(std::as_bytes(std::span(file)), "test.gif");
}

// Rows from the top down: "r", "g", "b", or "." where nothing shows.
std::string Describe(const Texture& picture) {
  std::string rows;
  for (int y = picture.Height(); y-- > 0; rows += "/")
    for (int x = 0; x < picture.Width(); ++x) {
      const core::Color color = picture.GetPixel(x, y);
      rows += color.a == 0 ? '.' : color.r == 1 ? 'r' : color.g == 1 ? 'g' : color.b == 1 ? 'b' : 'k';
    }
  return rows;
}

// Three pictures: the second one is undone before the third, which covers a single pixel.
const std::string kMoving = FromHex(
    "47494638396103000200910000ff000000ff000000ff00000021f904040a0000002c0000000003000200000204"
    "042212050021f9040d140003002c01000000020001000002025c0a0021f904081e0000002c0000000001000100"
    "0002025401003b");

TEST(GifTest, PicturesBuildOnThoseBefore) {
  const auto frames = Decode(kMoving);
  ASSERT_EQ(frames.size(), 3);
  EXPECT_EQ(Describe(*frames[0].picture), "rrg/bbg/");
  EXPECT_EQ(Describe(*frames[1].picture), "rrg/bbg/");
  EXPECT_EQ(Describe(*frames[2].picture), "brg/bbg/");
  EXPECT_FLOAT_EQ(frames[0].seconds, 0.1f);
  EXPECT_FLOAT_EQ(frames[2].seconds, 0.3f);
}

// Packed with codes of growing length, every eighth row first.
TEST(GifTest, UnpacksInterlacedPictures) {
  const auto frames = Decode(
      FromHex("47494638396110001000910000ff000000ff000000ff0000002c000000001000100040024b4434869a9703850c"
              "14589804186168d10580d62c0e83861f9719dc06c2a237c71675489865b8c7c81af914c49f5123fc24971f51ec"
              "e914c16c1eaa8487cd6a7309c5a2a839822dca32b300003b"));
  std::string expected;
  for (int y = 0; y < 16; ++y, expected += "/")
    for (int x = 0; x < 16; ++x) expected += "rgbk"[(x * y / 3 + x) % 4];
  EXPECT_EQ(Describe(*frames.at(0).picture), expected);
}

TEST(GifTest, SurvivesDamage) {
  for (size_t i = 0; i < kMoving.size(); ++i)
    for (const int change : {0, 1, 0x7F, 0xFF}) {
      std::string damaged = kMoving;
      damaged[i] = char(damaged[i] ^ change);
      if (change == 0) damaged.resize(i);
      try {
        EXPECT_FALSE(Decode(damaged).empty());
      } catch (const core::Format&) {
      }
    }
}

}  // namespace
}  // namespace render
