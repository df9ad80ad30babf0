/*
 * Builds a page whose lines fetch their values anew through callbacks, while the set of memory
 * lines is fixed by the entries found when the page is built. Either source may be null and then
 * adds no lines.
 */
#include "devtools/aids/device_log.h"

#include "analytics/device_analytics_info.h"
#include "analytics/loading_state.h"
#include "engine/core/json.h"

namespace devtools {

Page DeviceLog(std::shared_ptr<const analytics::DeviceAnalyticsInfo> device,
               std::shared_ptr<const analytics::AnalyticsLoadingState> loading) {
  Page page{"Device", {}};
  if (loading)
    page.options.push_back(Line("IsLoading", {"Game State"},
                                [loading] { return loading->GameState.IsLoading ? "True" : "False"; }));
  const json::Value memory = device ? device->GetMemoryInfo() : json::Object();
  for (const json::Member& entry : memory.Members())
    page.options.push_back(Line(entry.key, {"Memory", 1}, [device, name = entry.key] {
      return json::ToText(device->GetMemoryInfo().At(name));
    }));
  return page;
}

}  // namespace devtools
