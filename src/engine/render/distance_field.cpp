/*
 * Turns a shape's coverage into signed distances. Pixels on the edge first get a short piece of
 * edge estimated from their coverage, then two sweeps hand the nearest piece from neighbour to
 * neighbour, and a last loop measures each pixel against its piece. `nearest` holds an index into
 * `pieces` for each pixel, where 0 means that none has been found. Both spans need width * height
 * entries.
 */
#include "engine/render/distance_field.h"

#include "engine/core/vector.h"

namespace render {

using core::Vector2;

void DistanceField(std::span<const uint8_t> cover, int width, int height, std::span<float> distances) {
  // Each pixel on the shape's edge stores a short straight piece of the edge. Every other pixel takes the
  // nearest piece that its neighbours store. The outermost pixels are left out, so that all others have
  // neighbours.
  struct Piece {
    Vector2 middle, outwards;
  };
  static thread_local std::vector<Piece> pieces;
  static thread_local std::vector<int> nearest;
  pieces.assign(1, {{-1e4f, -1e4f}, {1, 0}});  // for pixels without a piece
  nearest.assign(cover.size(), 0);

  for (int y = 1; y + 1 < height; ++y)
    for (int x = 1; x + 1 < width; ++x) {
      const uint8_t* middle = &cover[size_t(y * width + x)];
      const uint8_t *below = middle + width, *above = middle - width;
      // A fully covered pixel still gets a piece if one of its four direct neighbours is empty, as
      // the edge then runs between the two.
      if (*middle == 0 || (*middle == 255 && middle[-1] && middle[1] && *above && *below)) continue;
      constexpr float Diagonal = 1.41421356f;
      const Vector2 slope{
          float(above[1] + below[1] - above[-1] - below[-1]) + Diagonal * float(middle[1] - middle[-1]),
          float(below[-1] + below[1] - above[-1] - above[1]) + Diagonal * float(*below - *above)};
      const Vector2 outwards = -slope.Normalized();
      // Distance from the pixel's middle at which an edge with this slope covers this share of the pixel.
      const float here = float(*middle) / 255;
      float a = std::abs(outwards.x), b = std::abs(outwards.y);
      if (a < b) std::swap(a, b);
      float depth = here - 0.5f;
      if (a > 0) {
        // Below this share the covered part is a triangle, above 1 - corner the uncovered part is
        // one, and in between the depth grows linearly. With a = 1, b = 0 and here = 0.75, the
        // edge lies 0.25 pixels outwards from the middle.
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

  const auto take = [&](int x, int y, int& mine, float& distance, int candidate) {
    if (candidate == mine) return;
    const float its = (Vector2{float(x), float(y)} - pieces[size_t(candidate)].middle).SqrMagnitude();
    if (its >= distance) return;
    distance = its;
    mine = candidate;
  };
  const auto row = [&](int y, int from) {
    int* line = &nearest[size_t(y * width)];
    const int* other = line + from * width;
    const auto known = [&](int x) {
      return (Vector2{float(x), float(y)} - pieces[size_t(line[x])].middle).SqrMagnitude();
    };
    for (int x = 1; x + 1 < width; ++x) {
      float distance = known(x);
      // The left neighbour is already updated, so one pass can carry a piece along the whole row.
      for (const int candidate : {line[x - 1], other[x - 1], other[x], other[x + 1]})
        take(x, y, line[x], distance, candidate);
    }
    for (int x = width - 2; x > 0; --x) {
      if (line[x + 1] == line[x]) continue;
      float distance = known(x);
      take(x, y, line[x], distance, line[x + 1]);
    }
  };
  for (int y = 1; y + 1 < height; ++y) row(y, -1);
  for (int y = height - 2; y > 0; --y) row(y, 1);

  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const size_t i = size_t(y * width + x);
      // Outermost pixels, and all pixels if there is no edge, still have index 0 and end up beyond
      // 14,000 in magnitude.
      const Piece& piece = pieces[size_t(nearest[i])];
      const Vector2 way = Vector2{float(x), float(y)} - piece.middle;
      const float out = Dot(way, piece.outwards);
      // Only what lies more than 0.6 pixels sideways from the piece's middle counts: out = 3 and
      // 4.6 sideways give along = 4 and a distance of 5.
      const float along = std::max(0.f, std::abs(way.x * piece.outwards.y - way.y * piece.outwards.x) - 0.6f);
      const float distance = std::sqrt(out * out + along * along);
      const bool onEdge = cover[i] > 0 && cover[i] < 255;
      distances[i] = (onEdge ? out < 0 : cover[i] > 127) ? distance : -distance;
    }
}

}  // namespace render
