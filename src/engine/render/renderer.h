#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/rect.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace render {

class Recorder;

// A behaviour that draws. It shares its materials with others until OwnMaterial is called. Each material is
// for one part of the mesh; further ones draw the last part once more.
class Renderer : public core::Behaviour {
 public:
  ~Renderer() override;

  bool castShadows = true;
  bool receiveShadows = false;  // for the ground, and whatever may lie in the shadow of others
  int sortingOrder = 0;         // within a render queue

  using Materials = std::vector<std::shared_ptr<Material>>;
  const Materials& SharedMaterials() const { return _materials; }
  void SetSharedMaterials(Materials materials);  // drops the copies made by OwnMaterial
  void SetSharedMaterial(std::shared_ptr<Material> material) { SetSharedMaterials({std::move(material)}); }
  Material& OwnMaterial(size_t index = 0);  // a copy for this renderer alone, made at the first call

  // Values that override the material's. Those for one material override those for all.
  void SetPropertyBlock(const Values& block) { _block = block; }
  void SetPropertyBlock(const Values& block, size_t materialIndex);
  const Values& PropertyBlock() const { return _block; }
  const Values& PropertyBlock(size_t materialIndex) const;

  virtual core::Bounds WorldBounds() const = 0;
  virtual void Draw(Recorder& recorder) const = 0;

  // All enabled renderers.
  static std::span<Renderer* const> All();

 protected:
  Renderer() = default;
  Renderer(const Renderer& other);
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class Recorder;
  Materials _materials;
  std::vector<bool> _own;
  Values _block;
  std::vector<Values> _blocks;
  size_t _slot = SIZE_MAX;
};

// The mesh of its object, for the renderer beside it.
class MeshFilter : public core::Behaviour {
 public:
  MeshFilter() = default;
  explicit MeshFilter(std::shared_ptr<Mesh> mesh) : _mesh(std::move(mesh)) {}
  CLONEABLE(MeshFilter)

  const std::shared_ptr<Mesh>& SharedMesh() const { return _mesh; }
  void SetSharedMesh(std::shared_ptr<Mesh> mesh) {
    _mesh = std::move(mesh);
    _own = false;
  }
  Mesh& OwnMesh();  // a copy for this object alone, made at the first call

 private:
  std::shared_ptr<Mesh> _mesh;
  bool _own = false;
};

class MeshRenderer : public Renderer {
 public:
  MeshRenderer() = default;
  explicit MeshRenderer(std::shared_ptr<Material> material) { SetSharedMaterial(std::move(material)); }
  CLONEABLE(MeshRenderer)
  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 private:
  const Mesh* GetMesh() const;
};

// A mesh that follows a skeleton: each vertex follows up to four bones.
class SkinnedMeshRenderer : public Renderer {
 public:
  SkinnedMeshRenderer() = default;
  CLONEABLE(SkinnedMeshRenderer)

  std::shared_ptr<Mesh> sharedMesh;
  std::vector<core::Ref<core::Transform>> bones;  // in the order of the mesh's bind poses
  core::Ref<core::Transform> rootBone;            // the bounds move with it; null: with this object
  std::optional<core::Bounds> localBounds;        // else the mesh's

  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;
  void BakePose(Mesh& into) const;  // the mesh in its current pose, in this object's space

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  core::Matrix4x4 BoneMatrix(size_t bone) const;
};

// Many copies of one mesh in one draw: spectators, leaves.
class InstancedRenderer : public Renderer {
 public:
  struct Instance {
    core::Matrix4x4 place;  // in this object's space
    core::Color tint = core::Color::White;
  };
  InstancedRenderer() = default;
  CLONEABLE(InstancedRenderer)

  std::shared_ptr<Mesh> sharedMesh;
  std::vector<Instance> instances;
  void RecalculateBounds();  // after instances came or moved far

  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 private:
  core::Bounds _bounds;
};

core::Bounds Transformed(const core::Bounds& bounds, const core::Matrix4x4& matrix);

}  // namespace render
