#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "net/metagame/request_lanes.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// Loads, exchanges and claims quests, and updates their cache when the back end reports progress.
class MetagameQuestsClient final {
 public:
  using QuestPtr = MetagameQuestsCache::QuestPtr;

  struct Services {
    std::shared_ptr<net::IMetagameClient> client;
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<MetagameQuestsCache> quests;
    std::shared_ptr<MetagamePlayerCache> player;
    std::shared_ptr<MetagameBagCache> bags;
    std::shared_ptr<MetagameSeasonCache> seasons;
    std::shared_ptr<IPlayerTokensCache> tokens;
    std::shared_ptr<const IRewardClaimer> rewards;
    std::shared_ptr<analytics::RudaraAnalytics> analytics;
  };
  explicit MetagameQuestsClient(Services services);
  ~MetagameQuestsClient();
  MetagameQuestsClient(const MetagameQuestsClient&) = delete;

  core::Task<> GetQuests();
  // Like GetQuests, but never fails. Call it when the quests have expired. The cache's events LoadingQuests
  // and LoadedQuests tell screens when loading begins and when it has succeeded.
  core::Task<> TryRefreshQuests();

  // These exchange a quest for another one: for free, as often as the day allows, or for a video. They return
  // the new quest, or null if there is none. `location` is the screen, for analytics.
  core::Task<QuestPtr> RerollQuest(std::string id, std::string location);
  core::Task<QuestPtr> RerollQuestWithAd(std::string id, std::string adsImpressionId);

  // Credits the reward at once, before the back end confirms it.
  struct Claim {
    int32_t SeasonPoints = 0;  // from this claim
    core::Task<> Confirmed;
  };
  Claim ClaimQuest(const std::string& id, std::string_view location);
  core::Task<> ClaimQuestFromAnotherSeason(const std::string& id, const std::string& seasonId,
                                           std::string_view location);

 private:
  void Grant(const Quest& quest, std::string_view location);

  const Services _services;
  core::Connection _reporting;
};

}  // namespace metagame
