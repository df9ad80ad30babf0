#pragma once

#include "platform/api/application_events.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/identification.h"
#include "platform/api/service_options.h"
#include "platform/api/tracking_transparency.h"
#include "platform/journeys/journey_metagame_adapter.h"
#include "platform/rules/player_journey.h"

namespace platform {

// Journeys that operators plan: a service counts what players do, over days and devices, and decides which
// popups and promotions follow. A game only has to switch them on:
//
//   builder.WithPlayerJourney({});  // needs popups, and a metagame connection
//
// The service gets every analytics event that it has asked for. Errors are ApiErrors.
class PlayerJourneyManager final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<IAnalytics> Analytics;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<ITrackingTransparency> TrackingTransparency;
    core::Ref<ApplicationEvents> Application;
    std::shared_ptr<IPlatformLogger> Logger;
    core::Ref<IPopupTool> Popups;
    std::shared_ptr<IPlayerJourneyMetagameAdapter> Metagame;
  };

  // `folder` keeps what has been shown.
  PlayerJourneyManager(const LiveOpsOptions& liveOps, const PlayerJourneyOptions& options, Services services,
                       std::filesystem::path folder);
  void Dispose();  // stops showing popups and asking the service

  core::Event<const PlayerJourneyState&> OnSyncComplete;  // with the player's progress
  core::Event<const PlayerJourneyState::Action&> OnActionTriggered;

  core::Task<Result<JourneyConfigs>> GetJourneyConfigs(std::vector<std::string> journeyIds);
  core::Task<Result<PlayerJourneyState>> GetPlayerJourneys();
  // Sets data on which journeys may depend. Names that begin with "platform_" are reserved for what the
  // platform adds.
  core::Task<Result<>> UpdatePlayerData(std::map<std::string, std::string> playerData);
  core::Task<Result<>> ConfirmAction(std::string actionId);

 private:
  void TellSync(const PlayerJourneyState& state) { OnSyncComplete(state); }
  void TellAction(const PlayerJourneyState::Action& action) { OnActionTriggered(action); }
  void RefreshPlayerJourneys();
  core::Task<> Refresh();
  std::map<std::string, std::string> PlatformData() const;

  const Services _services;
  std::shared_ptr<PlayerJourney> _journey;  // null after Dispose, or if a service is missing
  bool _isDeviceKnown = false;              // to the service
};

}  // namespace platform
