#include "presentation/effects/audience_tint.h"

#include "assets/procedural/crowd.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"

namespace presentation {

using assets::Crowd;
using core::Color;
using core::Vector2;
using core::Vector3;

namespace {

struct Hit {
  float distance;
  Vector2 lightmapCoordinate;
};

// Finds the nearest triangle that the ray hits, in the mesh's space.
void Cast(const render::Mesh& mesh, Vector3 from, Vector3 direction, Hit& nearest) {
  for (const std::vector<uint32_t>& part : mesh.parts)
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      const uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
      const Vector3 corner = mesh.vertices[a], ab = mesh.vertices[b] - corner, ac = mesh.vertices[c] - corner;
      const Vector3 p = Cross(direction, ac);
      const float size = Dot(ab, p);
      if (size == 0) continue;  // the ray is parallel to the triangle
      const Vector3 way = from - corner, q = Cross(way, ab);
      const float u = Dot(way, p) / size, v = Dot(direction, q) / size, distance = Dot(ac, q) / size;
      if (u < 0 || v < 0 || u + v > 1 || distance < 0 || distance >= nearest.distance) continue;
      const Vector3 at = mesh.uv2[a] * (1 - u - v) + mesh.uv2[b] * u + mesh.uv2[c] * v;
      nearest = {distance, {at.x, at.y}};
    }
}

Color Bilinear(const render::Texture& picture, Vector2 at) {
  const float x = at.x * float(picture.Width()) - 0.5f, y = at.y * float(picture.Height()) - 0.5f;
  const auto pixel = [&](float column, float row) {
    return picture.GetPixel(std::clamp(core::TruncToInt32(column), 0, picture.Width() - 1),
                            std::clamp(core::TruncToInt32(row), 0, picture.Height() - 1));
  };
  const float left = std::floor(x), low = std::floor(y);
  return Lerp(Lerp(pixel(left, low), pixel(left + 1, low), x - left),
              Lerp(pixel(left, low + 1), pixel(left + 1, low + 1), x - left), y - low);
}

}  // namespace

void AudienceTint::AssignColorFromLightmaps() {
  if (!lightmap) return logging::Error("Lightmap no assigned to AudienceTint script.");
  if (!collidersToEnable) return;
  std::vector<std::pair<std::shared_ptr<render::Mesh>, core::Matrix4x4>>
      stands;  // each with the matrix from the world into the mesh's space
  for (const auto* stand : collidersToEnable->GetAllInChildren<render::MeshFilter>())
    if (const auto& mesh = stand->SharedMesh(); mesh && mesh->uv2.size() == mesh->vertices.size())
      stands.emplace_back(mesh, stand->GetTransform().WorldToLocal());
  for (Crowd* crowd : GetObject().GetAllInChildren<Crowd>()) {
    const core::Transform& place = crowd->GetTransform();
    for (Crowd::Spectator& one : crowd->Spectators()) {
      const Vector3 from = place.ToWorld(one.place) + Vector3::Up * upOffset;
      Hit nearest{rayCastDist, {}};
      for (const auto& [mesh, toMesh] : stands) {
        const Vector3 start = toMesh.MultiplyPoint3x4(from);
        // Spectators look along −z, so this ray goes to the stand behind them.
        Cast(*mesh, start, toMesh.MultiplyPoint3x4(from + place.Forward()) - start, nearest);
      }
      if (nearest.distance < rayCastDist) one.light = Bilinear(*lightmap, nearest.lightmapCoordinate) * 2;
    }
  }
}

void AudienceTint::ClearTintColors() {
  for (Crowd* crowd : GetObject().GetAllInChildren<Crowd>())
    for (Crowd::Spectator& one : crowd->Spectators()) one.light = Color::White;
}

}  // namespace presentation
