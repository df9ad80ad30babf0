#include "foundation/client/scene/mesh_tools.h"

#include "engine/render/renderer.h"

namespace foundation {

using core::Vector3;
using render::MeshFilter;

static Vector3 Absolute(Vector3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

void RuntimeMeshCombine::Awake() {
  auto joined = std::make_shared<render::Mesh>("Combined Meshes");
  for (const MeshFilter* filter : GetObject().GetAllInChildren<MeshFilter>())
    if (filter->SharedMesh()) joined->Append(*filter->SharedMesh(), filter->GetTransform().LocalToWorld());
  joined->RecalculateBounds();
  core::SceneObject& combined = core::SceneObject::Create(joined->name);
  combined.Add<MeshFilter>(std::move(joined));
  combined.Add<render::MeshRenderer>().SetSharedMaterials(_materials);
  GetObject().SetActive(false);
}

void CustomBoundingBox::Awake() {
  if (!_targetMesh || !_targetMesh->SharedMesh()) return;
  const core::Matrix4x4 toLocal = GetTransform().WorldToLocal();
  const Vector3 center = toLocal.MultiplyPoint3x4(GetTransform().Position() + _boundsCenter);
  _targetMesh->OwnMesh().bounds = {center, Absolute(toLocal.MultiplyVector(_boundsSize)) / 2};
}

void RemoveNegativeScale::RemoveNegativeScaleInChildren() {
  for (core::Transform& child : GetTransform().Children()) {
    child.SetLocalScale(Absolute(child.LocalScale()));
    child.SetLocalRotation(child.LocalRotation() * core::Quaternion::AngleAxis(ang, Vector3::Up));
  }
}

}  // namespace foundation
