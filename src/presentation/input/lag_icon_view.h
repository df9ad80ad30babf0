#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace render {
class MeshRenderer;
}

namespace presentation {

// The sign of a weak connection, with waves that come and go.
class LagIconView : public core::Behaviour {
 public:
  static constexpr float Height = 4;  // at scale 1

  void SetScale(float scale);
  void SetFill(float ratio);  // the share of the sign that is lit, from 0 to 1

 protected:
  void Awake() override;
  void OnEnable() override;
  void Update() override;

 private:
  static constexpr size_t Parts = 4;  // a dot and three waves
  core::Ref<core::Transform> _symbol;
  std::array<core::Ref<render::MeshRenderer>, Parts> _waves;
  float _time = 0;
};

}  // namespace presentation
