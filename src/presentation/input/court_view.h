#pragma once

#include "engine/core/object.h"
#include "engine/core/ref.h"
#include "match/rules/input/i_court_view.h"

namespace presentation {

class GameplayCamera;

// The court as the match's camera shows it.
class CourtView : public core::Object, public match::ICourtView {
 public:
  explicit CourtView(GameplayCamera& camera);

  core::Ray ScreenPointToRay(core::Vector2 point) const override;
  core::Vector2 WorldToScreenPoint(core::Vector3 point) const override;
  core::Vector3 Forward() const override;
  core::Vector3 Right() const override;
  std::optional<core::Vector3> PickGround(const core::Ray& ray, float maxDistance) const override;

 private:
  const core::Ref<GameplayCamera> _camera;
};

// Converts a touch from pixels of the window to viewport coordinates, from 0 to 1. The picture may have
// another resolution than the window.
core::Vector2 ToViewport(core::Vector2 touch);

}  // namespace presentation
