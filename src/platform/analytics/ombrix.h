#pragma once

#include "engine/core/event.h"
#include "platform/api/analytics.h"

namespace core {
class FileLock;
}

namespace platform {

struct OmbrixOptions {
  std::string AppKey;
  int64_t EventThreshold = 30, UploadInterval = 30;  // an upload begins after so many events, or seconds
  uintmax_t MaxWaitingBytes = 10 << 20;              // bytes; beyond that, the oldest events are deleted
  std::filesystem::path Folder;
};

// What is known of this installation since its first start.
struct OmbrixInstall {
  std::string Id, ActivationDate, AppVersion;  // the date as ISO 8601
  int32_t Sessions = 0;
};

// Delivers each event to the back end exactly once, even if the game, the back end or the connection fails.
//
// Events are appended to the file with the highest number. Beginning the next file closes it: from then on it
// is a batch that never changes. It is sent until the back end confirms its number, and then deleted. Numbers
// are never used twice.
//
// If the player must consent first, nothing is sent before they do.
class Ombrix final : public IAnalyticsLogger, public core::Object {
 public:
  explicit Ombrix(OmbrixOptions options);
  ~Ombrix() override;

  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
  void SetHeaderModifier(const std::string& key, const std::string& value);  // for all later events
  core::Task<> TriggerAllEventsUpload();  // ends when all events are delivered, or delivery fails

  // Set after how many events, or seconds, an upload begins.
  void SetEventThreshold(int64_t events);
  void SetUploadInterval(int64_t seconds);

  const OmbrixInstall& Install() const { return _install; }
  core::Event<double> SessionClosed;  // its length in milliseconds

 private:
  struct Batch {
    int64_t number;
    uintmax_t size;
  };

  void LockFolder();
  void StartSession();
  void OpenBatch(int64_t number);
  void CloseBatch();
  void Append(const json::Value& line);
  core::Task<> UploadPeriodically(core::CancelToken token);
  core::Task<> SendBatches();
  json::Value ReadBatch(int64_t number) const;
  std::filesystem::path FileOf(int64_t number) const;
  void OnPause(bool isPaused);

  OmbrixOptions _options;
  OmbrixInstall _install;
  std::unique_ptr<core::FileLock> _lock;
  core::OrderedMap<std::string, std::string> _headers;
  std::deque<Batch> _closed;  // the oldest first
  std::ofstream _open;
  int64_t _number = 0, _eventCount = 0;  // of the open batch
  core::Task<> _sending;
  core::CancelSource _uploads;  // for the periodic uploads
  double _sessionStart = 0;
};

}  // namespace platform
