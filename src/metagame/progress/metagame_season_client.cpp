#include "metagame/progress/metagame_season_client.h"

#include "foundation/time/clock.h"
#include "metagame/player/player.h"
#include "net/metagame/request_options.h"

namespace metagame {

core::Task<> MetagameSeasonClient::UpdateSeasons() {
  return Update(_services.queue, _services.player, _services.seasons);
}

core::Task<> MetagameSeasonClient::Update(std::shared_ptr<net::IMetagameClientQueue> queue,
                                          std::shared_ptr<const MetagamePlayerCache> player,
                                          std::shared_ptr<MetagameSeasonCache> seasons) {
  json::Value wish = json::Object();
  if (const std::string& token = player->GetPlayer().AccessToken(); !token.empty())
    wish.Set("accessToken", token);
  seasons->UpdateCache(co_await queue->RequestOffQueueAsync("metagame.seasonHandler.getSeasons", wish));
}

void MetagameSeasonClient::RefreshSeason() {
  if (_services.seasons->ShouldRequestNextSeason()) UpdateSeasons().Forget();
}

core::Task<ClaimedReward> MetagameSeasonClient::ClaimNextFreeMilestone(Season season) {
  if (!season->RewardsTrack.FreeTrack.CanClaimNextMilestone())
    return core::Task<ClaimedReward>::Completed({});
  return ClaimNextMilestone(season->Id(), RewardsTrack::FreeKey,
                            season->RewardsTrack.ClaimNextFreeMilestone());
}
core::Task<ClaimedReward> MetagameSeasonClient::ClaimNextPremiumMilestone(Season season) {
  if (!season->RewardsTrack.PremiumTrack.CanClaimNextMilestone())
    return core::Task<ClaimedReward>::Completed({});
  return ClaimNextMilestone(season->Id(), RewardsTrack::PremiumKey,
                            season->RewardsTrack.ClaimNextPremiumMilestone());
}
core::Task<ClaimedReward> MetagameSeasonClient::ClaimNextExtraMilestone(Season season) {
  if (!season->RewardsTrack.CanClaimNextExtraMilestone()) return core::Task<ClaimedReward>::Completed({});
  return ClaimNextMilestone(season->Id(), RewardsTrack::ExtraKey,
                            season->RewardsTrack.ClaimNextExtraMilestone());
}

core::Task<ClaimedReward> MetagameSeasonClient::ClaimNextMilestone(std::string seasonId,
                                                                   std::string_view track,
                                                                   PackReward reward) {
  const Services services = _services;  // this client may be gone when the answer comes
  _services.seasons->NotifyObservers();
  reward.ExchangeExpiredTokensForSoftCurrency(
      [&](const std::string& kind) { return _services.tokens->CheckTokenAvailability(kind); },
      *_services.tokensConfig);
  const json::Value wish = json::Object({{"instanceId", seasonId}, {"track", std::string(track)}});
  const core::Task<json::Value> claiming =
      services.queue->RequestAsync("metagame.seasonHandler.claimNextMilestone", wish, net::kClaim);
  co_await claiming.Ended();
  if (!claiming.HasSucceeded()) {  // undoes the claim in the cache, so that players can try again at once
    const core::Task<> undoing = Update(services.queue, services.player, services.seasons);
    co_await undoing.Ended();
  }
  co_return services.rewards->ClaimReward(reward, claiming.Get());
}

core::Task<> MetagameSeasonClient::SkipPendingMilestones(Season season) {
  const auto request =
      _services.queue->RequestAsync("metagame.seasonHandler.skipPendingMilestones",
                                    json::Object({{"instanceId", season->Id()}}), net::kMayFail);
  season->RewardsTrack.SkipPendingMilestones();
  _services.seasons->NotifyObservers();
  return request.WithoutValue();
}

}  // namespace metagame
