#pragma once

#include "engine/core/scene_object.h"

namespace render {
class Material;
class MeshRenderer;
}  // namespace render

// Joined meshes whose vertices still know, in the second texture coordinates, where their piece stood. So
// shaders can move and colour each piece on its own.
namespace foundation {

// Marks the quads below its object.
class LocalSpaceToUV : public core::Behaviour {
 public:
  CLONEABLE(LocalSpaceToUV)
  void Reset() const;
};

// Joins everything below a root that has one material. The pieces are hidden meanwhile.
class MeshBakerPosToUV : public core::Behaviour {
 public:
  CLONEABLE(MeshBakerPosToUV)
  core::Ref<core::Transform> bakeRoot;
  std::shared_ptr<render::Material> bakeMaterial;  // its "_BakedCenterInUV1" says whether they are joined

  void Bake();
  void Clear();  // back to the pieces
  bool IsBaked() const;

 protected:
  void OnCloned(const core::Copies& copies) override { copies.Follow(bakeRoot); }

 private:
  std::vector<render::MeshRenderer*> Pieces() const;
  void ShowPieces(bool show);
};

}  // namespace foundation
