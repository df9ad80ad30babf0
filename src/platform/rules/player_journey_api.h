#pragma once

#include "foundation/network/secure_networking.h"
#include "platform/popups/popup_service.h"
#include "platform/rules/journey_records.h"
#include "platform/rules/trigger_listener.h"

namespace platform {

// The service that counts how far players are on their journeys. What it refuses is an ApiError.
class PlayerJourneyApi {
 public:
  explicit PlayerJourneyApi(const JourneyProfile& profile);

  // While it is paused nobody is asked: these end as cancelled.
  core::Task<PlayerJourneyState> GetPlayerJourneys(bool eligibility) const;  // true: also new journeys
  core::Task<PlayerJourneyState> Evaluate(const TriggerEvent& event) const;
  core::Task<> ConfirmAction(const std::string& actionId) const;

  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

 private:
  foundation::SecureNetworking::Request RequestTo(std::string path) const;

  const std::string _address, _playerId, _accessToken, _authorization;
  const int32_t _gameId;
  bool _isPaused = false;
};

}  // namespace platform
