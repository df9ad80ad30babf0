#pragma once

#include "engine/core/scene_object.h"

namespace render {
class Material;
class MeshRenderer;
}  // namespace render

// Joins meshes, but keeps the original position of each piece in the second texture coordinates. With these,
// shaders can move and colour each piece on its own.
namespace foundation {

// Writes the position of each quad below its object into the quad's second texture coordinates.
class LocalSpaceToUV : public core::Behaviour {
 public:
  CLONEABLE(LocalSpaceToUV)
  void Reset() const;
};

// Joins everything below `bakeRoot` that has `bakeMaterial`. The single pieces are hidden as long as they are
// joined.
class MeshBakerPosToUV : public core::Behaviour {
 public:
  CLONEABLE(MeshBakerPosToUV)
  core::Ref<core::Transform> bakeRoot;
  std::shared_ptr<render::Material> bakeMaterial;  // its "_BakedCenterInUV1" is 1 while joined

  void Bake();
  void Clear();  // shows the single pieces again
  bool IsBaked() const;

 protected:
  void OnCloned(const core::Copies& copies) override { copies.Follow(bakeRoot); }

 private:
  std::vector<render::MeshRenderer*> Pieces() const;
  void ShowPieces(bool show);
};

}  // namespace foundation
