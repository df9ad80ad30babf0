#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace metagame {

ENUM(TowerOfFortuneGameState, int32_t, Playing, Continue, Finished)
ENUM(TowerOfFortuneFloorKind, int32_t, Normal, Lucky, SuperLucky)

// What entering costs, and going on after a bomb.
struct TowerOfFortuneCurrency {
  static constexpr std::string_view kFree = "free", kSoftCurrency = "softCurrency",
                                    kHardCurrency = "hardCurrency", kTicket = "towerOfFortuneTicket";

  std::string Type;
  int32_t Amount = 0;
  std::string Value;  // of what isn't counted

  bool IsFree() const;
};

// Lists have a cost for the first time, the second and so on; the last one stays.
using TowerOfFortuneCosts = std::vector<TowerOfFortuneCurrency>;

// Floor 1 is the lowest.
struct TowerOfFortuneFloor {
  TowerOfFortuneFloorKind Kind = TowerOfFortuneFloorKind::Normal;
  int32_t DisplayFloorNumber = 0;
};

// What a card held.
struct TowerOfFortuneReward {
  static constexpr std::string_view kBomb = "bomb", kFallbackCurrency = "TowerOfFortuneFallbackCurrency";

  std::string Id;
  int32_t Amount = 0;
  int32_t FallbackValue = 0;  // coins in its place
  bool UseFallback = false;

  // Those of an answer, the chosen one first.
  static std::vector<TowerOfFortuneReward> ReadAll(const json::Value& answer);
};

// The player's run, and how often he has entered. Clients play on with it while the back end is being told.
struct TowerOfFortunePlayerStatus {
  using Amounts = core::OrderedMap<std::string, int64_t>;

  std::string PlaythroughId, InstanceId;
  int32_t TowerLevel = 1;    // the floor on which he stands; beyond the last one he is through
  int32_t EntriesCount = 0;  // in this interval
  int32_t ContinuesUsed = 0;
  Amounts Rewards;  // his when he ends the run
  TowerOfFortuneGameState GameState = TowerOfFortuneGameState::Finished;
  core::DateTime FinishedAt = core::DateTime::UnixEpoch, EntryIntervalStartTime = core::DateTime::UnixEpoch,
                 NextEntryIntervalResetTime = core::DateTime::UnixEpoch;
  bool FloorFirstTryUsed = false;  // this floor's bomb is out

  int32_t CardNumber() const { return TowerLevel + ContinuesUsed; }  // of the one that he opens next
  int32_t CountEntries(int64_t now);  // starts anew when the interval is over, but not within a run
  void ResetStatusOnNewInstance();
  void SetStatusToFinished();
  void SetStatusAfterContinue();
  void Open(const TowerOfFortuneReward& card);
};

// The tower as long as it stands.
struct TowerOfFortuneInstance {
  std::string Id;
  core::DateTime StartDate, EndDate;
  int32_t NumberOfFloors = 0;
  core::OrderedMap<TowerOfFortuneFloorKind, std::vector<int32_t>> SpecialFloors;  // the later kind holds
  TowerOfFortuneCosts EntryCosts, ContinueCosts;
  std::vector<float> EntryMultipliers;
  int32_t MaximumAdsContinuesPerSession = 0, MaximumContinuesToEnableAdsContinue = 0;

  static TowerOfFortuneInstance Read(const json::Value& data);

  bool IsActive(int64_t now) const { return StartDate.UnixSeconds() <= now && now <= EndDate.UnixSeconds(); }
  TowerOfFortuneFloor FloorAt(int32_t level) const;  // the last one for those who are through
  const TowerOfFortuneCurrency& GetEntryCost(int32_t entriesCount) const;
  // What he pays: a ticket, if he has one, before any money.
  TowerOfFortuneCurrency GetEntryPrice(int32_t entriesCount, int64_t tickets) const;
  const TowerOfFortuneCurrency& GetContinueCost(int32_t continuesCount) const;
  int32_t GetRemainingFreeEntries(int32_t entriesCount) const;
};

// A prize with which the entry advertises the tower.
struct TowerOfFortuneAnnouncedPrize {
  std::string Id;
  bool Exclusive = false, Highlight = false;
};

// What waits on the last floor. Texts that operators leave out are the game's own.
struct TowerOfFortuneHeaderData {
  std::vector<std::string> RewardIds;
  std::string HighlightedTextKey, NormalTextKey;
};

// What the back end last said of the tower, and what has happened since.
struct TowerOfFortuneCache {
  static constexpr std::string_view kPlayerRemainingTickets = "playerRemainingTickets";  // in the metadata

  int64_t GetPlayerRemainingTickets() const;
  TowerOfFortunePlayerStatus PlayerStatus;
  std::optional<TowerOfFortuneInstance> Instance;
  json::Value Metadata;  // null: none has come

  void UpdateCache(const json::Value& data);  // keeps the instance and the metadata when data has none
};

}  // namespace metagame
