/*
 * Supplies the collection of downloadable bundles as an asynchronous task, behind one interface
 * with two implementations. One works through a shared IAssetBundleLibrary, the other is complete
 * as soon as it is called, so callers can await either in the same way.
 */
#pragma once

#include "assets/bundles/asset_bundle_info.h"
#include "engine/core/task.h"

namespace assets {

// The forward declaration is enough for a shared_ptr member; code that calls the library needs its
// full header.
class IAssetBundleLibrary;

class ManifestLoaderException : public core::Error {
 public:
  using Error::Error;
};

// Loads the list of this build's bundles in the asset storage.
class IBundleManifestLoader {
 public:
  virtual ~IBundleManifestLoader() = default;
  virtual core::Task<AssetBundleCollection> LoadManifestAsync(core::CancelToken cancellationToken = {}) = 0;
};

class RemoteBundleManifestLoader final : public IBundleManifestLoader {
 public:
  explicit RemoteBundleManifestLoader(std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary)
      : _assetBundleLibrary(std::move(assetBundleLibrary)) {}
  core::Task<AssetBundleCollection> LoadManifestAsync(core::CancelToken cancellationToken = {}) override;

 private:
  const std::shared_ptr<IAssetBundleLibrary> _assetBundleLibrary;
};

// For programs without an asset storage.
class NullRemoteBundleManifestLoader final : public IBundleManifestLoader {
 public:
  // The token has no name because nothing is left to cancel.
  core::Task<AssetBundleCollection> LoadManifestAsync(core::CancelToken) override {
    return core::Task<AssetBundleCollection>::Completed();
  }
};

}  // namespace assets
