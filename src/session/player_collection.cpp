/*
 * Copies what analytics reports about a player out of the metagame caches into plain structures.
 * `ProvideCollections` installs functions that read the caches whenever a report asks, so the
 * facts are current and are empty or reduced while nobody is logged in. The `Read` functions build
 * one structure each, and `AddStanding` completes facts that another source began. Some caches are
 * optional: where the code checks for null, the matching fields keep their defaults, while the
 * others must exist once the player has logged in. `ReportTokens` works the other way round, as
 * the tokens cache itself calls analytics.
 */
#include "session/player_collection.h"

#include "analytics/player_facts.h"
#include "analytics/rudara_analytics.h"
#include "assets/factories/item_assets_factory.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/social/metagame_player_league_cache.h"

namespace session {

using analytics::PlayerCollection;
using Documents = std::shared_ptr<const metagame::MetagameConfigCollection>;

// With 100 points to unlock and 30 collected, `PointsToVictoryBag` is 70. If there is no such bag,
// the field keeps its default, which differs from writing a zero here.
static void AddBags(PlayerCollection& owned, const metagame::MetagameBagCache& bags) {
  owned.EmptyBagSlots = bags.EmptyMatchBagSlots();
  owned.FreeBags = bags.AvailableFreeChests();
  owned.IsBagOpening = bags.HasAnyBagOpening();
  if (const metagame::MetagameVictoryBag* bag = bags.ClosestToOpenVictoryBag())
    owned.PointsToVictoryBag = bag->PointsToUnlock - bag->Points;
}

// The inventory, boosters, tokens and bags are read without a check and must exist. Titles,
// signature moves and trophies may be missing.
PlayerCollection ReadPlayerCollection(const metagame::MetagameCacheCollection& caches, Documents documents) {
  const metagame::PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
  PlayerCollection owned;
  // The collection shares ownership of the documents, so they live at least as long as it does.
  owned.Documents = std::move(documents);
  for (const auto& [id, card] : inventory.Inventory()) owned.Cards.push_back(*card);
  // The active deck is only read if there are decks at all, so a player without one gets no deck
  // cards and no skin.
  if (!inventory.GetDecks().empty()) {
    const metagame::Deck& deck = inventory.ActiveDeck();
    // `Items` can have an entry for a type that isn't equipped, so each is checked before its card
    // is dereferenced.
    for (const auto& [type, card] : deck.Items)
      if (deck.HasItemEquipped(type)) owned.Deck.push_back(*card);
    owned.DeckSkin = deck.Skin;
  }
  owned.ActiveDeck = inventory.ActiveDeckId();
  for (const auto& deck : inventory.GetDecks()) owned.DeckCharacters.emplace_back(deck->CharacterItemId());
  owned.Skins.assign(inventory.OwnedSkins().begin(), inventory.OwnedSkins().end());
  for (const auto& [id, booster] : caches.PlayerBoosterInventoryCache->PlayerBoosters())
    owned.Boosters[id] = booster.Quantity;
  for (const metagame::PlayerToken& token : caches.PlayerTokensCache->GetTokens())
    owned.Tokens[token.Kind] = token.Amount;
  AddBags(owned, *caches.BagCache);
  if (caches.PlayerTitlesCache) owned.EquippedTitle = caches.PlayerTitlesCache->EquippedTitleId();
  if (caches.SignatureMoveCache)
    for (const auto& [id, move] : caches.SignatureMoveCache->GetPlayerSignatureMoves())
      owned.SignatureMoves[id] = move.Level;
  // Both maps get an entry for each character that the inventory lists, under the same id, so a
  // reader can look up either value with it.
  if (const auto& trophies = caches.CharacterTrophyCache)
    for (const metagame::ItemConfig* character : inventory.GetAllCharacters()) {
      owned.CharacterTrophies[character->Id] = trophies->GetTrophies(character->Id);
      owned.CharacterMaxTrophies[character->Id] = trophies->GetMaxTrophies(character->Id);
    }
  return owned;
}

// Needs the shop and piggy bank caches. The documents are only used by `PriceText`, which takes
// them over.
analytics::ShopFacts ReadShopFacts(const metagame::MetagameCacheCollection& caches, Documents documents) {
  const metagame::MetagamePlayerShopCache& shop = *caches.PlayerShopCache;
  const metagame::MetagamePiggyBankCache& bank = *caches.PiggyBankCache;
  analytics::ShopFacts facts;
  if (const auto gift = shop.FreeGift().Reward) facts.FreeGift = *gift;
  facts.Deals = shop.UnlockedShopItems();
  // Offers without a group are left out, so an id that is missing from the map means that the
  // offer has none.
  for (const auto& offer : shop.RemoteOffers())
    if (!offer->Metadata.Group.empty()) facts.OfferGroups[offer->Id] = offer->Metadata.Group;
  // The function owns the documents and can be called after this method has returned. It looks the
  // price up at each call and gives an empty text for an unknown product.
  facts.PriceText = [documents = std::move(documents)](const std::string& sku) {
    const auto& products = documents->ShopConfig->Skus();
    const auto product = products.find(sku);
    return product == products.end() ? std::string() : product->second.LocalizedPrice;
  };
  // The bank is described only from the minimum tour on and until all banks have been opened.
  // Outside that range the fact stays empty, and `Current` isn't called.
  if (bank.HasReachedMinTour() && !bank.HasOpenedAllPiggyBanks())
    facts.PiggyBank = {.PercentageFull = bank.GetPercentageFull(),
                       .PercentageBefore = bank.GetPercentageFullBeforeAdd(),
                       .Level = bank.Current().Level,
                       .CostToOpen = bank.GetCostToOpen(),
                       .RemainingTime = bank.GetRemainingTimeToExpire()};
  return facts;
}

// Seasons and quests are independent: either cache may be missing, and the season cache may have
// no current season.
analytics::SeasonFacts ReadSeasonFacts(const metagame::MetagameCacheCollection& caches) {
  analytics::SeasonFacts facts;
  if (caches.SeasonCache)
    if (const auto& season = caches.SeasonCache->CurrentSeason()) {
      facts.Id = season->Id();
      facts.Track = season->RewardsTrack;
    }
  if (const auto& quests = caches.QuestsCache) {
    // The cache holds pointers to quests. Copying the quests themselves keeps the facts unchanged
    // when the cache changes later.
    const auto copy = [](const metagame::MetagameQuestsCache::Quests& from,
                         std::vector<metagame::Quest>& to) {
      for (const auto& quest : from) to.push_back(*quest);
    };
    copy(quests->AllQuests(), facts.Quests);
    copy(quests->ActiveQuests(), facts.ActiveQuests);
    copy(quests->SeasonalQuests(), facts.SeasonalQuests);
    facts.HasUnseenQuest = quests->HasUnseenQuest();
  }
  return facts;
}

// Writes each equipped item as its id and level, so the item "abc" at level 5 becomes "abc:5". A
// null deck gives empty texts, and so does a place with nothing equipped.
static catalog::PlayerDeck ConvertDeck(const metagame::Deck* deck) {
  catalog::PlayerDeck texts;
  if (!deck) return texts;
  using enum match::ItemType;
  // Pairs each item type with the text it fills. A type without a row here would be missing from
  // the reports without any error.
  const std::pair<match::ItemType, std::string*> fields[] = {
      {CHARACTER, &texts.character}, {RACKET, &texts.racket},       {SHOES, &texts.shoes},
      {GRIP, &texts.grip},           {WRISTBAND, &texts.wristband}, {TRAINER, &texts.trainer},
      {WORKOUT, &texts.workout},     {STRING, &texts.racket_string}};
  for (const auto& [type, text] : fields)
    if (deck->HasItemEquipped(type))
      *text = (*deck)[type]->ItemId + ":" + std::to_string((*deck)[type]->Level);
  return texts;
}

// The caller passes `now` once, so the status, remaining time, cooldown and court states all
// describe the same moment.
analytics::ClubSlamFacts ReadClubSlamFacts(const metagame::MetagameCacheCollection& caches, int64_t now) {
  const metagame::MetagameClubSlamCache& slam = *caches.ClubSlamCache;
  const metagame::MetagameClubSlamLineupCache& lineups = *caches.ClubSlamLineupCache;
  const metagame::ClubSlamCycle& cycle = slam.Cycle();
  // Without a cycle, the progress and the podium are left out. The other fields are still copied
  // from the cycle object.
  const bool hasCycle = cycle.Status(now) != metagame::ClubSlamStatus::NoCycle;
  analytics::ClubSlamFacts facts;
  facts.CompetitionType = core::Name(caches.ClubCache->CompetitionStatus().CurrentCompetitionType);
  facts.Info = {.club_slam_cycle_id = cycle.Id,
                .start_time = cycle.StartTime,
                .end_time = cycle.EndTime,
                .remaining_time = cycle.RemainingTime(now),
                .status = std::string(core::Name(cycle.Status(now)))};
  // The cycle gives a fraction despite the method's name: 0.456 becomes 45.6 and is rounded to 46.
  if (hasCycle)
    facts.Info.cycle_time_progress_percent = std::lround(cycle.CycleTimeProgressPercent(now) * 100);
  for (const auto& lineup : lineups.All()) {  // empty places count, as positions identify lineups
    facts.Info.all_player_decks.push_back(lineup ? ConvertDeck(lineups.ActiveDeckOf(lineup->Position).get())
                                                 : catalog::PlayerDeck());
    // Keeps the first cooldown found, as 0 means that none has been found yet. The value is the
    // time at which the cooldown ends, not what remains of it.
    if (lineup && facts.Info.cooldown == 0 && lineup->IsOnCooldown(now))
      facts.Info.cooldown = lineup->CooldownUntil;
  }
  // The active lineup's id is only used if there is a lineup. Otherwise `ActiveDeck` stays empty.
  if (lineups.HasLineup())
    facts.ActiveDeck = ConvertDeck(lineups.ActiveDeckOf(lineups.ActiveLineupId()).get());
  if (cycle.Group) facts.Info.club_slam_group_id = cycle.Group->GroupId;
  // Null if the player's club isn't on the podium. Points, rank and result then keep their
  // defaults.
  if (const auto* club = cycle.GetPodiumClub(caches.ClubCache->ClubId())) {
    facts.Info.slam_points = club->SlamPoints;
    facts.Rank = club->Rank;
    facts.Result = core::Name(club->CurrentResult);
  }
  // The podium lists all clubs of the group, including deleted ones, which are marked. A player
  // without a club gets an empty list even if the cycle has a group.
  if (hasCycle && cycle.Group && caches.ClubCache->IsInAClub())
    for (const metagame::ClubSlamPodiumClub& club : cycle.Group->Clubs)
      facts.Info.podium.push_back({.slam_points = club.SlamPoints,
                                   .reward_bag_type = club.RewardBagType,
                                   .rank = club.Rank,
                                   .deleted = club.Deleted,
                                   .club_id = club.Id});
  // The first value tells whether the court can be tried again at `now`. The number and the cost
  // are copied in either case.
  for (const auto& [court, data] : slam.CourtData())
    facts.Courts[court] = {data.CourtState(now) == metagame::ClubSlamCourtState::TryAgain,
                           data.TryAgainNumber, data.TryAgainCost};
  if (const auto& previous = slam.PreviousCycle()) {
    facts.PreviousRank = previous->RankPosition;
    facts.PreviousResult = core::Name(previous->Result);
  }
  return facts;
}

// Changes only the fields named here and leaves the rest as the caller filled them. Where a club,
// a trophy cache, a deck or a season is missing, the old values stay too.
void AddStanding(analytics::PlayerFacts& player, const metagame::MetagameCacheCollection& caches) {
  const metagame::PlayerLeagueInfo& league = caches.LeagueCache->GetCurrentLeague();
  player.League = league.Type;
  player.LeagueId = league.LeagueId;
  player.LeagueNameKey = league.NameKey;
  player.LeaguePosition = caches.LeagueCache->PlayerCurrentPosition();
  player.LeagueSecondsLeft = caches.LeagueCache->LeagueSecondsLeft();
  if (const metagame::ClubSummary* club = caches.ClubCache->ClubSummary()) {
    player.ClubId = club->Id;
    player.ClubDivision = club->Division;
  }
  player.VipTier = caches.PlayerCache->Profile().VIPTier;
  player.DaysSinceInstall = caches.PlayerCache->DaysSinceInstall();
  player.Milestones = caches.PlayerCache->SingularMilestonesCrossed();
  const metagame::PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
  // These are the trophies of the active deck's character, not a total, so there must be a deck to
  // ask.
  if (caches.CharacterTrophyCache && !inventory.GetDecks().empty())
    player.CharacterTrophies =
        caches.CharacterTrophyCache->GetTrophies(inventory.ActiveDeck().CharacterItemId());
  if (caches.SeasonCache)
    if (const auto& season = caches.SeasonCache->CurrentSeason()) {
      // The track counts milestones from 0 and the reports from 1: index 4 is reported as 5.
      player.LastMilestoneUnlocked = season->RewardsTrack.LastUnlockedMilestoneIndex() + 1;
      player.LastMilestoneClaimed = season->RewardsTrack.LastClaimedMilestone() + 1;
    }
}

// `reports.Clock` must be set before this call, because the club slam function copies it here. A
// clock that is assigned later would not be used.
void ProvideCollections(analytics::AnalyticsServices& reports, const ui::Services& session) {
  // Evaluated at each report and not once, so the functions can be installed before the login and
  // notice both its start and its end.
  const auto isLoggedIn = [session] { return session && session->Caches; };
  reports.Collection = [=] {
    if (!isLoggedIn()) return PlayerCollection();
    PlayerCollection owned = ReadPlayerCollection(*session->Caches, session->Configs);
    // The function shares ownership of the item assets, so names can still be looked up if the
    // collection outlives the session.
    if (session->ItemAssets)
      owned.BoosterName = [items = session->ItemAssets](std::string_view id) {
        return items->GetItemName(id).Text;
      };
    return owned;
  };
  reports.Shop = [=] {
    return isLoggedIn() ? ReadShopFacts(*session->Caches, session->Configs) : analytics::ShopFacts();
  };
  // Wraps the function that was there before instead of replacing it. The earlier facts come first
  // and the standing is added on top, so where both set a field, the caches win.
  reports.Player = [=, player = std::move(reports.Player)] {
    analytics::PlayerFacts facts = player ? player() : analytics::PlayerFacts();
    if (isLoggedIn()) AddStanding(facts, *session->Caches);
    return facts;
  };
  reports.ClubSlam = [=, clock = reports.Clock] {
    return isLoggedIn() ? ReadClubSlamFacts(*session->Caches, clock->Now()) : analytics::ClubSlamFacts();
  };
  reports.Season = [=] {
    return isLoggedIn() ? ReadSeasonFacts(*session->Caches) : analytics::SeasonFacts();
  };
}

// The callback shares ownership of `analytics`, which therefore lives as long as the tokens cache
// keeps the callback.
void ReportTokens(const metagame::MetagameCacheCollection& caches,
                  std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  caches.PlayerTokensCache->SetAnalytics(
      [analytics](int32_t delta, std::string_view kind, int32_t balanceBefore) {
        analytics->LogTokenVariation(delta, kind, balanceBefore);
      });
}

}  // namespace session
