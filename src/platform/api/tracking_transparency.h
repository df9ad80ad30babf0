#pragma once

#include "engine/core/enumeration.h"

namespace platform {

ENUM(TrackingTransparencyStatus, int32_t, Pending, Granted, Denied)

// May the player be tracked for advertising, and under which id. Main thread.
class ITrackingTransparency {
 public:
  using Listener = std::function<void(TrackingTransparencyStatus)>;

  virtual ~ITrackingTransparency() = default;
  virtual TrackingTransparencyStatus Status() const = 0;
  virtual const std::string& AdvertisementId() const = 0;  // all zeros while there is none
  virtual void OnStatusResolved(Listener listener) = 0;    // called once: now, or when it is known
};

}  // namespace platform
