/*
 * Declares analytics that put together an Ombrix client, a collection of loggers and a list of
 * blocked event ids. Callers reach it through IAnalytics: loggers are added to and removed from
 * one collection, and a request for upload goes straight to Ombrix. The blocklist is held by
 * shared pointer, so whoever else holds it can add ids while the analytics are in use.
 */
#pragma once

#include "platform/analytics/analytics_loggers.h"
#include "platform/analytics/ombrix.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"
#include "platform/api/service_options.h"
#include "platform/api/tracking_transparency.h"

namespace platform {

// Events that aren't reported, from the resource AnalyticsEventBlocklist. Thread-safe.
class AnalyticsEventBlocklist {
 public:
  static std::shared_ptr<AnalyticsEventBlocklist> Load();  // empty when there is no such resource

  bool IsBlocked(const std::string& eventId) const;
  void AddBlockedEventId(const std::string& eventId);
  // Returns a copy, so the caller can walk through it while other threads add ids.
  std::set<std::string> BlockedEventIds() const;

 private:
  // Mutable so that the const queries can lock it too.
  mutable std::mutex _lock;
  std::set<std::string> _blocked;
};

// The platform's own analytics, for games without any.
class PlatformAnalytics final : public IAnalytics, public core::Object {
 public:
  struct Services {
    std::shared_ptr<const Identification> identification;
    std::shared_ptr<ITrackingTransparency> trackingTransparency;
    std::shared_ptr<IPlatformLogger> logger;
    // Code that records a duration has to check this for null first.
    std::shared_ptr<IHistogram> sessionDuration;  // may be null
  };
  // Leaving out the last argument calls Load() at each construction; pass a list to keep a handle
  // on it for adding ids later.
  PlatformAnalytics(
      const AnalyticsOptions& options, Services services, const std::filesystem::path& folder,
      std::shared_ptr<AnalyticsEventBlocklist> eventBlocklist = AnalyticsEventBlocklist::Load());
  ~PlatformAnalytics() override;

  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override;
  void SetIdentifier(const std::string& key, const std::string& value) override;
  void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) override { _loggers.Add(std::move(logger)); }
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) override { _loggers.Remove(logger); }
  core::Task<> TriggerAllEventsUpload() override { return _ombrix->TriggerAllEventsUpload(); }
  void AddTrackingConsentListener(std::function<void(bool)> listener) override;

 private:
  void UpdatePlayer(const PlatformPlayer& player);
  void OnSessionClosed(double milliseconds);

  const Services _services;
  const std::shared_ptr<AnalyticsEventBlocklist> _eventBlocklist;
  std::shared_ptr<Ombrix> _ombrix;
  AnalyticsLoggers _loggers;
};

}  // namespace platform
