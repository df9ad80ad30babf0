#include "foundation/client/resolution_wrapper.h"

#include "engine/core/numbers.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/session_cache.h"

namespace foundation {

std::string_view ResolutionWrapper::ResolutionName(int32_t level) {
  return configuration::ResolutionSettings::ResolutionNames[size_t(
      core::Clamp(level, 0, NumberOfResolutions() - 1))];
}

void ResolutionWrapper::SetResolution(int32_t level, ISessionCache* sessionCache) {
  SetResolution(ResolutionName(level), sessionCache);
}

void ResolutionWrapper::SetResolution(std::string_view name, ISessionCache* sessionCache) {
  Level = configuration::ResolutionSettings::GetLevel(name);
  core::Preferences::SetText(kTargetResolution, name);
  ApplyResolutionClamp(Settings.GetClamp(name).ClampedResolution);
  if (sessionCache) sessionCache->EvaluateQualityChanges();
}

std::string ResolutionWrapper::Chosen() { return core::Preferences::GetText(kTargetResolution, "high"); }

void ResolutionWrapper::ApplyResolutionClamp(float multiplier) {
  const auto scaled = [&](int full) { return std::max(1, core::RoundToInt32(float(full) * multiplier)); };
  const Resolution size{scaled(BaseResolution.width), scaled(BaseResolution.height)};
  // Only the highest quality has smooth edges: without a graphics card they cost more than everything else.
  const bool hasSmoothEdges = QualityWrapper::Level() == QualityWrapper::NumberOfQualities() - 1;
  const int samples = hasSmoothEdges ? 4 : 1;
  const render::RenderTarget& picture = render::Screen::Picture();
  if (BaseResolution == Resolution{} ||
      (size == Resolution{picture.Width(), picture.Height()} && samples == picture.Samples()))
    return;
  render::Screen::SetResolution(size.width, size.height, samples);
}

void ResolutionWrapper::ReapplyForWindow(int width, int height) {
  if (width < 1 || height < 1 || Resolution{width, height} == BaseResolution) return;
  BaseResolution = {width, height};
  if (Level >= 0 && Level < NumberOfResolutions()) ApplyResolutionClamp(Settings.GetMultiplier(Level));
}

int32_t ResolutionWrapper::DefaultResolutionLevel() {
  return core::IsBlank(DefaultResolution) ? -1
                                          : configuration::ResolutionSettings::GetLevel(DefaultResolution);
}

}  // namespace foundation
