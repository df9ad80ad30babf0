#pragma once

#include "assets/factories/asset_promise.h"
#include "engine/core/behaviour.h"
#include "engine/ui/image.h"

namespace assets {

// A ball that fills up while bundles are being loaded.
class CircularLoaderView : public core::Behaviour, public IDownloadProgressListener {
 public:
  static CircularLoaderView& Create(core::Transform& parent, float size = 120);  // hidden

  core::Ref<ui::Image> DefaultImage;  // shows the default picture while the promised one loads

  void Present(std::vector<std::string> assetBundles,
               std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary);
  void Dismiss();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnDownloadProgressChanged(const DownloadProgress& progress) override;
  void OnDownloadCompleted() override {}  // whoever called Present calls Dismiss
  void OnDownloadNotFound() override {}

  core::Ref<ui::Image> _loadingFill;
  std::vector<std::string> _assetBundles;
  std::shared_ptr<IAssetBundleLibrary> _assetBundleLibrary;
  core::Ref<core::RunningRoutine> _listening;
};

// Shows promised pictures in an image, always the one that was set last. Until that is loaded, the image
// shows nothing, a placeholder, or a loader over it.
//
//   _bag.emplace(*_bagImage, *_bagLoaderView);
//   _bag->SetSprite(bags.GetBagSpritePromise(type));
class SpritePromiseImageWrapper {
 public:
  explicit SpritePromiseImageWrapper(ui::Image& image, std::shared_ptr<ui::Sprite> placeholder = nullptr)
      : _image(&image), _placeholder(std::move(placeholder)) {}
  SpritePromiseImageWrapper(ui::Image& image, CircularLoaderView& loader)
      : _image(&image), _loader(&loader) {}
  SpritePromiseImageWrapper(const SpritePromiseImageWrapper&) = delete;
  ~SpritePromiseImageWrapper() { SetSprite(nullptr); }

  bool KeepImageVisibleWhileLoading = false;  // grey under the loader

  void SetSprite(SpritePromise promise);  // null: stops waiting for the last one

 private:
  void Wait(const AssetPromise<ui::Sprite>& promise);
  void Show(const std::shared_ptr<ui::Sprite>& sprite);
  void StopWaiting();

  const core::Ref<ui::Image> _image;
  const std::shared_ptr<ui::Sprite> _placeholder;
  const core::Ref<CircularLoaderView> _loader;
  std::optional<core::Color> _originalColor;  // the image's colour before it became grey
  SpritePromise _promise;
  core::Connection _completing;
};

}  // namespace assets
