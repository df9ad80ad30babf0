#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace metagame {

ENUM(TowerOfFortuneGameState, int32_t, Playing, Continue, Finished)
ENUM(TowerOfFortuneFloorKind, int32_t, Normal, Lucky, SuperLucky)

// The price for entering, or for continuing after a bomb.
struct TowerOfFortuneCurrency {
  static constexpr std::string_view kFree = "free", kSoftCurrency = "softCurrency",
                                    kHardCurrency = "hardCurrency", kTicket = "towerOfFortuneTicket";

  std::string Type;
  int32_t Amount = 0;
  std::string Value;  // for prices that aren't an amount

  bool IsFree() const;
};

// The costs for the first time, the second and so on. The last one applies to all further times.
using TowerOfFortuneCosts = std::vector<TowerOfFortuneCurrency>;

// Floor 1 is the lowest.
struct TowerOfFortuneFloor {
  TowerOfFortuneFloorKind Kind = TowerOfFortuneFloorKind::Normal;
  int32_t DisplayFloorNumber = 0;
};

// What a card contains.
struct TowerOfFortuneReward {
  static constexpr std::string_view kBomb = "bomb", kFallbackCurrency = "TowerOfFortuneFallbackCurrency";

  std::string Id;
  int32_t Amount = 0;
  int32_t FallbackValue = 0;  // coins that replace the prize if UseFallback is set
  bool UseFallback = false;

  // Reads all cards of an answer, the chosen one first.
  static std::vector<TowerOfFortuneReward> ReadAll(const json::Value& answer);
};

// The player's run, and the number of entries. Clients go on playing with it before the back end has
// answered.
struct TowerOfFortunePlayerStatus {
  using Amounts = core::OrderedMap<std::string, int64_t>;

  std::string PlaythroughId, InstanceId;
  int32_t TowerLevel = 1;    // the current floor; beyond the last one if all are completed
  int32_t EntriesCount = 0;  // in this interval
  int32_t ContinuesUsed = 0;
  Amounts Rewards;  // credited at the end of the run
  TowerOfFortuneGameState GameState = TowerOfFortuneGameState::Finished;
  core::DateTime FinishedAt = core::DateTime::UnixEpoch, EntryIntervalStartTime = core::DateTime::UnixEpoch,
                 NextEntryIntervalResetTime = core::DateTime::UnixEpoch;
  bool FloorFirstTryUsed = false;  // this floor's bomb has already been drawn

  int32_t CardNumber() const { return TowerLevel + ContinuesUsed; }  // the number of the next card
  int32_t RefreshEntriesCount(int64_t now);  // starts again after the interval, but not during a run
  void ResetStatusOnNewInstance();
  void SetStatusToFinished();
  void SetStatusAfterContinue();
  void Open(const TowerOfFortuneReward& card);
};

// A tower, which exists for a limited time.
struct TowerOfFortuneInstance {
  std::string Id;
  core::DateTime StartDate, EndDate;
  int32_t NumberOfFloors = 0;
  // If several kinds have the same floor, the last one counts.
  core::OrderedMap<TowerOfFortuneFloorKind, std::vector<int32_t>> SpecialFloors;
  TowerOfFortuneCosts EntryCosts, ContinueCosts;
  std::vector<float> EntryMultipliers;  // for prizes, by entry; the last one applies to all further ones
  int32_t MaximumAdsContinuesPerSession = 0, MaximumContinuesToEnableAdsContinue = 0;

  static TowerOfFortuneInstance Read(const json::Value& data);

  bool IsActive(int64_t now) const { return StartDate.UnixSeconds() <= now && now <= EndDate.UnixSeconds(); }
  TowerOfFortuneFloor FloorAt(int32_t level) const;  // the last one for higher levels
  const TowerOfFortuneCurrency& GetEntryCost(int32_t entriesCount) const;
  // What the player pays: a ticket, if there is one, before any currency.
  TowerOfFortuneCurrency GetEntryPrice(int32_t entriesCount, int64_t tickets) const;
  float GetEntryMultiplier(int32_t entriesCount) const;  // 1 if there are no multipliers
  const TowerOfFortuneCurrency& GetContinueCost(int32_t continuesCount) const;
  int32_t GetRemainingFreeEntries(int32_t entriesCount) const;
};

// A prize with which the popup for entering the tower advertises it.
struct TowerOfFortuneAnnouncedPrize {
  std::string Id;
  bool Exclusive = false, Highlight = false;
};

// The prizes on the last floor. Empty text keys stand for the game's own texts.
struct TowerOfFortuneHeaderData {
  std::vector<std::string> RewardIds;
  std::string HighlightedTextKey, NormalTextKey;
};

// The tower's state, as the back end last sent it, with all changes since.
struct TowerOfFortuneCache {
  static constexpr std::string_view kPlayerRemainingTickets = "playerRemainingTickets";  // in the metadata

  int64_t GetPlayerRemainingTickets() const;
  TowerOfFortunePlayerStatus PlayerStatus;
  std::optional<TowerOfFortuneInstance> Instance;
  json::Value Metadata;  // null until it has arrived

  void UpdateCache(const json::Value& data);  // keeps the instance and the metadata if `data` has none
};

}  // namespace metagame
