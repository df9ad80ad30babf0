/*
 * Fetches the bundles of remote characters in the background, one after another, in a limited
 * number of passes. The constructor collects the bundles once, and the other methods compare them
 * with what the library has loaded at the time of the call. StartBackgroundDownload() runs
 * LoadAll(), and NotifyIfReady() raises the event once all are ready.
 */
#include "assets/factories/remote_character_loader.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/delay.h"
#include "metagame/model/items/item_config_collection.h"

namespace assets {

// Includes the first pass, so there are at most two delays, 60 seconds in all.
constexpr int kBackgroundDownloadAttempts = 3;
constexpr double kBackgroundDownloadRetryDelaySeconds = 30;

RemoteCharacterLoader::RemoteCharacterLoader(std::shared_ptr<IAssetBundleLibrary> library,
                                             const ItemAssetsFactory& items,
                                             const metagame::ItemConfigCollection& configs)
    : _library(std::move(library)) {
  for (const auto& character : items.Items().GetAll<CharacterItemAsset>()) {
    const std::string bundle = character->ItemAssetBundleName();
    if (character->PackingType() != ItemPackingType::Remote || !configs.HasItem(character->ItemId) ||
        !_library->HasBundleDefinition(bundle))
      continue;
    _bundleByCharacter.emplace(character->ItemId, bundle);
    // Characters can share a bundle, so it is listed once, while the map has an entry for each
    // character.
    if (std::ranges::find(_bundles, bundle) == _bundles.end()) _bundles.push_back(bundle);
  }
  _loaded.Add<&RemoteCharacterLoader::NotifyIfReady>(this);
}

bool RemoteCharacterLoader::AreLoaded(std::span<const std::string> bundles) const {
  return std::ranges::all_of(bundles, [&](const std::string& name) {
    return _library->GetLoadedAssetBundleWrapper(name) != nullptr;
  });
}

std::vector<std::string> RemoteCharacterLoader::MissingBundles() const {
  std::vector<std::string> missing = _bundles;
  std::erase_if(missing, [&](const std::string& name) { return AreLoaded({&name, 1}); });
  return missing;
}

// Skips ids that aren't in the map, bundles that are already loaded, and repeats: two characters
// from one missing bundle give one name.
std::vector<std::string> RemoteCharacterLoader::BundleNamesForCharacters(
    std::span<const std::string> characterItemIds) const {
  std::vector<std::string> names;
  for (const std::string& id : characterItemIds)
    if (const auto found = _bundleByCharacter.find(id);
        found != _bundleByCharacter.end() && std::ranges::find(names, found->second) == names.end() &&
        !_library->GetLoadedAssetBundleWrapper(found->second))
      names.push_back(found->second);
  return names;
}

void RemoteCharacterLoader::StartBackgroundDownload() {
  // The flag prevents two loops at once. LoadAll() clears it at its end, so a later call can try
  // again.
  if (_isRunning || AreAllRemoteCharactersReady()) return;
  _isRunning = true;
  LoadAll().Forget();
}

core::Task<> RemoteCharacterLoader::LoadAll() {
  // Readiness is checked before the delay, so a successful pass ends the loop without another
  // wait.
  for (int attempt = 0; attempt < kBackgroundDownloadAttempts && !AreAllRemoteCharactersReady(); ++attempt) {
    if (attempt > 0) co_await core::Delay(kBackgroundDownloadRetryDelaySeconds);
    for (const std::string& bundle : _bundles) {
      if (!_library->HasBundleDefinition(bundle)) continue;
      const BundleTask load = _library->LoadAssetBundleAsync(bundle, {}, BundleLoadIntent::Background,
                                                             /*skipQueuePosition=*/false);
      // Each load ends before the next is requested. The outcome isn't read here; the loop
      // condition decides whether to repeat.
      co_await load.Ended();
    }
  }
  _isRunning = false;
  NotifyLoaded();
}

void RemoteCharacterLoader::NotifyIfReady() {
  // exchange() runs only when all are ready, so earlier calls don't use up the single notice.
  if (AreAllRemoteCharactersReady() && !std::exchange(_hasNotified, true)) AllRemoteCharactersReady();
}

}  // namespace assets
