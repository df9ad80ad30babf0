#pragma once

namespace foundation {

// What reaches crash reporting.
struct FirebaseWrapperConfigs {
  bool EnableLogs = true;             // log lines, events without parameters and exceptions
  bool EnableQuitOnNonFatal = false;  // quit once an exception has reached the engine's log
  bool AnalyticsCollectionEnabled = true;
};

}  // namespace foundation
