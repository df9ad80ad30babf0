/*
 * Passes purchases and tracking consent to the SDK once it is ready. Init starts a routine that
 * polls the SDK each frame, then applies options, reads the logging setting and runs the queued
 * handlers. Until that setting has been read, LogPurchase drops purchases, because _logsPurchases
 * starts as false.
 */
#include "foundation/metrics/facebook_analytics.h"

namespace foundation {

FacebookAnalytics::~FacebookAnalytics() {
  if (_waiting) _waiting->Stop();
}

void FacebookAnalytics::Init(std::function<void()> completion) {
  _waiting = core::Start(WaitForSdk(std::move(completion)));
}

core::Routine FacebookAnalytics::WaitForSdk(std::function<void()> completion) {
  while (!_sdk->IsInitialized()) co_await core::NextFrame();
  _sdk->SetDataProcessingOptions({});
  OnSettingsChanged();
  if (completion) completion();
  // The queue is moved out first, so a handler that adds another one can't disturb this loop.
  for (const auto& handler : std::exchange(_onInitialized, {})) handler();
  _sdk->SettingsChanged.Add<&FacebookAnalytics::OnSettingsChanged>(this);
}

void FacebookAnalytics::AddInitializedHandler(std::function<void()> handler) {
  if (_sdk->IsInitialized())
    handler();
  else
    _onInitialized.push_back(std::move(handler));
}

void FacebookAnalytics::SetTrackingConsent(bool consentGranted) {
  AddInitializedHandler([sdk = _sdk, consentGranted] { sdk->SetAdvertiserTracking(consentGranted); });
}

void FacebookAnalytics::Resume() {
  if (_sdk->IsInitialized()) _sdk->ActivateApp();
}

void FacebookAnalytics::LogPurchase(float amount, const std::string& currency,
                                    const IFacebookEvents::Parameters& parameters) {
  if (_logsPurchases && !DisableFbPurchaseLog) _sdk->LogPurchase(amount, currency, parameters);
}

}  // namespace foundation
