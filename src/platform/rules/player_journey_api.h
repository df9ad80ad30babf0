#pragma once

#include "engine/http/http_client.h"
#include "platform/api/i_platform_networking.h"
#include "platform/popups/popup_service.h"
#include "platform/rules/journey_configs.h"
#include "platform/rules/journey_records.h"
#include "platform/rules/trigger_listener.h"

namespace platform {

// The service that counts how far players are on their journeys. Errors are ApiErrors.
class PlayerJourneyApi {
 public:
  explicit PlayerJourneyApi(const JourneyProfile& profile);

  // While paused, these send nothing and end as cancelled.
  core::Task<PlayerJourneyState> GetPlayerJourneys(bool eligibility) const;  // true: also new journeys
  core::Task<PlayerJourneyState> Evaluate(const TriggerEvent& event) const;
  core::Task<> ConfirmAction(const std::string& actionId) const;

  // Only the platform's service has these.
  core::Task<JourneyConfigs> GetJourneyConfigs(const std::vector<std::string>& journeyIds) const;
  core::Task<> UpdatePlayerData(const std::map<std::string, std::string>& data) const;

  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

 private:
  core::Task<http::Response> Ask(HTTPMethod method, const std::string& path, NameValues query,
                                 const json::Value& body = {}, NameValues moreHeaders = {}) const;

  const std::string _address, _playerId, _accessToken, _apiToken, _version;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::pair<std::string, json::Value> _game;  // names the game in requests
  bool _isPaused = false;
};

}  // namespace platform
