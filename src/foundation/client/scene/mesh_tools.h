#pragma once

#include "engine/core/scene_object.h"

namespace render {
class Material;
class MeshFilter;
}  // namespace render

namespace foundation {

// On Awake, joins all meshes below its object into one mesh of a new object, and deactivates its own object.
class RuntimeMeshCombine : public core::Behaviour {
 public:
  CLONEABLE(RuntimeMeshCombine)
  std::vector<std::shared_ptr<render::Material>> _materials;

 protected:
  void Awake() override;
};

// Sets the bounds of a mesh whose shader moves vertices beyond the computed bounds. Both vectors are along
// the world's axes.
class CustomBoundingBox : public core::Behaviour {
 public:
  CLONEABLE(CustomBoundingBox)
  core::Ref<render::MeshFilter> _targetMesh;
  core::Vector3 _boundsCenter = core::Vector3::One;  // relative to its object
  core::Vector3 _boundsSize = core::Vector3::One;

 protected:
  void Awake() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(_targetMesh); }
};

// Prepares children for joining, which mirrored meshes don't allow: makes their scales positive, and turns
// them by `ang` around their vertical axes instead.
class RemoveNegativeScale : public core::Behaviour {
 public:
  CLONEABLE(RemoveNegativeScale)
  float ang = 0;  // degrees
  void RemoveNegativeScaleInChildren();
};

}  // namespace foundation
