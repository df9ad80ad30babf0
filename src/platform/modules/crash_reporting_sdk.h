#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"

namespace platform {

enum class DependencyStatus : uint8_t { Available, Unavailable };

// The SDK for crash reports and its own analytics, as FirebaseWrapper uses it. Thread-safe once started.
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

// Returns a stand-in that appends every report to the file, as a line of JSON. At 1 MB, it begins a new file
// and keeps the old one as "….old".
std::shared_ptr<ICrashReportingSdk> MakeCrashReportFile(std::filesystem::path file);

}  // namespace platform
