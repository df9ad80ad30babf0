#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"

namespace platform {

enum class DependencyStatus : uint8_t { Available, Unavailable };

// Crash reporting and its in-app analytics, as the wrapper uses them. Callable from any thread once started.
class ICrashReportingSdk {
 public:
  virtual ~ICrashReportingSdk() = default;

  virtual core::Task<DependencyStatus> CheckAndFixDependencies() = 0;
  virtual void CreateDefaultApp() = 0;

  virtual void SetCrashCollectionEnabled(bool enabled) = 0;
  virtual void Log(const std::string& message) = 0;
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void RecordException(const std::string& type, const std::string& message) = 0;

  virtual void SetAnalyticsCollectionEnabled(bool enabled) = 0;
  virtual void SetAnalyticsUserId(const std::string& id) = 0;  // empty: no user
  virtual void LogEvent(const std::string& name, const json::Value& parameters) = 0;
};

// Appends every report as a line of JSON to the file, and starts the file anew at 1 MB, keeping the last one.
std::shared_ptr<ICrashReportingSdk> MakeCrashReportFile(std::filesystem::path file);

}  // namespace platform
