/*
 * Draws one path from several spellings, absolute, relative and with the fewest separators, and
 * compares the pixels. Malformed paths must throw.
 */
#include "engine/ui/drawing.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"

namespace ui {
namespace {

std::vector<std::array<uint8_t, 4>> Drawn(const Path& path) {
  Drawing drawing(40, 40, {-20, -20, 40, 40});
  drawing.Push({2, 0}, 0.9f, 10).Line(path, 2, core::Color::White).Pop();
  // Copies the pixels, since the drawing ends with this function.
  return {drawing.Pixels().begin(), drawing.Pixels().end()};
}

TEST(Drawing, PathsReadTheSameHoweverTheyAreWritten) {
  const auto kept = Drawn("M -10 -10 L 5 -10 L 5 5 Q 5 10 0 10 C -5 10 -10 5 -10 0 Z M 0 0 A 5 5 0 0 1 10 0");
  // Without this, spellings that draw nothing at all would count as equal.
  EXPECT_GT(std::ranges::count(kept, std::array<uint8_t, 4>{255, 255, 255, 255}), 30);
  EXPECT_EQ(Drawn("m-10-10h15v15q0 5-5 5c-5 0-10-5-10-10zM0 0a5 5 0 01 10 0"), kept);
  EXPECT_EQ(Drawn("M-10,-10 5-10 5 5Q5 10 0 10C-5 10-10 5-10 0ZM0 0A5,5 0 0,1 10,0"), kept);
  for (const char* broken : {"M1", "M0 0X", "M0 0L1 z", "M0 0A5 5 0 2 1 3 3", "Z5", "M0 0Z5"})
    EXPECT_THROW(Path{broken}, core::Format) << broken;
}

}  // namespace
}  // namespace ui
