/*
 * Measures how fast the object moves after each frame's updates and turns that speed into the
 * glint's position on the object's own material; disabling removes the value again.
 */
#include "presentation/effects/lunar_new_year_gold_effect.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"

namespace presentation {

namespace {
constexpr core::NameId kGlint = "_AnimGold";
}

void LunarNewYearGoldEffect::Start() { _lastPos = GetTransform().Position(); }

void LunarNewYearGoldEffect::LateUpdate() {
  constexpr float still = 1e-5f;
  const core::Vector3 position = GetTransform().Position();
  const float way = Distance(position, _lastPos), seconds = core::Time::Delta();
  if (way >= still && seconds > 0) {
    _speed = way / seconds;
    _lastPos = position;
  }
  // With the default fields, a speed of 2.5 is half of `maxSpeed` and puts the glint at 0, midway
  // between -1 and 1.
  GetObject().Get<render::MeshRenderer>()->OwnMaterial().SetFloat(
      kGlint, core::Lerp(minMax.x, minMax.y, _speed / maxSpeed));
}

void LunarNewYearGoldEffect::OnDisable() {
  if (auto* renderer = GetObject().Get<render::MeshRenderer>()) renderer->OwnMaterial().Remove(kGlint);
}

}  // namespace presentation
