#pragma once

#include "engine/core/scene_object.h"

namespace render {
class Material;
class MeshFilter;
}  // namespace render

namespace foundation {

// Becomes one mesh as soon as it wakes up; its object is switched off.
class RuntimeMeshCombine : public core::Behaviour {
 public:
  CLONEABLE(RuntimeMeshCombine)
  std::vector<std::shared_ptr<render::Material>> _materials;

 protected:
  void Awake() override;
};

// Gives a mesh that its shader moves the room in which it may be seen. Both are in the world's directions.
class CustomBoundingBox : public core::Behaviour {
 public:
  CLONEABLE(CustomBoundingBox)
  core::Ref<render::MeshFilter> _targetMesh;
  core::Vector3 _boundsCenter = core::Vector3::One;  // from its object
  core::Vector3 _boundsSize = core::Vector3::One;

 protected:
  void Awake() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(_targetMesh); }
};

// Mirrored children can't be joined with others: turns them instead.
class RemoveNegativeScale : public core::Behaviour {
 public:
  CLONEABLE(RemoveNegativeScale)
  float ang = 0;  // degrees
  void RemoveNegativeScaleInChildren();
};

}  // namespace foundation
