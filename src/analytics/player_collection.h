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

// Long lists that only a few events need. Each of these structs is requested only when such an event is sent.
namespace analytics {

using CardList = std::vector<metagame::PlayerItemInfo>;
using Counts = core::OrderedMap<std::string, int32_t>;  // by id

// All that the player owns.
struct PlayerCollection {
  std::shared_ptr<const metagame::MetagameConfigCollection> Documents;  // describe the items behind ids
  CardList Cards, Deck;                     // all cards, and those of the active deck
  std::string DeckSkin;                     // the active deck's outfit; empty: none
  int32_t ActiveDeck = 0;                   // index in DeckCharacters
  std::vector<std::string> DeckCharacters;  // the character of each deck
  std::vector<std::string> Skins;
  std::string EquippedTitle;
  Counts Boosters, Tokens;
  // Returns the name that players see. Null: events use the name in the documents.
  std::function<std::string(std::string_view id)> BoosterName;
  Counts SignatureMoves;  // levels by the move's id
  Counts CharacterTrophies, CharacterMaxTrophies;
  int32_t EmptyBagSlots = 0, FreeBags = 0, PointsToVictoryBag = 0;
  bool IsBagOpening = false;

  const metagame::ItemConfigCollection& Items() const;  // throws while Documents is null
  bool Has(std::string_view cardId) const;
  metagame::PlayerItemInfo Card(std::string_view id) const;  // has only its id if the player doesn't own it
  int32_t TokensOf(std::string_view kind) const;
};

// What the shop offers the player.
struct ShopFacts {
  struct PiggyBankFacts {
    int32_t PercentageFull = 0, PercentageBefore = 0;  // before the last addition
    int32_t Level = 0, CostToOpen = 0;
    int64_t RemainingTime = 0;  // seconds
  };

  metagame::PackReward FreeGift;
  std::vector<metagame::PlayerStoreDeal> Deals;            // those that the player has unlocked
  core::OrderedMap<std::string, std::string> OfferGroups;  // A/B test groups by offer id
  std::function<std::string(const std::string& sku)>
      PriceText;  // as the device's store writes it; may be empty
  PiggyBankFacts PiggyBank;

  std::string PriceOf(const std::string& sku) const { return PriceText ? PriceText(sku) : std::string(); }
};

struct SeasonFacts {
  std::string Id;  // empty: there is no season
  metagame::RewardsTrack Track;
  std::vector<metagame::Quest> Quests, ActiveQuests, SeasonalQuests;  // Quests has all of them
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
  int32_t Rank = 0, PreviousRank = 0;  // of the player's club, in this cycle and in the last one
  std::string Result, PreviousResult;  // "Promoted", "Remain", "Demoted"; empty: unknown
  std::string CompetitionType;         // of the clubs' current event
};

}  // namespace analytics
