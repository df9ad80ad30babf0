#pragma once

#include "assets/factories/downloader.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/popup/popup.h"

namespace assets {
class RemoteBundleAssetsFactory;
}

namespace ui {

class Bar;

struct RemoteDownloadTexts {
  std::string_view Title = "download_generic_title";
  LocalizationArguments Headline{"download_generic_description", {}};  // without a key: none
  std::string_view Description = "";
};

class RemoteDownloadPopupView : public PopupView {
 public:
  static RemoteDownloadPopupView& Create(const RemoteDownloadTexts& texts, uint64_t size);

  core::Event<> RetryClicked, Updated;  // each frame

  void SetupProgress(uint64_t sizeInBytes);
  void SetupError();

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<Text> _textProgress;
  core::Ref<Bar> _progressBar;
  core::Ref<core::SceneObject> _retryButton;
  uint64_t _maxSizeInBytes = 0;
  std::string _maxSizeText;
  MetagameUtil::SizeFormat _maxSizeFormat{};
};

// What a player may do while he waits.
enum class WhileDownloading : uint8_t { Cancel, Hide, Wait };

// Shows how far a download is, and ends with it. After a failure the player may try again.
class RemoteDownloadPopupViewController : public PopupViewController<RemoteDownloadPopupView> {
 public:
  RemoteDownloadPopupViewController(std::shared_ptr<assets::Downloader> downloader,
                                    const RemoteDownloadTexts& texts, WhileDownloading choice);

  void Destroy() override;

 private:
  void OnUpdate();
  void OnRetry() { _downloader->Retry(); }
  void OnFailed() { TView().SetupError(); }

  const std::shared_ptr<assets::Downloader> _downloader;
  const WhileDownloading _choice;
};

// Has bundles ready before a screen goes on: true once they are. The popup shows only if something must be
// downloaded, and over whatever lies on the screen; without a screen the download runs alone, with one try.
//
//   const auto bundles = core::Make<assets::Downloader>(names, _services->AssetBundleLibrary);
//   if (!co_await DownloadBehindPopup(this, bundles)) co_return;  // the player didn't want to wait
core::Task<bool> DownloadBehindPopup(core::Ref<ViewController> screen,
                                     std::shared_ptr<assets::Downloader> downloader,
                                     RemoteDownloadTexts texts = {},
                                     WhileDownloading choice = WhileDownloading::Cancel);
core::Task<bool> DownloadBehindPopup(core::Ref<ViewController> screen,
                                     assets::RemoteBundleAssetsFactory& factory,
                                     RemoteDownloadTexts texts = {},
                                     WhileDownloading choice = WhileDownloading::Cancel);

}  // namespace ui
