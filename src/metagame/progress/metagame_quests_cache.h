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

// The player's quests: those of the day and others that are open to him, the season's, and finished ones whose
// reward he hasn't taken in time. Lists come in the order in which screens show them.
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
    std::function<std::string(const Quest&)> name;  // as players read it
  };
  explicit MetagameQuestsCache(Services services) : _services(std::move(services)) {}

  // What the back end says. After an error nothing has changed; quests that can't be read are left out.
  void UpdateCache(const json::Value& data);
  void UpdateCacheAfterReroll(const json::Value& data, const std::string& rerolledQuestId);  // in its place
  void UpdateProgress(const json::Value& data);
  core::Event<const std::vector<QuestProgressInfo>&> QuestsProgressed;

  // A new set is on its way.
  bool WaitingForRefresh = false;
  core::Event<> LoadingQuests, LoadedQuests;

  const Quests& ActiveQuests() const { return _active; }
  const Quests& SeasonalQuests() const { return _seasonal; }
  Quests UnclaimedExpiredQuestsFromCurrentSeason() const;
  Quests UnclaimedExpiredQuestsFromPreviousSeason() const;
  Quests AllQuests() const;
  Quests GetActiveQuestsByType(QuestType type) const;  // of the season's types: the season's
  Quests ActiveLifetimeQuests() const { return GetActiveQuestsByType(QuestType::Lifetime); }
  Quests ActiveDailyQuests() const { return GetActiveQuestsByType(QuestType::Daily); }
  Quests ActivePremiumQuests() const { return GetActiveQuestsByType(QuestType::Premium); }
  Quests GetIncompleteQuests() const;                // active ones
  QuestPtr GetRandomIncompleteQuest() const;         // null: there is none
  Quests GetClaimableQuests() const;                 // with the subscription's only while he has it
  QuestPtr GetQuestById(std::string_view id) const;  // null: there is none
  void Claim(Quest& quest);
  void AddQuest(const json::Value& data);  // an active one. Observers don't hear of it

  int32_t CountQuestsToClaim() const;  // and a victory bag that is ready
  bool HasQuestsToClaim() const { return CountQuestsToClaim() > 0; }
  bool HasNoQuestsLeft() const;

  // The set of the day.
  int64_t TimeToExpire() const;  // seconds
  bool Expired() const { return TimeToExpire() < 1; }
  bool HasUnseenQuest() const;
  void SetQuestSeen();

  // Players may exchange so many quests a day.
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
  std::map<std::string, QuestPtr, std::less<>> _rerollSortAnchors;  // quests that stand in for these
  bool _lockedBySeasonChange = false;
};

}  // namespace metagame
