#pragma once

#include "backend/services.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/player_bags.h"

namespace backend {

// A list of bags in a player's document, with records as clients read them: "pendingChests", "freeChests" and so on.
class BagList : public std::vector<json::Value> {
 public:
  BagList(Player& player, const char* name);
  void Save();

 private:
  Player& _player;
  const char* const _name;
};

// Those whose kind operators have taken out of bags.json become silver ones, so that they can be opened.
void ExchangeUnknownBags(Player& player, const Services& services);

// The places for bags that matches bring.
class BagPlaces : public BagList {
 public:
  BagPlaces(Player& player, const Clock& clock) : BagList(player, "matchChests"), _clock(clock) {}

  metagame::MetagameMatchBag At(int32_t index) const {
    return metagame::MetagameMatchBag::Read(index, (*this)[index]);
  }
  std::optional<metagame::MetagameMatchBag> Find(metagame::MetagameBagState state) const;  // the first one
  void SetTimes(const metagame::MetagameMatchBag& bag);                                    // of its opening
  // Also what waits for that bag. It opens now at the earliest: returns by how much sooner.
  int64_t Hasten(int32_t index, int64_t seconds);
  void RenewSpeedUps();  // each day videos hasten bags anew
  // Waits there to be unlocked.
  void PutWon(int32_t index, const std::string& type, std::string_view tour);
  void Put(int32_t index, json::Value bag);  // null: the place is free again

 private:
  const Clock& _clock;
};

// Opens a bag: what is inside isn't the player's before he has seen it. Until then it waits in his document, and every
// start of the game shows it again. Returns what clients show. `place` names what it holds, if that isn't the tour.
json::Value OpenBag(Player& player, Services& services, const metagame::BagConfig& bag,
                    std::string_view contentType, std::string_view tour, int32_t rerolls,
                    std::string_view place = {});
json::Value OpenBag(Player& player, Services& services, const metagame::MetagameMatchBag& bag);
// The one in a place. Whoever doesn't want to wait pays.
json::Value OpenMatchBag(Player& player, Services& services, int32_t index, bool isForced);

// After a match.
std::optional<metagame::MetagameMatchBag> AddWonBag(Player& player, Services& services,
                                                    std::string_view tour);  // none: no place is free
void AddVictoryPoints(Player& player, Services& services, std::string_view tour, int32_t points);

}  // namespace backend
