#pragma once

#include "engine/core/event.h"
#include "engine/core/task.h"

namespace metagame {
class ItemConfigCollection;
}

namespace assets {

class IAssetBundleLibrary;
class ItemAssetsFactory;

// Knows which characters come as downloads, and has them ready before a screen or a match needs them. Made after
// a login, once the remote items are there.
class RemoteCharacterLoader : public core::Object {
 public:
  RemoteCharacterLoader(std::shared_ptr<IAssetBundleLibrary> library, const ItemAssetsFactory& items,
                        const metagame::ItemConfigCollection& configs);

  core::Event<> AllRemoteCharactersReady;  // once, whoever has fetched the last
  static void TellLoaded() { _loaded(); }  // some have come
  bool AreAllRemoteCharactersReady() const { return AreLoaded(_bundles); }
  std::vector<std::string> MissingBundles() const;
  // What these characters still need; ids of others need nothing.
  std::vector<std::string> BundleNamesForCharacters(std::span<const std::string> characterItemIds) const;
  bool AreCharactersLoaded(std::span<const std::string> characterItemIds) const {
    return BundleNamesForCharacters(characterItemIds).empty();
  }

  // All of them, unseen, behind all other downloads and with a few tries. Does nothing while it runs, nor after it has
  // succeeded.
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
