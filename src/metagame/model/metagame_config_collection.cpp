#include "metagame/model/metagame_config_collection.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"

namespace metagame {

using configuration::IRuntimeConfiguration;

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

MetagameConfigCollection MetagameConfigCollection::Offline() {
  const DownloadableConfigs names = DownloadableConfigs::Load();
  MetagameConfigLoader loader({});
  for (const std::string& name : names.GetAllConfigs()) loader.LoadOfflineConfig(name);
  MetagameConfigCollection collection;
  collection.UpdateConfigs(loader, names, configuration::ShippedConfiguration(core::Folders::Content()));
  return collection;
}

}  // namespace metagame
