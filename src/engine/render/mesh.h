#pragma once

#include "engine/core/color.h"
#include "engine/core/matrix.h"
#include "engine/core/rect.h"
#include "engine/render/device.h"

namespace render {

struct BoneWeights {
  std::array<uint8_t, 4> bones{};
  std::array<float, 4> weights{};  // sum up to 1, the largest first
};

// Triangles wind clockwise as seen from outside. Every list but vertices may be empty; then colours are
// white, shade and line are derived from the colour, and nothing is skinned. Call Changed after writing.
class Mesh : public core::Object {
 public:
  Mesh() = default;
  explicit Mesh(std::string name) : name(std::move(name)) {}
  Mesh(const Mesh& other);
  ~Mesh() override;
  Mesh& operator=(const Mesh& other);

  std::string name;
  std::vector<core::Vector3> vertices, normals;
  std::vector<core::Vector4> tangents;
  std::vector<core::Vector2> uv;
  std::vector<core::Vector3> uv2;
  std::vector<core::Color> colors, shades;  // in the light and away from it
  std::vector<core::Color> lines;           // the outline; its alpha scales the width
  std::vector<BoneWeights> bones;
  std::vector<core::Matrix4x4> bindPoses;       // from the mesh's space into each bone's
  std::vector<std::vector<uint32_t>> parts{1};  // triangles, one material each
  core::Bounds bounds;

  std::vector<uint32_t>& Triangles() { return parts.at(0); }
  const std::vector<uint32_t>& Triangles() const { return parts.at(0); }

  void Clear();
  void RecalculateNormals();  // smooth where triangles share vertices
  void RecalculateBounds();
  void Changed() { _packed = false; }

  // Appends another mesh, all of it into one part, moved by a matrix.
  void Append(const Mesh& other, const core::Matrix4x4& place = core::Matrix4x4::Identity, size_t part = 0);

  // The mesh for the graphics context. Throws core::Format if lists or indices don't fit the vertices.
  const Geometry& Packed() const;
  // Writes the packed vertices, moved by their bones, into PackedSize bytes at `into`. `bones` are matrices
  // from the mesh's space into the world's.
  void Skin(std::span<const core::Matrix4x4> bones, std::byte* into) const;
  size_t PackedSize() const;
  std::pair<uint32_t, uint32_t> IndexRange(size_t part) const;  // first, count

 private:
  void Pack() const;
  mutable Geometry _geometry;
  mutable std::vector<core::Vector3> _outwards;  // away from the solid, for the outline
  mutable bool _packed = false;
};

}  // namespace render
