/*
 * Collects the cheats set in the runtime configuration into one message and hands it to the
 * caller's send function, or sends nothing if no cheat is set. Stats and ball height cheats travel
 * together as one JSON text.
 */
#include "match/simulation/cheats/gameplay_cheats_applier.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"

namespace match {

void GameplayCheatsApplier::ApplyCheats(const std::string& accessToken, const std::string& matchId,
                                        const std::string& senderId, const Send& send) const {
  GameplayFeaturesCheatMessage message;
  message.MatchId = matchId;
  message.AccessToken = accessToken;
  message.SenderId = senderId;
  message.HandicappedReach = _configuration->HandicappedReach();
  // The ball height cheat travels in the stats JSON, which is filled in only if this flag is set.
  message.StatsOverride =
      _configuration->StatsOverride() || _configuration->BallHeightScoreCheat().HasCheat();
  message.SlowdownFactor = _configuration->CustomSlowdownFactor();
  // A negative slowdown factor means that none is set; 0 counts as a cheat and is sent.
  if (!message.HandicappedReach && !message.StatsOverride && message.SlowdownFactor < 0) return;
  if (message.StatsOverride) message.StatsOverrideInfo = GetStatsOverrideInfo();
  send(message);
}

std::string GameplayCheatsApplier::GetStatsOverrideInfo() const {
  using Height = configuration::BallHeightScoreCheatData;
  // Starts as an empty object so that, if the developer's stats can't be parsed, the height cheats
  // below are still sent.
  json::Value info = json::Object();
  try {
    if (_configuration->StatsOverride())
      info = json::Parse(_configuration->StatsOverrideInfo(), "the stats override");
  } catch (const core::Error& error) {
    logging::Error(error, "The developer's stats can't be read: the player keeps their own");
  }
  const Height height = _configuration->BallHeightScoreCheat();
  if (height.AbsoluteHeightEnabled) info.Set(Height::EnabledScoreByBallAbsoluteHeightKey, true);
  // Index 0 is left out, just like a negative one.
  if (height.ScoreByBallRelativeHeightCurveIndex > 0)
    info.Set(Height::ScoreByBallRelativeHeightKey, height.ScoreByBallRelativeHeightCurveIndex);
  if (height.ScoreByBallAbsoluteHeightCurveIndex > 0)
    info.Set(Height::ScoreByBallAbsoluteHeightKey, height.ScoreByBallAbsoluteHeightCurveIndex);
  return json::Write(info);
}

}  // namespace match
