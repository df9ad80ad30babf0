#pragma once

#include "engine/core/event.h"

namespace platform {

// What happens to the program as a whole. On the main thread.
class ApplicationEvents : public core::Object {
 public:
  core::Event<> ApplicationEnteredForeground;
  core::Event<> ApplicationEnteredBackground;
  core::Event<int32_t> LowMemoryWarningReceived;  // the level
  core::Event<> OnApplicationUpdate;              // each frame
};

}  // namespace platform
