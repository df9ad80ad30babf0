/*
 * Forwards Facebook events to the current platform's SDK. Without a platform, the questions answer
 * false and the other calls do nothing.
 */
#include "session/platform_facebook.h"

#include "platform/identity/facebook.h"
#include "platform/orvane_platform.h"

namespace session {

// Asks for the platform on each call, so a new session's SDK is used at once. The caller doesn't
// own the result, which relies on another owner keeping the platform alive.
foundation::IFacebookEvents* PlatformFacebook::Sdk() const {
  const auto platform = _platform();
  return platform ? &platform->Facebook->Sdk() : nullptr;
}

bool PlatformFacebook::IsInitialized() const { return Sdk() && Sdk()->IsInitialized(); }
bool PlatformFacebook::LogsEventsItself() const { return Sdk() && Sdk()->LogsEventsItself(); }
void PlatformFacebook::SetDataProcessingOptions(const std::vector<std::string>& options) {
  if (Sdk()) Sdk()->SetDataProcessingOptions(options);
}
void PlatformFacebook::SetAdvertiserTracking(bool enabled) {
  if (Sdk()) Sdk()->SetAdvertiserTracking(enabled);
}
void PlatformFacebook::ActivateApp() {
  if (Sdk()) Sdk()->ActivateApp();
}
void PlatformFacebook::LogPurchase(float amount, const std::string& currency, const Parameters& parameters) {
  if (Sdk()) Sdk()->LogPurchase(amount, currency, parameters);
}

}  // namespace session
