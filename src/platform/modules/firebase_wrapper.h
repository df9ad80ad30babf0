#pragma once

#include "engine/core/engine_log.h"
#include "engine/core/ordered_map.h"
#include "foundation/metrics/firebase_wrapper_configs.h"
#include "platform/modules/crash_reporting_sdk.h"

namespace platform {

class IPlayer {
 public:
  virtual ~IPlayer() = default;
  virtual const std::string& PublicId() const = 0;
};

using foundation::FirebaseWrapperConfigs;

// Every call into crash reporting. Calls made before the SDK is ready reach it once it is, in their order.
// Game code uses ObservabilityToolsWrapper.
struct FirebaseWrapper {
  using Properties = core::OrderedMap<std::string, std::string>;

  struct Setup {
    std::shared_ptr<ICrashReportingSdk> sdk;
    std::function<std::string()> regionId, firstInstallId;
    std::function<void()> quit;
  };
  // Called by the composition root before anything else. Programs without this call report nothing and keep
  // nothing.
  static void Use(Setup setup);

  static void UpdateConfig(std::optional<FirebaseWrapperConfigs> config);  // none: the defaults
  static FirebaseWrapperConfigs Config();

  static void InitializeHandlers();  // before InitializeFirebase
  static core::Task<> InitializeFirebase();

  static void Log(std::string message);
  static void SafeLog(std::string message);  // works even while logs are disabled
  static void LogEvent(std::string eventName);
  // Works even while logs are disabled.
  static void LogAnalyticsEvent(std::string eventName, json::Value parameters);
  static void RecordException(const std::exception& exception, const Properties& properties = {});
  static void SetCrashlyticsKeyValue(std::string key, std::string value);
  static void SetPlayer(std::shared_ptr<const IPlayer> player);

  static void HandleLog(std::string_view message, std::string_view stackTrace, core::LogType type);
};

}  // namespace platform
