/*
 * Turns a smooth-edged shape into signed distances in three stages. Edge pixels first work out
 * from their cover and their neighbours' where the edge crosses them. Two sweeps, down and then
 * up, hand the index of the nearest known piece from pixel to pixel. At last each pixel measures
 * its distance to the piece it ended up with, and its cover gives the sign.
 */
#include "engine/ui/distance_field.h"

#include "engine/core/vector.h"

namespace ui {

using core::Vector2;

void DistanceField(std::span<const uint8_t> cover, int width, int height, std::span<float> distances) {
  // Pixels on the edge know a short straight piece of it; every other pixel takes over the nearest piece that
  // its neighbours know.
  struct Piece {
    Vector2 middle, outwards;
  };
  // The buffers keep their memory between calls, and each thread has its own.
  static thread_local std::vector<Piece> pieces;
  static thread_local std::vector<int> nearest;
  pieces.clear();
  nearest.assign(cover.size(), -1);

  const auto at = [&](int x, int y) {
    // Everything outside the picture counts as empty, so a covered pixel on the border is an edge
    // pixel.
    return x < 0 || y < 0 || x >= width || y >= height ? 0.f : float(cover[size_t(y * width + x)]) / 255;
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const float here = at(x, y);
      // The second case finds hard edges, where full and empty pixels touch without a half covered
      // one between them.
      const bool onEdge =
          (here > 0 && here < 1) ||
          (here == 1 && (at(x - 1, y) == 0 || at(x + 1, y) == 0 || at(x, y - 1) == 0 || at(x, y + 1) == 0));
      if (!onEdge) continue;
      constexpr float Diagonal = 1.41421356f;
      Vector2 slope{at(x + 1, y - 1) + Diagonal * at(x + 1, y) + at(x + 1, y + 1) - at(x - 1, y - 1) -
                        Diagonal * at(x - 1, y) - at(x - 1, y + 1),
                    at(x - 1, y + 1) + Diagonal * at(x, y + 1) + at(x + 1, y + 1) - at(x - 1, y - 1) -
                        Diagonal * at(x, y - 1) - at(x + 1, y - 1)};
      // The slope points to where cover grows, so its opposite leads out of the shape.
      const Vector2 outwards = -slope.Normalized();
      // Where a line with that slope leaves just so much of the pixel covered.
      float a = std::abs(outwards.x), b = std::abs(outwards.y);
      // By symmetry only the sizes of the two parts matter, so the formulas below can assume that
      // `a` is the larger.
      if (a < b) std::swap(a, b);
      float depth = here - 0.5f;
      if (a > 0) {
        // Up to this cover the line cuts off just a triangle at one corner; above 1 - corner it
        // leaves just a triangle empty. Between them depth grows evenly: for an upright edge, a
        // cover of 0.75 puts the edge 0.25 beyond the pixel's middle.
        const float corner = b / a / 2;
        if (here < corner)
          depth = std::sqrt(2 * a * b * here) - (a + b) / 2;
        else if (here <= 1 - corner)
          depth = (here - 0.5f) * a;
        else
          depth = (a + b) / 2 - std::sqrt(2 * a * b * (1 - here));
      }
      nearest[size_t(y * width + x)] = int(pieces.size());
      pieces.push_back({Vector2{float(x), float(y)} + outwards * depth, outwards});
    }

  const auto toPiece = [&](int piece, int x, int y) {
    const Piece& p = pieces[size_t(piece)];
    return (Vector2{float(x), float(y)} - p.middle).SqrMagnitude();
  };
  const auto take = [&](int x, int y, int fromX, int fromY) {
    if (fromX < 0 || fromX >= width || fromY < 0 || fromY >= height) return;
    const int candidate = nearest[size_t(fromY * width + fromX)];
    int& mine = nearest[size_t(y * width + x)];
    if (candidate >= 0 && candidate != mine && (mine < 0 || toPiece(candidate, x, y) < toPiece(mine, x, y)))
      mine = candidate;
  };
  // The second run, leftwards, carries pieces back against the direction of the first. For the
  // outermost rows `from` lies outside the picture, and `take` ignores it.
  const auto pass = [&](int y, int from) {
    for (int x = 0; x < width; ++x) {
      take(x, y, x - 1, y);
      take(x, y, x - 1, from);
      take(x, y, x, from);
      take(x, y, x + 1, from);
    }
    for (int x = width - 1; x >= 0; --x) take(x, y, x + 1, y);
  };
  for (int y = 0; y < height; ++y) pass(y, y - 1);
  for (int y = height - 1; y >= 0; --y) pass(y, y + 1);

  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const size_t i = size_t(y * width + x);
      if (nearest[i] < 0) {
        // Happens only if the picture has no cover at all, since even a completely covered one has
        // edges along its border. The value is farther than any distance within the picture.
        distances[i] = -float(width + height);
        continue;
      }
      const Piece& piece = pieces[size_t(nearest[i])];
      const Vector2 way = Vector2{float(x), float(y)} - piece.middle;
      const float out = Dot(way, piece.outwards);
      // A piece reaches about 0.6 pixels to both sides. A pixel 3 out and 4.6 along is therefore
      // sqrt(9 + 16) = 5 away.
      const float along = std::max(0.f, std::abs(way.x * piece.outwards.y - way.y * piece.outwards.x) - 0.6f);
      const float distance = std::sqrt(out * out + along * along);
      const bool onEdge = cover[i] > 0 && cover[i] < 255;
      // A partly covered pixel is inside if its middle lies on the inner side of the line,
      // whatever its cover; the others are either full or empty.
      distances[i] = (onEdge ? out < 0 : cover[i] > 127) ? distance : -distance;
    }
}

}  // namespace ui
