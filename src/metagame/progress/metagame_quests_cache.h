#pragma once

#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/model/seasons/metagame_quests_config.h"
#include "metagame/model/seasons/quest.h"
#include "metagame/progress/metagame_season_cache.h"

namespace metagame {

struct QuestProgressInfo {
  std::shared_ptr<const metagame::Quest> Quest;
  int32_t OldScore = 0;

  int32_t NewScore() const { return Quest->Score; }
  int32_t DiffScore() const { return NewScore() - OldScore; }
};

// The player's quests: active ones, which include those of the day, the season's, and completed ones whose
// reward wasn't claimed in time. Lists have the order in which screens show them.
class MetagameQuestsCache final : public MetagameCache<MetagameQuestsCache> {
 public:
  using QuestPtr = std::shared_ptr<Quest>;
  using Quests = std::vector<QuestPtr>;

  struct Services {
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<const IMetagamePremiumCacheReadonly> premium;
    std::shared_ptr<const MetagameBagCache> bags;
    std::shared_ptr<const MetagameSeasonCache> seasons;
    std::shared_ptr<const MetagameQuestsConfig> quests;
    std::shared_ptr<const MetagameRewardTrackConfig> rewardTrack;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::function<std::string(const Quest&)> name;  // the localised name
  };
  explicit MetagameQuestsCache(Services services) : _services(std::move(services)) {}

  // Replaces the quests with the back end's. After an error nothing has changed. Unreadable quests are left
  // out.
  void UpdateCache(const json::Value& data);
  // The new quest takes the place of the old one.
  void UpdateCacheAfterReroll(const json::Value& data, const std::string& rerolledQuestId);
  void UpdateProgress(const json::Value& data);
  core::Event<const std::vector<QuestProgressInfo>&> QuestsProgressed;

  // A new set of quests is being loaded.
  bool WaitingForRefresh = false;
  core::Event<> LoadingQuests, LoadedQuests;

  const Quests& ActiveQuests() const { return _active; }
  const Quests& SeasonalQuests() const { return _seasonal; }
  Quests UnclaimedExpiredQuestsFromCurrentSeason() const;
  Quests UnclaimedExpiredQuestsFromPreviousSeason() const;
  Quests AllQuests() const;
  Quests GetActiveQuestsByType(QuestType type) const;  // searches SeasonalQuests() for the seasonal types
  Quests ActiveLifetimeQuests() const { return GetActiveQuestsByType(QuestType::Lifetime); }
  Quests ActiveDailyQuests() const { return GetActiveQuestsByType(QuestType::Daily); }
  Quests ActivePremiumQuests() const { return GetActiveQuestsByType(QuestType::Premium); }
  Quests GetIncompleteQuests() const;         // only active ones
  QuestPtr GetRandomIncompleteQuest() const;  // null if there is none
  Quests GetClaimableQuests() const;          // premium ones only while the player has the subscription
  QuestPtr GetQuestById(std::string_view id) const;  // null if unknown
  void Claim(Quest& quest);
  void AddQuest(const json::Value& data);  // an active one; doesn't notify observers

  int32_t CountQuestsToClaim() const;  // includes a victory bag that can be opened
  bool HasQuestsToClaim() const { return CountQuestsToClaim() > 0; }
  bool HasNoQuestsLeft() const;

  // The day's set of quests.
  int64_t TimeToExpire() const;  // seconds
  bool Expired() const { return TimeToExpire() < 1; }
  bool HasUnseenQuest() const;
  void SetQuestSeen();

  // Players can exchange a limited number of quests a day.
  int32_t RerollCount = 0;
  int32_t MaxNumberOfRerolls() const;
  bool RerollEnabled() const { return MaxNumberOfRerolls() > 0; }

  // The device reminds players of a quest that is nearly done, once for each set.
  bool IsNotificationEnabled() const;
  bool HasAnyAlmostCompletedQuest() const;
  static bool HasScheduledAlmostCompletedQuestNotification();
  static void SetScheduledAlmostCompletedQuestNotification(bool scheduled);

  // For the banner that shows the progress of quests.
  static QuestProgressInfo WrapVictoryBagInQuestProgressInfo(const MetagameVictoryBag& bag,
                                                             int32_t pointsAdded);

 private:
  void Load(const json::Value& data);
  Quests Read(const std::vector<json::Value>& list) const;
  void Sort();
  void Announce();
  int64_t Expiration() const { return _active.empty() ? 0 : _active.front()->ExpiresAtUnixTimestamp; }
  Quests UnclaimedExpiredQuests(bool ofCurrentSeason) const;
  const std::string& Group() const {
    return _services.configuration->RemoteConfiguration().QuestConfiguration.Group;
  }

  const Services _services;
  Quests _active, _seasonal, _unclaimedExpired;
  // By id of a new quest: the one that it replaced.
  std::map<std::string, QuestPtr, std::less<>> _rerollSortAnchors;
  bool _lockedBySeasonChange = false;
};

}  // namespace metagame
