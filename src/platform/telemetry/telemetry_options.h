#pragma once

#include "platform/api/i_platform_telemetry.h"

namespace platform {

struct GameMetricsOptions {
  bool Enabled = false;
};

struct TelemetryOptions {
  int32_t FlushInterval = 10'000;  // milliseconds
  double SamplingRate = 0;         // the share of installations that export, up to 1; anything else: none
  Tags AdditionalGlobalTags;
  GameMetricsOptions GameMetrics;
};

}  // namespace platform
