#include "ui/screens/feature_clients.h"

#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/signature_moves.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_profile_client.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "metagame/social/metagame_leagues_client.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace ui {

using namespace metagame;

std::shared_ptr<MetagameBagsClient> CreateBagsClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<MetagameBagsClient>(
      services->ClientQueue, MetagameBagsClient::Caches{caches.BagCache, caches.PlayerCache,
                                                        caches.PremiumCache, caches.SeasonCache});
}

MetagameBossModeClient CreateBossModeClient(const Services& services) {
  return {services->ClientQueue, services->RewardClaimer, services->Caches->PlayerCache->PublicId(),
          services->Caches->EventsCache->BossModeCache()->InstanceId()};
}

std::shared_ptr<MetagameItemClient> CreateItemClient(const Services& services) {
  return std::make_shared<MetagameItemClient>(MetagameItemClient::Services{
      services->ClientQueue, services->Caches, services->Configs->ItemsConfig, services->Analytics});
}

std::shared_ptr<MetagameLeaguesClient> CreateLeaguesClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  const MetagameConfigCollection& configs = *services->Configs;
  return std::make_shared<MetagameLeaguesClient>(services->ClientQueue, caches.LeagueCache, caches.BagCache,
                                                 configs.TourConfig, configs.ClubSlamConfig);
}

std::shared_ptr<MetagameMaxedCardTradeClient> CreateMaxedCardTradeClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<MetagameMaxedCardTradeClient>(services->ClientQueue, caches.MaxedCardTradeCache,
                                                        caches.PlayerInventoryCache, caches.PlayerCache,
                                                        caches.PlayerBoosterInventoryCache);
}

std::shared_ptr<MetagameStringTradeClient> CreateStringTradeClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<MetagameStringTradeClient>(services->ClientQueue, caches.StringsTradeCache,
                                                     caches.PlayerInventoryCache, caches.PlayerCache);
}

MetagamePlayerClient CreatePlayerClient(const Services& services) {
  return {services->MetagameClient, services->ClientQueue, services->Caches->PlayerCache,
          services->Configuration, services->Configs->VersionConfig};
}

MetagameProfileClient CreateProfileClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return {services->ClientQueue,
          {.Player = caches.PlayerCache,
           .Titles = caches.PlayerTitlesCache,
           .Inventory = caches.PlayerInventoryCache,
           .Boosters = caches.PlayerBoosterInventoryCache,
           .Premium = caches.PremiumCache,
           .LeagueType = [league = caches.LeagueCache] { return league->GetCurrentLeague().Type; },
           .Club = [clubs = caches.ClubCache]() -> std::optional<ProfileClub> {
             const ClubSummary* club = clubs->ClubSummary();
             return club ? std::optional(ProfileClub{club->Id, club->Name, club->Badge}) : std::nullopt;
           }},
          *services->Configs,
          services->Configuration};
}

std::shared_ptr<MetagameRollingOfferClient> CreateRollingOfferClient(const Services& services) {
  const auto player = services->Caches->PlayerCache;
  return std::make_shared<MetagameRollingOfferClient>(
      services->ClientQueue, std::shared_ptr<const Player>(player, &player->GetPlayer()),
      services->Caches->RollingOfferCache, services->RewardClaimer);
}

std::shared_ptr<MetagameSeasonClient> CreateSeasonClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<MetagameSeasonClient>(MetagameSeasonClient::Services{
      services->ClientQueue, caches.PlayerCache, caches.SeasonCache, caches.PlayerTokensCache,
      services->Configs->TokensConfig, services->RewardClaimer});
}

std::shared_ptr<MetagameShopClient> CreateShopClient(const Services& services) {
  return std::make_shared<MetagameShopClient>(MetagameShopClient::Services{
      services->ClientQueue, services->Caches, services->RewardClaimer, services->Store});
}

std::shared_ptr<MetagameSignatureMoveClient> CreateSignatureMoveClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<MetagameSignatureMoveClient>(
      services->ClientQueue, caches.PlayerInventoryCache, caches.PlayerBoosterInventoryCache,
      services->Configs->SignatureMovesConfig, services->RewardClaimer);
}

std::shared_ptr<GameplayTutorialClient> CreateTutorialClient(const Services& services) {
  const MetagameCacheCollection& caches = *services->Caches;
  return std::make_shared<GameplayTutorialClient>(services->ClientQueue, caches.TutorialCache,
                                                  caches.PlayerCache, caches.BagCache,
                                                  caches.CharacterTrophyCache);
}

}  // namespace ui
