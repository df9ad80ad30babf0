#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/rect.h"

namespace render {

// The sun. It shines along its object's forward direction. Only the first enabled light counts; without any,
// light comes from StandardDirection and casts no shadows. Shadows fall on the ground only: on one sheet over
// `shadowArea`, which is shown by renderers with receiveShadows.
class Light : public core::Behaviour {
 public:
  CLONEABLE(Light)

  static constexpr core::Vector3 StandardDirection{-0.44f, 0.83f, -0.34f};  // towards the sun

  bool castsShadows = true;
  core::Color shadowColor{0.016f, 0.067f, 0.184f, 0.34f};  // alpha: strength
  core::Rect shadowArea{-9, -17, 18, 34};                  // x and z on the ground
  float shadowSoftness = 0.05f;                            // metres

  core::Vector3 Towards() const;
  void SetTowards(core::Vector3 direction);  // turns its object

  static const Light* Sun();

 protected:
  void OnEnable() override { Running().push_back(this); }
  void OnDisable() override { std::erase(Running(), this); }

 private:
  static std::vector<Light*>& Running();
};

}  // namespace render
