#pragma once

#include "engine/core/object.h"
#include "platform/api/platform_threading.h"
#include "platform/api/tracking_transparency.h"

namespace platform {

// The system's id for advertisers; empty on devices without one.
struct AdvertisingId {
  std::string id;
  bool isTrackingLimited = false;
};

// Looks up the id for advertisers once, on a worker thread. A failed look-up counts as the player's refusal.
class TrackingTransparencyService final : public ITrackingTransparency, public core::Object {
 public:
  static constexpr std::string_view NoAdvertisementId = "00000000-0000-0000-0000-000000000000";
  using LookUp = std::function<AdvertisingId()>;

  // If `lookUp` is null, the system has no id for advertisers.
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
