#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/rewards/bag_prize.h"

namespace metagame {

class MetagameTokensConfig;

// What packs, offers, quests, milestones and leagues give. Read with json::Read, also as a field of other
// documents.
struct PackReward {
  using Amounts = core::OrderedMap<std::string, int32_t>;  // by id

  int32_t HardCurrency = 0, SoftCurrency = 0, BullseyeTickets = 0;
  Amounts Items, Boosters;
  Amounts Chests;   // match bags, by subtype
  Amounts Tickets;  // for events
  std::vector<std::string> Skins, Titles;
  Amounts ItemsLevel, SignatureMoves;
  bool NoReward = false;  // says that there is no reward, as in some steps of a track
  int32_t ChestsRerolls = 0;
  std::string ChestsTour;                              // the tour of the bags in Chests
  std::function<std::string()> SuitableTourRetriever;  // gives the tour if ChestsTour is blank

  // What became of wildcards above their cap, by booster id.
  std::map<std::string, std::shared_ptr<const RewardMetadata>, std::less<>> BoosterMetadata;

  std::string ChestsTourId() const;
  std::vector<std::string> OrderedChests() const;  // subtypes, sorted by name

  bool HasHardCurrency() const { return HardCurrency > 0; }
  bool HasSoftCurrency() const { return SoftCurrency > 0; }
  bool HasCurrency() const { return HasHardCurrency() || HasSoftCurrency(); }
  // Bags, skins, titles and signature moves don't count, as screens show them separately.
  bool HasRewards() const;
  bool HasVisibleRewards(const std::function<bool(const std::string& itemId)>& isHiddenItem) const;

  // Each returns the first reward of its kind, for screens that show a single one. Empty if there is none.
  BagItemPrize ItemReward() const { return First(Items); }
  BagItemPrize ChestReward() const { return First(Chests); }
  BagItemPrize BoosterReward() const { return First(Boosters); }
  BagItemPrize TicketReward() const { return First(Tickets); }

  // Replaces tokens of events that are no longer available by coins.
  void ExchangeExpiredTokensForSoftCurrency(const std::function<bool(const std::string& kind)>& isAvailable,
                                            const MetagameTokensConfig& tokens);

  // Lists all rewards in the order in which the back end and clients both grant them. So the decks of new
  // champions, and bags, end up in the same places on both sides.
  RewardList Entries() const;

  static std::vector<BagItemPrize> AsBagItemPrize(const Amounts& amounts);
  MetagameBagPrize AsBagPrize() const;
  // For screens. Leaves out levels and signature moves, which they show elsewhere.
  RewardList ConvertToNewRewardsModel() const;

 private:
  static BagItemPrize First(const Amounts& amounts);
};

// What a player received when claiming a reward.
struct ClaimedReward {
  metagame::PackReward PackReward;
  std::vector<std::string> NewSkins;  // those that the player didn't have before

  bool HasRewards() const { return PackReward.HasRewards() || !NewSkins.empty(); }
  RewardList ConvertToNewRewardsModel() const;
};

}  // namespace metagame
