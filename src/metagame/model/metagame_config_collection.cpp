#include "metagame/model/metagame_config_collection.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"

namespace metagame {

using configuration::IRuntimeConfiguration;

LARGE_VALUE_MEMBERS(MetagameConfigCollection);

void MetagameConfigCollection::UpdateConfigs(const IMetagameConfigLoader& configLoader,
                                             const DownloadableConfigs& downloadableConfigs,
                                             std::shared_ptr<const IRuntimeConfiguration> configuration) {
  const auto update = [&](auto& config, const std::string& name, const auto&... given) {
    config = std::make_shared<typename std::decay_t<decltype(config)>::element_type>(given...);
    if (!core::IsBlank(name)) config->UpdateConfig(configLoader.GetConfig(name));
  };
  update(BoostersConfig, downloadableConfigs.BoostersConfig);
  TourConfig = nullptr;
  if (!downloadableConfigs.TourConfigs.empty()) {
    TourConfig = std::make_shared<MetagameTourConfigs>(
        [configuration] { return configuration->RemoteConfiguration().GrandTourConfiguration.Enabled; });
    TourConfig->UpdateConfig(configLoader.GetConfig(downloadableConfigs.TourConfigs.front()));
  }
  ItemsConfig = std::make_shared<ItemConfigCollection>();
  ItemsConfig->UpdateConfig(
      MetagameConfigHelper::MergeConfigs(downloadableConfigs.ItemConfigs, configLoader));
  update(SkinsConfig, downloadableConfigs.SkinsConfigs);
  update(ShopConfig, downloadableConfigs.ShopConfig);
  update(LeaguesConfig, downloadableConfigs.LeaguesConfig);
  update(PacksConfig, downloadableConfigs.PacksConfig);
  update(BotsConfig, downloadableConfigs.BotsConfig);
  update(EventsConfig, downloadableConfigs.EventsConfig);
  update(AttributesConfig, downloadableConfigs.AttributesConfig);
  update(PiggyBankConfig, downloadableConfigs.PiggyBankConfig);
  update(ChampionBadgeConfig, downloadableConfigs.ChampionBadgeConfig, configuration);
  update(PremiumConfig, downloadableConfigs.PremiumConfig, configuration);
  update(AdsConfig, downloadableConfigs.AdsConfigs.empty() ? "" : downloadableConfigs.AdsConfigs.front());
  BagsConfig = std::make_shared<MetagameBagsConfig>();
  if (!downloadableConfigs.BagConfigs.empty())
    BagsConfig->UpdateConfig(MetagameConfigHelper::MergeConfigs(downloadableConfigs.BagConfigs, configLoader),
                             *ItemsConfig, *BoostersConfig);
  update(QuestsConfig, downloadableConfigs.QuestsConfig);
  update(RewardTrackConfig, downloadableConfigs.RewardTrackConfig);
  update(ClubsConfig, downloadableConfigs.ClubsConfig);
  update(ClubLeagueConfig, downloadableConfigs.ClubLeagueConfig);
  update(ClubSlamConfig, downloadableConfigs.ClubSlamConfig);
  update(ChatConfig, downloadableConfigs.ChatConfig);
  update(CheerUpBagConfig, downloadableConfigs.CheerUpBagConfig);
  update(PlayerConfig, downloadableConfigs.PlayerConfig);
  update(MatchesConfig, downloadableConfigs.MatchesConfig);
  update(MaxedCardTradeConfig, downloadableConfigs.MaxedCardTradeConfig);
  update(CoinsPiggyBankConfig, downloadableConfigs.CoinsPiggyBankConfig);
  update(SignatureMovesConfig, downloadableConfigs.SignatureMovesConfig);
  update(TokensConfig, downloadableConfigs.TokensConfig);
  update(DeckRecommendationConfig, downloadableConfigs.DeckRecommendationConfig);
  update(PartyMatchConfig, downloadableConfigs.PartyMatchConfig);
  VersionConfig = std::make_shared<MetagameVersionConfig>();
  LocalGameplayConfigHash = MetagameConfigLoader::GetGameplayConfigHash();
}

void MetagameConfigCollection::AdoptNewer(MetagameConfigCollection& fresh) {
  using All = MetagameConfigCollection;
  constexpr std::tuple parts(
      &All::TourConfig, &All::ItemsConfig, &All::SkinsConfig, &All::ShopConfig, &All::BagsConfig,
      &All::LeaguesConfig, &All::PacksConfig, &All::BotsConfig, &All::EventsConfig, &All::QuestsConfig,
      &All::RewardTrackConfig, &All::AttributesConfig, &All::PiggyBankConfig, &All::ChampionBadgeConfig,
      &All::ClubsConfig, &All::ClubLeagueConfig, &All::ClubSlamConfig, &All::ChatConfig,
      &All::CheerUpBagConfig, &All::PremiumConfig, &All::AdsConfig, &All::PlayerConfig, &All::MatchesConfig,
      &All::MaxedCardTradeConfig, &All::BoostersConfig, &All::CoinsPiggyBankConfig,
      &All::SignatureMovesConfig, &All::TokensConfig, &All::DeckRecommendationConfig, &All::PartyMatchConfig,
      &All::VersionConfig);
  static_assert(sizeof(All) == std::tuple_size_v<decltype(parts)> * sizeof(TourConfig) + sizeof(std::string),
                "a part is missing");
  const auto take = [](auto& part, auto& newer) {
    if (part && newer)
      std::swap(*part, *newer);
    else if (newer)
      part = newer;
  };
  std::apply([&](auto... part) { (take(this->*part, fresh.*part), ...); }, parts);
  LocalGameplayConfigHash = fresh.LocalGameplayConfigHash;
}

MetagameConfigCollection MetagameConfigCollection::Offline() {
  const DownloadableConfigs names = DownloadableConfigs::Load();
  MetagameConfigLoader loader({});
  for (const std::string& name : names.GetAllConfigs()) loader.LoadOfflineConfig(name);
  MetagameConfigCollection collection;
  collection.UpdateConfigs(loader, names, configuration::ShippedConfiguration(core::Folders::Content()));
  return collection;
}

}  // namespace metagame
