/*
 * Holds the rules of the tower and the state that they work on. TowerOfFortuneCache::UpdateCache
 * reads the back end's answer into a player status, an instance and metadata. Between two answers,
 * the status is advanced locally: Open applies a card, SetStatusAfterContinue resumes after a
 * bomb, and SetStatusToFinished or ResetStatusOnNewInstance ends the run. The instance itself
 * doesn't change; it answers questions about floors, prices and multipliers from the counts that
 * the caller passes in.
 */
#include "metagame/tower/tower_of_fortune.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

FIELDS(metagame::TowerOfFortuneCurrency, {"type", &R::Type}, {"amount", &R::Amount},
       {"value", &R::Value, json::Optional})
FIELDS(metagame::TowerOfFortuneReward, {"id", &R::Id}, {"amount", &R::Amount},
       {"valueFallback", &R::FallbackValue}, {"useFallback", &R::UseFallback})
FIELDS(metagame::TowerOfFortunePlayerStatus, {"playthroughId", &R::PlaythroughId, json::Optional},
       {"instanceId", &R::InstanceId, json::Optional}, {"towerLevel", &R::TowerLevel},
       {"entriesCount", &R::EntriesCount}, {"continuesUsed", &R::ContinuesUsed}, {"rewards", &R::Rewards},
       {"gameState", &R::GameState}, {"finishedAt", &R::FinishedAt},
       {"entryIntervalStartTime", &R::EntryIntervalStartTime},
       {"nextEntryIntervalResetTime", &R::NextEntryIntervalResetTime},
       {"floorFirstTryUsed", &R::FloorFirstTryUsed})
FIELDS(metagame::TowerOfFortuneInstance, {"id", &R::Id, json::Optional}, {"startDate", &R::StartDate},
       {"endDate", &R::EndDate}, {"numberOfFloors", &R::NumberOfFloors}, {"specialFloors", &R::SpecialFloors},
       {"entryCosts", &R::EntryCosts}, {"continueCosts", &R::ContinueCosts},
       {"entryMultipliers", &R::EntryMultipliers, json::Optional},
       {"maximumAdsContinuesPerSession", &R::MaximumAdsContinuesPerSession},
       {"maximumContinuesToEnableAdsContinue", &R::MaximumContinuesToEnableAdsContinue})
FIELDS(metagame::TowerOfFortuneAnnouncedPrize, {"id", &R::Id}, {"exclusive", &R::Exclusive},
       {"highlight", &R::Highlight})
FIELDS(metagame::TowerOfFortuneHeaderData, {"rewardIds", &R::RewardIds},
       {"highlightedTextKey", &R::HighlightedTextKey}, {"normalTextKey", &R::NormalTextKey})

namespace metagame {

using enum TowerOfFortuneGameState;

// Picks the list entry for a count, where the last entry also serves all higher counts. With 3
// entries, count 1 gives index 1, count 5 gives 2 and count -1 gives 0. An empty list must throw,
// as `size - 1` would wrap around.
static size_t ClampedIndex(size_t size, int32_t count) {
  if (size == 0) throw core::OutOfRange("the tower of fortune has no costs");
  return std::min(static_cast<size_t>(std::max(count, 0)), size - 1);
}

// A price with a text in Value isn't free even if its amount is 0. Type plays no part.
bool TowerOfFortuneCurrency::IsFree() const { return Amount < 1 && core::IsBlank(Value); }

std::vector<TowerOfFortuneReward> TowerOfFortuneReward::ReadAll(const json::Value& answer) {
  auto cards = json::Read<std::vector<TowerOfFortuneReward>>(answer["rewards"], json::Complete, "cards");
  // At least one card is guaranteed here, so callers can take the first one without a check.
  if (cards.empty()) throw core::Format("tower of fortune: no card was opened");
  return cards;
}

int32_t TowerOfFortunePlayerStatus::RefreshEntriesCount(int64_t now) {
  // The count is reset only between runs, so a run that crosses the reset time keeps its entry
  // number until it ends. The reset time itself already belongs to the new interval.
  if (GameState == Finished && NextEntryIntervalResetTime.UnixSeconds() <= now) EntriesCount = 0;
  return EntriesCount;
}

// Keeps only the IDs and the interval's times. The rest returns to its defaults: level 1, no
// rewards, no entries or continues, and Finished. The entry of the old run is not counted.
void TowerOfFortunePlayerStatus::ResetStatusOnNewInstance() {
  TowerOfFortunePlayerStatus fresh;
  fresh.PlaythroughId = PlaythroughId;
  fresh.InstanceId = InstanceId;
  fresh.EntryIntervalStartTime = EntryIntervalStartTime;
  fresh.NextEntryIntervalResetTime = NextEntryIntervalResetTime;
  *this = fresh;
}

void TowerOfFortunePlayerStatus::SetStatusToFinished() {
  GameState = Finished;
  // The entry is counted at the end of the run, so that until then EntriesCount still selects this
  // run's multiplier.
  ++EntriesCount;
}

void TowerOfFortunePlayerStatus::SetStatusAfterContinue() {
  GameState = Playing;
  // The level stays, since the bomb's floor is played again. CardNumber() still grows through
  // ContinuesUsed.
  FloorFirstTryUsed = true;
  ++ContinuesUsed;
}

// A bomb leaves the level and the rewards alone and waits for a continue; a prize leads to the
// next floor. On level 3 without continues, the card number is 3. After a bomb and a continue it
// is 3 + 1 = 4, and after a prize then 4 + 1 = 5, so no number occurs twice in a run.
void TowerOfFortunePlayerStatus::Open(const TowerOfFortuneReward& card) {
  const bool isBomb = card.Id == TowerOfFortuneReward::kBomb;
  FloorFirstTryUsed = isBomb;
  if (isBomb) {
    GameState = Continue;
    return;
  }
  // After the last floor this goes one beyond NumberOfFloors, which is how a completed tower is
  // recognized.
  ++TowerLevel;
  // Amounts add up by ID: 50 and later 30 of the same prize give 80. All replaced prizes share the
  // fallback currency's entry.
  if (card.UseFallback)
    Rewards[std::string(TowerOfFortuneReward::kFallbackCurrency)] += card.FallbackValue;
  else
    Rewards[card.Id] += card.Amount;
}

TowerOfFortuneInstance TowerOfFortuneInstance::Read(const json::Value& data) {
  auto instance = json::Read<TowerOfFortuneInstance>(data, json::Complete, "tower of fortune");
  if (instance.NumberOfFloors < 1) throw core::OutOfRange("tower of fortune: it has no floors");
  // Floor numbers start at 1, so both 0 and numbers above the last floor are refused.
  for (const auto& [kind, floors] : instance.SpecialFloors)
    for (const int32_t floor : floors)
      if (floor < 1 || floor > instance.NumberOfFloors)
        throw core::OutOfRange("tower of fortune: there is no floor " + std::to_string(floor));
  return instance;
}

TowerOfFortuneFloor TowerOfFortuneInstance::FloorAt(int32_t level) const {
  // In a tower with 10 floors, level 11 shows floor 10.
  TowerOfFortuneFloor floor{.DisplayFloorNumber = std::min(level, NumberOfFloors)};
  for (const auto& [kind, floors] : SpecialFloors)
    if (std::ranges::find(floors, floor.DisplayFloorNumber) != floors.end()) floor.Kind = kind;
  return floor;
}

const TowerOfFortuneCurrency& TowerOfFortuneInstance::GetEntryCost(int32_t entriesCount) const {
  return EntryCosts[ClampedIndex(EntryCosts.size(), entriesCount)];
}

TowerOfFortuneCurrency TowerOfFortuneInstance::GetEntryPrice(int32_t entriesCount, int64_t tickets) const {
  const TowerOfFortuneCurrency& cost = GetEntryCost(entriesCount);
  // A free entry comes first, so that it doesn't use up a ticket.
  if (cost.IsFree() || tickets < 1) return cost;
  return {.Type = std::string(TowerOfFortuneCurrency::kTicket), .Amount = 1};
}

float TowerOfFortuneInstance::GetEntryMultiplier(int32_t entriesCount) const {
  // The list is optional, so emptiness is handled before ClampedIndex, which would throw.
  return EntryMultipliers.empty() ? 1 : EntryMultipliers[ClampedIndex(EntryMultipliers.size(), entriesCount)];
}

const TowerOfFortuneCurrency& TowerOfFortuneInstance::GetContinueCost(int32_t continuesCount) const {
  return ContinueCosts[ClampedIndex(ContinueCosts.size(), continuesCount)];
}

// Counts the free costs in a row from the next entry on. With the costs free, free, 100, it
// returns 2 after no entries, 1 after one and 0 after two or more.
int32_t TowerOfFortuneInstance::GetRemainingFreeEntries(int32_t entriesCount) const {
  const auto next = EntryCosts.begin() + ClampedIndex(EntryCosts.size(), entriesCount);
  return static_cast<int32_t>(
      std::find_if_not(next, EntryCosts.end(), std::mem_fn(&TowerOfFortuneCurrency::IsFree)) - next);
}

int64_t TowerOfFortuneCache::GetPlayerRemainingTickets() const {
  const json::Value& tickets = Metadata[kPlayerRemainingTickets];
  return tickets.IsNull() ? 0 : tickets.Int();
}

// The state is a name or a number. An unknown one comes from a later version and counts as playing.
static TowerOfFortuneGameState ReadState(const json::Value& state) {
  // Numbers and texts take the same path: both 2 and "2" become the name of that state, while a
  // text such as "Finished" is used directly. Whatever isn't a known name in the end falls back to
  // Playing.
  const std::string text = state.IsText() ? state.Text() : json::Write(state);
  const auto number = core::ParseNumber<int32_t>(text);
  const std::string_view name = number ? core::Name(static_cast<TowerOfFortuneGameState>(*number)) : text;
  return core::Parse<TowerOfFortuneGameState>(name).value_or(Playing);
}

void TowerOfFortuneCache::UpdateCache(const json::Value& data) {
  // This is a copy, because its state is replaced by a known name before the strict reading below.
  json::Value status = data["playerStatus"];
  if (status.IsNull()) {
    // Without a status the player has no run: the defaults are level 1 and Finished.
    PlayerStatus = {};
  } else {
    status.Set("gameState", core::Name(ReadState(status["gameState"])));
    PlayerStatus =
        json::Read<TowerOfFortunePlayerStatus>(status, json::Complete, "tower of fortune's player");
  }
  if (data.Contains("instance")) Instance = TowerOfFortuneInstance::Read(data["instance"]);
  if (data.Contains("metadata")) Metadata = data["metadata"];
}

}  // namespace metagame
