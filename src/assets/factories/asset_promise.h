#pragma once

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/task.h"
#include "engine/ui/sprite.h"

namespace assets {

// An asset of a bundle that may not be loaded yet: a picture, or the record `const T`.
//
//   _picture = promise->ApplyToCallback([this](const auto& sprite) { _image->sprite = sprite; });
//
// This shows the default at once and the real asset as soon as it is loaded, unless the Connection is gone by
// then.
template <class T>
class AssetPromise : public core::Object {
 public:
  using Asset = std::shared_ptr<T>;
  using Pointer = std::shared_ptr<AssetPromise>;

  explicit AssetPromise(Asset value) : _value(std::move(value)) {}
  AssetPromise(std::string bundle, std::string assetName,
               std::shared_ptr<IAssetBundleLibrary> library = nullptr)
      : AssetBundle(std::move(bundle)),
        AssetName(std::move(assetName)),
        AssetBundleLibrary(std::move(library)) {}

  const std::string AssetBundle, AssetName;
  const std::shared_ptr<IAssetBundleLibrary> AssetBundleLibrary;  // loads the asset; null: nobody does

  bool HasCompleted() const { return _value != nullptr; }
  // Created at the first call.
  Asset Default() const {
    if (!_default && _defaultFunction) _default = _defaultFunction();
    return _default;
  }
  Asset AssetOrDefault() const { return _value ? _value : Default(); }
  void SetDefault(std::function<Asset()> make) { _defaultFunction = std::move(make); }

  // `value` is null if the bundle has no such asset. Current subscribers get null, later ones wait for
  // another value.
  void Complete(Asset value) {
    _value = value;
    // Takes the event out first, because a callback may destroy this promise, or subscribe again and would
    // then be called twice.
    const auto completed = std::exchange(_completed, std::make_unique<Event>());
    completed->Raise(value);
  }

  // Calls `callback` at once, with the asset or the default. If the promise completes later, calls it again
  // then.
  [[nodiscard]] core::Connection ApplyToCallback(std::function<void(const Asset&)> callback) {
    const bool hasCompleted = HasCompleted();
    core::Connection connection = hasCompleted ? core::Connection() : _completed->Add(callback);
    callback(AssetOrDefault());
    return connection;
  }
  [[nodiscard]] core::Connection OnComplete(std::function<void(const Asset&)> callback) {
    if (!HasCompleted()) return _completed->Add(std::move(callback));
    callback(Asset(_value));
    return {};
  }

  // Starts to load an asset. If the bundle isn't available, the promise never completes and the default
  // stays: `defaultName` in the built-in bundle BundleViewObjects. Returns null if `bundle` or `assetName` is
  // empty.
  static Pointer Download(const std::shared_ptr<IAssetBundleLibrary>& library, std::string bundle,
                          std::string assetName, std::string defaultName = {}) {
    if (bundle.empty() || assetName.empty()) return nullptr;
    const auto promise = std::make_shared<AssetPromise>(std::move(bundle), std::move(assetName), library);
    if (!defaultName.empty())
      promise->SetDefault(
          [library, name = std::move(defaultName)] { return Load(*library->BundleViewObjects(), name); });
    Await(promise, library->LoadAssetBundle(promise->AssetBundle, BundleLoadIntent::ByDemand)).Forget();
    return promise;
  }
  static Asset Load(AssetBundleWrapper& bundle, const std::string& assetName) {
    if constexpr (std::is_same_v<T, ui::Sprite>)
      return ui::Sprites::Find(assetName);  // pictures come with the program, not in bundles
    else
      return bundle.LoadAsset<std::remove_const_t<T>>(assetName);
  }

 private:
  using Event = core::Event<const Asset&>;

  static core::Task<> Await(Pointer promise, BundleTask loading) {
    if (const auto bundle = co_await std::move(loading)) promise->Complete(Load(*bundle, promise->AssetName));
  }

  Asset _value;
  mutable Asset _default;
  std::function<Asset()> _defaultFunction;
  std::unique_ptr<Event> _completed = std::make_unique<Event>();
};

using SpritePromise = AssetPromise<ui::Sprite>::Pointer;

// A promise for a picture that is available already.
inline SpritePromise Ready(std::shared_ptr<ui::Sprite> sprite) {
  return std::make_shared<AssetPromise<ui::Sprite>>(std::move(sprite));
}

}  // namespace assets
