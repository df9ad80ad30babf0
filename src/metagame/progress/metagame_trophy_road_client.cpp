#include "metagame/progress/metagame_trophy_road_client.h"

#include "net/metagame/base_metagame_client.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

// Ends with what `read` makes of the answer.
template <class T>
static core::Task<T> Ask(net::IMetagameClientQueue& queue, const std::string& route,
                         const json::Value& parameters, const core::CancelToken& token,
                         T (*read)(const json::Value&)) {
  core::CompletionSource<T> source;
  source.CancelWith(token);
  auto task = source.GetTask();
  queue.Request(
      route, parameters,
      [source, read](const json::Value& payload) {
        try {
          source.Complete(read(payload));
        } catch (...) {
          source.Fail(std::current_exception());
        }
      },
      [source, route](const net::MetagameClientErrorResponse& error) {
        source.Fail(platform::WithObservability(net::AsyncRequestFailedException(route, error.Code)));
      });
  return task;
}

static ITrophyRoadClient::Rewards ReadRewards(const json::Value& payload) {
  return RewardBase::GetRewardContentFromJson(payload, "rewards");
}

core::Task<TrophyRoadProgressionStatus> MetagameTrophyRoadClient::Get(
    const std::string& accessToken, const core::CancelToken& cancellationToken) {
  return Ask(*_queue, "metagame.trophyRoadHandler.getPlayerProgression",
             net::ParameterBuilder().WithAccessToken(accessToken).Build(), cancellationToken,
             &TrophyRoadProgressionStatus::Read);
}

core::Task<ITrophyRoadClient::Rewards> MetagameTrophyRoadClient::ClaimDefaultMarker(
    const std::string& accessToken, const std::string& markerIdentifier,
    const core::CancelToken& cancellationToken) {
  return Ask(
      *_queue, "metagame.trophyRoadHandler.claimMarker",
      net::ParameterBuilder().WithAccessToken(accessToken).WithParameter("id", markerIdentifier).Build(),
      cancellationToken, &ReadRewards);
}

core::Task<ITrophyRoadClient::Rewards> MetagameTrophyRoadClient::ClaimGrandTourMarker(
    const std::string& accessToken, const std::string& markerIdentifier, const std::string& instanceId,
    const core::CancelToken& cancellationToken) {
  return Ask(*_queue, "metagame.trophyRoadHandler.claimGrandTourMarker",
             net::ParameterBuilder()
                 .WithAccessToken(accessToken)
                 .WithParameter("id", markerIdentifier)
                 .WithParameter("instanceId", instanceId)
                 .Build(),
             cancellationToken, &ReadRewards);
}

}  // namespace metagame
