#include "engine/render/mesh.h"

#include "engine/core/error.h"

namespace render {
namespace {

using core::Vector3;

struct PackedVertex {  // the layout that the Toon look reads
  Vector3 position;
  std::array<uint8_t, 4> normal, outward;
  core::Vector2 uv;
  std::array<uint8_t, 4> color, shade, line;
};

std::array<uint8_t, 4> PackDirection(Vector3 v) {
  const auto byte = [](float f) { return uint8_t(core::Clamp(f, -1, 1) * 127.5f + 127.5f); };
  return {byte(v.x), byte(v.y), byte(v.z), 255};
}

struct PlaceHash {
  size_t operator()(const std::array<float, 3>& p) const {
    size_t hash = 0;
    for (const float f : p) hash = (hash ^ std::bit_cast<uint32_t>(f)) * 0x9E3779B97F4A7C15u;
    return hash ^ hash >> 29;
  }
};

// Returns where outlines grow: away from the solid, along the mean normal of all vertices in the same place,
// so that outlines have no gaps at edges.
std::vector<Vector3> Outwards(const Mesh& mesh) {
  std::unordered_map<std::array<float, 3>, Vector3, PlaceHash> sums;
  sums.reserve(mesh.vertices.size());
  const auto key = [](Vector3 v) { return std::array{v.x + 0.f, v.y + 0.f, v.z + 0.f}; };
  for (size_t i = 0; i < mesh.normals.size(); ++i) sums[key(mesh.vertices[i])] += mesh.normals[i];
  std::vector<Vector3> result(mesh.normals.size());
  for (size_t i = 0; i < result.size(); ++i) {
    result[i] = sums[key(mesh.vertices[i])].Normalized();
    if (result[i].SqrMagnitude() < 0.5f) result[i] = mesh.normals[i];  // the two sides of a leaf cancel out
  }
  return result;
}

}  // namespace

Mesh::Mesh(const Mesh& other) : core::Object() { *this = other; }

Mesh::~Mesh() = default;

Mesh& Mesh::operator=(const Mesh& other) {
  if (this == &other) return *this;
  name = other.name;
  vertices = other.vertices;
  normals = other.normals;
  tangents = other.tangents;
  uv = other.uv;
  uv2 = other.uv2;
  colors = other.colors;
  shades = other.shades;
  lines = other.lines;
  bones = other.bones;
  bindPoses = other.bindPoses;
  parts = other.parts;
  bounds = other.bounds;
  Changed();
  return *this;
}

void Mesh::Clear() { *this = Mesh(name); }

void Mesh::RecalculateNormals() {
  normals.assign(vertices.size(), {});
  for (const auto& part : parts)
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      const Vector3 a = vertices.at(part[i]), b = vertices.at(part[i + 1]), c = vertices.at(part[i + 2]);
      const Vector3 normal = Cross(b - a, c - a);
      for (size_t k = 0; k < 3; ++k) normals[part[i + k]] += normal;
    }
  for (Vector3& normal : normals) normal = normal / std::max(normal.Magnitude(), 1e-20f);
  Changed();
}

void Mesh::RecalculateBounds() {
  bounds = {};
  if (vertices.empty()) return;
  Vector3 low = vertices[0], high = low;
  for (const Vector3 v : vertices) {
    low = core::Min(low, v);
    high = core::Max(high, v);
  }
  bounds = core::Bounds::MinMax(low, high);
}

void Mesh::Append(const Mesh& other, const core::Matrix4x4& place, size_t part) {
  const size_t before = vertices.size();
  for (const Vector3 v : other.vertices) vertices.push_back(place.MultiplyPoint3x4(v));
  const core::Matrix4x4 upright = place.Inverse().Transposed();  // keeps normals right under uneven scales
  std::vector<Vector3> turned = other.normals;
  for (Vector3& n : turned) n = upright.MultiplyVector(n).Normalized();
  // If only one of the meshes has a list, defaults fill the other's share: lists are as long as the vertices.
  const auto append = [&]<class T>(std::vector<T>& mine, const std::vector<T>& its, T filling) {
    if (mine.empty() && its.empty()) return;
    mine.resize(before, filling);
    mine.insert(mine.end(), its.begin(), its.end());
    mine.resize(vertices.size(), filling);
  };
  append(normals, turned, Vector3::Up);
  append(tangents, other.tangents, {});
  append(uv, other.uv, {});
  append(uv2, other.uv2, {});
  append(colors, other.colors, core::Color::White);
  append(shades, other.shades, core::Color::White);
  append(lines, other.lines, core::Color::Black);
  append(bones, other.bones, {});
  if (parts.size() <= part) parts.resize(part + 1);
  const bool isMirrored = place.Determinant() < 0;
  for (const auto& triangles : other.parts)
    for (size_t i = 0; i < triangles.size(); ++i) {
      // A mirrored triangle winds the other way.
      const size_t corner = isMirrored ? i - i % 3 + 2 - i % 3 : i;
      parts[part].push_back(uint32_t(before) + triangles[corner]);
    }
  Changed();
}

std::pair<uint32_t, uint32_t> Mesh::IndexRange(size_t part) const {
  uint32_t first = 0;
  for (size_t i = 0; i < part; ++i) first += uint32_t(parts.at(i).size());
  return {first, uint32_t(parts.at(part).size())};
}

const Geometry& Mesh::Packed() const {
  if (!_packed) Pack();
  return _geometry;
}

void Mesh::Pack() const {
  const size_t count = vertices.size();
  const auto fits = [&](size_t size) { return size == 0 || size == count; };
  if (!fits(normals.size()) || !fits(uv.size()) || !fits(colors.size()) || !fits(shades.size()) ||
      !fits(lines.size()) || !fits(bones.size()))
    throw core::Format("the lists of mesh " + name + " differ in length");

  for (const BoneWeights& skin : bones)
    if (std::ranges::max(skin.bones) >= std::max<size_t>(1, bindPoses.size()))
      throw core::Format("mesh " + name + " follows a bone that it lacks");

  std::vector<PackedVertex> packed(count);
  _outwards = Outwards(*this);
  for (size_t i = 0; i < count; ++i) {
    PackedVertex& v = packed[i];
    const core::Color color = colors.empty() ? core::Color::White : colors[i];
    const core::Color shade = shades.empty() ? color * core::Color{0.62f, 0.62f, 0.8f} : shades[i];
    const core::Color line = lines.empty() ? shade * core::Color{0.35f, 0.35f, 0.45f} : lines[i];
    v.position = vertices[i];
    v.normal = PackDirection(normals.empty() ? Vector3::Up : normals[i]);
    v.outward = PackDirection(normals.empty() ? Vector3::Up : _outwards[i]);
    if (!uv.empty()) v.uv = uv[i];
    v.color = color.Bytes();
    v.shade = shade.Bytes();
    v.line = line.Bytes();
  }
  std::vector<uint32_t> indices;
  for (const auto& part : parts)
    for (const uint32_t index : part) {
      if (index >= count) throw core::Format("mesh " + name + " has a triangle without its vertex");
      indices.push_back(index);
    }
  const auto bytes = std::as_bytes(std::span(packed));
  _geometry.Set({bytes.begin(), bytes.end()}, std::move(indices));
  _packed = true;
}

size_t Mesh::PackedSize() const { return vertices.size() * sizeof(PackedVertex); }

void Mesh::Skin(std::span<const core::Matrix4x4> matrices, std::byte* into) const {
  if (bones.size() != vertices.size() || normals.size() != vertices.size())
    throw core::Format("mesh " + name + " has no bones to follow");
  std::memcpy(into, Packed().Vertices().data(), PackedSize());
  auto* packed = reinterpret_cast<PackedVertex*>(into);
  for (size_t i = 0; i < vertices.size(); ++i) {
    const BoneWeights& skin = bones[i];
    const core::Matrix4x4* matrix = &matrices[skin.bones[0]];
    core::Matrix4x4 mixed;
    if (skin.weights[0] < 0.999f) {
      mixed.m.fill(0);
      for (size_t k = 0; k < 4; ++k)
        for (size_t m = 0; m < 16; ++m) mixed.m[m] += matrices[skin.bones[k]].m[m] * skin.weights[k];
      matrix = &mixed;
    }
    packed[i].position = matrix->MultiplyPoint3x4(vertices[i]);
    packed[i].normal = PackDirection(matrix->MultiplyVector(normals[i]));
    packed[i].outward = PackDirection(matrix->MultiplyVector(_outwards[i]));
  }
}

}  // namespace render
