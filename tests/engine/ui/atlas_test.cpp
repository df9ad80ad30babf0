/*
 * Fills an atlas beyond its capacity and checks which pictures survive. Pictures asked for with
 * Find soon after the overflow stay and keep their pixels, while one that nobody asks for is gone
 * two frames later. Core frames and atlas frames advance together here.
 */
#include "engine/ui/atlas.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"

namespace ui {
namespace {

struct AtlasTest : core::EngineTest {
  Atlas::Place Add(int size, uint8_t shade) {
    const std::array pixel{shade, shade, shade, shade};
    std::vector pixels(size_t(size * size), pixel);
    // The dark red channel of one corner shows whether a picture is kept the right way up.
    pixels.front()[0] = 0;  // its upper left corner
    return atlas.Add(size, size, pixels);
  }
  void Fill() {
    constexpr int side = Atlas::PageSize - 2;
    constexpr size_t pixels = size_t(side) * side;
    const auto clear = std::make_unique<std::array<uint8_t, 4>[]>(pixels);
    // Runs from 0 up to and including Pages: one picture more than there are pages, each nearly as
    // large as a page.
    for (size_t page = 0; page <= Atlas::Pages; ++page) atlas.Add(side, side, {clear.get(), pixels});
    atlas.StartFrame();
  }
  static core::Color ColorIn(const Picture& picture, float x, float y) {
    // The part is given in fractions of the texture, and x and y in fractions of the part, with y
    // upwards: (0.01, 0.99) is the upper left corner.
    const core::Vector2 at = picture.part.Min() + core::Scale(picture.part.Size(), {x, y});
    return picture.texture->GetPixel(int(at.x * Atlas::PageSize), int(at.y * Atlas::PageSize));
  }

  Atlas atlas;
};

TEST_F(AtlasTest, WhenFullItKeepsThePicturesThatPlayersSeeAndForgetsTheOthers) {
  Atlas::Place shown = Add(20, 255), shownByAnotherCanvas = Add(30, 128), hidden = Add(40, 64);
  Fill();
  EXPECT_TRUE(atlas.Find(shown));
  core::Frame::Step();
  atlas.StartFrame();
  EXPECT_TRUE(atlas.Find(shownByAnotherCanvas));
  core::Frame::Step();
  atlas.StartFrame();
  EXPECT_FALSE(atlas.Find(hidden));

  EXPECT_EQ(ColorIn(shown.picture, 0.5f, 0.5f), core::Color::White);
  EXPECT_EQ(ColorIn(shown.picture, 0.01f, 0.99f).r, 0);
  EXPECT_NEAR(ColorIn(shownByAnotherCanvas.picture, 0.5f, 0.5f).r, 0.5f, 0.01f);
}

}  // namespace
}  // namespace ui
