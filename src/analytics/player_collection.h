#pragma once

#include "analytics/catalog/club_slam_info.h"
#include "metagame/model/clubs/club_slam_court.h"
#include "metagame/model/items/player_item_info.h"
#include "metagame/model/seasons/quest.h"
#include "metagame/model/seasons/reward_track.h"
#include "metagame/model/shop/player_store_deal.h"

namespace metagame {
class ItemConfigCollection;
struct MetagameConfigCollection;
}  // namespace metagame

// What a few events list at length. Each of these is asked for by itself, when such an event is wanted.
namespace analytics {

using CardList = std::vector<metagame::PlayerItemInfo>;
using Counts = core::OrderedMap<std::string, int32_t>;  // by id

// All that the player owns.
struct PlayerCollection {
  std::shared_ptr<const metagame::MetagameConfigCollection> Documents;  // what the ids stand for
  CardList Cards, Deck;                                                 // all, and those that he plays with
  std::string DeckSkin;                                                 // of that deck; empty: none
  int32_t ActiveDeck = 0;                                               // its place here:
  std::vector<std::string> DeckCharacters;                              // who plays each deck
  std::vector<std::string> Skins;
  std::string EquippedTitle;
  Counts Boosters, Tokens;
  std::function<std::string(std::string_view id)> BoosterName;  // as he reads it; null: as documents call it
  Counts SignatureMoves;                                        // their levels
  Counts CharacterTrophies, CharacterMaxTrophies;
  int32_t EmptyBagSlots = 0, FreeBags = 0, PointsToVictoryBag = 0;
  bool IsBagOpening = false;

  const metagame::ItemConfigCollection& Items() const;  // an error before they are known
  bool Has(std::string_view cardId) const;
  metagame::PlayerItemInfo Card(std::string_view id) const;  // of one that he doesn't own: no copies
  int32_t TokensOf(std::string_view kind) const;
};

// What the shop has for him.
struct ShopFacts {
  struct PiggyBankFacts {
    int32_t PercentageFull = 0, PercentageBefore = 0;  // before the last addition
    int32_t Level = 0, CostToOpen = 0;
    int64_t RemainingTime = 0;  // seconds
  };

  metagame::PackReward FreeGift;
  std::vector<metagame::PlayerStoreDeal> Deals;            // those he can have
  core::OrderedMap<std::string, std::string> OfferGroups;  // of tests, by the offer's id
  std::function<std::string(const std::string& sku)>
      PriceText;  // as the device's store writes it; may be empty
  PiggyBankFacts PiggyBank;

  std::string PriceOf(const std::string& sku) const { return PriceText ? PriceText(sku) : std::string(); }
};

struct SeasonFacts {
  std::string Id;  // empty: there is no season
  metagame::RewardsTrack Track;
  std::vector<metagame::Quest> Quests, ActiveQuests, SeasonalQuests;  // the first are all
  bool HasUnseenQuest = false;
};

struct ClubSlamFacts {
  struct Court {
    bool IsTryAgain = false;
    int32_t TryAgainNumber = 0, TryAgainCost = 0;
  };

  catalog::ClubSlamInfo Info;
  catalog::PlayerDeck ActiveDeck;
  std::map<metagame::ClubSlamCourt, Court> Courts;
  int32_t Rank = 0, PreviousRank = 0;  // of his club, in this cycle and in the last one
  std::string Result, PreviousResult;  // "Promoted", "Remain", "Demoted"; empty: unknown
  std::string CompetitionType;         // of the clubs' present event
};

}  // namespace analytics
