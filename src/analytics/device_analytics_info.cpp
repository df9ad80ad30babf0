#include "analytics/device_analytics_info.h"

#include <malloc.h>

#include "engine/core/json.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/vulkan_gate.h"
#include "platform/device/available_memory.h"
#include "platform/device/platform_device_info.h"

namespace analytics {

constexpr int64_t kMegabyte = 1 << 20;

static json::Value Settings(const platform::PlatformDeviceInfo& device) {
  json::Value settings = device.Settings();
  settings.Set("quality", foundation::QualityWrapper::Level());
  return settings;
}

json::Value DeviceAnalyticsInfo::GetDeviceSettings() const {
  using Vulkan = foundation::VulkanGateAndroid;
  json::Value settings = Settings(*_device);
  settings.Set("vulkanDeqpLevel", Vulkan::GetDeqpLevel());
  settings.Set("vulkanDeqpDate", Vulkan::FormatDeqpLevel(Vulkan::GetDeqpLevel()));
  return settings;
}

json::Value DeviceAnalyticsInfo::GetMemoryInfo() const {
  // The memory that a phone allows for an ordinary and for a large program, in megabytes.
  constexpr int32_t memoryClass = 256, largeMemoryClass = 512;
  const struct mallinfo2 heap = mallinfo2();
  const size_t size = heap.arena + heap.hblkhd;
  const int64_t total = _device->System.TotalMemorySize * kMegabyte;
  const int64_t available = platform::GetAvailableMemoryMB() * kMegabyte, threshold = total / 10;

  json::Value memory = Settings(*_device);
  memory.Set("DalvikFreeMemory", heap.fordblks);
  memory.Set("DalvikTotalMemory", size);
  memory.Set("DalvikMaxMemory", largeMemoryClass * kMegabyte);
  memory.Set("MemoryClass", memoryClass);
  memory.Set("LargeMemoryClass", largeMemoryClass);
  memory.Set("SystemAvailableMemory", available);
  memory.Set("SystemTotalMemory", total);
  memory.Set("SystemMemoryThreshold", threshold);
  memory.Set("SystemIsLowMemory", available < threshold);
  memory.Set("NativeFreeMemory", heap.fordblks);
  memory.Set("NativeAllocatedMemory", heap.uordblks + heap.hblkhd);
  memory.Set("NativeMemorySize", size);
  return memory;
}

}  // namespace analytics
