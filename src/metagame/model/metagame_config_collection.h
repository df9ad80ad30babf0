#pragma once

#include "engine/core/large_value.h"
#include "metagame/model/clubs/club_competition_configs.h"
#include "metagame/model/clubs/metagame_chat_config.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/downloadable_configs.h"
#include "metagame/model/events/metagame_tokens_config.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_attributes_config.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/items/metagame_maxed_card_trade_config.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "metagame/model/items/skin_config.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/matches/metagame_bots_config.h"
#include "metagame/model/matches/metagame_matches_config.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_loader.h"
#include "metagame/model/player/metagame_player_config.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "metagame/model/seasons/metagame_quests_config.h"
#include "metagame/model/shop/metagame_ads_config.h"
#include "metagame/model/shop/metagame_champion_badge_config.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"
#include "metagame/model/shop/metagame_premium_config.h"
#include "metagame/model/shop/metagame_shop_config.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

// The whole metagame configuration. Each player's session has one. Newer documents change the contents of its
// parts, so pointers to the parts stay valid.
struct MetagameConfigCollection {
  LARGE_VALUE(MetagameConfigCollection);

  std::shared_ptr<MetagameTourConfigs> TourConfig;  // null if `downloadableConfigs` lists no tours
  std::shared_ptr<ItemConfigCollection> ItemsConfig;
  std::shared_ptr<SkinConfigCollection> SkinsConfig;
  std::shared_ptr<MetagameShopConfig> ShopConfig;
  std::shared_ptr<MetagameBagsConfig> BagsConfig;
  std::shared_ptr<MetagameLeaguesConfig> LeaguesConfig;
  std::shared_ptr<MetagamePacksConfig> PacksConfig;
  std::shared_ptr<MetagameBotsConfig> BotsConfig;
  std::shared_ptr<MetagameEventsConfig> EventsConfig;
  std::shared_ptr<MetagameQuestsConfig> QuestsConfig;
  std::shared_ptr<MetagameRewardTrackConfig> RewardTrackConfig;
  std::shared_ptr<MetagameAttributesConfig> AttributesConfig;
  std::shared_ptr<MetagamePiggyBankConfig> PiggyBankConfig;
  std::shared_ptr<MetagameChampionBadgeConfig> ChampionBadgeConfig;
  std::shared_ptr<MetagameClubsConfig> ClubsConfig;
  std::shared_ptr<MetagameClubLeagueConfig> ClubLeagueConfig;
  std::shared_ptr<MetagameClubSlamConfig> ClubSlamConfig;
  std::shared_ptr<MetagameChatConfig> ChatConfig;
  std::shared_ptr<MetagameCheerUpBagConfig> CheerUpBagConfig;
  std::shared_ptr<MetagamePremiumConfig> PremiumConfig;
  std::shared_ptr<MetagameAdsConfig> AdsConfig;
  std::shared_ptr<MetagamePlayerConfig> PlayerConfig;
  std::shared_ptr<MetagameMatchesConfig> MatchesConfig;
  std::shared_ptr<MetagameMaxedCardTradeConfig> MaxedCardTradeConfig;
  std::shared_ptr<MetagameBoostersConfig> BoostersConfig;
  std::shared_ptr<MetagameCoinsPiggyBankConfiguration> CoinsPiggyBankConfig;
  std::shared_ptr<MetagameSignatureMovesConfig> SignatureMovesConfig;
  std::shared_ptr<MetagameTokensConfig> TokensConfig;
  std::shared_ptr<MetagameDeckRecommendationConfig> DeckRecommendationConfig;
  std::shared_ptr<MetagamePartyMatchConfig> PartyMatchConfig;
  std::shared_ptr<MetagameVersionConfig> VersionConfig;  // not from a document; see MetagameVersionConfig
  std::string LocalGameplayConfigHash;

  // Parts whose documents `downloadableConfigs` doesn't list keep their initial state. If this throws, the
  // collection is unusable.
  void UpdateConfigs(const IMetagameConfigLoader& configLoader,
                     const DownloadableConfigs& downloadableConfigs,
                     std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  // Swaps the contents of each part with those in `fresh`. Keep `fresh` as long as anybody may point to the
  // old contents. Parts that `fresh` lacks stay as they are.
  void AdoptNewer(MetagameConfigCollection& fresh);

  // Reads the documents that came with the program.
  static MetagameConfigCollection Offline();
};

}  // namespace metagame
