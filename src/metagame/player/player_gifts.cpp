#include "metagame/player/player_gifts.h"

#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_options.h"

namespace metagame {

RewardList RewardsOf(const WelcomeBackCharacterData& present) {
  const RewardBase first = foundation::IsEmptyUuid(present.ChampionID)
                               ? RewardBase{present.WildcardId, present.WildcardQuantity}
                               : RewardBase{present.ChampionID, present.ChampionQuantity};
  RewardList rewards{std::make_shared<RewardBase>(first)};
  rewards.insert(rewards.end(), present.Rewards.begin(), present.Rewards.end());
  return rewards;
}

// A client may be gone when its answer comes, so each request holds the caches that receive the gift.

core::Task<> MetagameReengagementClient::ClaimWelcomeBackRewards() {
  const auto player = _playerCache;
  const auto rewards = _rewards;
  const auto& data = player->ReengagementData();
  const RewardList present =
      data && data->WelcomeBackCharacterData ? RewardsOf(*data->WelcomeBackCharacterData) : RewardList();
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.reengagementHandler.claimReengagementWelcomeBackReward",
                                    json::Object(), net::kRetryOrRestart);
  player->SetWelcomeBackReengagementRewardsClaimed();
  rewards->ClaimRewards(present);
  rewards->CorrectWildcards(answer);
}

core::Task<int32_t> MetagameTrackingClient::SendGetGemsForTracking() {
  const auto player = _playerCache;
  const json::Value answer = co_await _queue->RequestAsync("metagame.playerHandler.allowedTracking",
                                                           json::Object(), net::kRetryOrRestart);
  const json::Value& gems = answer["hardCurrency"];
  const auto count = gems.IsNull() ? 0 : json::Read<int32_t>(gems);
  player->AddHardCurrency(count);
  co_return count;
}

namespace {

template <class T>
T ReadOr(const json::Value& value, T otherwise) {
  return value.IsNull() ? otherwise : json::Read<T>(value);
}

std::span<const json::Value> ItemsOf(const json::Value& answer, std::string_view key) {
  const json::Value& items = answer[key];
  return items.IsNull() ? std::span<const json::Value>() : items.Items();
}

PackReward::Amounts ReadAmounts(const json::Value& answer, std::string_view list, std::string_view id,
                                std::string_view amount) {
  PackReward::Amounts amounts;
  for (const json::Value& entry : ItemsOf(answer, list))
    amounts[entry.At(id).Text()] += json::Read<int32_t>(entry.At(amount));
  return amounts;
}

std::vector<std::string> ReadIds(const json::Value& answer, std::string_view list, std::string_view id) {
  std::vector<std::string> ids;
  for (const json::Value& entry : ItemsOf(answer, list)) ids.push_back(entry.At(id).Text());
  return ids;
}

PackReward ReadCompensation(const json::Value& answer) {
  PackReward reward;
  reward.HardCurrency = ReadOr(answer["hardCurrencyDelta"], 0);
  reward.SoftCurrency = ReadOr(answer["softCurrencyDelta"], 0);
  reward.NoReward = ReadOr(answer["noReward"], false);
  reward.Items = ReadAmounts(answer, "itemsReward", "itemId", "itemAmount");
  reward.Boosters = ReadAmounts(answer, "boostersReward", "boosterId", "boosterAmount");
  reward.Tickets = ReadAmounts(answer, "ticketsReward", "ticketKind", "ticketAmount");
  reward.Skins = ReadIds(answer, "skinsReward", "skinId");
  reward.Titles = ReadIds(answer, "titlesReward", "titleId");
  for (const json::Value& bag : ItemsOf(answer, "chestsReward")) {
    ++reward.Chests[bag.At("chestType").Text()];
    reward.ChestsTour = bag.At("chestTour").Text();
  }
  return reward;
}

// Older back ends don't list the rewards as they were given.
RewardList ReadGiven(const json::Value& answer) {
  return answer.Contains("rewardContent") ? RewardBase::GetRewardContentFromJson(answer, "rewardContent")
                                          : ReadCompensation(answer).Entries();
}

}  // namespace

core::Task<std::optional<RewardList>> MetagameSupportClient::ClaimRewards(std::string claimId) {
  const auto rewards = _rewards;
  const json::Value wish = json::Object({{"claimId", claimId}});
  const auto request = _queue->RequestAsync("metagame.claimsHandler.claimReward", wish, net::kClaim);
  RewardList given;
  try {
    given = co_await net::ReadAnswer(request, ReadGiven);
  } catch (const net::MetagameClientResponseException& error) {
    if (error.Code() != foundation::TarrowCodes::AlreadyClaimed) throw;
    co_return std::nullopt;
  }
  rewards->ClaimRewards(given);
  co_return given;
}

}  // namespace metagame
