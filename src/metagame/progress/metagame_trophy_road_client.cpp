#include "metagame/progress/metagame_trophy_road_client.h"

#include "net/metagame/request_options.h"

namespace metagame {

static RewardList ReadRewards(const json::Value& payload) {
  return RewardBase::GetRewardContentFromJson(payload, "rewards");
}

core::Task<TrophyRoadProgressionStatus> MetagameTrophyRoadClient::Get(const std::string& accessToken) {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.trophyRoadHandler.getPlayerProgression",
                           json::Object({{"accessToken", accessToken}}), net::Recorded(net::kRetryOrRestart)),
      &TrophyRoadProgressionStatus::Read);
}

core::Task<RewardList> MetagameTrophyRoadClient::ClaimDefaultMarker(const std::string& accessToken,
                                                                    const std::string& markerIdentifier) {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.trophyRoadHandler.claimMarker",
                           json::Object({{"accessToken", accessToken}, {"id", markerIdentifier}}),
                           net::Recorded(net::kRetryOrRestart)),
      &ReadRewards);
}

core::Task<RewardList> MetagameTrophyRoadClient::ClaimGrandTourMarker(const std::string& accessToken,
                                                                      const std::string& markerIdentifier,
                                                                      const std::string& instanceId) {
  return net::ReadAnswer(
      _queue->RequestAsync(
          "metagame.trophyRoadHandler.claimGrandTourMarker",
          json::Object({{"accessToken", accessToken}, {"id", markerIdentifier}, {"instanceId", instanceId}}),
          net::Recorded(net::kRetryOrRestart)),
      &ReadRewards);
}

}  // namespace metagame
