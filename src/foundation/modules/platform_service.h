#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

// The services of the platform, by the numbers under which they are stored and reported.
ENUM(PlatformService, int32_t, AccountManager, AgeAssurance, Adjust, Analytics, Audience, Chat, Clans,
     CloudSave, Configuration, CrossPromo, DeepLink, DeviceInfo, Friends, Identification, Leaderboards,
     Logging, Mailbox, MetagameConnection, Networking, NetworkRecorder, Notifications, PlayerConsent,
     PlayerJourney, PlayerProfile, Playtest, PopupOffers, Singular = 27, Store, Telemetry,
     TrackingTransparency, UserReport, Wallet)

struct PlatformServices {
  static std::vector<PlatformService> GetCoreServices();
  static std::string_view ToCanonicalString(PlatformService service);  // throws core::OutOfRange if unlisted
};

}  // namespace foundation
