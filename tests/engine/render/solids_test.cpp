/*
 * Builds solids of several kinds and checks the finished meshes: their triangles must wind the way
 * their normals point, and a hull must be exactly as large as the knobs in it. Take ends the
 * building and hands over the mesh.
 */
#include "engine/render/solids.h"

#include <gtest/gtest.h>

namespace render {
namespace {

using core::Vector3;

// Triangles that wind the wrong way are invisible, and their outline covers the solid.
TEST(Solids, FaceOutwards) {
  const Paint paint;
  const std::vector<Vector3> ring{{1, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {0, -1, 0}};
  // Pairs a name for the failure message with the code that builds the solid. A new kind of solid
  // needs just one more entry.
  const std::vector<std::pair<std::string, std::function<void(Solids&)>>> cases{
      {"ball",
       [&](Solids& s) {
         s.Hull({Knob::Ball({1, 2, 3}, 2)}, paint);
       }},
      {"capsule",
       [&](Solids& s) {
         s.Hull({Knob::Ball({}, 1), Knob::Ball({0, 3, 1}, 0.5f)}, paint);
       }},
      {"drum",
       [&](Solids& s) {
         s.Hull({Knob::Disc({}, Vector3::Up, 1), Knob::Disc({0, 1, 0}, Vector3::Up, 1)}, paint);
       }},
      {"tube", [&](Solids& s) { s.Tube(ring, 0.1f, true, paint); }},
      {"box",
       [&](Solids& s) {
         s.Box({1, 1, 1}, {1, 2, 3}, paint);
       }},
      {"quad",
       [&](Solids& s) {
         s.Quad({{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}}, core::Color::White);
       }},
  };
  for (const auto& [name, build] : cases) {
    Solids solids;
    build(solids);
    const Mesh mesh = solids.Take(name);
    ASSERT_FALSE(mesh.Triangles().empty()) << name;
    for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
      const auto corner = [&](size_t k) { return mesh.Triangles()[i + k]; };
      const Vector3 a = mesh.vertices[corner(0)], b = mesh.vertices[corner(1)], c = mesh.vertices[corner(2)];
      const Vector3 normal = mesh.normals[corner(0)] + mesh.normals[corner(1)] + mesh.normals[corner(2)];
      // The cross product points to the side from which a triangle is seen. For the quad's corners
      // 0, 1 and 2 it is (0, 1, 0) x (1, 1, 0) = (0, 0, -1). The small tolerance lets triangles
      // without area pass.
      EXPECT_GE(Dot(Cross(b - a, c - a), normal), -1e-5f) << name << ", triangle " << i / 3;
    }
  }
}

TEST(Solids, HullHoldsAllKnobsTightly) {
  Solids solids;
  solids.Hull({Knob::Ball({-1, 0, 0}, 1), Knob::Ball({2, 0, 0}, 0.5f)}, Paint());
  const Mesh mesh = solids.Take("capsule");
  // The left end is -1 - 1 = -2 and the right one 2 + 0.5 = 2.5. The larger ball decides the other
  // two axes.
  EXPECT_EQ(mesh.bounds.Min(), (Vector3{-2, -1, -1}));
  EXPECT_EQ(mesh.bounds.Max(), (Vector3{2.5f, 1, 1}));
}

}  // namespace
}  // namespace render
