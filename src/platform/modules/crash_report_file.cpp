/*
 * Writes crash reports and analytics events to a local file, one JSON object per line. Calls that
 * carry data go through Append, with the switch for crashes or for events deciding whether
 * anything is written. Nothing needs setting up, so the dependencies are reported as available at
 * once.
 */
#include "engine/core/date_time.h"
#include "platform/modules/crash_reporting_sdk.h"

namespace platform {

namespace {

// In bytes: 1 << 20 is 1,048,576.
constexpr uintmax_t LargestFile = 1 << 20;

class CrashReportFile final : public ICrashReportingSdk {
 public:
  explicit CrashReportFile(std::filesystem::path file) : _file(std::move(file)) {}

  core::Task<DependencyStatus> CheckAndFixDependencies() override {
    return core::Task<DependencyStatus>::Completed(DependencyStatus::Available);
  }
  void CreateDefaultApp() override {}

  void SetCrashCollectionEnabled(bool enabled) override { _collectsCrashes = enabled; }
  void Log(const std::string& message) override { Append(_collectsCrashes, {{"log", message}}); }
  void SetCustomKey(const std::string& key, const std::string& value) override {
    Append(_collectsCrashes, {{"key", key}, {"value", value}});
  }
  void SetUserId(const std::string& id) override { Append(_collectsCrashes, {{"user", id}}); }
  void RecordException(const std::string& type, const std::string& message) override {
    Append(_collectsCrashes, {{"exception", type}, {"message", message}});
  }

  void SetAnalyticsCollectionEnabled(bool enabled) override { _collectsEvents = enabled; }
  void SetAnalyticsUserId(const std::string& id) override {
    Append(_collectsEvents, {{"analyticsUser", id}});
  }
  void LogEvent(const std::string& name, const json::Value& parameters) override {
    Append(_collectsEvents, {{"event", name}, {"parameters", parameters}});
  }

 private:
  void Append(bool collects, std::initializer_list<json::Member> members) {
    if (!collects) return;
    json::Value line = json::Object({{"time", core::DateTime::Now().Format("O")}});
    for (const json::Member& member : members) line.Set(member.key, member.value);

    // Covers the size check, the renaming and the write, so that threads can't mix their lines or
    // rename the file twice.
    std::lock_guard lock(_mutex);
    std::error_code none;
    // A missing file sets the error code and skips this. Renaming replaces an earlier ".old" file,
    // so one older file is kept at most.
    if (const uintmax_t size = std::filesystem::file_size(_file, none); !none && size >= LargestFile)
      std::filesystem::rename(_file, _file.string() + ".old", none);
    // The stream is closed at the end of the statement, so no line waits in its buffer if the
    // program crashes later.
    std::ofstream(_file, std::ios::app) << json::Write(line) << '\n';
  }

  const std::filesystem::path _file;
  std::mutex _mutex;
  std::atomic<bool> _collectsCrashes = true;
  std::atomic<bool> _collectsEvents = true;
};

}  // namespace

std::shared_ptr<ICrashReportingSdk> MakeCrashReportFile(std::filesystem::path file) {
  return std::make_shared<CrashReportFile>(std::move(file));
}

}  // namespace platform
