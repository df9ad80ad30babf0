/*
 * Pays players for watched videos and keeps count of them in the player's document. Watch is the
 * main path: it claims the impression, uses up one of the placement's videos, pays through
 * RewardOf and answers with what is left. SpeedUpBag claims impressions in the same way, but takes
 * its limits from the settings and keeps its counts with the bags. A video for the daily pack only
 * leaves a mark, which RedeemPack takes away later. Refusals can come after something was already
 * written, so callers must run this inside Services::Change, which takes a failed change back.
 */
#include "backend/shop/ad_videos.h"

#include "backend/bags.h"
#include "backend/events/daily_quests.h"
#include "backend/events/tower.h"
#include "backend/refusal.h"
#include "backend/shop/offers.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::CompoundRateLimiter;
using metagame::MetagameAdPlacement;
using metagame::TowerOfFortuneGameState;

// In the player's document: {"limits": {"freeCoins": {"count": 2, "until": 1790000000}}, "packs": 1}
static constexpr const char* kKey = "adVideos";

// A missing or malformed section reads as an empty object, so a player's first video needs no
// setup. Whoever changes the result must Set it back into its parent, as Use does from the inside
// out.
static json::Value Section(const json::Value& data, std::string_view name) {
  const json::Value section = data[name];
  return section.IsObject() ? section : json::Object();
}

// A count holds only while its "until" lies ahead; after that the whole limit is there again. With
// a limit of 5 and a count of 2, 3 are left before "until" and 5 from that second on. The floor of
// 0 matters when the limit was lowered: limit 2 with count 3 gives 0, not -1.
int64_t AdVideos::Left(const CompoundRateLimiter& limiter) const {
  const json::Value used = _player.data[kKey]["limits"][limiter.Namespace];
  const bool counts = used.IsObject() && used.At("until").Int() > _services.clock.Now();
  return std::max<int64_t>(limiter.limit - (counts ? used.At("count").Int() : 0), 0);
}

// The period begins with its first video and lasts `ttl` seconds. Later videos keep the stored
// "until", so watching more doesn't push the end back.
void AdVideos::Use(const CompoundRateLimiter& limiter) {
  const int64_t left = Left(limiter), now = _services.clock.Now();
  // The setting only decides whether a used-up limit refuses. Videos are counted either way, so
  // the counts are right when it is switched on.
  const bool isLimited = _services.documents.Settings().AdsConfiguration.EnableRewardedDailyLimit;
  if (isLimited && left < 1) throw Refusal(TarrowCodes::TooManyRequests, "there are no more videos today");
  json::Value videos = Section(_player.data, kKey), limits = Section(videos, "limits");
  const json::Value used = limits[limiter.Namespace];
  // Must be the exact opposite of the test in Left. Otherwise a count could start again at 1 under
  // an "until" that has passed, or go on under a new one.
  const bool begins = !used.IsObject() || used.At("until").Int() <= now;
  // Works the count out from what is left: limit 5 with 3 left stores 3, and a new period with 5
  // left stores 1. Without the daily limit it stops at one above the limit, as Left never goes
  // below 0.
  limits.Set(limiter.Namespace,
             json::Object({{"count", limiter.limit - left + 1},
                           {"until", begins ? json::Value(now + limiter.ttl) : used.At("until")}}));
  videos.Set("limits", std::move(limits));
  _player.data.Set(kKey, std::move(videos));
}

// Starts from the entries of the daily quests, which have limits of their own, and adds one number
// for each placement in the ads document.
json::Value AdVideos::Remaining() const {
  json::Value remaining = DailyQuests(_player, _services).Answer().At("remainingAdVideosByPlacement");
  const json::Value ads = _services.documents.Content("ads");
  for (const json::Member& placement : ads.Members()) {
    const auto known = metagame::MetagameAdPlacementExtension::GetMetagameAdPlacement(placement.key);
    remaining.Set(placement.key, Left(_services.documents.Configs().AdsConfig->RateLimiter(known)));
  }
  return remaining;
}

// Makes a video count once by claiming its id in the wallet. The "ad/" prefix keeps these claims
// apart from others, so that only they are trimmed below.
void AdVideos::CountOnce(const std::string& impressionId) {
  // Both bounds keep the player's document small, since the id comes from outside: an id of 80
  // characters passes, one of 81 is refused.
  constexpr size_t remembered = 100, longest = 80;
  if (impressionId.empty() || impressionId.size() > longest)
    throw Refusal(TarrowCodes::BadRequest, "that is no impression");
  Wallet wallet(_player);
  wallet.Claim("ad/" + impressionId);
  wallet.ForgetClaims("ad/", remembered);
}

// The placement is looked up in the ads document first, so an unknown name never reaches the rate
// limiter. If Use or RewardOf refuses, the claim made before it has to be rolled back with the
// change, or the impression would be lost.
json::Value AdVideos::Watch(const std::string& placement, const std::string& impressionId) {
  if (!_services.documents.Content("ads").Contains(placement))
    throw Refusal(TarrowCodes::NotFound, "there are no videos for this");
  const auto known = metagame::MetagameAdPlacementExtension::GetMetagameAdPlacement(placement);
  CountOnce(impressionId);
  Use(_services.documents.Configs().AdsConfig->RateLimiter(known));
  json::Value answer = RewardOf(known);
  // Asked last, so that the numbers already include this video.
  answer.Set("remainingAdVideosByPlacement", Remaining());
  return answer;
}

json::Value AdVideos::RewardOf(MetagameAdPlacement placement) {
  const metagame::MetagameAdsConfig& ads = *_services.documents.Configs().AdsConfig;
  Wallet wallet(_player);
  switch (placement) {
    case MetagameAdPlacement::FreeCoins:
      return json::Object({{"softCurrencyDelta", wallet.Add("softCurrency", ads.FreeCoins().value)}});
    case MetagameAdPlacement::EndMatch: return json::Object({{"softCurrencyDelta", PayForLastMatch()}});
    case MetagameAdPlacement::FreeStrings: {
      const auto& [id, quantity] = ads.FreeStrings();
      wallet.Grant(_services, json::Array({json::Object({{"id", id}, {"quantity", quantity}})}));
      return json::Object({{"stringId", id}, {"stringQuantity", quantity}});
    }
    case MetagameAdPlacement::WidgetFreeReward: {
      const auto prize = ads.GetWidgetFreeRewardPrize(ShopTour(_services, _player));
      // A bag prize names only the bag, so its reward id is built from the type, the player's bag
      // tour and that name. Other prizes carry a complete id.
      const std::string id =
          prize.Kind == metagame::WidgetFreeRewardKind::Bag
              ? metagame::BagRewardConfig::CreateBagRewardId(metagame::BagConfigType::MatchBag,
                                                             wallet.BagTour(_services).TourId, prize.Id)
              : prize.Id;
      const json::Value entry = json::Object({{"id", id}, {"quantity", prize.Quantity}});
      return json::Object({{"rewards", wallet.Grant(_services, json::Array({entry}))}});
    }
    case MetagameAdPlacement::DailyAdPack: {
      // Reads the section anew, because Use has just stored the limits in it. The mark is set to 1
      // and not added up: two videos before a redemption still give one pack.
      json::Value videos = Section(_player.data, kKey);
      videos.Set("packs", 1);
      _player.data.Set(kKey, std::move(videos));
      return json::Object();
    }
    case MetagameAdPlacement::LcmEntry: {
      Tower tower(_services, _player);
      if (tower.run.GameState != TowerOfFortuneGameState::Finished)
        throw Refusal(TarrowCodes::Forbidden, "the player is in the tower");
      tower.Begin();
      return json::Object();
    }
    case MetagameAdPlacement::TowerOfFortuneContinue: {
      Tower tower(_services, _player);
      // Both conditions are needed: the run must be waiting for a continue, and none may have been
      // used in it. With ContinuesUsed at 1 a video is refused.
      if (tower.run.GameState != TowerOfFortuneGameState::Continue || tower.run.ContinuesUsed > 0)
        throw Refusal(TarrowCodes::Forbidden, "a video helps after a run's first bomb alone");
      tower.run.SetStatusAfterContinue();
      tower.Save();
      return json::Object();
    }
    case MetagameAdPlacement::BagSpeedUp:   // see SpeedUpBag
    case MetagameAdPlacement::QuestReroll:  // has a route of its own
    case MetagameAdPlacement::Unknown: break;
  }
  return json::Object();
}

// Gives coins for the last match, once per match. Matches against giants and among friends are free and don't
// count.
int64_t AdVideos::PayForLastMatch() {
  const json::Value history =
      _player.data["matchHistory"].IsArray() ? _player.data["matchHistory"] : json::Array();
  // Takes the first match that counts, so the history must begin with the latest one. A match
  // without these two members counts as an ordinary one.
  const auto last = std::ranges::find_if(history.Items(), [](const json::Value& match) {
    return match["isBossMode"] != json::Value(true) && match["isAmongFriends"] != json::Value(true);
  });
  if (last == history.Items().end()) throw Refusal(TarrowCodes::Forbidden, "the player hasn't played yet");
  const json::Value match = *last;
  // This claim comes on top of the one for the impression. A second video for the same match has a
  // new impression id, but fails here.
  CountOnce("match/" + match.At("matchId").Text());
  const auto isPlayer = [&](const json::Value& member) { return member.At("publicId").Text() == _player.id; };
  const bool hasWon = std::ranges::any_of(match.At("winnerTeam").Items(), isPlayer);
  // A player who isn't among the winners is looked up among the losers, and refused if missing
  // there too. The entry found also tells the tour, so the coins are those of the match and not of
  // the player's present tour.
  const json::Value team = match.At(hasWon ? "winnerTeam" : "loserTeam");
  const auto member = std::ranges::find_if(team.Items(), isPlayer);
  if (member == team.Items().end()) throw Refusal(TarrowCodes::Forbidden, "that was somebody else's match");
  const metagame::MetagameAdsConfig& ads = *_services.documents.Configs().AdsConfig;
  return Wallet(_player).Add("softCurrency",
                             ads.GetEndMatchAdsConfig(member->At("tourId").Text(), hasWon).value);
}

// Removing the mark makes one video good for one pack. The limits in the same section stay as they
// are.
void AdVideos::RedeemPack() {
  json::Value videos = Section(_player.data, kKey);
  if (!videos.Contains("packs")) throw Refusal(TarrowCodes::Forbidden, "that is for who has watched a video");
  videos.Remove("packs");
  _player.data.Set(kKey, std::move(videos));
}

json::Value AdVideos::SpeedUpBag(int32_t index, const std::string& impressionId) {
  const auto& limits = _services.documents.Settings().BagsSpeedUp;
  BagPlaces places(_player, _services.clock);
  const int32_t today = places.CountSpeedUpsToday();
  if (index < 0 || index >= std::ssize(places))
    throw Refusal(TarrowCodes::BadRequest, "there is no such place");
  // Read before the counters are raised, as `today` is. That is why the answer subtracts one more:
  // with a daily limit of 10 and 3 used before, 6 remain.
  const metagame::MetagameMatchBag bag = places.At(index);
  const metagame::MetagameBagState state = bag.GetBagState(_services.clock);
  // A bag that has become ready is accepted too, so a video that outlasts the unlocking isn't
  // refused.
  if (state != metagame::MetagameBagState::BAG_OPENING && state != metagame::MetagameBagState::BAG_COLLECT)
    throw Refusal(TarrowCodes::Forbidden, "this bag isn't being unlocked");
  // Two limits apply side by side: one for this bag, and one for the day over all places.
  if (!limits.Enable || bag.SpeedUpCount >= limits.ChestAdsLimit || today >= limits.DailyAdsLimit)
    throw Refusal(TarrowCodes::TooManyRequests, "no more videos make it faster");
  CountOnce(impressionId);
  places[index].Set("speedUpCount", bag.SpeedUpCount + 1);
  places[index].Set("todaySpeedUpCount", bag.TodaySpeedUpCount + 1);
  const int64_t seconds = places.Hasten(index, int64_t(limits.SpeedUpInMinutes) * 60);
  places.Save();
  DailyQuests(_player, _services).Count({{"SpeedUpChests"}});
  return json::Object({{"speedUpInMinutes", limits.SpeedUpInMinutes},
                       {"chestRemaining", limits.ChestAdsLimit - bag.SpeedUpCount - 1},
                       {"dailyRemaining", limits.DailyAdsLimit - today - 1},
                       {"speedUpAppliedSeconds", seconds}});
}

}  // namespace backend
