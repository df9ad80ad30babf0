#include "metagame/model/metagame_config_collection.h"

#include "engine/core/text.h"

namespace metagame {

void MetagameConfigCollection::UpdateConfigs(const IMetagameConfigLoader& configLoader,
                                             const DownloadableConfigs& downloadableConfigs,
                                             std::function<bool()> isGrandTourEnabled) {
  const auto update = [&](auto& config, const std::string& name) {
    config = std::make_shared<typename std::decay_t<decltype(config)>::element_type>();
    if (!core::IsBlank(name)) config->UpdateConfig(configLoader.GetConfig(name));
  };
  update(BoostersConfig, downloadableConfigs.BoostersConfig);
  TourConfig = nullptr;
  if (!downloadableConfigs.TourConfigs.empty()) {
    TourConfig = std::make_shared<MetagameTourConfigs>(std::move(isGrandTourEnabled));
    TourConfig->UpdateConfig(configLoader.GetConfig(downloadableConfigs.TourConfigs.front()));
  }
  ItemsConfig = std::make_shared<ItemConfigCollection>();
  ItemsConfig->UpdateConfig(
      MetagameConfigHelper::MergeConfigs(downloadableConfigs.ItemConfigs, configLoader));
  update(BotsConfig, downloadableConfigs.BotsConfig);
  update(AttributesConfig, downloadableConfigs.AttributesConfig);
  update(ChatConfig, downloadableConfigs.ChatConfig);
  update(MatchesConfig, downloadableConfigs.MatchesConfig);
  update(SignatureMovesConfig, downloadableConfigs.SignatureMovesConfig);
  LocalGameplayConfigHash = MetagameConfigLoader::GetGameplayConfigHash();
}

MetagameConfigCollection MetagameConfigCollection::Offline() {
  const DownloadableConfigs names = DownloadableConfigs::Load();
  MetagameConfigLoader loader({});
  for (const std::string& name : names.GetAllConfigs()) loader.LoadOfflineConfig(name);
  MetagameConfigCollection collection;
  collection.UpdateConfigs(loader, names);
  return collection;
}

}  // namespace metagame
