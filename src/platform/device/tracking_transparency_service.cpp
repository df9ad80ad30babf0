/*
 * Finds out whether the advertising id may be used and passes the outcome to listeners. The status
 * starts as Pending and the look-up runs in the background; Resolve then settles the status, and
 * Tell empties the queue of listeners and may show the consent popup. Listeners that come after
 * that are called at once.
 */
#include "platform/device/tracking_transparency_service.h"

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace platform {

TrackingTransparencyService::TrackingTransparencyService(PlatformThreading& threading, LookUp lookUp,
                                                         TrackingTransparencyOptions options)
    : _options(std::move(options)) {
  if (!lookUp) {
    // Settled without Resolve, so nothing is dispatched and the constructor shows no popup.
    _status = TrackingTransparencyStatus::Denied;
    return;
  }
  threading.Dispatch(std::move(lookUp), {ThreadType::Background, true})
      .Then(this, [this](const core::Task<AdvertisingId>& ended) { Resolve(ended); });
}

void TrackingTransparencyService::OnStatusResolved(Listener listener) {
  if (_status == TrackingTransparencyStatus::Pending)
    _listeners.push_back(std::move(listener));
  else
    listener(_status);
}

void TrackingTransparencyService::Resolve(const core::Task<AdvertisingId>& lookUp) {
  // Refusal is the starting point; only a successful look-up with a non-blank id and no tracking
  // limit turns it into Granted.
  _status = TrackingTransparencyStatus::Denied;
  if (!lookUp.HasSucceeded()) {
    logging::Warning("[TrackingTransparency] The advertising id could not be read");
  } else if (const AdvertisingId& found = lookUp.Get(); !core::IsBlank(found.id)) {
    _advertisementId = found.id;
    if (!found.isTrackingLimited) _status = TrackingTransparencyStatus::Granted;
  }
  Tell();
}

void TrackingTransparencyService::Tell() {
  // The queue is emptied before the first call, so each listener is called once, and one that
  // registers another can't disturb this loop.
  for (const Listener& listener : std::exchange(_listeners, {}))
    core::Guarded("TrackingTransparency", [&] { listener(_status); });
  if (!_options.AutoShowConsentPopup || _status == TrackingTransparencyStatus::Granted) return;
  if (_options.CustomStoryboardName.empty())
    AutoShowConsentPopup();
  else
    AutoShowConsentPopupWithCustomUI(_options.CustomStoryboardName);
}

}  // namespace platform
