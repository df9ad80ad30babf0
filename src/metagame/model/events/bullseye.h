#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/items/metagame_item_info.h"

namespace foundation {
class IClock;
}

namespace metagame {

// The player's bullseye event. Times are Unix seconds. Runs can begin between OpenTime and CloseTime. Tickets
// that are left at CloseTime stay valid until EndTime.
struct Bullseye {
  bool Active = false;  // a run has begun
  int32_t Tickets = 0, TicketsFree = 0, MatchCount = 0, Highscore = 0;
  std::string Id, Name;
  int64_t StartTime = 0, OpenTime = 0, CloseTime = 0, EndTime = 0;
  bool HasPendingRewards = false;
};

struct BullseyeExtensions {
  using Clock = foundation::IClock;
  static bool IsActive(const Bullseye& bullseye, const Clock& clock);
  static bool IsAvailable(const Bullseye& bullseye, const Clock& clock);
  static bool IsLastHours(const Bullseye& bullseye, const Clock& clock, int32_t lastHours);
  static bool EventCanStart(const Bullseye& bullseye, const Clock& clock);
  // Return the seconds until runs can begin, until they can't begin any more, and until the last tickets
  // expire. Negative after that time.
  static int64_t EventTeaserTimeLeft(const Bullseye& bullseye, const Clock& clock);
  static int64_t EventTimeLeft(const Bullseye& bullseye, const Clock& clock);
  static int64_t TicketExpireTimeLeft(const Bullseye& bullseye, const Clock& clock);
};

// What players get for a score.
struct BullseyeRewards {
  static constexpr std::string_view StateLocked = "locked", StateUnlocked = "unlocked", StateClaim = "claim";

  std::string State;
  int32_t Score = 0;
  std::string BagType;
  int32_t SoftCurrency = 0, HardCurrency = 0;
  core::OrderedMap<ItemRarity, int32_t> Items;
  core::OrderedMap<std::string, int32_t> FixedItems;
};

struct BullseyeGameMode {
  std::string Name;
  std::vector<BullseyeRewards> Rewards;
};

// A blitz event, its league and the player's sign-up. All three are read with json::Read.
struct BlitzLeague {
  std::string Name, Type;
  int32_t EntryCost = 0, Reward = 0;
};
struct BlitzData {
  std::string Id, TourID;
  std::optional<metagame::BlitzLeague> BlitzLeague;  // nullopt if the player doesn't take part
};
struct BlitzSignUpData {
  std::string League;  // chosen by the player
};

}  // namespace metagame
