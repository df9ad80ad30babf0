#include "presentation/effects/color_corrector.h"

#include "engine/core/scene_object.h"
#include "engine/render/light.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {

using foundation::QualityWrapper;

ColorCorrector& ColorCorrector::Create(core::SceneObject& arena, render::Light& sun,
                                       const core::Color& shadows) {
  auto& corrector = arena.Add<ColorCorrector>();
  corrector._directionalLight = &sun;
  sun.shadowColor = shadows;
  corrector.ApplyQuality();
  return corrector;
}

void ColorCorrector::OnEnable() {
  _changes = QualityWrapper::QualityChanged.Add([this](auto...) { ApplyQuality(); });
  ApplyQuality();
}

void ColorCorrector::ApplyQuality() {
  constexpr float soft = 0.05f, hard = 0.008f;  // metres
  if (!_directionalLight) return;
  _directionalLight->castsShadows = QualityWrapper::Level() > 0;
  _directionalLight->shadowSoftness = QualityWrapper::Level() > 1 ? soft : hard;
}

}  // namespace presentation
