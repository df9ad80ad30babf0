#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace metagame {
class ItemConfigCollection;
}

namespace assets {

class IAssetBundleLibrary;
class ItemAssetsFactory;

// Knows which characters must be downloaded, and loads them before a screen or a match needs them. Created
// after a login, once the remote items are loaded.
class RemoteCharacterLoader : public core::Object {
 public:
  RemoteCharacterLoader(std::shared_ptr<IAssetBundleLibrary> library, const ItemAssetsFactory& items,
                        const metagame::ItemConfigCollection& configs);

  core::Event<> AllRemoteCharactersReady;    // raised once, whoever loaded the last one
  static void NotifyLoaded() { _loaded(); }  // call after loading characters without this class
  bool AreAllRemoteCharactersReady() const { return AreLoaded(_bundles); }
  std::vector<std::string> MissingBundles() const;
  // Returns the bundles that these characters still need. Ids of other items need none.
  std::vector<std::string> BundleNamesForCharacters(std::span<const std::string> characterItemIds) const;
  bool AreCharactersLoaded(std::span<const std::string> characterItemIds) const {
    return BundleNamesForCharacters(characterItemIds).empty();
  }

  // Loads all characters in the background, after all other downloads and with a few retries. No-op while it
  // is running, and after it has succeeded.
  void StartBackgroundDownload();

 private:
  bool AreLoaded(std::span<const std::string> bundles) const;
  core::Task<> LoadAll();
  void NotifyIfReady();

  const std::shared_ptr<IAssetBundleLibrary> _library;
  std::map<std::string, std::string, std::less<>> _bundleByCharacter;
  std::vector<std::string> _bundles;
  bool _isRunning = false, _hasNotified = false;
  static inline core::Event<> _loaded;
};

}  // namespace assets
