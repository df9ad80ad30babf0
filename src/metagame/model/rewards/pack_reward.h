#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/rewards/bag_prize.h"

namespace metagame {

class MetagameTokensConfig;

// Whatever packs, offers, quests, milestones and leagues give. Read with json::Read, also as a field of other
// documents.
struct PackReward {
  using Amounts = core::OrderedMap<std::string, int32_t>;  // by id

  int32_t HardCurrency = 0, SoftCurrency = 0, BullseyeTickets = 0;
  Amounts Items, Boosters;
  Amounts Chests;   // match bags by their subtype
  Amounts Tickets;  // of events
  std::vector<std::string> Skins, Titles;
  Amounts ItemsLevel, SignatureMoves;
  bool NoReward = false;  // surely nothing, as some steps of a track say
  int32_t ChestsRerolls = 0;
  std::string ChestsTour;                              // whose bags they are
  std::function<std::string()> SuitableTourRetriever;  // asked when that is blank

  // What became of wildcards above their cap, by booster.
  std::map<std::string, std::shared_ptr<const RewardMetadata>, std::less<>> BoosterMetadata;

  std::string ChestsTourId() const;
  std::vector<std::string> OrderedChests() const;  // the subtypes by name

  bool HasHardCurrency() const { return HardCurrency > 0; }
  bool HasSoftCurrency() const { return SoftCurrency > 0; }
  bool HasCurrency() const { return HasHardCurrency() || HasSoftCurrency(); }
  // Bags, skins, titles and signature moves don't count: they are shown by themselves.
  bool HasRewards() const;
  bool HasVisibleRewards(const std::function<bool(const std::string& itemId)>& isHiddenItem) const;

  // The first one, for screens that show a single reward; empty when there is none.
  BagItemPrize ItemReward() const { return First(Items); }
  BagItemPrize ChestReward() const { return First(Chests); }
  BagItemPrize BoosterReward() const { return First(Boosters); }
  BagItemPrize TicketReward() const { return First(Tickets); }

  // Tokens of events that are over become coins.
  void ExchangeExpiredTokensForSoftCurrency(const std::function<bool(const std::string& kind)>& isAvailable,
                                            const MetagameTokensConfig& tokens);

  // All that it gives, one by one, as the back end and clients both give it: who gets two new champions has their
  // decks in the same places on both sides, and his bags in the same order.
  RewardList Entries() const;

  static std::vector<BagItemPrize> AsBagItemPrize(const Amounts& amounts);
  MetagameBagPrize AsBagPrize() const;
  RewardList ConvertToNewRewardsModel() const;  // for screens, which show levels and signature moves elsewhere

 private:
  static BagItemPrize First(const Amounts& amounts);
};

// What a player got of a reward that was claimed.
struct ClaimedReward {
  metagame::PackReward PackReward;
  std::vector<std::string> NewSkins;  // that he hadn't had

  bool HasRewards() const { return PackReward.HasRewards() || !NewSkins.empty(); }
  RewardList ConvertToNewRewardsModel() const;
};

}  // namespace metagame
