#pragma once

#include "engine/core/enumeration.h"

namespace platform {

ENUM(TrackingTransparencyStatus, int32_t, Pending, Granted, Denied)

// Options of the prompt that some systems show before a game may track players.
struct TrackingTransparencyOptions {
  bool AskOnInit = true;
  bool AutoShowConsentPopup = false;  // as soon as it is known that tracking isn't granted
  std::string CustomStoryboardName;   // a layout of the game's own for the prompt
};

// Whether the player may be tracked for advertising, and under which id. Main thread.
class ITrackingTransparency {
 public:
  using Listener = std::function<void(TrackingTransparencyStatus)>;

  virtual ~ITrackingTransparency() = default;
  virtual TrackingTransparencyStatus Status() const = 0;
  virtual const std::string& AdvertisementId() const = 0;  // all zeros while there is none
  virtual void OnStatusResolved(Listener listener) = 0;  // calls back once: now, or when the status is known

  // These show the system's prompt: at once or after a delay, in the usual layout or another. They return
  // false if the system has no prompt, which is the default.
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
  virtual void ShowPopup() {}  // shows nothing, but tells waiting listeners the status
  virtual void ResetConsentState() {}
};

}  // namespace platform
