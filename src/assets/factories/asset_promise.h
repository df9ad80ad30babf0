#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/task.h"
#include "engine/ui/sprite.h"

namespace assets {

// Something from a bundle that may still have to come: a picture, or the record `const T`.
//
//   _picture = promise->ApplyToCallback([this](const auto& sprite) { _image->sprite = sprite; });
//
// shows the default at once and the real one as soon as it is there, unless the Connection has gone before.
template <class T>
class AssetPromise : public core::Object {
 public:
  using Asset = std::shared_ptr<T>;

  explicit AssetPromise(Asset value) : _value(std::move(value)) {}
  AssetPromise(std::string bundle, std::string assetName)
      : AssetBundle(std::move(bundle)), AssetName(std::move(assetName)) {}

  const std::string AssetBundle, AssetName;

  bool HasCompleted() const { return _value != nullptr; }
  Asset AssetOrDefault() const { return _value || !_default ? _value : _default(); }
  void SetDefault(std::function<Asset()> make) { _default = std::move(make); }
  void Complete(Asset value) {
    _value = std::move(value);
    _completed(_value);
  }

  // Once for a promise that has completed, otherwise when it does so, too.
  [[nodiscard]] core::Connection ApplyToCallback(std::function<void(const Asset&)> callback) {
    callback(AssetOrDefault());
    return HasCompleted() ? core::Connection() : _completed.Add(std::move(callback));
  }
  [[nodiscard]] core::Connection OnComplete(std::function<void(const Asset&)> callback) {
    if (!HasCompleted()) return _completed.Add(std::move(callback));
    callback(_value);
    return {};
  }

  // Begins to load it. A bundle that can't be had leaves the promise open, and the default stays.
  static std::shared_ptr<AssetPromise> Download(std::shared_ptr<AssetPromise> promise,
                                                IAssetBundleLibrary& library) {
    Await(promise, library.LoadAssetBundle(promise->AssetBundle, BundleLoadIntent::ByDemand)).Forget();
    return promise;
  }

 private:
  Asset LoadAsset(AssetBundleWrapper& bundle) const {
    if constexpr (std::is_same_v<T, ui::Sprite>)
      return ui::Sprites::Find(AssetName);  // the program has all pictures
    else
      return bundle.LoadAsset<std::remove_const_t<T>>(AssetName);
  }
  static core::Task<> Await(std::shared_ptr<AssetPromise> promise, BundleTask loading) {
    if (const auto bundle = co_await std::move(loading)) promise->Complete(promise->LoadAsset(*bundle));
  }

  Asset _value;
  std::function<Asset()> _default;
  core::Event<const Asset&> _completed;
};

using SpritePromise = std::shared_ptr<AssetPromise<ui::Sprite>>;

}  // namespace assets
