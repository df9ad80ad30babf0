#pragma once

namespace metagame {

// The names of the configuration documents: content/downloadable_configs.json.
struct DownloadableConfigs {
  std::vector<std::string> TourConfigs, ItemConfigs, BagConfigs, AdsConfigs;
  std::string SkinsConfigs, ShopConfig, LeaguesConfig, PacksConfig, BotsConfig, EventsConfig,
      AttributesConfig, QuestsConfig, PiggyBankConfig, RewardTrackConfig, PremiumConfig, ChampionBadgeConfig,
      ClubsConfig, ClubLeagueConfig, ClubSlamConfig, ChatConfig, PlayerConfig, MatchesConfig,
      MaxedCardTradeConfig, CheerUpBagConfig, BoostersConfig, CoinsPiggyBankConfig, SignatureMovesConfig,
      TokensConfig, DeckRecommendationConfig, PartyMatchConfig;

  static DownloadableConfigs Load();

  std::vector<std::string> GetAllConfigs() const;  // in the order in which they are asked for
};

}  // namespace metagame
