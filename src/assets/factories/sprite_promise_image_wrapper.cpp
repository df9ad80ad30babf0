/*
 * Fills an image with a picture that may still be downloading, and shows progress meanwhile.
 * SetSprite ends the previous wait, sets up the loading look if the promise is pending, and
 * subscribes to its completion, which leads to Show. The loader's listening is tied to its object
 * being active: switching it on starts it, switching it off stops it.
 */
#include "assets/factories/sprite_promise_image_wrapper.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "ui/theme/widgets.h"

namespace assets {

constexpr core::Color kLoadingColor{0.38f, 0.38f, 0.38f};

// _loadingFill must be set before the object is switched on, because OnEnable writes to it.
CircularLoaderView& CircularLoaderView::Create(core::Transform& parent, float size) {
  auto& ball = ui::theme::CreateIcon(parent, "ball", size);
  ball.color = kLoadingColor;
  auto& fill = ui::theme::CreateIcon(ball, "ball", size);
  fill.type = ui::Image::Type::Filled;
  ball.GetObject().SetActive(false);  // off until the view is complete
  auto& view = ball.GetObject().Add<CircularLoaderView>();
  view._loadingFill = &fill;
  return view;
}

void CircularLoaderView::Present(std::vector<std::string> assetBundles,
                                 std::shared_ptr<IAssetBundleLibrary> assetBundleLibrary) {
  // Switching off first stops listening for the old bundles and makes the later SetActive(true)
  // run OnEnable again, even if the loader was already showing.
  Dismiss();
  _assetBundles = std::move(assetBundles);
  _assetBundleLibrary = std::move(assetBundleLibrary);
  GetObject().SetActive(true);
}
void CircularLoaderView::Dismiss() { GetObject().SetActive(false); }

void CircularLoaderView::OnEnable() {
  _loadingFill->fillAmount = 0;
  if (_assetBundleLibrary)
    _listening = _assetBundleLibrary->SetBundleDownloadProgressListenerForMany(_assetBundles, this);
}
void CircularLoaderView::OnDisable() {
  if (_listening) _listening->Stop();
}
void CircularLoaderView::OnDownloadProgressChanged(const DownloadProgress& progress) {
  // Skips an unknown total, which would divide by zero. 30 of 120 bytes fill a quarter.
  if (progress.TotalBytes > 0)
    _loadingFill->fillAmount =
        static_cast<float>(progress.DownloadedBytes) / static_cast<float>(progress.TotalBytes);
}

void SpritePromiseImageWrapper::SetSprite(SpritePromise promise) {
  // Must come before Wait: it restores the image's colour, so Wait never saves the loading grey as
  // the original.
  StopWaiting();
  _promise = std::move(promise);
  if (!_promise || !_image) return;
  if (!_promise->HasCompleted()) Wait(*_promise);
  // The callback holds this, so StopWaiting has to disconnect it before the wrapper goes away. The
  // destructor does so through SetSprite(nullptr).
  _completing = _promise->OnComplete([this](const auto& sprite) { Show(sprite); });
}

void SpritePromiseImageWrapper::Wait(const AssetPromise<ui::Sprite>& promise) {
  // With neither a placeholder nor a visible image under the loader, the image stays off until
  // Show.
  _image->SetEnabled(_placeholder || (_loader && KeepImageVisibleWhileLoading));
  if (_placeholder) _image->sprite = _placeholder;
  if (!_loader) return;
  if (KeepImageVisibleWhileLoading) {
    _image->sprite = nullptr;
    _originalColor = std::exchange(_image->color, kLoadingColor);
  }
  if (const auto standIn = _loader->DefaultImage ? promise.AssetOrDefault() : nullptr)
    _loader->DefaultImage->sprite = standIn;
  _loader->Present({promise.AssetBundle}, promise.AssetBundleLibrary);
}

void SpritePromiseImageWrapper::Show(const std::shared_ptr<ui::Sprite>& sprite) {
  StopWaiting();
  if (!_image) return;
  _image->SetEnabled(true);
  _image->sprite = sprite;
}

void SpritePromiseImageWrapper::StopWaiting() {
  _completing.Disconnect();
  if (_originalColor && _image) _image->color = *_originalColor;
  _originalColor.reset();
  if (_loader) _loader->Dismiss();
}

}  // namespace assets
