/*
 * Passes logs, events, exceptions and player data to the crash reporting SDK, and feeds it the
 * engine's errors and unhandled exceptions. Public calls go through WithSdk, which drops them
 * without a setup and otherwise gives them to the shared helper, to run now or once the start has
 * finished. The order is Use, InitializeHandlers, InitializeFirebase. A failed start puts the
 * helper back to Waiting, so held calls stay queued for the next attempt.
 */
#include "platform/modules/firebase_wrapper.h"

#include "engine/core/date_time.h"
#include "engine/core/unhandled_errors.h"
#include "platform/api/result.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tool_helper.h"

namespace platform {

namespace {

struct State {
  // Has its own lock, so it is used without holding `mutex`.
  ObservabilityToolHelper helper;
  std::mutex mutex;  // guards the members below
  std::shared_ptr<const FirebaseWrapper::Setup> setup;
  FirebaseWrapperConfigs config;
  core::Connection engineLog, unhandledErrors;
};

// Lives until the process ends: reports may come from its last moments.
State& Shared() {
  static auto* state = new State;
  return *state;
}

std::shared_ptr<const FirebaseWrapper::Setup> CurrentSetup() {
  std::lock_guard lock(Shared().mutex);
  return Shared().setup;
}

void WithSdk(std::function<void(ICrashReportingSdk&)> call) {
  // The action holds its own pointer to the SDK, so it can run long after this call. When the
  // helper is Ready it runs right here, on the caller's thread and with no lock held.
  if (const auto setup = CurrentSetup())
    Shared().helper.RunWhenInitialized([sdk = setup->sdk, call = std::move(call)] { call(*sdk); });
}

std::string Ask(const std::function<std::string()>& fact) { return fact ? fact() : ""; }

void ConfigureFirebase(ICrashReportingSdk& sdk) {
  sdk.SetAnalyticsCollectionEnabled(FirebaseWrapper::Config().AnalyticsCollectionEnabled);
  sdk.SetCrashCollectionEnabled(true);
  sdk.CreateDefaultApp();
  // Calls from before the start run now, ahead of the session keys. The status is still
  // Initializing, so calls that arrive during this step are queued too, until FinishStart has run
  // them and set Ready.
  Shared().helper.ExecuteDelayedActions();
  const core::DateTime now = core::DateTime::Now();
  sdk.SetCustomKey("StartSessionDate", now.Format("dddd, dd MMMM yyyy"));
  sdk.SetCustomKey("StartSessionTime", now.Format("HH:mm:ss"));
}

std::string_view Name(core::LogType type) {
  return type == core::LogType::Error ? "Error" : type == core::LogType::Assert ? "Assert" : "Exception";
}

}  // namespace

void FirebaseWrapper::Use(Setup setup) {
  std::lock_guard lock(Shared().mutex);
  Shared().setup = std::make_shared<const Setup>(std::move(setup));
}

FirebaseWrapperConfigs FirebaseWrapper::Config() {
  std::lock_guard lock(Shared().mutex);
  return Shared().config;
}

void FirebaseWrapper::UpdateConfig(std::optional<FirebaseWrapperConfigs> config) {
  {
    std::lock_guard lock(Shared().mutex);
    Shared().config = config.value_or(FirebaseWrapperConfigs());
  }
  // The block above has released the mutex, which WithSdk and Config lock again; holding it here
  // would deadlock. The setting is read when the action runs, so a delayed update applies the
  // newest configuration.
  WithSdk([](ICrashReportingSdk& sdk) {
    sdk.SetAnalyticsCollectionEnabled(Config().AnalyticsCollectionEnabled);
  });
}

void FirebaseWrapper::InitializeHandlers() {
  // Once a start is under way or done, this does nothing, so the handlers must be connected first.
  if (Shared().helper.Status() != ServiceStatus::Waiting) return;
  std::lock_guard lock(Shared().mutex);
  Shared().engineLog = core::EngineLog::Listen(HandleLog);
  Shared().unhandledErrors = core::UnhandledErrors::Listen(
      [](const std::exception& error) { HandleLog(error.what(), "", core::LogType::Exception); });
}

core::Task<> FirebaseWrapper::InitializeFirebase() {
  const auto setup = CurrentSetup();
  // BeginStart lets a single caller through: a second one, during the start or after it has
  // succeeded, returns here without touching the SDK.
  if (!setup || !Shared().helper.BeginStart()) co_return;
  try {
    const DependencyStatus status = co_await setup->sdk->CheckAndFixDependencies();
    if (status != DependencyStatus::Available) {
      Logger::LogError("[FirebaseWrapper] Dependency error: {0}", {"Unavailable"});
      Shared().helper.FailStart();
      co_return;
    }
    ConfigureFirebase(*setup->sdk);
    Shared().helper.FinishStart();
  } catch (...) {
    Shared().helper.FailStart();  // a later start may do better
    throw;
  }
}

void FirebaseWrapper::Log(std::string message) {
  if (Config().EnableLogs) SafeLog(std::move(message));
}

void FirebaseWrapper::SafeLog(std::string message) {
  WithSdk([message = std::move(message)](ICrashReportingSdk& sdk) { sdk.Log(message); });
}

void FirebaseWrapper::LogEvent(std::string eventName) {
  if (Config().EnableLogs) LogAnalyticsEvent(std::move(eventName), json::Object());
}

void FirebaseWrapper::LogAnalyticsEvent(std::string eventName, json::Value parameters) {
  WithSdk([eventName = std::move(eventName), parameters = std::move(parameters)](ICrashReportingSdk& sdk) {
    sdk.LogEvent(eventName, parameters);
  });
}

void FirebaseWrapper::RecordException(const std::exception& exception, const Properties& properties) {
  if (!Config().EnableLogs) return;
  // The type and message are copied because the action may run after the exception is gone. typeid
  // gives the dynamic type, so a derived exception is reported under its own type and not as
  // std::exception.
  WithSdk([type = detail::TypeName(typeid(exception)), message = std::string(exception.what()),
           properties](ICrashReportingSdk& sdk) {
    // The keys are set before the exception is recorded; a property "level" becomes
    // "ErrorKey_level".
    for (const auto& [key, value] : properties) sdk.SetCustomKey("ErrorKey_" + key, value);
    sdk.RecordException(type, message);
  });
}

void FirebaseWrapper::SetCrashlyticsKeyValue(std::string key, std::string value) {
  WithSdk([key = std::move(key), value = std::move(value)](ICrashReportingSdk& sdk) {
    sdk.SetCustomKey(key, value);
  });
}

void FirebaseWrapper::SetPlayer(std::shared_ptr<const IPlayer> player) {
  WithSdk([player = std::move(player), setup = CurrentSetup()](ICrashReportingSdk& sdk) {
    // The region and install id are asked for when the action runs, not when SetPlayer is called.
    // A fact without a function is sent as empty text.
    const std::string& id = player->PublicId();
    sdk.SetUserId(id);
    sdk.SetCustomKey("PublicId", id);
    sdk.SetCustomKey("Region", Ask(setup->regionId));
    sdk.SetCustomKey("FIU", Ask(setup->firstInstallId));
    sdk.SetAnalyticsUserId(id);
  });
}

void FirebaseWrapper::HandleLog(std::string_view message, std::string_view stackTrace, core::LogType type) {
  if (type == core::LogType::Warning || type == core::LogType::Log) return;
  const std::string text = std::string(Name(type)) + ": " + std::string(message);
  // The text is passed as a value and not as the template, so braces in an engine message aren't
  // taken for placeholders.
  Logger::LogFatal("{text}", {"[Crashlytics] " + text});
  if (type == core::LogType::Exception) {
    Logger::LogFatal("{text}", {"[Crashlytics] Exception tack trace: " + std::string(stackTrace)});
    if (Config().EnableQuitOnNonFatal) {
      SafeLog("Forcing app to be closed on non fatal.");
      if (const auto setup = CurrentSetup(); setup && setup->quit) setup->quit();
    }
  }
  // Sent even if EnableLogs is off. An Error "disk full" with the trace "at Save" arrives as
  // "Error: disk full", a line break and "at Save".
  SafeLog(text + "\n" + std::string(stackTrace));
}

}  // namespace platform
