#include "presentation/effects/color_corrector.h"

#include "engine/core/scene_object.h"
#include "engine/render/light.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using foundation::QualityWrapper;

ColorCorrector& ColorCorrector::Create(core::SceneObject& arena, render::Light& sun) {
  auto& corrector = arena.Add<ColorCorrector>();
  corrector._directionalLight = &sun;
  corrector.QualityChanged();
  return corrector;
}

void ColorCorrector::OnEnable() {
  QualityWrapper::QualityChanged.Add<&ColorCorrector::QualityChanged>(this);
  QualityChanged();
}

void ColorCorrector::OnDisable() {
  QualityWrapper::QualityChanged.Remove<&ColorCorrector::QualityChanged>(this);
}

void ColorCorrector::QualityChanged() {
  if (_directionalLight) _directionalLight->castsShadows = QualityWrapper::Level() > 0;
}

}  // namespace presentation
