#pragma once

#include "engine/render/mesh.h"

namespace render {

// A surface's three colours.
struct Paint {
  core::Color lit, shade, line;

  static Paint Hex(std::string_view lit, std::string_view shade, std::string_view line);
};

// A ball, an egg or, with one axis of no length, a disc: half axes around a centre.
struct Knob {
  core::Vector3 center, x, y, z;

  static Knob Ball(core::Vector3 center, float radius);
  // The disc's half axes are a, along `side`, and b.
  static Knob Disc(core::Vector3 center, core::Vector3 normal, float a, float b, core::Vector3 side);
  static Knob Disc(core::Vector3 center, core::Vector3 normal, float radius);
};

// Builds meshes from simple solids.
class Solids {
 public:
  // Adds a skin tight around some knobs: one ball stays a ball, two make a capsule, four a chest. `detail` is
  // the number of steps along a quarter circle.
  void Hull(std::span<const Knob> knobs, const Paint& paint, int detail = 4);
  void Hull(std::initializer_list<Knob> knobs, const Paint& paint, int detail = 4) {
    Hull(std::span(knobs.begin(), knobs.size()), paint, detail);
  }
  // A tube along closed or open points.
  void Tube(std::span<const core::Vector3> points, float radius, bool closed, const Paint& paint,
            int sides = 8);
  // A smooth surface through rows of points, seen from the side that faces away from `inside`. Closed when
  // the last point of each row meets its first.
  void Sheet(std::span<const core::Vector3> points, size_t rows, bool closed, core::Vector3 inside,
             const Paint& paint);
  void Box(core::Vector3 center, core::Vector3 size, const Paint& paint);
  // Corners clockwise, as seen from its front; colours run between them.
  void Quad(const std::array<core::Vector3, 4>& corners, const std::array<core::Color, 4>& colors);
  void Quad(const std::array<core::Vector3, 4>& corners, core::Color color) {
    Quad(corners, {color, color, color, color});
  }

  // Vertices made from now on follow this bone.
  void SetBone(std::optional<uint8_t> bone) { _bone = bone; }

  Mesh Take(std::string name);

 private:
  void Add(core::Vector3 place, core::Vector3 normal, const Paint& paint);
  Mesh _mesh;
  std::optional<uint8_t> _bone;
  bool _hasBones = false;
};

}  // namespace render
