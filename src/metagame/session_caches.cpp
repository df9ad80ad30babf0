/*
 * Creates the caches that hold the player's data, and routes documents from the back end to them.
 * CreateCaches runs the steps of CacheMaker, which fill one collection and hand caches made
 * earlier to those made later. Caches that need the clock, the configuration or the record of
 * lifetime events share the same ones. Each Update function then takes one JSON document and gives
 * all or parts of it to the caches concerned. These functions don't check for null pointers, so
 * they need a collection that is already filled.
 */
#include "metagame/session_caches.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "foundation/device/current_screen.h"
#include "match/netcode/replay/replay_cache.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/clubs/cheer_up_bags.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/free_kick_pass.h"
#include "metagame/events/gacha.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_picture_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/progress/metagame_trophy_road_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/regions/region_cache.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "metagame/shop/vip_status.h"
#include "metagame/social/battle_log.h"
#include "metagame/social/metagame_battle_requests_cache.h"
#include "metagame/social/metagame_friends_cache.h"
#include "metagame/social/metagame_player_league_cache.h"

namespace metagame {

namespace {

// Creates the caches. Call the functions in the order declared: each needs the caches of those before it.
struct CacheMaker {
  // Must stay the first member: the initialisers below read it, and members are initialised in the
  // order declared. As it is a reference, the sources have to outlive the maker.
  const CacheSources& sources;
  const MetagameConfigCollection& documents = sources.Documents;
  // This pointer and the clock are owning copies, so a cache that keeps them doesn't depend on how
  // long `sources` lives.
  std::shared_ptr<const configuration::IRuntimeConfiguration> configuration = sources.Configuration;
  std::shared_ptr<const foundation::IClock> clock = sources.Clock;
  // A single record is shared by the caches that take it. It gets the player's id through a
  // callback, so the id is read when needed and not fixed here. The callback also keeps the player
  // object alive.
  std::shared_ptr<MetagameLifetimeEvents> seen =
      std::make_shared<MetagameLifetimeEvents>([player = sources.Player] { return player->PublicId(); });
  // Its pointers start out null. A step run too early would still compile and would hand null to a
  // constructor, so the compiler doesn't catch a wrong order.
  MetagameCacheCollection made = {};
  // The shop asks the academy, which is created later.
  std::shared_ptr<std::weak_ptr<const MetagameGachaCache>> academy =
      std::make_shared<std::weak_ptr<const MetagameGachaCache>>();

  void MakePlayer();
  void MakeProgress();
  void MakeShop();
  void MakeEvents();
  void MakePeople();
};

// Needs only the sources, so it can run first. The later steps build on the player, premium and
// inventory caches made here.
void CacheMaker::MakePlayer() {
  // Taken from the sources and not created, so its state is shared with whoever supplied it.
  made.NavigationCache = sources.Navigation;
  made.CurrentScreen = std::make_shared<foundation::CurrentScreen>();
  made.PlayerCache = std::make_shared<MetagamePlayerCache>(
      sources.Player, seen,
      MetagamePlayerCache::Configs{documents.TourConfig, documents.PacksConfig, documents.VersionConfig},
      configuration);
  // The queue may be null. The player then starts with Tour1 as the highest tour, without waiting
  // for UpdatePlayerCache. The same null goes to the titles cache, the trophy road client and the
  // coins piggy bank, so these have to accept it.
  if (!sources.Queue) made.PlayerCache->SetHighestTourUnlocked("Tour1");
  // Has to come before the inventory, which takes it. Seasons, quests and both card trade caches
  // take it in later steps.
  made.PremiumCache = std::make_shared<MetagamePremiumCache>(clock, documents.PremiumConfig, configuration);
  made.VipStatusCache = std::make_shared<MetagameVIPStatusCache>();
  made.PlayerInventoryCache =
      std::make_shared<PlayerInventoryCache>(documents, made.PremiumCache, configuration);
  made.PlayerBoosterInventoryCache =
      std::make_shared<PlayerBoosterInventoryCache>(documents.BoostersConfig, documents.ItemsConfig);
  // Not complete yet: MakeEvents adds the caches that tell it about availability, as they don't
  // exist at this point.
  made.PlayerTokensCache = core::Make<PlayerTokensCache>();
  made.SignatureMoveCache = std::make_shared<MetagameSignatureMoveCache>(documents.SignatureMovesConfig);
  made.TutorialCache = std::make_shared<PlayerTutorialCache>();
  made.PlayerTitlesCache = core::Make<MetagamePlayerTitlesCache>(sources.Queue);
  made.PictureCache = std::make_shared<PictureCache>();
}

// Needs the player, premium and inventory caches from MakePlayer.
void CacheMaker::MakeProgress() {
  // The start of a chain: the trophies are built on the inventory, and the trophy road below is
  // built on the trophies.
  made.CharacterTrophyCache =
      std::make_shared<CharacterTrophyCache>(made.PlayerInventoryCache, documents.ItemsConfig);
  made.TrophyRoadCache =
      core::Make<TrophyRoadCache>(TrophyRoadCache::Services{.player = made.PlayerCache,
                                                            .characters = made.CharacterTrophyCache,
                                                            .tours = documents.TourConfig,
                                                            .lifetimeEvents = seen,
                                                            .configuration = configuration,
                                                            .clock = clock},
                                  std::make_shared<MetagameTrophyRoadClient>(sources.Queue));
  // The season and the bags are made before the quests, which take both.
  made.SeasonCache = std::make_shared<MetagameSeasonCache>(
      MetagameSeasonCache::Services{.clock = clock,
                                    .lifetimeEvents = seen,
                                    .player = made.PlayerCache,
                                    .premium = made.PremiumCache,
                                    .rewardTrack = documents.RewardTrackConfig,
                                    .configuration = configuration});
  made.BagCache = std::make_shared<MetagameBagCache>(documents.BagsConfig, configuration, clock);
  made.QuestsCache = std::make_shared<MetagameQuestsCache>(
      MetagameQuestsCache::Services{.clock = clock,
                                    .lifetimeEvents = seen,
                                    .player = made.PlayerCache,
                                    .premium = made.PremiumCache,
                                    .bags = made.BagCache,
                                    .seasons = made.SeasonCache,
                                    .quests = documents.QuestsConfig,
                                    .rewardTrack = documents.RewardTrackConfig,
                                    .configuration = configuration,
                                    .name = sources.QuestName});
}

void CacheMaker::MakeShop() {
  // The shop and the rolling offers are given the same checks, so both judge an offer by the same
  // rules. The skin check holds its own pointer to the inventory, so it stays usable after the
  // maker is gone.
  const OfferChecks checks{.clock = clock,
                           .items = documents.ItemsConfig,
                           .hasItemAsset = sources.HasItemAsset,
                           .isOwnedSkin = [inventory = made.PlayerInventoryCache](
                                              const std::string& id) { return inventory->HasSkin(id); },
                           .isTicketOnSale =
                               [academy = academy](const std::string& kind) {
                                 // The callback shares the holder and not its present content, so
                                 // it sees the academy that MakeEvents puts there later. The
                                 // pointer inside is weak because the events cache holds the shop
                                 // through its pay callback, and owning pointers in both
                                 // directions could keep the two alive forever.
                                 const auto its = academy->lock();
                                 // Refuses only the academy's own kind of ticket, and only while
                                 // it isn't on sale. Other kinds pass, and so does every kind as
                                 // long as there is no academy.
                                 return !its || kind != its->TokenKind() || its->IsTicketPurchaseAvailable();
                               }};
  // Must exist before the coins piggy bank below and before MakeEvents, as both take it.
  made.PlayerShopCache = core::Make<MetagamePlayerShopCache>(
      MetagamePlayerShopCache::Services{.tours = documents.TourConfig,
                                        .products = documents.ShopConfig,
                                        .configuration = configuration,
                                        .player = made.PlayerCache,
                                        .inventory = made.PlayerInventoryCache,
                                        .tokens = made.PlayerTokensCache,
                                        .seen = seen,
                                        .checks = checks});
  made.OneTimeOfferCache = std::make_shared<MetagameOneTimeOfferCache>(clock);
  made.RollingOfferCache = std::make_shared<MetagameRollingOfferCache>(checks, seen);
  made.PiggyBankCache =
      core::Make<MetagamePiggyBankCache>(MetagamePiggyBankCache::Services{.clock = clock,
                                                                          .config = documents.PiggyBankConfig,
                                                                          .tours = documents.TourConfig,
                                                                          .player = made.PlayerCache,
                                                                          .configuration = configuration,
                                                                          .seen = seen});
  // Unlike the piggy bank above, this one takes the shop cache, so it can't be moved ahead of it.
  made.CoinsPiggyBankCache =
      core::Make<CoinsPiggyBankCache>(CoinsPiggyBankCache::Services{.configuration = configuration,
                                                                    .player = made.PlayerCache,
                                                                    .config = documents.CoinsPiggyBankConfig,
                                                                    .shop = made.PlayerShopCache,
                                                                    .seen = seen,
                                                                    .queue = sources.Queue});
  made.MaxedCardTradeCache =
      std::make_shared<MetagameMaxedCardTradeCache>(clock, documents.MaxedCardTradeConfig, made.PremiumCache);
  // Besides the premium cache, this trade takes the inventory, so it too depends on MakePlayer.
  made.StringsTradeCache = std::make_shared<MetagameStringsTradeCache>(
      clock, made.PremiumCache, configuration, made.PlayerInventoryCache, documents.ItemsConfig);
  made.FeaturedStringsCache = std::make_shared<MetagameFeaturedStringsCache>();
}

// Completes what earlier steps left open. The gacha cache goes into the holder that the shop's
// ticket check reads, and the token cache gets its sources of availability. Both come from the
// events cache, which itself needs the shop, so this step can't run before MakeShop.
void CacheMaker::MakeEvents() {
  // Made first because the events cache takes it.
  made.FreeKickPassCache = core::Make<MetagameFreeKickPassCache>(seen);
  made.EventsCache = core::Make<MetagameEventsCache>(MetagameEventsCache::Services{
      .clock = clock,
      .configuration = configuration,
      .seen = seen,
      .events = documents.EventsConfig,
      .tours = documents.TourConfig,
      .player = made.PlayerCache,
      .freeKickPass = made.FreeKickPassCache,
      .pay = [shop = made.PlayerShopCache](const BuyInfo& price, bool useGems) {
        // Events charge the player through the shop cache. The result is converted into the
        // events' own type, so this callback is where the two are joined.
        const auto paid = shop->Pay(price, useGems);
        return MetagameEventsCache::Payment{paid.SoftCurrency, paid.HardCurrency};
      }});
  *academy = made.EventsCache->GachaCache();
  // Takes the tutorials from MakePlayer, besides the player cache and the shared record.
  made.ChampionBadgeCache = core::Make<MetagameChampionBadgeCache>(
      MetagameChampionBadgeCache::Services{.clock = clock,
                                           .config = documents.ChampionBadgeConfig,
                                           .player = made.PlayerCache,
                                           .seen = seen,
                                           .tutorials = made.TutorialCache});
  made.WheelCache = core::Make<MetagameWheelCache>(configuration, clock);
  // These calls have to follow the creation of the events cache, which supplies three of the four
  // sources. The fourth, the season cache, dates from MakeProgress.
  made.PlayerTokensCache->AddAvailability(made.EventsCache->GachaCache());
  made.PlayerTokensCache->AddAvailability(made.EventsCache->PopABarrelCache());
  made.PlayerTokensCache->AddAvailability(made.SeasonCache);
  made.PlayerTokensCache->AddAvailability(made.EventsCache->FreeKickCache());
}

// Takes the player and inventory caches from MakePlayer and the trophy road from MakeProgress, so
// it must follow both.
void CacheMaker::MakePeople() {
  made.LeagueCache =
      std::make_shared<MetagamePlayerLeagueCache>(documents.LeaguesConfig, clock, made.PlayerCache);
  // Made ahead of the club cache, which takes it together with the player cache.
  made.FriendsCache = std::make_shared<MetagameFriendsCache>();
  made.BattleRequestsCache = std::make_shared<MetagameBattlesRequestCache>(made.PlayerCache);
  made.ClubCache = std::make_shared<MetagameClubCache>(made.PlayerCache, made.FriendsCache, clock, seen);
  made.ClubLeagueCache = std::make_shared<MetagameClubLeagueCache>(documents.ClubLeagueConfig, clock);
  made.CheerUpBagCache =
      std::make_shared<MetagameCheerUpBagCache>(made.PlayerCache, documents.CheerUpBagConfig);
  // Comes before the lineups, which are built on it and on the inventory.
  made.ClubSlamCache = std::make_shared<MetagameClubSlamCache>(clock, documents.ClubSlamConfig, seen);
  made.ClubSlamLineupCache = std::make_shared<MetagameClubSlamLineupCache>(
      clock, made.ClubSlamCache, made.PlayerInventoryCache, documents.ItemsConfig);
  // Takes the trophy road as well as the player, so a change to the order of the steps must keep
  // MakeProgress ahead of this.
  made.BattleLogCache = std::make_shared<MetagameBattleLogCache>(
      MetagameBattleLogCache::Services{.Clock = clock,
                                       .PlayerCache = made.PlayerCache,
                                       .TrophyRoadCache = made.TrophyRoadCache,
                                       .TourConfig = documents.TourConfig,
                                       .Configuration = configuration});
  made.ReplayCache = std::make_shared<match::ReplayCache>();
  // Reads the switch at each call, so a changed remote configuration also applies to a cache that
  // already exists. The callback has its own copy of the pointer; capturing `this` would leave it
  // pointing at a maker that is gone once CreateCaches returns.
  made.RegionCache = std::make_shared<MetagameRegionCache>(
      [configuration = configuration] { return configuration->RemoteConfiguration().EnableCustomRegions; });
}

}  // namespace

// The maker lives only for this call. The caches live on through the returned collection and
// through the pointers they hold to one another.
MetagameCacheCollection CreateCaches(const CacheSources& sources) {
  CacheMaker maker{sources};
  // The order follows the dependencies: trophies need the inventory, the coins piggy bank needs
  // the player, events pay through the shop, and the battle log needs the trophy road. A new cache
  // belongs after the last one that it takes.
  maker.MakePlayer();
  maker.MakeProgress();
  maker.MakeShop();
  maker.MakeEvents();
  maker.MakePeople();
  // Without std::move this would copy the collection, because `made` is a member and not a local
  // variable, and so isn't moved automatically.
  return std::move(maker.made);
}

// Splits the player's document: the player and battle request caches get all of it, and the others
// get one member each.
void UpdatePlayerCache(const MetagameCacheCollection& caches, const json::Value& player) {
  // Goes first because the league, quest and battle request caches hold the player cache, and
  // could otherwise read old values during their own updates.
  caches.PlayerCache->UpdateCache(player);
  caches.BagCache->UpdateCache(player["chests"]);
  // This member goes to the boosters only. Items, trophies and titles come in a separate document,
  // through UpdateInventoryCache.
  caches.PlayerBoosterInventoryCache->UpdateCache(player["inventory"]);
  caches.LeagueCache->UpdateCache(player["league"]);
  caches.QuestsCache->UpdateCache(player["quests"]);
  caches.PremiumCache->UpdateCache(player["premium"]);
  caches.TutorialCache->UpdateCache(player["tutorials"]);
  caches.SignatureMoveCache->UpdateCache(player["signatureMoves"]);
  caches.BattleRequestsCache->UpdateCache(player);
}

// The shop, piggy bank and champion badge caches all receive the same whole document.
void UpdateShopCache(const MetagameCacheCollection& caches, const json::Value& shop) {
  caches.PlayerShopCache->UpdateCache(shop);
  caches.PiggyBankCache->UpdateCache(shop);
  caches.ChampionBadgeCache->UpdateCache(shop);
  // Gets no data from the document. It is called last, when the caches above have already been
  // updated.
  caches.OneTimeOfferCache->UpdateCache();
}

// One call fills both the club and its league from the same document, so neither is left with data
// from an earlier one.
void UpdateClubCache(const MetagameCacheCollection& caches, const json::Value& club) {
  MetagameClubClient::ReadPlayerClub(club, *caches.ClubCache, *caches.ClubLeagueCache);
}

// The status is read in full before the cache is touched, so if reading throws, the cache keeps
// its previous status.
void UpdateClubCompetition(const MetagameCacheCollection& caches, const json::Value& status) {
  caches.ClubCache->SetClubCompetitionStatus(ClubCompetitionStatus::Read(status));
}

void UpdateClubSlamCache(const MetagameCacheCollection& caches, const json::Value& status) {
  caches.ClubSlamCache->UpdateCache(status);
}

// Separate from the status above: neither function calls the other, so a caller that has both
// documents must make both calls.
void UpdateClubSlamLineupCache(const MetagameCacheCollection& caches, const json::Value& lineups) {
  caches.ClubSlamLineupCache->UpdateCache(lineups);
}

// One document feeds three caches, so items, trophies and titles are brought up to date together.
void UpdateInventoryCache(const MetagameCacheCollection& caches, const json::Value& inventory) {
  // Items go first, since the trophy cache is built on the inventory cache and could read it while
  // updating.
  caches.PlayerInventoryCache->UpdateCache(inventory);
  caches.CharacterTrophyCache->UpdateCache(inventory);
  caches.PlayerTitlesCache->UpdateCache(inventory);
}

}  // namespace metagame
