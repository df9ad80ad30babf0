#pragma once

#include "engine/core/enumeration.h"

namespace platform {

ENUM(TrackingTransparencyStatus, int32_t, Pending, Granted, Denied)

// Of the prompt that some systems show before a game may track anybody.
struct TrackingTransparencyOptions {
  bool AskOnInit = true;
  bool AutoShowConsentPopup = false;  // as soon as it is known that tracking isn't granted
  std::string CustomStoryboardName;   // a layout of its own for it
};

// May the player be tracked for advertising, and under which id. Main thread.
class ITrackingTransparency {
 public:
  using Listener = std::function<void(TrackingTransparencyStatus)>;

  virtual ~ITrackingTransparency() = default;
  virtual TrackingTransparencyStatus Status() const = 0;
  virtual const std::string& AdvertisementId() const = 0;  // all zeros while there is none
  virtual void OnStatusResolved(Listener listener) = 0;    // called once: now, or when it is known

  // The prompt, at once or by itself after so many seconds, in the usual or another layout. False: there is none, as
  // on this system.
  virtual bool ShowConsentPopup() { return false; }
  virtual bool ShowConsentPopupWithCustomUI(const std::string& /*storyboardName*/) { return false; }
  virtual bool AutoShowConsentPopup() { return false; }
  virtual bool AutoShowConsentPopupWithDelay(double /*delayInSeconds*/) { return false; }
  virtual bool AutoShowConsentPopupWithCustomUI(const std::string& /*storyboardName*/) { return false; }
  virtual bool AutoShowConsentPopupWithDelayAndCustomUI(double /*delayInSeconds*/,
                                                        const std::string& /*storyboardName*/) {
    return false;
  }
  virtual bool CanAutoShowConsentPopup(std::string& reason) {
    reason = "Veloria is only available on iOS";
    return false;
  }
  virtual bool CanAutoShowConsentPopupWithDelay(double /*delayInSeconds*/, std::string& reason) {
    return CanAutoShowConsentPopup(reason);
  }
  virtual void ShowPopup() {}  // whoever still waits for the status hears the present one
  virtual void ResetConsentState() {}
};

}  // namespace platform
