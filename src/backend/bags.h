#pragma once

#include "backend/services.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/player_bags.h"

namespace backend {

// A list of bags in a player's document, such as "pendingChests" or "freeChests". Its records have the form
// that clients read.
class BagList : public std::vector<json::Value> {
 public:
  BagList(Player& player, const char* name);
  void Save();

 private:
  Player& _player;
  const char* const _name;
};

// Operators may remove tours and kinds of bags. Gives the player's bags another tour, or turns them into silver
// ones, where they couldn't open otherwise.
void ExchangeUnknownBags(Player& player, const Services& services);

// The places for bags won in matches.
class BagPlaces : public BagList {
 public:
  BagPlaces(Player& player, const Clock& clock) : BagList(player, "matchChests"), _clock(clock) {}

  metagame::MetagameMatchBag At(int32_t index) const;  // throws if there is no such place
  std::optional<metagame::MetagameMatchBag> Find(metagame::MetagameBagState state) const;  // the first one
  void SetTimes(const metagame::MetagameMatchBag& bag);  // stores when it opens
  // Lets a bag, and the one queued behind it, open `seconds` sooner, or now if less time is left. Returns the
  // number of seconds saved.
  int64_t Hasten(int32_t index, int64_t seconds);
  void RenewSpeedUps();  // restarts the daily count of speed-ups by video when it is due
  int32_t CountSpeedUpsToday();
  // Puts a won bag into a place, locked.
  void PutWonBag(int32_t index, const std::string& type, std::string_view tour);
  void Put(int32_t index, json::Value bag);  // null: the place is free again

 private:
  const Clock& _clock;
};

// Opens a bag and returns its contents for clients to show. The player owns them only after seeing them:
// until then they wait in the player's document, and every start of the game shows them again. A bag of
// `tutorial` has contents of its own; if `tutorial` is empty, they are those of `tour`.
json::Value OpenBag(Player& player, Services& services, const metagame::BagConfig& bag,
                    std::string_view contentType, std::string_view tour, int32_t rerolls,
                    std::string_view tutorial = {});
json::Value OpenBag(Player& player, Services& services, const metagame::MetagameMatchBag& bag);
// Opens the match bag at `index`. If it is still locked, `isForced` must be true, and opening costs gems.
json::Value OpenMatchBag(Player& player, Services& services, int32_t index, bool isForced);

// Call these after a match. AddWonBag returns nullopt if no place is free.
std::optional<metagame::MetagameMatchBag> AddWonBag(Player& player, Services& services,
                                                    std::string_view tour);
void AddVictoryPoints(Player& player, Services& services, std::string_view tour, int32_t points);

}  // namespace backend
