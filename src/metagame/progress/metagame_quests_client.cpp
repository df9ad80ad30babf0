#include "metagame/progress/metagame_quests_client.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/delay.h"
#include "metagame/player/remaining_ad_videos.h"
#include "metagame/progress/metagame_season_client.h"
#include "net/metagame/request_options.h"

namespace metagame {
namespace {

using QuestPtr = MetagameQuestsClient::QuestPtr;
using Services = MetagameQuestsClient::Services;

constexpr const char *kGetQuestsRoute = "metagame.questsHandler.getQuests",
                     *kProgressRoute = "metagame.questsHandler.questsProgress";

core::Task<> Take(Services services, core::Task<json::Value> asked) {
  const json::Value answer = co_await asked;
  UpdateRemainingAdVideos(*services.player, answer);
  services.quests->UpdateCache(answer);
}

core::Task<> Refresh(const Services& services) {
  return Take(services, services.queue->RequestAsync(kGetQuestsRoute, json::Object(), net::kMayFail));
}

QuestPtr UpdateAfterReroll(const Services& services, const json::Value& answer, const std::string& id) {
  const auto before = services.quests->AllQuests();
  UpdateRemainingAdVideos(*services.player, answer);
  services.quests->UpdateCacheAfterReroll(answer, id);
  const auto now = services.quests->AllQuests();
  const auto added = std::ranges::find_if(now, [&](const QuestPtr& quest) {
    return std::ranges::find(before, quest->Id, &Quest::Id) == before.end();
  });
  return added == now.end() ? nullptr : *added;
}

core::Task<> Confirm(Services services, const char* route, json::Value parameters, QuestPtr quest) {
  const core::Task<json::Value> claiming = services.queue->RequestAsync(route, parameters, net::kClaim);
  co_await claiming.Ended();
  const PackReward& reward = quest->Rewards.Reward;
  if (!claiming.HasSucceeded()) {
    services.player->AddCurrencyRewards(-reward.HardCurrency, -reward.SoftCurrency);
    for (const auto& [kind, amount] : reward.Tickets) services.tokens->Consume(amount, kind);
    Refresh(services).Forget();
    // The season already includes the quest's points: reload it.
    MetagameSeasonClient::Update(services.queue, services.player, services.seasons).Forget();
  }
  const json::Value answer = claiming.Get();
  // An earlier request, such as a swap of another quest, may have brought the quest back unclaimed.
  if (const QuestPtr known = services.quests->GetQuestById(quest->Id); known && !known->Claimed)
    services.quests->Claim(*known);
  services.bags->UpdatePendingChests(answer["pendingChests"]);
  services.rewards->CorrectWildcards(answer);
  services.analytics->QuestsClaimReward(*quest);
}

}  // namespace

MetagameQuestsClient::MetagameQuestsClient(Services services) : _services(std::move(services)) {
  _services.client->Subscribe(kProgressRoute, [quests = _services.quests](const json::Value& progress) {
    quests->UpdateProgress(progress);
  });
  _reporting = _services.quests->QuestsProgressed.Add(
      [analytics = _services.analytics](const std::vector<QuestProgressInfo>& progressed) {
        for (const QuestProgressInfo& progress : progressed) {
          analytics->QuestsProgress(*progress.Quest, progress.OldScore);
          if (progress.Quest->Completed()) analytics->QuestCompletion(*progress.Quest);
        }
      });
}
MetagameQuestsClient::~MetagameQuestsClient() { _services.client->Unsubscribe(kProgressRoute); }

core::Task<> MetagameQuestsClient::GetQuests() { return Refresh(_services); }

core::Task<> MetagameQuestsClient::TryRefreshQuests() {
  const auto quests = _services.quests;  // this client may be gone when the answer comes
  quests->LoadingQuests.Raise();
  quests->WaitingForRefresh = true;
  const core::Task<> refresh = Take(_services, _services.queue->RequestOffQueueAsync(kGetQuestsRoute));
  co_await refresh.Ended();
  refresh.Forget();
  // Pause if there are no new quests, or screens would ask for them again in each frame.
  if (quests->Expired()) co_await core::RealDelay(net::kPauseAfterFailure);
  quests->WaitingForRefresh = false;
  if (refresh.HasSucceeded()) quests->LoadedQuests.Raise();
}

core::Task<QuestPtr> MetagameQuestsClient::RerollQuest(std::string id, std::string location) {
  const Services services = _services;
  const QuestPtr old = services.quests->GetQuestById(id);
  ++services.quests->RerollCount;
  if (old) old->Rerolled = true;
  const json::Value wish = json::Object({{"questId", id}});
  const core::Task<json::Value> swapping =
      services.queue->RequestAsync("metagame.questsHandler.rerollQuest", wish, net::kClaim);
  co_await swapping.Ended();
  if (!swapping.HasSucceeded()) {  // the old quest stays
    --services.quests->RerollCount;
    if (old) old->Rerolled = false;
  }
  const json::Value answer = swapping.Get();
  const QuestPtr drawn = UpdateAfterReroll(services, answer, id);
  if (old) services.analytics->SubscriptionUseQuestRerollPerk(location, *old, drawn ? *drawn : Quest());
  co_return drawn;
}

core::Task<QuestPtr> MetagameQuestsClient::RerollQuestWithAd(std::string id, std::string adsImpressionId) {
  const Services services = _services;
  const json::Value wish = json::Object(
      {{"questId", id}, {"adsPlacementType", "questRerollVideoAds"}, {"adsImpressionId", adsImpressionId}});
  try {
    const json::Value answer =
        co_await services.queue->RequestAsync("metagame.questsHandler.rerollQuestWithAd", wish, net::kClaim);
    co_return UpdateAfterReroll(services, answer, id);
  } catch (const net::MetagameClientResponseException& error) {
    // The day's videos are used up, or there are new quests: the cache is out of date.
    if (error.Code() == "DOZ-400" || error.Code() == "DOZ-429") Refresh(services).Forget();
    throw;
  }
}

void MetagameQuestsClient::Grant(const Quest& quest, std::string_view location) {
  if (quest.IsPremium()) _services.analytics->SubscriptionUsePremiumQuestPerk(location, quest);
  PackReward reward = quest.Rewards.Reward;
  reward.Chests.clear();  // bags come with the answer
  _services.rewards->ClaimReward(reward);
}

MetagameQuestsClient::Claim MetagameQuestsClient::ClaimQuest(const std::string& id,
                                                             std::string_view location) {
  const QuestPtr quest = _services.quests->GetQuestById(id);
  if (!quest || quest->Claimed) return {0, core::Task<>::Completed()};
  _services.quests->Claim(*quest);
  const core::Connection reporting = _services.seasons->IncrementedScore.Add(
      [this](const PlayerSeason&, const RewardsTrack::Progress& progress) {
        _services.analytics->BattlePassProgress("QuestPoints", progress.PreviousScore, progress.Amount,
                                                progress.Score, progress.UnlockedMilestone);
      });
  // Before the reward, as the report about the points says what the player had until then.
  const int32_t points = _services.seasons->GiveQuestPoints(quest->Type, quest->Difficulty);
  Grant(*quest, location);
  return {points,
          Confirm(_services, "metagame.questsHandler.claimQuest", json::Object({{"questId", id}}), quest)};
}

core::Task<> MetagameQuestsClient::ClaimQuestFromAnotherSeason(const std::string& id,
                                                               const std::string& seasonId,
                                                               std::string_view location) {
  const QuestPtr quest = _services.quests->GetQuestById(id);
  if (!quest || quest->Claimed) return core::Task<>::Completed();
  _services.quests->Claim(*quest);
  Grant(*quest, location);
  return Confirm(_services, "metagame.questsHandler.claimQuestFromAnotherSeason",
                 json::Object({{"questId", id}, {"seasonId", seasonId}}), quest);
}

}  // namespace metagame
