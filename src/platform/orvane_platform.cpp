/*
 * Registers a platform on construction and stops its services on disposal. The registration is a
 * static reference that doesn't own the platform. Dispose relies on the builder having filled in
 * the core services, and checks only the optional ones for null.
 */
#include "platform/orvane_platform.h"

#include "platform/api/chat.h"
#include "platform/journeys/player_journey_manager.h"
#include "platform/links/cross_promo_service.h"
#include "platform/links/deep_link_service.h"
#include "platform/mailbox/mailbox_service.h"
#include "platform/metagame/metagame_connection.h"
#include "platform/notifications/notification_center.h"
#include "platform/offers/popup_offers.h"
#include "platform/playtest/playtest_manager.h"
#include "platform/telemetry/platform_telemetry.h"

namespace platform {

OrvanePlatform::OrvanePlatform(PlatformEnvironment environment) {
  Environment = environment;
  _registered = this;
}

void OrvanePlatform::ResetState() {
  if (!_registered) return;
  // The logger is still null while the builder is assembling the platform.
  if (_registered->Logger) _registered->Logger->LogDebug("[Orvane Platform] Resetting state.");
  _registered = nullptr;
}

void OrvanePlatform::Dispose() {
  // A platform built later may have taken the registration, and must keep it.
  if (_registered == this) _registered = nullptr;
  Logger->LogDebug("[Orvane Platform] Disposing of Platform SDK");
  // Users go before what they use: CrossPromo before PlayerJourney, DeepLink and Popups, and
  // PlayerJourney before MetagameConnection and Popups. The application events go after the
  // services that were given them.
  if (Mailbox) Mailbox->Dispose();
  if (Chat) Chat->Dispose();
  if (CrossPromo) CrossPromo->Dispose();
  if (PlayerJourney) PlayerJourney->Dispose();
  if (MetagameConnection) MetagameConnection->Dispose();
  if (DeepLink) DeepLink->Dispose();
  if (Popups) Popups->Dispose();
  if (NotificationCenter) NotificationCenter->Dispose();
  if (Playtest) Playtest->Dispose();
  ApplicationEvents->Dispose();
  Telemetry->GameMetrics().UnregisterCallbacks();
}

}  // namespace platform
