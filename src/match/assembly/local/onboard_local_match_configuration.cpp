/*
 * Presets for local matches. Each starts from the defaults in the header and sets just what
 * differs, so a changed default reaches the presets that don't set that field.
 */
#include "match/assembly/local/onboard_local_match_configuration.h"

#include "match/assembly/data/player_gameplay_profile.h"

namespace match {

OnboardLocalServerMatchConfiguration OnboardLocalServerMatchConfiguration::GetShortMatchConfig() {
  OnboardLocalServerMatchConfiguration config;
  config.IsShortMatch = true;
  config.PlayerOverrideBallScore = 90;
  config.PointsToWinGame = 2;
  // The bot serves first here, whereas the full and the local match give the first serve to
  // `playerId`.
  config.FixedServerId = std::string(PlayerGameplayProfile::BotId);
  config.UseCoach = true;
  config.ShowCountdownTimer = false;
  config.BotSkipScore = true;
  return config;
}

OnboardLocalServerMatchConfiguration OnboardLocalServerMatchConfiguration::GetFullMatchConfig(
    const std::string& playerId) {
  OnboardLocalServerMatchConfiguration config;
  config.FixedServerId = playerId;
  config.ShowStrokeTypeIndicators = true;
  config.ShowCountdownTimer = false;
  config.PlayerRetryServeIndefinitely = true;
  return config;
}

OnboardLocalServerMatchConfiguration OnboardLocalServerMatchConfiguration::GetLocalMatchConfig(
    const std::string& playerId, std::string_view tourId) {
  OnboardLocalServerMatchConfiguration config;
  // Only the exact id "Tour1" plays to 5 points; other ids, also an empty one, play to 7.
  config.PointsToWinGame = tourId == "Tour1" ? 5 : 7;
  config.FixedServerId = playerId;
  return config;
}

// Names no server, so the first serve is drawn from the seed, and the match keeps the default of 5
// points.
OnboardLocalServerMatchConfiguration OnboardLocalServerMatchConfiguration::GetFakeMatchConfig() {
  OnboardLocalServerMatchConfiguration config;
  config.PlayerOverrideBallScore = 90;
  config.ShowCountdownTimer = false;
  return config;
}

}  // namespace match
