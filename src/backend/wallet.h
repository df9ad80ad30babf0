#pragma once

#include "backend/players.h"

namespace metagame {
struct BuyInfo;
struct PackReward;
struct PlayerTrophies;
struct TourConfig;
}  // namespace metagame

namespace backend {

class Clock;
class Inventory;
struct Services;

// Every change of what players own goes through here: a balance can't go below zero, nothing is paid in part
// and nothing is claimed twice. The caller saves the player.
class Wallet {
 public:
  explicit Wallet(Player& player) : _player(player) {}

  // "softCurrency", "hardCurrency", "trophies" and so on.
  static int64_t BalanceOf(const Player& player, std::string_view currency);
  int64_t Balance(std::string_view currency) const { return BalanceOf(_player, currency); }
  int64_t Add(std::string_view currency, int64_t amount);  // returns the change; a loss ends at zero
  // Adds to the player's trophies and to the champion's. Some champions have a second form; its trophies
  // count for the first. An empty `champion` means the one in the active deck.
  int64_t AddTrophies(int64_t trophies, const Services& services, const std::string& champion = {});
  void AddDebt(std::string_view currency, int64_t amount);   // taken from what the player gets next
  int64_t Charge(std::string_view currency, int64_t price);  // the player owes the rest; returns the change
  void Pay(std::string_view currency, int64_t price);        // throws a Refusal if there isn't enough
  // Pays a price of the shop. With `useGems`, gems replace the coins that the player lacks. Throws a Refusal if
  // there isn't enough, or if the price is in real money.
  void Pay(const metagame::BuyInfo& price, bool useGems, const Services& services);
  bool HasClaimed(std::string_view what) const;
  void Claim(std::string_view what);                           // throws a Refusal the second time
  void ForgetClaims(std::string_view prefix, size_t without);  // keeps the latest `without` claims
  bool HasPremium(const Clock& clock) const;
  metagame::PlayerTrophies Trophies() const;
  const metagame::TourConfig& BagTour(const Services& services) const;  // of bags that the player is given
  const metagame::TourConfig& HighestTour(const Services& services) const;   // that the player has reached
  bool HasReached(std::string_view tourId, const Services& services) const;  // also after a loss of trophies
  bool HasOpenedGrandTour(const Services& services) const;  // with the trophies of a single character
  void CapTrophies(int64_t mostOfACharacter);               // each character loses what exceeds it

  // Gives whatever a reward names, and returns its entries, which clients read under "rewardContent". Cards
  // named by their rarity are drawn. Wildcards above their cap become copies of a card or coins: the entry
  // still lists them all, and its metadata tells what they became. `origin` says where a bag comes from.
  json::Value Grant(Services& services, const metagame::PackReward& reward,
                    std::string_view origin = "unknown");
  json::Value Grant(Services& services, const json::Value& entries,  // [{"id", "quantity", "metadata"}]
                    std::string_view origin = "unknown");
  // Takes cards, boosters, currencies or tokens. Throws a Refusal if there isn't enough.
  void Take(Services& services, const std::string& id, int32_t quantity);

 private:
  json::Value Section(std::string_view name) const;
  std::string ActiveCharacter() const;                              // id of the form in use; empty: none
  int64_t AddToCharacter(const std::string& id, int64_t trophies);  // returns the change
  int64_t AddToBalance(std::string_view currency, int64_t amount);
  void AddPendingBag(std::string_view id, int32_t quantity, int32_t rerolls, std::string_view origin,
                     const Services& services);
  // Returns the id of the character whose move it is.
  std::string AddSignatureMove(const std::string& id, int32_t levels, const Services& services);
  bool AddTitle(const std::string& id, const Services& services);  // false: the player has it already
  // Gives what one entry names. Its metadata then tells what became of wildcards above their cap. Returns
  // false if the player gets nothing, because they have that title already.
  bool GrantEntry(Services& services, Inventory& inventory, json::Value& entry, std::string_view origin);
  Player& _player;
};

// The boosters among what was granted. Answers to requests that give a pack contain them as "boostersReward",
// which tells clients what became of wildcards above their cap.
json::Value BoostersReward(const Services& services, const json::Value& granted);

}  // namespace backend
