#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "net/metagame/request_lanes.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// Loads, exchanges and claims quests, and tells their cache what the back end says of their progress.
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
  core::Task<> TryRefreshQuests();

  // Another quest in place of one that the player doesn't like: a free one of the day, or one for a video. They
  // end with the new quest, null when there is none. `location`: the screen, for reports.
  core::Task<QuestPtr> RerollQuest(std::string id, std::string location);
  core::Task<QuestPtr> RerollQuestWithAd(std::string id, std::string adsImpressionId);

  // The reward is the player's at once.
  struct Claim {
    int32_t SeasonPoints = 0;  // that it brought
    core::Task<> Confirmed;
  };
  Claim ClaimQuest(const std::string& id, std::string_view location);
  core::Task<> ClaimQuestFromAnotherSeason(const std::string& id, const std::string& seasonId,
                                           std::string_view location);

 private:
  void Grant(Quest& quest, std::string_view location);

  const Services _services;
  core::Connection _reporting;
};

}  // namespace metagame
