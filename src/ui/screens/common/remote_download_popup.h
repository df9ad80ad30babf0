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
  LocalizationArguments Failure{"download_failed_message", {}};
};

// A running download in words and numbers.
class DownloadProgress {
 public:
  explicit DownloadProgress(uint64_t totalBytes = 0);

  float Share(uint64_t loadedBytes) const;                                  // up to 1
  std::string Text(uint64_t loadedBytes, std::string_view decimals) const;  // "1.5/12 MB"
  int32_t SecondsLeft(uint64_t loadedBytes);  // by the speed since the first call; 0: not known yet

 private:
  uint64_t _total = 0, _loadedAtStart = 0;
  std::string _totalText;
  MetagameUtil::SizeFormat _format{};
  std::optional<double> _startedAt;
};

class RemoteDownloadPopupView : public PopupView {
 public:
  static RemoteDownloadPopupView& Create(const RemoteDownloadTexts& texts, uint64_t size);

  core::Event<> RetryClicked, Updated;  // `Updated`: each frame

  void SetupProgress(uint64_t sizeInBytes);
  void SetupError(const LocalizationArguments& message);

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<Text> _textProgress, _textRemaining;
  core::Ref<Bar> _progressBar;
  core::Ref<core::SceneObject> _retryButton;
  DownloadProgress _progress;
};

// What the player can do during a download. Hiding the popup also gives up what the download was needed for.
enum class WhileDownloading : uint8_t { Cancel, Hide, Wait };

// Shows a download's progress, and closes when it ends. After a failure, the player may try again.
class RemoteDownloadPopupViewController : public PopupViewController<RemoteDownloadPopupView> {
 public:
  RemoteDownloadPopupViewController(std::shared_ptr<assets::Downloader> downloader,
                                    const RemoteDownloadTexts& texts, WhileDownloading choice);

  core::Event<> Hidden;  // raised if hidden by the player; the download goes on

  void Destroy() override;

 private:
  void OnUpdate();
  void OnRetry() { _downloader->Retry(); }
  void OnFailed() { TView().SetupError(_failure); }

  const std::shared_ptr<assets::Downloader> _downloader;
  const WhileDownloading _choice;
  const LocalizationArguments _failure;
};

// Downloads bundles before a screen goes on. Returns true once they are ready. The popup shows only if
// something must be downloaded, above whatever lies on `screen`. Without a screen, there is no popup and no
// second try.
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
