#pragma once

namespace foundation {

// Whether the next start may draw with Vulkan. This program never does: it only stores what the online
// services decided, and reports no conformance level.
struct VulkanGateAndroid {
  static void SetVulkanDisabled(bool disabled);
  static void SetGraphicsApiOverride(const std::string& api);
  static std::string GetGraphicsApiOverride();  // empty: none
  static int32_t GetDeqpLevel() { return -1; }

  static std::string FormatDeqpLevel(int32_t level);  // "2023-03-01", "none" for −1, else "error"
};

}  // namespace foundation
