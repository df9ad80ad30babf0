/*
 * Gives an image a wandering light, through a material of its own and through the colours of its
 * corners. LateUpdate advances the angle of the light and calls Refresh when the sprite, the
 * material or the place of the image has changed. ModifyMesh then uses that angle to shade each
 * corner. SignatureMoveShardQuality stops both the animator and the light at quality level 0, and
 * GleamAsShard puts the two components on an image.
 */
#include "presentation/hud/skills/signature_move_shard.h"

#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using core::Vector4;

namespace {

// As a plain distance this is 0.00001, so rounding noise in a resting matrix doesn't cause a
// refresh.
constexpr float kMoved = 1e-10f;  // squared distance by which a matrix column must differ
constexpr float kRoundsPerSecond = 0.2f, kLight = 0.28f;

bool HasMoved(const core::Matrix4x4& from, const core::Matrix4x4& to) {
  for (int column = 0; column < 4; ++column) {
    float squared = 0;
    for (int row = 0; row < 4; ++row)
      squared += (to(row, column) - from(row, column)) * (to(row, column) - from(row, column));
    if (squared >= kMoved) return true;
  }
  return false;
}

// Goes through world space, so that images with different parents give points in the same canvas
// space.
Vector4 MiddleOnCanvas(const ui::RectTransform& rect, const core::Transform& canvas) {
  const core::Vector2 middle = rect.Rect().Center();
  const core::Vector3 place = canvas.ToLocal(rect.ToWorld({middle.x, middle.y, 0}));
  return {place.x, place.y, place.z, 0};
}

}  // namespace

// Width and height of the part come first, then its offset. Without a texture, the result stands
// for the whole of it.
Vector4 SignatureMoveMaterialSetter::GetSpriteRectFromAtlas(const ui::Sprite& sprite) {
  const ui::Picture picture = sprite.ForWidth(sprite.Size().x);
  if (!picture.texture) return {1, 1, 0, 0};
  return {picture.part.width, picture.part.height, picture.part.x, picture.part.y};
}

void SignatureMoveMaterialSetter::SetPauseRotation(bool pause) {
  // Kept even while there is no material, as Refresh writes it into the one that it makes.
  _pauseRotation = pause;
  if (_modifiedMaterial) _modifiedMaterial->SetInt("_PauseRotation", pause);
}

void SignatureMoveMaterialSetter::OnEnable() {
  if (!image) image = GetObject().Get<ui::Image>();
  if (!image) return;
  image->AddEffect(*this);
  Refresh();
}

void SignatureMoveMaterialSetter::OnDisable() {
  if (!image) return;
  image->RemoveEffect(*this);
  // Only our own copy is taken off. A material that other code has set in the meantime stays.
  if (image->material == _modifiedMaterial) image->material = _original;
  _modifiedMaterial = nullptr;
}

void SignatureMoveMaterialSetter::LateUpdate() {
  if (!image) return;
  // A fifth of a round per second, so the light comes around every 5 seconds. A pause keeps the
  // angle, and the light goes on from there.
  if (!_pauseRotation) _angle += core::Time::Delta() * kRoundsPerSecond * 2 * std::numbers::pi_v<float>;
  if (image->sprite != _cachedSprite || image->material != _modifiedMaterial ||
      HasMoved(_cachedRectMatrix, image->GetTransform().LocalToWorld()))
    Refresh();
}

void SignatureMoveMaterialSetter::Refresh() {
  _cachedSprite = image->sprite;
  _cachedRectMatrix = image->GetTransform().LocalToWorld();
  const ui::Canvas* canvas = nullptr;  // the outermost
  // The walk goes on to the root, and each canvas found replaces the one before, which leaves the
  // outermost.
  for (core::Transform* above = &GetTransform(); above; above = above->Parent())
    if (const auto* found = above->GetObject().Get<ui::Canvas>()) canvas = found;
  if (!_cachedSprite || !canvas) return;
  // A material that other code put on the image becomes the new original, and the copy is made
  // again from it.
  if (!_modifiedMaterial || image->material != _modifiedMaterial) {
    _original = image->material;
    // Parameters are written into a copy because other images may use the same material.
    _modifiedMaterial =
        _original ? std::make_shared<render::Material>(*_original) : std::make_shared<render::Material>();
    image->material = _modifiedMaterial;
  }
  const core::Transform& sheet = canvas->GetTransform();
  render::Material& material = *_modifiedMaterial;
  material.SetVector("_MainTex_ST", GetSpriteRectFromAtlas(*_cachedSprite));
  material.SetVector("_LocalCenter", MiddleOnCanvas(image->GetRect(), sheet));
  if (backAnchorA && backAnchorB) {
    material.SetVector("_BackAnchorA", MiddleOnCanvas(*backAnchorA, sheet));
    material.SetVector("_BackAnchorB", MiddleOnCanvas(*backAnchorB, sheet));
  }
  material.SetInt("_PauseRotation", _pauseRotation);
}

void SignatureMoveMaterialSetter::ModifyMesh(std::span<ui::Quad> quads) {
  for (ui::Quad& quad : quads) {
    // Corners 0 and 3 are taken as opposite ones, so their mean is the middle of the quad.
    const core::Vector2 middle = (quad.corners[0] + quad.corners[3]) * 0.5f;
    for (size_t i = 0; i < quad.corners.size(); ++i) {
      const core::Vector2 out = quad.corners[i] - middle;
      // A corner that faces the light keeps its full colour, one a quarter round away gets 0.72 of
      // it and the opposite one 0.44. Alpha is left as it is.
      const float light = 1 - kLight * (1 - std::cos(std::atan2(out.y, out.x) - _angle));
      core::Color& color = quad.colors[i];
      color = {color.r * light, color.g * light, color.b * light, color.a};
    }
  }
}

void SignatureMoveShardQuality::OnEnable() {
  _changes = foundation::QualityWrapper::QualityChanged.Add([this](auto...) { UpdateAnimatorState(); });
  // The level may have changed while this was disabled and not listening.
  UpdateAnimatorState();
}

void SignatureMoveShardQuality::UpdateAnimatorState() {
  const bool moves = foundation::QualityWrapper::Level() > 0;
  if (animator) animator->SetEnabled(moves);
  if (materialSetter) materialSetter->SetPauseRotation(!moves);
}

ui::Image& GleamAsShard(ui::Image& shard) {
  auto& light = shard.GetObject().Add<SignatureMoveMaterialSetter>();
  auto& quality = shard.GetObject().Add<SignatureMoveShardQuality>();
  quality.materialSetter = &light;
  // materialSetter is set only after Add, so an OnEnable that ran within Add would have found it
  // null and paused nothing.
  quality.UpdateAnimatorState();
  return shard;
}

}  // namespace presentation
