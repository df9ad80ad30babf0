#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"
#include "engine/core/vector.h"

namespace render {
class TrailRenderer;
}

namespace presentation {

// How hard a ball was hit, as its trail shows it.
ENUM(BallTrailForce, int32_t, None, Weak, Medium, Strong, SuperStrong, Special)

// In metres. Balls that fly past the camera nearer than this fade, or they would cover the court.
inline constexpr float BallFadeDistance = 4;

// A trail behind the ball, with a look for each force. It goes along with the ball until the next stroke,
// then stays where it is and fades.
class TrailGroup : public core::Behaviour {
 public:
  static TrailGroup& Create(core::Transform& ball);

  void SpawnNewTrail(BallTrailForce force);
  void HideTrail();
  void ClearTrails();
  bool IsShowing() const { return _showing; }
  bool IsFading() const { return _fading; }

 protected:
  void LateUpdate() override;

 private:
  core::Ref<core::Transform> _parent;
  std::array<core::Ref<render::TrailRenderer>, 3> _trails;  // layers of light, the widest first
  bool _showing = false, _fading = false, _hasTurned = false;
  core::Vector3 _initPos, _currPos, _lastDir;
  std::vector<core::Vector3> _lastPoints;  // before the ball turned
};

}  // namespace presentation
