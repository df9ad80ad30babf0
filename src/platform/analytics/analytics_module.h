#pragma once

#include "engine/core/date_time.h"
#include "platform/analytics/analytics_loggers.h"
#include "platform/analytics/ombrix.h"

namespace platform {

// The module's settings: content/resources/AnalyticsData.json.
struct AnalyticsData {
  struct AnalyticsLogger {
    std::string Logger;  // name of its class
    bool Enable = false;
  };
  std::string AndroidOmbrixAppKey;
  int64_t OmbrixEventThreshold = 30, OmbrixUploadInterval = 30;  // events, seconds
  std::vector<AnalyticsLogger> AvailableAnalyticsLoggers;

  static AnalyticsData Load();
};

// Sends all analytics events of the game to the back end, and to the added loggers. Must outlive every
// OrvanePlatform that reports to it.
class AnalyticsModule final : public IAnalytics, public core::Object {
 public:
  explicit AnalyticsModule(const AnalyticsData& data = AnalyticsData::Load());

  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override;
  void SetIdentifier(const std::string& key, const std::string& value) override;
  void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) override { _loggers.Add(std::move(logger)); }
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) override { _loggers.Remove(logger); }
  core::Task<> TriggerAllEventsUpload() override { return _ombrix->TriggerAllEventsUpload(); }
  void AddTrackingConsentListener(std::function<void(bool)> listener) override { listener(true); }
  void SetEventThreshold(int64_t events) { _ombrix->SetEventThreshold(events); }
  void SetUploadInterval(int64_t seconds) { _ombrix->SetUploadInterval(seconds); }

  const std::string& FirstInstallId() const { return _ombrix->Install().Id; }
  const std::string& FirstInstallAppVersion() const { return _ombrix->Install().AppVersion; }
  const std::string& ActivationDate() const { return _ombrix->Install().ActivationDate; }  // ISO 8601
  int32_t SessionCount() const { return _ombrix->Install().Sessions; }
  bool IsFirstSession() const { return SessionCount() == 1; }
  static std::string AdId();            // the device's advertising id; empty if it has none
  static core::DateTime LastSession();  // when the player last left

 private:
  void AddConfiguredLoggers(const AnalyticsData& data);
  void UpdatePlayer();
  void ReportUpdate();
  void OnPause(bool isPaused);

  const std::shared_ptr<Ombrix> _ombrix;
  AnalyticsLoggers _loggers;
};

}  // namespace platform
