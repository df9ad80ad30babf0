#pragma once

#include "engine/core/object.h"
#include "engine/core/ref.h"
#include "match/rules/input/court_view.h"

namespace render {
class Camera;
}

namespace presentation {

// The court as a camera shows it.
class CourtView : public core::Object, public match::ICourtView {
 public:
  explicit CourtView(render::Camera& camera) : _camera(&camera) {}

  core::Ray ScreenPointToRay(core::Vector2 point) const override;
  core::Vector2 WorldToScreenPoint(core::Vector3 point) const override;
  core::Vector3 Forward() const override;
  core::Vector3 Right() const override;
  std::optional<core::Vector3> PickGround(const core::Ray& ray, float maxDistance) const override;

 private:
  const core::Ref<render::Camera> _camera;
};

}  // namespace presentation
