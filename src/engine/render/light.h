#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/rect.h"

namespace render {

// The sun. It shines along its object's forward direction; of several only the first running one counts, and
// without any, light comes from the standard direction and casts no shadow. Shadows are cast onto the ground:
// one sheet, laid over `shadowArea`, that renderers with receiveShadows show.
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
