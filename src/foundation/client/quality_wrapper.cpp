#include "foundation/client/quality_wrapper.h"

#include "engine/core/numbers.h"
#include "engine/core/preferences.h"
#include "foundation/client/device_quality.h"

namespace foundation {

static int32_t Nearest(int32_t level) {
  return core::Clamp(level, 0, QualityWrapper::NumberOfQualities() - 1);
}

std::string_view QualityWrapper::QualityName(int32_t level) { return QualityNames[size_t(Nearest(level))]; }

int32_t QualityWrapper::Level() {
  return Nearest(core::Preferences::GetInt(QualitySettings::GetCustomQualityLevelKey(), _given));
}

static void TellChange(int32_t before) {
  if (const int32_t level = QualityWrapper::Level(); level != before)
    QualityWrapper::QualityChanged(before, level);
}

void QualityWrapper::SetQuality(int32_t level) {
  const int32_t before = Level();
  core::Preferences::SetInt(QualitySettings::GetCustomQualityLevelKey(), level);
  TellChange(before);
}

void QualityWrapper::Give(int32_t level) {
  const int32_t before = Level();
  _given = level;
  TellChange(before);
}

bool QualityWrapper::ShouldDisableObject(int32_t id) {
  const auto& ids = QualitySettingsConfig.DisableArenaObjectsList;
  return std::ranges::find(ids, id) != ids.end();
}

void BlurSettings::SetBlurSettings(int32_t tiltShift, int32_t uiDynamicBlur, int32_t uiStaticBlur) {
  _tiltShift = tiltShift;
  _uiDynamicBlur = uiDynamicBlur;
  _uiStaticBlur = uiStaticBlur;
}

}  // namespace foundation
