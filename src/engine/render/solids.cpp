/*
 * Builds one mesh out of simple shapes. Shapes append their vertices through Add and then their
 * triangles, whose indices count from the vertices already there, so shapes can follow one another
 * in any order. Take hands over the finished mesh and leaves an empty one for the next.
 */
#include "engine/render/solids.h"

#include "engine/render/convex_hull.h"

namespace render {

using core::Vector3;

namespace {

Vector3 PerpendicularTo(Vector3 n) {
  // The cross product of parallel vectors is zero, so a steep n is crossed with Right instead of
  // Up. The limit of 0.9 expects n to have length 1.
  return Cross(n, std::abs(n.y) < 0.9f ? Vector3::Up : Vector3::Right).Normalized();
}

// The outermost point of a knob in a direction.
Vector3 Outermost(const Knob& knob, Vector3 direction) {
  // The three products say how far each axis reaches in the direction. Scaled to length 1, they
  // are the weights of the outermost point. For a ball of radius 2 and the direction Up they are
  // 0, 2 and 0, which gives the point 2 above the centre.
  const float x = Dot(knob.x, direction), y = Dot(knob.y, direction), z = Dot(knob.z, direction);
  const float length = std::sqrt(x * x + y * y + z * z);
  // The length is zero when a flat disc is seen along its normal, or when the knob is a mere
  // point.
  return length < 1e-9f ? knob.center : knob.center + (knob.x * x + knob.y * y + knob.z * z) / length;
}

// Directions all around, evenly over an octahedron.
std::vector<Vector3> Directions(int steps) {
  std::vector<Vector3> directions;
  for (int x = -steps; x <= steps; ++x)
    for (int y = std::abs(x) - steps; y <= steps - std::abs(x); ++y) {
      // The absolute values of x, y and z add up to steps: 1 step gives 6 directions, 2 give 18.
      // Where z is 0, both halves meet, so that direction is added once.
      const int z = steps - std::abs(x) - std::abs(y);
      directions.push_back(Vector3{float(x), float(y), float(z)}.Normalized());
      if (z > 0) directions.push_back(Vector3{float(x), float(y), float(-z)}.Normalized());
    }
  return directions;
}

}  // namespace

Paint Paint::Hex(std::string_view lit, std::string_view shade, std::string_view line) {
  const auto parse = [](std::string_view text) { return core::Color::ParseHex(text).value(); };
  return {parse(lit), parse(shade), parse(line)};
}

Knob Knob::Ball(Vector3 center, float radius) {
  return {center, Vector3::Right * radius, Vector3::Up * radius, Vector3::Forward * radius};
}
Knob Knob::Disc(Vector3 center, Vector3 normal, float a, float b, Vector3 side) {
  // `side` needs to be only roughly right, as its part along the normal is removed. It must not be
  // parallel to the normal, or nothing is left of it.
  const Vector3 along = ProjectOnPlane(side, normal).Normalized();
  return {center, along * a, Cross(normal.Normalized(), along) * b, {}};
}
Knob Knob::Disc(Vector3 center, Vector3 normal, float radius) {
  return Disc(center, normal, radius, radius, PerpendicularTo(normal.Normalized()));
}

void Solids::Add(Vector3 place, Vector3 normal, const Paint& paint) {
  // These lists run in parallel, with one entry per vertex in each. A vertex without a bone gets
  // weight 0, so that bones stay in step too when shapes with and without bones are mixed.
  _mesh.vertices.push_back(place);
  _mesh.normals.push_back(normal);
  _mesh.colors.push_back(paint.lit);
  _mesh.shades.push_back(paint.shade);
  _mesh.lines.push_back(paint.line);
  _mesh.bones.push_back({{_bone.value_or(0)}, {_bone ? 1.f : 0.f}});
  _hasBones |= _bone.has_value();
}

// The surface is the convex hull of the knobs' outermost points in all directions. Faces that meet at a flat
// angle are shaded as one round surface, others keep their edge.
void Solids::Hull(std::span<const Knob> knobs, const Paint& paint, int detail) {
  // The limits are about 84 and 53 degrees, so the right angles of a box stay sharp at any detail.
  const float smooth = detail < 4 ? 0.1f : 0.6f;  // cosine; the faces of a coarse ball meet at steep angles
  std::vector<Vector3> places;
  for (const Vector3 direction : Directions(std::max(1, detail))) {
    // There must be at least one knob. On a near tie the earlier knob wins, so rounding doesn't
    // make the choice jump.
    Vector3 best = Outermost(knobs.front(), direction);
    for (const Knob& knob : knobs.subspan(1))
      if (const Vector3 other = Outermost(knob, direction); Dot(other - best, direction) > 1e-6f)
        best = other;
    const auto isThere = [&](Vector3 p) { return (p - best).SqrMagnitude() < 1e-9f; };
    // Many directions can find the same point, for example the centre of a knob without size. It
    // goes to the hull once.
    if (std::ranges::none_of(places, isThere)) places.push_back(best);
  }

  const auto triangles = ConvexHull(places);
  std::vector<Vector3> faces;  // normals, scaled by the triangles' area: slivers hardly count
  std::vector<std::vector<uint32_t>> around(places.size());
  for (const auto& [a, b, c] : triangles) {
    for (const uint32_t corner : {a, b, c}) around[corner].push_back(uint32_t(faces.size()));
    faces.push_back(Cross(places[b] - places[a], places[c] - places[a]));
  }
  // The vertices made so far at each place, one for each distinct normal. A cube's corner ends up
  // with three, a point on a smooth ball usually with one.
  std::vector<std::vector<uint32_t>> made(places.size());
  for (size_t i = 0; i < triangles.size(); ++i)
    for (const uint32_t corner : triangles[i]) {
      Vector3 normal;
      for (const uint32_t other : around[corner])
        if (Dot(faces[other], faces[i]) >= smooth * faces[other].Magnitude() * faces[i].Magnitude())
          normal += faces[other];
      normal = normal / std::max(normal.Magnitude(), 1e-20f);
      // Normals within about 2.6 degrees of each other share a vertex.
      const auto fits = [&](uint32_t vertex) { return Dot(_mesh.normals[vertex], normal) > 0.999f; };
      auto vertex = std::ranges::find_if(made[corner], fits);
      if (vertex == made[corner].end()) {
        // The index is read before Add appends, so it is the number of the vertex that Add is
        // about to make.
        vertex = made[corner].insert(vertex, uint32_t(_mesh.vertices.size()));
        Add(places[corner], normal, paint);
      }
      _mesh.Triangles().push_back(*vertex);
    }
}

void Solids::Tube(std::span<const Vector3> points, float radius, bool closed, const Paint& paint, int sides) {
  const size_t count = points.size();
  if (count < 2) return;
  const auto first = uint32_t(_mesh.vertices.size());
  Vector3 across;
  for (size_t i = 0; i < count; ++i) {
    // The direction at a point runs from its neighbour before to the one after. The ends of an
    // open tube use themselves as the missing neighbour; a closed one wraps round, and needs three
    // points for its neighbours to differ.
    const Vector3 before = points[i > 0 ? i - 1 : closed ? count - 1 : 0];
    const Vector3 after = points[i + 1 < count ? i + 1 : closed ? 0 : count - 1];
    const Vector3 along = (after - before).Normalized();
    // Carries the last ring's direction on instead of choosing a new one, so that neighbouring
    // rings don't twist against each other.
    across = i == 0 ? PerpendicularTo(along) : ProjectOnPlane(across, along).Normalized();
    const Vector3 up = Cross(along, across);
    for (int k = 0; k < sides; ++k) {
      const float angle = float(k) * 2 * core::kPi / float(sides);
      const Vector3 out = across * std::cos(angle) + up * std::sin(angle);
      Add(points[i] + out * radius, out, paint);
    }
  }
  const auto at = [&](size_t ring, int side) {
    // Wrapping both numbers joins the last side to the first and, in a closed tube, the last ring
    // to the first.
    return first + uint32_t(ring % count) * uint32_t(sides) + uint32_t(side % sides);
  };
  for (size_t i = 0; i + (closed ? 0 : 1) < count; ++i)
    for (int k = 0; k < sides; ++k)
      _mesh.Triangles().insert(_mesh.Triangles().end(), {at(i, k), at(i, k + 1), at(i + 1, k), at(i, k + 1),
                                                         at(i + 1, k + 1), at(i + 1, k)});
}

void Solids::Sheet(std::span<const Vector3> points, size_t rows, bool closed, Vector3 inside,
                   const Paint& paint) {
  // Points come row after row, so their number must be a multiple of rows, and rows must not be 0.
  const size_t columns = points.size() / rows;
  const auto at = [&](size_t row, size_t column) { return row * columns + column % columns; };
  std::vector<std::array<size_t, 3>> triangles;
  std::vector<Vector3> normals(points.size());
  for (size_t row = 0; row + 1 < rows; ++row)
    for (size_t i = 0; i + (closed ? 0 : 1) < columns; ++i)
      for (auto [a, b, c] : {std::array{at(row, i), at(row + 1, i), at(row, i + 1)},
                             {at(row, i + 1), at(row + 1, i), at(row + 1, i + 1)}}) {
        Vector3 face = Cross(points[b] - points[a], points[c] - points[a]);
        if (face.SqrMagnitude() < 1e-16f) continue;  // rows may end in one point
        // The sum less three times `inside` points from there to the middle of the triangle. A
        // face that looks the other way is turned, so callers may list points in either direction.
        if (Dot(face, points[a] + points[b] + points[c] - inside * 3) < 0) {
          std::swap(b, c);
          face = -face;
        }
        triangles.push_back({a, b, c});
        // The faces aren't normalized, so larger ones weigh more in a corner's normal.
        for (const size_t corner : {a, b, c}) normals[corner] += face;
      }
  const auto first = uint32_t(_mesh.vertices.size());
  for (size_t i = 0; i < points.size(); ++i)
    Add(points[i], normals[i] / std::max(normals[i].Magnitude(), 1e-20f), paint);
  for (const auto& triangle : triangles)
    for (const size_t corner : triangle) _mesh.Triangles().push_back(first + uint32_t(corner));
}

void Solids::Box(Vector3 center, Vector3 size, const Paint& paint) {
  for (const Vector3 normal :
       {Vector3::Right, Vector3::Left, Vector3::Up, Vector3::Down, Vector3::Forward, Vector3::Back}) {
    // Faces share no vertices, which keeps the edges sharp. As up is the cross product of normal
    // and across, the corner order below makes the triangles face outwards.
    const Vector3 across = PerpendicularTo(normal), up = Cross(normal, across);
    const auto first = uint32_t(_mesh.vertices.size());
    for (const auto& [a, b] : {std::pair(-1.f, -1.f), {-1.f, 1.f}, {1.f, 1.f}, {1.f, -1.f}})
      Add(center + Scale(normal + across * a + up * b, size) / 2, normal, paint);
    _mesh.Triangles().insert(_mesh.Triangles().end(),
                             {first, first + 2, first + 1, first, first + 3, first + 2});
  }
}

// Corners must go round the edge in order, since both triangles start at the first. The normal
// comes from the first three, and a corner has the same colour lit, in shade and as line.
void Solids::Quad(const std::array<Vector3, 4>& corners, const std::array<core::Color, 4>& colors) {
  const Vector3 normal = Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
  const auto first = uint32_t(_mesh.vertices.size());
  for (size_t i = 0; i < 4; ++i) Add(corners[i], normal, {colors[i], colors[i], colors[i]});
  _mesh.Triangles().insert(_mesh.Triangles().end(),
                           {first, first + 1, first + 2, first, first + 2, first + 3});
}

Mesh Solids::Take(std::string name) {
  Mesh mesh = std::exchange(_mesh, {});
  // If no vertex had a bone, the list holds nothing but zero weights and is dropped. The flag is
  // reset for the next mesh, while the chosen bone itself stays.
  if (!std::exchange(_hasBones, false)) mesh.bones.clear();
  mesh.name = std::move(name);
  mesh.RecalculateBounds();
  return mesh;
}

}  // namespace render
