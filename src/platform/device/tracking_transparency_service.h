#pragma once

#include "engine/core/object.h"
#include "platform/api/platform_threading.h"
#include "platform/api/tracking_transparency.h"

namespace platform {

// What the system has for advertisers; no id on devices without one.
struct AdvertisingId {
  std::string id;
  bool isTrackingLimited = false;
};

// Asks the system once, on a worker. A look-up that fails counts as a refusal.
class TrackingTransparencyService final : public ITrackingTransparency, public core::Object {
 public:
  static constexpr std::string_view NoAdvertisementId = "00000000-0000-0000-0000-000000000000";
  using LookUp = std::function<AdvertisingId()>;

  // Without a look-up the system has nothing for advertisers.
  explicit TrackingTransparencyService(PlatformThreading& threading, LookUp lookUp = nullptr,
                                       TrackingTransparencyOptions options = {});

  TrackingTransparencyStatus Status() const override { return _status; }
  const std::string& AdvertisementId() const override { return _advertisementId; }
  void OnStatusResolved(Listener listener) override;
  void ShowPopup() override { Tell(); }

 private:
  void Resolve(const core::Task<AdvertisingId>& lookUp);
  void Tell();

  const TrackingTransparencyOptions _options;
  TrackingTransparencyStatus _status = TrackingTransparencyStatus::Pending;
  std::string _advertisementId{NoAdvertisementId};
  std::vector<Listener> _listeners;
};

}  // namespace platform
