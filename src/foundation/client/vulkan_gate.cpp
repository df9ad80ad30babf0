#include "foundation/client/vulkan_gate.h"

#include "engine/core/preferences.h"

namespace foundation {

constexpr std::string_view kDisabled = "VulkanDisabled", kOverride = "VulkanOverride";

void VulkanGateAndroid::SetVulkanDisabled(bool disabled) { core::Preferences::SetInt(kDisabled, disabled); }
void VulkanGateAndroid::SetGraphicsApiOverride(const std::string& api) {
  core::Preferences::SetText(kOverride, api);
}
std::string VulkanGateAndroid::GetGraphicsApiOverride() { return core::Preferences::GetText(kOverride); }

std::string VulkanGateAndroid::FormatDeqpLevel(int32_t level) {
  if (level < 0) return level == -1 ? "none" : "error";
  char text[32];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d", level >> 16, level >> 8 & 255, level & 255);
  return text;
}

}  // namespace foundation
