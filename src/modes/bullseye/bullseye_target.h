#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/rect.h"
#include "engine/core/vector.h"
#include "match/model/bullseye_hit_target_type.h"

namespace render {
class MeshRenderer;
class ParticleSystem;
class TextRenderer;
}  // namespace render

// What players see of a bullseye game on the court. The objects are children of the court's object and use
// the match's coordinates.
namespace modes {

// Three rings that grow out of the ground and go back into it, and the path that they will take.
class BullseyeTarget final : public core::Behaviour {
 public:
  // The target is drawn only within `inBounds`.
  static BullseyeTarget& Create(core::Transform& court, const core::Rect& inBounds);

  void ShowPath(std::span<const core::Vector2> keys);
  void HidePath();
  bool IsShowingPath() const { return _isDrawing; }  // true while the path is being drawn
  void Enable(core::Vector2 position, float radiusA, float radiusB, float radiusC);
  void Disable(bool playAnimation);
  void Hit();                                          // closes the target once the hit has been seen
  bool IsAnimPlaying() const { return _isAnimating; }  // true while the target opens or closes
  void PositionUpdate(core::Vector2 position);

 private:
  void Grow(float to, float delay = 0);
  void Hide();

  core::Ref<core::Transform> _rings, _path;
  bool _isAnimating = false, _isDrawing = false;
};

// Sparks from the ring that was hit, or from beside it.
class BullseyeTargetFeedback final : public core::Behaviour {
 public:
  static BullseyeTargetFeedback& Create(core::Transform& court);
  void PlayHit(match::BullseyeHitTargetType ring, core::Vector2 position, float radius);
  void PlayMiss(core::Vector2 position, float radius);
  bool IsAnimating() const;  // true while sparks are flying

 private:
  void Play(render::ParticleSystem& sparks, core::Vector2 position, float radius);

  std::array<core::Ref<render::ParticleSystem>, 3> _rings;  // from the inner one out
  core::Ref<render::ParticleSystem> _miss;
};

// A mark where the ball has landed, and words that rise from there while the camera looks at it.
class BullseyeTargetMsg final : public core::Behaviour {
 public:
  static BullseyeTargetMsg& Create(core::Transform& court);

  void SetupMark(core::Vector2 position, bool isPremiumRound);  // without words
  void Setup(std::string_view textKey, core::Vector2 position, bool isPremiumRound);
  void SetupScore(int32_t score, core::Vector2 position, bool isPremiumRound);

 private:
  void Rise(core::Vector2 position, bool isPremiumRound);

  core::Ref<render::TextRenderer> _text;
  core::Ref<render::MeshRenderer> _hitPoint;
};

}  // namespace modes
