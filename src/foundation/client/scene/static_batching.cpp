#include "foundation/client/scene/static_batching.h"

#include "engine/render/renderer.h"
#include "foundation/client/scene/mesh_positions.h"

namespace foundation {

using core::SceneObject;
using render::MeshFilter;
using render::MeshRenderer;

namespace {

// Only objects of the same kind can be joined. Transparent objects stay single, to keep their order.
using Kind = std::tuple<std::shared_ptr<render::Material>, int, int, bool, bool>;

std::optional<Kind> KindOf(const SceneObject& object) {
  const auto* renderer = object.Get<MeshRenderer>();
  const auto* filter = object.Get<MeshFilter>();
  if (!renderer || !renderer->IsRunning() || !filter || !filter->SharedMesh()) return std::nullopt;
  const auto& materials = renderer->SharedMaterials();
  if (materials.size() != 1 || !materials[0] || materials[0]->renderQueue > render::Queue::LastSolid ||
      !renderer->PropertyBlock().IsEmpty())
    return std::nullopt;
  return Kind(materials[0], object.layer, renderer->sortingOrder, renderer->castShadows,
              renderer->receiveShadows);
}

}  // namespace

void CombineStatic(std::span<SceneObject* const> objects, SceneObject& root) {
  std::map<Kind, std::vector<SceneObject*>> groups;
  for (SceneObject* object : objects)
    if (auto kind = KindOf(*object)) groups[*std::move(kind)].push_back(object);
  const core::Matrix4x4 toRoot = root.GetTransform().WorldToLocal();
  for (const auto& [kind, group] : groups) {
    if (group.size() < 2) continue;
    auto mesh = std::make_shared<render::Mesh>("Combined");
    for (SceneObject* object : group) {
      mesh->Append(*object->Get<MeshFilter>()->SharedMesh(), toRoot * object->GetTransform().LocalToWorld());
      object->Get<MeshRenderer>()->SetEnabled(false);
    }
    mesh->RecalculateBounds();
    SceneObject& combined = SceneObject::Create("Combined", &root.GetTransform());
    combined.Add<MeshFilter>(std::move(mesh));
    auto& renderer = combined.Add<MeshRenderer>(std::get<0>(kind));
    std::tie(std::ignore, combined.layer, renderer.sortingOrder, renderer.castShadows,
             renderer.receiveShadows) = kind;
  }
}

void RuntimeBatching::Start() {
  for (const auto& parent : groupParents)
    if (parent) {
      std::vector<SceneObject*> below = parent->Tree(core::Including::ActiveOnly);
      std::erase(below, parent.Get());
      CombineStatic(below, *parent);
    }
}

void ArenaStaticBatching::Bake() {
  if (std::exchange(_baked, true) || sceneObjects.empty()) return;
  // Stores each piece's position in its UVs before the pieces are joined and lose their transforms.
  for (const auto* marked : GetObject().GetAllInChildren<LocalSpaceToUV>()) marked->Reset();
  std::vector<SceneObject*> objects;
  for (const auto& object : sceneObjects)
    if (object) objects.push_back(object.Get());
  CombineStatic(objects, GetObject());
}

void ArenaStaticBatching::SetFlip(bool flip) {
  GetTransform().SetRotation(core::Quaternion::AngleAxis(flip ? 180 : 0, core::Vector3::Up));
}

ArenaStaticBatching* ArenaStaticBatching::GetFromScene(const core::Scene& scene) {
  for (core::Transform& root : scene.Roots())
    if (root.GetObject().tag == kArenaTag) return root.GetObject().Get<ArenaStaticBatching>();
  return nullptr;
}

void ArenaStaticBatching::SetFlip(const core::Scene& scene, bool flip) {
  if (auto* arena = GetFromScene(scene)) arena->SetFlip(flip);
}

}  // namespace foundation
