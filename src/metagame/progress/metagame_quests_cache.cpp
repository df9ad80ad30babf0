/*
 * Keeps the player's quests in three lists and answers what can be claimed, rerolled or shown.
 * Data from the back end passes through Load, which parses it, replaces the lists and sorts them;
 * Announce then tells observers. The lists share their quest objects with callers, so a new score
 * or a claim shows wherever the pointer is held. Reroll anchors, kept beside the lists, let a new
 * quest sort like the one it replaced. Whether a set was seen and whether its reminder is
 * scheduled are stored outside this object.
 */
#include "metagame/progress/metagame_quests_cache.h"

#include "engine/core/fields.h"
#include "engine/core/preferences.h"
#include "engine/core/shared_random.h"

namespace metagame {
namespace {

constexpr std::string_view kDailyQuestsExpiration = "dailyQuestsExpiration",
                           kScheduledNotification = "scheduledAlmostCompletedNotificationsKey",
                           kVictoryBagFakeQuestId = "VictoryBagFakeQuest",
                           kVictoryBagFakeTemplateId = "points_bag";

// The quests stay raw JSON at this stage, so that one that can't be read doesn't spoil the whole
// set.
struct QuestSet {
  bool lockedBySeasonChange = false;
  int32_t rerollCount = 0;
  std::vector<json::Value> activeQuests, seasonalQuests, unclaimedExpiredQuests;
};

using Quests = MetagameQuestsCache::Quests;

template <class... Lists>
Quests Filter(auto test, const Lists&... lists) {
  Quests result;
  // Copies pointers, not quests, and keeps the order of the lists and within them.
  const auto add = [&](const Quests& list) { std::ranges::copy_if(list, std::back_inserter(result), test); };
  (add(lists), ...);
  return result;
}

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::QuestSet, {"lockedBySeasonChange", &R::lockedBySeasonChange},
       {"rerollCount", &R::rerollCount}, {"activeQuests", &R::activeQuests, Optional},
       {"seasonalQuests", &R::seasonalQuests, Optional},
       {"unclaimedExpiredQuests", &R::unclaimedExpiredQuests, Optional})

namespace metagame {

void MetagameQuestsCache::UpdateCache(const json::Value& data) {
  // Null means no news: the present quests stay and observers aren't told.
  if (data.IsNull()) return;
  Load(data);
  Announce();
}

Quests MetagameQuestsCache::Read(const std::vector<json::Value>& list) const {
  Quests quests;
  for (const json::Value& data : list) try {
      auto quest =
          std::make_shared<Quest>(Quest::Read(data, *_services.quests, *_services.rewardTrack, Group()));
      // Premium quests are dropped here only if the feature is off. A player without an active
      // subscription still has them in the lists, but GetClaimableQuests leaves them out.
      if (!quest->IsPremium() || _services.premium->IsEnabled()) quests.push_back(std::move(quest));
    } catch (const core::Error&) {
      // The quest is from a newer version of the game.
    }
  return quests;
}

void MetagameQuestsCache::Load(const json::Value& data) {
  // This is the step that can fail on a malformed set, so it comes before any member is changed.
  const auto set = json::Read<QuestSet>(data, json::Complete, "quests");
  _lockedBySeasonChange = set.lockedBySeasonChange;
  RerollCount = set.rerollCount;
  _active = Read(set.activeQuests);
  _seasonal = Read(set.seasonalQuests);
  _unclaimedExpired = Read(set.unclaimedExpiredQuests);
  // Runs after the lists are replaced, because GetQuestById must search the new ones. An anchor
  // goes when the quest that uses it is gone; the replaced quest itself needn't be in a list, as
  // the map keeps it alive.
  std::erase_if(_rerollSortAnchors, [&](const auto& anchor) { return !GetQuestById(anchor.first); });
  Sort();
}

// Sorts claimable quests first, then by difficulty, the hardest first. A quest drawn in a reroll takes the
// place of the quest it replaced.
void MetagameQuestsCache::Sort() {
  const auto place = [&](const QuestPtr& quest) {
    const auto anchor = _rerollSortAnchors.find(quest->Id);
    const Quest& sorted = anchor == _rerollSortAnchors.end() ? *quest : *anchor->second;
    // Smaller values come first, and false comes before true, so claimed quests go last.
    // Difficulty is negated: 3 becomes -3 and sorts before 1, which becomes -1. Only difficulty,
    // name and id come from the anchor; a rerolled quest still moves up when it becomes claimable
    // itself. The id settles ties between equal names.
    return std::tuple(quest->Claimed, !quest->Claimable(), quest->IsPremium(),
                      -static_cast<int32_t>(sorted.Difficulty), _services.name(sorted), sorted.Id);
  };
  std::ranges::stable_sort(_active, {}, place);
  std::ranges::stable_sort(_seasonal, {}, place);
}

void MetagameQuestsCache::Announce() {
  // An unseen set may have its own reminder, so the mark left by the former set is cleared. This
  // needs the new quests in place, as their expiry tells whether the set was seen.
  if (HasUnseenQuest()) SetScheduledAlmostCompletedQuestNotification(false);
  NotifyObservers();
}

void MetagameQuestsCache::UpdateCacheAfterReroll(const json::Value& data,
                                                 const std::string& rerolledQuestId) {
  // Looked up before Load, which replaces the lists and drops the anchor of the rerolled quest.
  QuestPtr anchor = GetQuestById(rerolledQuestId);
  // Rerolls can follow each other: if B replaced A and C now replaces B, C is anchored to A and so
  // keeps the first quest's place.
  if (const auto own = _rerollSortAnchors.find(rerolledQuestId); own != _rerollSortAnchors.end())
    anchor = own->second;
  const Quests before = AllQuests();
  Load(data);
  const Quests added = Filter(
      [&](const QuestPtr& quest) { return std::ranges::find(before, quest->Id, &Quest::Id) == before.end(); },
      AllQuests());
  // With no new quest or several, it can't be told which one took the place, so the normal order
  // stays. Otherwise Load has sorted without the new anchor, and the list must be sorted again.
  if (anchor && added.size() == 1) {
    _rerollSortAnchors[added.front()->Id] = anchor;
    Sort();
  }
  Announce();
}

void MetagameQuestsCache::UpdateProgress(const json::Value& data) {
  std::vector<QuestProgressInfo> progress;
  const auto updated =
      json::Read<std::vector<json::Value>>(data["updatedPlayerQuests"], json::Lenient, "quests");
  for (const QuestPtr& state : Read(updated)) {
    const QuestPtr quest = GetQuestById(state->Id);
    // Only a higher score counts as progress; equal or lower ones and unknown quests are skipped.
    // From 3 to 5, the exchange stores 5 in the quest and keeps 3 as OldScore, so DiffScore is 2.
    if (quest && state->Score > quest->Score)
      progress.push_back({quest, std::exchange(quest->Score, state->Score)});
  }
  if (progress.empty()) return;
  // A quest may have become claimable and must move up before observers and QuestsProgressed
  // handlers look at the lists.
  Sort();
  NotifyObservers();
  QuestsProgressed.Raise(progress);
}

Quests MetagameQuestsCache::AllQuests() const {
  return Filter([](const QuestPtr&) { return true; }, _active, _seasonal, _unclaimedExpired);
}
Quests MetagameQuestsCache::GetActiveQuestsByType(QuestType type) const {
  const bool isOfSeason = type == QuestType::Seasonal || type == QuestType::SeasonalPremium;
  return Filter([&](const QuestPtr& quest) { return quest->Type == type; }, isOfSeason ? _seasonal : _active);
}
Quests MetagameQuestsCache::GetIncompleteQuests() const {
  return Filter([](const QuestPtr& quest) { return !quest->Completed(); }, _active);
}
MetagameQuestsCache::QuestPtr MetagameQuestsCache::GetRandomIncompleteQuest() const {
  const Quests quests = GetIncompleteQuests();
  const int32_t index = core::SharedRandom::Range(0, static_cast<int32_t>(quests.size()));
  return quests.empty() ? nullptr : quests[index];
}
Quests MetagameQuestsCache::GetClaimableQuests() const {
  const bool hasPremium = _services.premium->IsActive();
  // Expired quests aren't searched, so CountQuestsToClaim can add them without counting any twice.
  return Filter(
      [&](const QuestPtr& quest) { return quest->Claimable() && (hasPremium || !quest->IsPremium()); },
      _active, _seasonal);
}

MetagameQuestsCache::QuestPtr MetagameQuestsCache::GetQuestById(std::string_view id) const {
  const Quests all = AllQuests();
  // Searches active, then seasonal, then expired quests, and returns the cache's own object rather
  // than a copy.
  const auto quest = std::ranges::find(all, id, &Quest::Id);
  return quest == all.end() ? nullptr : *quest;
}

// After a change of season, the former season's quests must be claimed separately.
Quests MetagameQuestsCache::UnclaimedExpiredQuests(bool ofCurrentSeason) const {
  const auto& season = _services.seasons->CurrentSeason();
  // Without a lock or a current season there is no split: all unclaimed quests count as the
  // current season's and the previous season has none. With both, a quest goes to one side or the
  // other by its SeasonId.
  const bool isSplit = _lockedBySeasonChange && season;
  if (!isSplit && !ofCurrentSeason) return {};
  return Filter(
      [&](const QuestPtr& quest) {
        return !quest->Claimed && (!isSplit || (quest->SeasonId == season->Id()) == ofCurrentSeason);
      },
      _unclaimedExpired);
}
Quests MetagameQuestsCache::UnclaimedExpiredQuestsFromCurrentSeason() const {
  return UnclaimedExpiredQuests(true);
}
Quests MetagameQuestsCache::UnclaimedExpiredQuestsFromPreviousSeason() const {
  return UnclaimedExpiredQuests(false);
}

void MetagameQuestsCache::Claim(Quest& quest) {
  quest.Claimed = true;
  // The id is copied because `quest` may belong to this very list, and erasing its last pointer
  // would destroy it during the search.
  std::erase_if(_unclaimedExpired, [id = quest.Id](const QuestPtr& expired) { return expired->Id == id; });
  Sort();
  NotifyObservers();
}

void MetagameQuestsCache::AddQuest(const json::Value& data) {
  // Adds nothing if the quest can't be read or is a premium one while that feature is off.
  for (QuestPtr& quest : Read({data})) _active.push_back(std::move(quest));
  Sort();
}

int32_t MetagameQuestsCache::CountQuestsToClaim() const {
  const MetagameVictoryBag* bag = _services.bags->ClosestToOpenVictoryBag();
  // The bag adds 1 if it is ready: two claimable quests, one expired quest and a ready bag make 4.
  return static_cast<int32_t>(GetClaimableQuests().size() + _unclaimedExpired.size()) +
         (bag && bag->IsReadyToOpen(*_services.clock));
}

bool MetagameQuestsCache::HasNoQuestsLeft() const {
  const MetagameVictoryBag* bag = _services.bags->ClosestToOpenVictoryBag();
  // Without a bag the answer is false. With a bag on cooldown and no quests at all it is true, as
  // there is nothing left to fail the test.
  return bag && bag->IsOnCooldown(*_services.clock) &&
         std::ranges::all_of(AllQuests(),
                             [](const QuestPtr& quest) { return quest->Completed() && quest->Claimed; });
}

int64_t MetagameQuestsCache::TimeToExpire() const {
  // 0 without active quests, which makes Expired() true.
  return _active.empty() ? 0 : _active.front()->RemainingTimeInSeconds(*_services.clock);
}

bool MetagameQuestsCache::HasUnseenQuest() const {
  // A set is recognised by its expiry time: it is unseen until that time has been stored by
  // SetQuestSeen.
  return _services.lifetimeEvents->GetLongData(kDailyQuestsExpiration) != Expiration();
}
void MetagameQuestsCache::SetQuestSeen() {
  // Observers aren't told again about a set already seen, so one of them may call this from its
  // own update without starting a loop.
  if (!HasUnseenQuest()) return;
  _services.lifetimeEvents->SetLongData(kDailyQuestsExpiration, Expiration());
  NotifyObservers();
}

int32_t MetagameQuestsCache::MaxNumberOfRerolls() const {
  // An active subscription counts only while the premium feature is enabled too; otherwise the
  // free limit applies.
  return _services.premium->IsEnabled() && _services.premium->IsActive()
             ? _services.quests->PremiumMaxNumberOfRerolls(Group())
             : _services.quests->FreeMaxNumberOfRerolls(Group());
}

bool MetagameQuestsCache::IsNotificationEnabled() const {
  return _services.player->TotalMatches() > 0 &&
         _services.configuration->FeatureToggle.IsQuestNotificationEnabled;
}

bool MetagameQuestsCache::HasAnyAlmostCompletedQuest() const {
  using Config = MetagameQuestsConfig;
  return std::ranges::any_of(_active, [](const QuestPtr& quest) {
    // Widened to 64 bits so that the multiplication can't overflow, and guarded against a target
    // of 0. The division rounds down: 7 of 8 points give 87 percent. Few points left are enough as
    // well, which matters for small targets, where a single point is a large share.
    const int64_t percent = quest->TargetScore > 0 ? int64_t{quest->Score} * 100 / quest->TargetScore : 0;
    return !quest->Completed() &&
           (percent >= Config::PercentageToConsiderQuestAlmostCompleted ||
            quest->TargetScore - quest->Score <= Config::PointsLeftToConsiderQuestAlmostCompleted);
  });
}

bool MetagameQuestsCache::HasScheduledAlmostCompletedQuestNotification() {
  // Without a stored value this counts as scheduled, so no reminder is due until Announce has
  // cleared the mark for an unseen set.
  return core::Preferences::GetInt(kScheduledNotification, 1) > 0;
}
void MetagameQuestsCache::SetScheduledAlmostCompletedQuestNotification(bool scheduled) {
  core::Preferences::SetInt(kScheduledNotification, scheduled);
}

QuestProgressInfo MetagameQuestsCache::WrapVictoryBagInQuestProgressInfo(const MetagameVictoryBag& bag,
                                                                         int32_t pointsAdded) {
  // A new object that is in none of the lists, so GetQuestById doesn't find it through this call.
  auto quest = std::make_shared<Quest>();
  quest->Id = kVictoryBagFakeQuestId;
  quest->TemplateId = kVictoryBagFakeTemplateId;
  quest->Score = bag.Points;
  quest->TargetScore = bag.PointsToUnlock;
  // The bag's points already include the added ones: with 30 points after adding 10, OldScore is
  // 20 and DiffScore 10.
  return {quest, bag.Points - pointsAdded};
}

}  // namespace metagame
