#pragma once

#include "engine/core/matrix.h"
#include "engine/core/vector.h"
#include "engine/ui/image.h"

namespace animation {
class Animator;
}

namespace presentation {

// Makes the image on its object look like a splinter of glass: light wanders around its middle. The image
// gets its own copy of its material, which holds the parameters of the light.
class SignatureMoveMaterialSetter : public core::Behaviour, public ui::MeshEffect {
 public:
  core::Ref<ui::Image> image;                             // null: the image on this object
  core::Ref<ui::RectTransform> backAnchorA, backAnchorB;  // where light comes from behind; both or neither

  bool PauseRotation() const { return _pauseRotation; }
  void SetPauseRotation(bool pause);

  void ModifyMesh(std::span<ui::Quad> quads) override;

  // Scale and offset of a sprite within its texture.
  static core::Vector4 GetSpriteRectFromAtlas(const ui::Sprite& sprite);

 protected:
  void OnEnable() override;
  void LateUpdate() override;
  void OnDisable() override;

 private:
  void Refresh();

  std::shared_ptr<render::Material> _original, _modifiedMaterial;
  std::shared_ptr<ui::Sprite> _cachedSprite;
  core::Matrix4x4 _cachedRectMatrix;
  float _angle = 0;
  bool _pauseRotation = false;
};

// Leaves splinters still where the graphics quality is lowest.
class SignatureMoveShardQuality : public core::Behaviour {
 public:
  core::Ref<animation::Animator> animator;                // may be missing
  core::Ref<SignatureMoveMaterialSetter> materialSetter;  // may be missing
  void UpdateAnimatorState();

 protected:
  void OnEnable() override;
  void OnDisable() override { _changes = {}; }

 private:
  core::Connection _changes;
};

// Gives an image the gleam that all shards have.
ui::Image& GleamAsShard(ui::Image& shard);

}  // namespace presentation
