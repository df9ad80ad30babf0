#include "engine/render/distance_field.h"

#include <gtest/gtest.h>

// A disc has a known distance everywhere: neither its slopes nor its middle may be off by more than a sliver.
TEST(DistanceField, IsExactAroundADisc) {
  constexpr int Size = 60;
  constexpr float Middle = 29.3f, Radius = 17.6f;
  std::vector<uint8_t> cover(Size * Size);
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x) {
      int inside = 0;
      for (int part = 0; part < 256; ++part) {
        const float px = float(x) - 0.5f + (float(part % 16) + 0.5f) / 16 - Middle;
        const float py = float(y) - 0.5f + (float(part / 16) + 0.5f) / 16 - Middle;
        inside += px * px + py * py < Radius * Radius;
      }
      cover[size_t(y * Size + x)] = uint8_t(inside * 255 / 256);
    }
  std::vector<float> distances(cover.size());
  render::DistanceField(cover, Size, Size, distances);
  float worst = 0;
  for (int y = 1; y + 1 < Size; ++y)
    for (int x = 1; x + 1 < Size; ++x) {
      const float exact = Radius - std::hypot(float(x) - Middle, float(y) - Middle);
      worst = std::max(worst, std::abs(distances[size_t(y * Size + x)] - exact));
    }
  EXPECT_LT(worst, 0.12f);
}
