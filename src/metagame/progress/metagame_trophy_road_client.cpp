#include "metagame/progress/metagame_trophy_road_client.h"

namespace metagame {

static RewardList ReadRewards(const json::Value& payload) {
  return RewardBase::GetRewardContentFromJson(payload, "rewards");
}

core::Task<TrophyRoadProgressionStatus> MetagameTrophyRoadClient::Get(const std::string& accessToken) {
  return net::ReadAnswer(_queue->RequestAsync("metagame.trophyRoadHandler.getPlayerProgression",
                                              json::Object({{"accessToken", accessToken}})),
                         &TrophyRoadProgressionStatus::Read);
}

core::Task<RewardList> MetagameTrophyRoadClient::ClaimDefaultMarker(const std::string& accessToken,
                                                                    const std::string& markerIdentifier) {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.trophyRoadHandler.claimMarker",
                           json::Object({{"accessToken", accessToken}, {"id", markerIdentifier}})),
      &ReadRewards);
}

core::Task<RewardList> MetagameTrophyRoadClient::ClaimGrandTourMarker(const std::string& accessToken,
                                                                      const std::string& markerIdentifier,
                                                                      const std::string& instanceId) {
  return net::ReadAnswer(
      _queue->RequestAsync(
          "metagame.trophyRoadHandler.claimGrandTourMarker",
          json::Object({{"accessToken", accessToken}, {"id", markerIdentifier}, {"instanceId", instanceId}})),
      &ReadRewards);
}

}  // namespace metagame
