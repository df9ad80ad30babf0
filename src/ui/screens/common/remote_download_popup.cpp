/*
 * Shows a popup with progress, remaining time and a retry button while bundles load, and turns the
 * outcome into a task of bool. DownloadBehindPopup starts the download and opens the popup if it
 * is needed or if loading fails. The controller then passes the downloader's bytes to the view at
 * each update, and DownloadProgress makes the share, the text and the estimate from them. Closing
 * the popup either cancels the download or lets it go on, depending on WhileDownloading.
 */
#include "ui/screens/common/remote_download_popup.h"

#include "assets/factories/remote_bundle_assets_factory.h"
#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/theme/widgets.h"

namespace ui {

// The format found for the total is kept and used for the loaded bytes too, so both numbers read
// alike.
DownloadProgress::DownloadProgress(uint64_t totalBytes) : _total(totalBytes) {
  std::tie(_totalText, _format) = MetagameUtil::FormatBytesWithSuffix(totalBytes, "N0");
}

// Returns 1 if there is nothing to download: files that are here only have to be opened.
float DownloadProgress::Share(uint64_t loadedBytes) const {
  return _total == 0 ? 1 : std::min(static_cast<float>(loadedBytes) / static_cast<float>(_total), 1.0f);
}

std::string DownloadProgress::Text(uint64_t loadedBytes, std::string_view decimals) const {
  return MetagameUtil::FormatBytes(loadedBytes, _format, decimals) + "/" + _totalText;
}

// Estimates from the average speed since the start. If 25 of 100 MB took 10 s, the other 75 MB
// need 75 * 10 / 25 = 30 s. Returns 0 if there is no estimate yet or nothing is left.
int32_t DownloadProgress::SecondsLeft(uint64_t loadedBytes) {
  const double now = core::Time::UnscaledNow();
  // Starting over here also keeps the unsigned subtraction below from wrapping around.
  if (!_startedAt || loadedBytes < _loadedAtStart) {  // the download has begun anew
    _startedAt = now;
    _loadedAtStart = loadedBytes;
  }
  const double seconds = now - *_startedAt, loaded = static_cast<double>(loadedBytes - _loadedAtStart);
  constexpr double settled = 1;  // seconds until the measured speed is reliable
  // Rules out a division by zero, and a wrapped difference once the total is reached.
  if (seconds < settled || loaded <= 0 || loadedBytes >= _total) return 0;
  // Rounded up, so that a short rest gives 1 and not the 0 that means no estimate.
  return core::CeilToInt32(static_cast<double>(_total - loadedBytes) * seconds / loaded);
}

// The button to try again stands where the bar was, so that the popup keeps its size.
RemoteDownloadPopupView& RemoteDownloadPopupView::Create(const RemoteDownloadTexts& texts, uint64_t size) {
  auto& view = PopupView::Create<RemoteDownloadPopupView>("RemoteDownloadPopupView", texts.Title);
  if (!texts.Headline.Key.empty())
    Localizer::ApplyLocalization(&view.AddText("", theme::Strong(theme::Ink, 52).Wrapped()), texts.Headline);
  if (!texts.Description.empty()) view.AddText(texts.Description);
  view._textProgress = &view.AddText("");
  view._textRemaining = &view.AddText("");
  view._textRemaining->GetObject().SetActive(false);
  RectTransform& foot = RectTransform::Create("foot", &view.Panel());
  foot.SetHints({.preferred = {800, theme::ButtonHeight}});
  view._progressBar = &theme::Place(theme::CreateProgressBar(foot), {0, 0}, {800, 64});
  AnimatedButton& retry = CreateTextButton(foot, "Retry", "build_popup_try_again_button");
  retry.Clicked.Add<&RemoteDownloadPopupView::RetryClicked>(&view);
  view._retryButton = &retry.GetObject();

  view._progress = DownloadProgress(size);
  // Needs _progress from the line above. It also hides the retry button and starts the clock of
  // the estimate.
  view.SetupProgress(0);
  return view;
}

// Undoes SetupError too, so a retry needs no reset of its own. Without an estimate, the text for
// the remaining time stays as it was.
void RemoteDownloadPopupView::SetupProgress(uint64_t sizeInBytes) {
  _retryButton->SetActive(false);
  _progressBar->GetObject().SetActive(true);
  _progressBar->value = _progress.Share(sizeInBytes);
  _textProgress->SetText(_progress.Text(sizeInBytes, "N0"));
  const int32_t seconds = _progress.SecondsLeft(sizeInBytes);
  if (seconds <= 0) return;
  _textRemaining->GetObject().SetActive(true);
  Localizer::ApplyLocalization(_textRemaining.Get(), "download_remaining_timer",
                               {MetagameUtil::PrettyStringFromSeconds(seconds)});
}

// The player may then leave, even if they had to wait for the download.
void RemoteDownloadPopupView::SetupError(const LocalizationArguments& message) {
  SetupCloseButton(true);
  _progressBar->GetObject().SetActive(false);
  _retryButton->SetActive(true);
  _textRemaining->GetObject().SetActive(false);
  // The message takes the place of the byte count, which the next SetupProgress writes again.
  Localizer::ApplyLocalization(_textProgress.Get(), message);
}

// The base class is initialized before the members, so the total size is read before the pointer
// is moved away. The body has to use _downloader, as the parameter is empty by then.
RemoteDownloadPopupViewController::RemoteDownloadPopupViewController(
    std::shared_ptr<assets::Downloader> downloader, const RemoteDownloadTexts& texts, WhileDownloading choice)
    : PopupViewController(RemoteDownloadPopupView::Create(texts, downloader->TotalSize())),
      _downloader(std::move(downloader)),
      _choice(choice),
      _failure(texts.Failure) {
  TView().SetupCloseButton(choice != WhileDownloading::Wait);
  TView().Updated.Add<&RemoteDownloadPopupViewController::OnUpdate>(this);
  TView().RetryClicked.Add<&RemoteDownloadPopupViewController::OnRetry>(this);
  _downloader->DownloadFailed.Add<&RemoteDownloadPopupViewController::OnFailed>(this);
  _downloader->Result().Then(this, [this] { Close(); });
  // The download may have failed before the handler was connected, and that event would be missed.
  if (_downloader->HasFailed()) OnFailed();
}

// Only a download that may be hidden and hasn't failed survives the popup. Hidden is raised just
// while it still runs, since an ended download reports through its result.
void RemoteDownloadPopupViewController::Destroy() {
  PopupViewController::Destroy();
  if (_choice != WhileDownloading::Hide || _downloader->HasFailed()) return _downloader->Cancel();
  if (!_downloader->Result().IsEnded()) Hidden();
}

void RemoteDownloadPopupViewController::OnUpdate() {
  // After a failure, an update would otherwise replace the message and the retry button with the
  // bar again.
  if (!_downloader->HasFailed()) TView().SetupProgress(_downloader->DownloadedBytes());
}

// The task ends with the download's result, or with false when the player hides the popup and the
// download continues. Arguments are taken by value because the coroutine outlives the caller's
// statement.
core::Task<bool> DownloadBehindPopup(core::Ref<ViewController> screen,
                                     std::shared_ptr<assets::Downloader> downloader,
                                     RemoteDownloadTexts texts, WhileDownloading choice) {
  core::Ref<ViewController> popup;
  core::CompletionSource<bool> ended;
  // Declared outside the lambda, so that the connections last beyond the call of show.
  core::Connection hiding, closing;
  const auto show = [&] {
    if (popup) return;  // the popup shows failures itself
    // With no screen left, nobody could retry, so the download is cancelled.
    if (!screen) return downloader->Cancel();
    const auto made = core::Make<RemoteDownloadPopupViewController>(downloader, texts, choice);
    popup = made.get();
    hiding = made->Hidden.Add([ended] { ended.Complete(false); });
    if (choice == WhileDownloading::Hide)  // Hidden comes later: the download may end while the popup fades
      closing = made->TView().CloseClicked.Add([ended] { ended.Complete(false); });
    screen->PresentOnTop(made);
  };
  const core::Task<bool> result = downloader->StartDownload();
  const core::Connection failing = downloader->DownloadFailed.Add(show);
  // A failure during StartDownload came before the connection above, so it is checked here. If no
  // download is needed, the popup appears only on a later failure.
  if (!result.IsEnded() && (downloader->HasFailed() || (screen && downloader->WillNeedDownload()))) show();
  result.Then([ended](const core::Task<bool>& loaded) {
    loaded.IsCancelled() ? ended.Cancel() : ended.Complete(loaded.Get());
  });
  const core::Task<bool> waiting = ended.GetTask();
  co_return co_await waiting;
}

// Requests the bundle first and then asks for its downloader. If there is none, the answer is
// known at once: whether the bundle is here.
core::Task<bool> DownloadBehindPopup(core::Ref<ViewController> screen,
                                     assets::RemoteBundleAssetsFactory& factory, RemoteDownloadTexts texts,
                                     WhileDownloading choice) {
  factory.DownloadAssetBundle();
  if (const auto downloader = factory.BundleDownloader())
    return DownloadBehindPopup(screen, downloader, texts, choice);
  return core::Task<bool>::Completed(factory.IsBundleDownloaded());
}

}  // namespace ui
