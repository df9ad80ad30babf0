/*
 * Reports watched videos to the back end over the client queue and turns the answers into the
 * result types of IRudaraAds. Most of the reward calls share one path: Watched sends the
 * parameters, updates the player's remaining videos from the answer and then lets a small reader
 * pick out the reward. The speed-up of bags and the prize configuration send their own requests
 * and leave those counts alone. Coins, items and bags in the caches are left to the caller.
 */
#include "liveops/ads/metagame_ads_client.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/values/string_extensions.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/player/remaining_ad_videos.h"
#include "net/metagame/request_options.h"

namespace liveops {
namespace {

// The part of the answer that json::Read takes for coins; the delta is what was added, not the new
// balance.
struct CoinsAnswer {
  int32_t softCurrencyDelta = 0;
};
struct StringsAnswer {
  std::string stringId;
  int32_t stringQuantity = 0;
};

}  // namespace
}  // namespace liveops

// Ties the keys in the answers to the members. They must match what the back end sends, even where
// the names differ, as with chestRemaining and RemainingForBag.
FIELDS(liveops::CoinsAnswer, {"softCurrencyDelta", &R::softCurrencyDelta})
FIELDS(liveops::StringsAnswer, {"stringId", &R::stringId}, {"stringQuantity", &R::stringQuantity})
FIELDS(liveops::IRudaraAds::SpeedUp, {"speedUpInMinutes", &R::Minutes},
       {"chestRemaining", &R::RemainingForBag}, {"dailyRemaining", &R::RemainingToday},
       {"speedUpAppliedSeconds", &R::SecondsApplied})

namespace liveops {

// The access token is read for each request, so a request uses the one that the player has at that
// time.
json::Value MetagameAdsClient::RequestParameters(const std::string& placement,
                                                 const std::string& impressionId) const {
  return json::Object({{"accessToken", _playerCache->GetPlayer().AccessToken()},
                       {"adsPlacementType", placement},
                       {"adsImpressionId", impressionId}});
}

// `read` gets the answer, and how many videos remain at this placement.
template <class Read>
auto MetagameAdsClient::Watched(const std::string& placement, const std::string& impressionId,
                                Read read) const {
  // The callback holds the player cache itself and not this client, which may be gone when the
  // answer comes.
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.gameAdsHandler.videoWatched", RequestParameters(placement, impressionId),
                           net::kRetryOrRestart),
      [player = _playerCache, placement, read](const json::Value& answer) {
        // Must come before the count is read, or the reader would get the number from before this
        // video.
        metagame::UpdateRemainingAdVideos(*player, answer);
        return read(answer, metagame::RemainingAdVideos(*player, placement));
      });
}

core::Task<IRudaraAds::Coins> MetagameAdsClient::GiveCoinsRewards(std::string placement,
                                                                  std::string impressionId) const {
  return Watched(placement, impressionId, [](const json::Value& answer, int32_t remaining) {
    return IRudaraAds::Coins{json::Read<CoinsAnswer>(answer).softCurrencyDelta, remaining};
  });
}

core::Task<IRudaraAds::Strings> MetagameAdsClient::GiveStringsRewards(std::string placement,
                                                                      std::string impressionId) const {
  return Watched(placement, impressionId, [](const json::Value& answer, int32_t remaining) {
    // Only the id and quantity come from the answer; the remaining count comes from the updated
    // player cache.
    const auto given = json::Read<StringsAnswer>(answer);
    return IRudaraAds::Strings{given.stringId, given.stringQuantity, remaining};
  });
}

core::Task<IRudaraAds::Rewards> MetagameAdsClient::GiveVideoAdsRewards(std::string placement,
                                                                       std::string impressionId) const {
  return Watched(placement, impressionId, [](const json::Value& answer, int32_t remaining) {
    // The count is filled in before the rewards are parsed, so a failure below still returns it,
    // with an empty list of rewards.
    IRudaraAds::Rewards rewards{{}, remaining};
    try {
      rewards.Given = metagame::RewardBase::GetRewardContentFromJson(answer, "rewards");
    } catch (const core::Error& error) {  // the player has them, but they can't be shown
      logging::Error("[Ads] Failed to parse video ads rewards: {reason}", {error.what()});
    }
    return rewards;
  });
}

core::Task<int32_t> MetagameAdsClient::ReportWatchedAd(std::string placement,
                                                       std::string impressionId) const {
  // Nothing is read from the answer here, but Watched has still updated the counts from it.
  return Watched(placement, impressionId, [](const json::Value&, int32_t remaining) { return remaining; });
}

core::Task<IRudaraAds::SpeedUp> MetagameAdsClient::GiveBagSpeedUpRewards(std::string placement,
                                                                         std::string impressionId,
                                                                         int32_t chestIndex) const {
  // Doesn't go through Watched, because the request has another name and carries the bag's index.
  // The remaining counts come back in the answer itself.
  json::Value wish = RequestParameters(placement, impressionId);
  wish.Set("chestIndex", chestIndex);
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.gameAdsHandler.speedUpVideoWatched", wish, net::kRetryOrRestart),
      [](const json::Value& answer) { return json::Read<IRudaraAds::SpeedUp>(answer); });
}

core::Task<json::Value> MetagameAdsClient::GetAdsPrizeConfig(std::string placement) const {
  // No video has been watched at this point, so the empty id stands in for the impression. Unlike
  // the reward requests, this one is sent with kMayFail.
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.gameAdsHandler.getAdsPrizeConfig",
                           RequestParameters(placement, std::string(foundation::kEmptyUuid)), net::kMayFail),
      [](const json::Value& answer) { return answer["adsPrizeConfig"]; });
}

}  // namespace liveops
