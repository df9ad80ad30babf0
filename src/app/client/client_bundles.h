#pragma once

#include "assets/bundles/asset_bundle_variant_manager.h"
#include "engine/core/error.h"
#include "engine/core/task.h"

namespace metagame {
class MetagameTourConfigs;
}
namespace presentation {
class MatchArt;
}

namespace app {

// Some of the files that came with the program can't be read; the log says which.
struct ContentIncomplete final : core::Error {
  ContentIncomplete() : Error("files of the game are missing or broken") {}
};

// The art that came with the program and, after a login, that from the asset storage.
class ClientBundles : public core::Object {
 public:
  explicit ClientBundles(bool isOnline);

  const std::shared_ptr<assets::IAssetBundleLibrary>& Library() const { return _library; }
  const std::shared_ptr<presentation::MatchArt>& Art() const { return _art; }
  // The art for programs that download nothing.
  static const std::shared_ptr<presentation::MatchArt>& BuiltInArt();
  // The manager must be told whenever the player's progress changes.
  const std::shared_ptr<assets::AssetBundleVariantManager>& Variants() const { return _variants; }
  // Call after a login, with the tours that came with it. Ends once the game has what it needs to begin; the
  // rest follows in the background.
  core::Task<> Download(std::shared_ptr<const metagame::MetagameTourConfigs> tours);

 private:
  const std::shared_ptr<assets::IAssetBundleLibrary> _library;
  const std::shared_ptr<assets::AssetBundleVariantManager> _variants =
      std::make_shared<assets::AssetBundleVariantManager>(_library);
  std::shared_ptr<presentation::MatchArt> _art;
};

}  // namespace app
