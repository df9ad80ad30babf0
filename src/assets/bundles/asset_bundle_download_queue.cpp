/*
 * Downloads asset bundles through a queue that limits how many run at once, retries failures and
 * can be paused. DownloadBundle answers from the cache or adds a Download to the waiting list.
 * StartDownloads moves entries to the running list and starts Run, which awaits Fetch, then either
 * queues the entry again or settles its result, and calls StartDownloads to fill the free place.
 * The settings are looked up at each decision, so a changed limit counts from the next one.
 */
#include "assets/bundles/asset_bundle_download_queue.h"

#include "assets/bundles/bundle_sources.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/http/http_client.h"

namespace assets {

// One request, kept through all its attempts. The caller's `cancel` ends the whole request, while
// `attempt` ends only the current try, and `result` is settled once at the very end.
struct AssetBundleDownloadQueue::Download {
  std::string url;
  std::shared_ptr<const AssetBundleState> state;
  AssetBundleInfo info;  // as it was when the bundle was requested
  core::CancelToken cancel;
  core::CompletionSource<std::shared_ptr<AssetBundleWrapper>> result;
  core::CancelSource attempt;
  int32_t retries = 0;
  // Shared separately so that the progress callback can hold the counter without holding the
  // Download.
  std::shared_ptr<std::atomic<uint64_t>> received = std::make_shared<std::atomic<uint64_t>>(0);
};

BundleTask AssetBundleDownloadQueue::DownloadBundle(std::string url,
                                                    std::shared_ptr<const AssetBundleState> state,
                                                    core::CancelToken cancelDownloadToken,
                                                    bool skipQueuePosition) {
  if (auto bundle = OpenCached(state->AssetBundleInfo)) return BundleTask::Completed(std::move(bundle));
  const auto download = std::make_shared<Download>();
  download->url = std::move(url);
  // Copied before the next line moves the state away.
  download->info = state->AssetBundleInfo;
  download->state = std::move(state);
  download->cancel = cancelDownloadToken;
  download->result.CancelWith(cancelDownloadToken);
  const BundleTask task = download->result.GetTask();
  _bundlesWaitingToDownload.insert(
      skipQueuePosition ? _bundlesWaitingToDownload.begin() : _bundlesWaitingToDownload.end(), download);
  StartDownloads();
  return task;
}

bool AssetBundleDownloadQueue::SetBundleToFirstInQueue(std::string_view bundleName) {
  auto& waiting = _bundlesWaitingToDownload;
  const auto found =
      std::ranges::find_if(waiting, [&](const auto& download) { return download->info.Name == bundleName; });
  if (found == waiting.end()) return false;
  // Brings one entry to the front and keeps the order of the others: A B C D with C chosen becomes
  // C A B D. A bundle that is already running isn't in this list and gives false.
  std::rotate(waiting.begin(), found, found + 1);
  return true;
}

void AssetBundleDownloadQueue::StopAllDownloads() {
  // Pausing comes first, and the running list is emptied before any attempt is cancelled, so a Run
  // that ends because of this can't start another download. The stopped ones go ahead of those
  // waiting, in their old order, to be resumed first.
  _paused = true;
  const auto stopped = std::exchange(_bundlesDownloading, {});
  _bundlesWaitingToDownload.insert(_bundlesWaitingToDownload.begin(), stopped.begin(), stopped.end());
  for (const auto& download : stopped) download->attempt.Cancel();
}

void AssetBundleDownloadQueue::RestartDownloads() {
  _paused = false;
  StartDownloads();
}

// Gives 0 for a bundle that waits and nothing for one in neither list. Cancelled entries are
// passed over, as they stay in the waiting list until their turn comes.
std::optional<uint64_t> AssetBundleDownloadQueue::Progress(std::string_view bundleName) const {
  const auto find = [&](const auto& downloads) -> std::optional<uint64_t> {
    for (const auto& download : downloads)
      if (download->info.Name == bundleName && !download->cancel.IsCancelled())
        return download->received->load();
    return std::nullopt;
  };
  const auto running = find(_bundlesDownloading);
  return running ? running : find(_bundlesWaitingToDownload);
}

void AssetBundleDownloadQueue::StartDownloads() {
  const auto& settings = _configuration->RemoteConfiguration().BundleDownloadQueueConfiguration;
  // Without the queue enabled there is no limit. A limit of 0 or less counts as 1, or nothing
  // would ever start.
  const size_t most = settings.Enabled ? std::max(settings.MaxConcurrentDownload, 1) : SIZE_MAX;
  while (!_paused && !_bundlesWaitingToDownload.empty() && _bundlesDownloading.size() < most) {
    const auto next = _bundlesWaitingToDownload.front();
    _bundlesWaitingToDownload.pop_front();
    // The result needs no settling here, since CancelWith has tied it to the same token.
    if (next->cancel.IsCancelled()) continue;
    // Listed before Run starts, because Run takes it off this list when it ends.
    _bundlesDownloading.push_back(next);
    Run(next).Forget();
  }
}

core::Task<> AssetBundleDownloadQueue::Run(std::shared_ptr<Download> download) {
  download->attempt = core::CancelSource{download->cancel};
  // Kept as a local because RestartDownloads may give the download a new `attempt` while this one
  // is still ending. The old token still tells that this try was stopped.
  const core::CancelToken stop = download->attempt.Token();
  const BundleTask attempt = Fetch(download, stop);
  co_await attempt.Ended();
  // If StopAllDownloads has stopped this attempt, the download is in the queue again.
  if (stop.IsCancelled() && !download->cancel.IsCancelled()) co_return;
  std::erase(_bundlesDownloading, download);
  *download->received = 0;
  const auto& settings = _configuration->RemoteConfiguration().BundleDownloadQueueConfiguration;
  // With MaxRetries at 2 a bundle gets up to three attempts, and only the last failure reaches the
  // caller. A retry goes to the back of the queue, behind the others waiting.
  const bool isRetried = attempt.HasFailed() && settings.Enabled && download->retries < settings.MaxRetries;
  if (isRetried) {
    ++download->retries;
    _bundlesWaitingToDownload.push_back(download);
  }
  StartDownloads();
  if (isRetried) co_return;
  if (!attempt.HasSucceeded())
    download->result.Fail(attempt.Error());
  else
    download->result.Complete(attempt.Get());
}

BundleTask AssetBundleDownloadQueue::Fetch(std::shared_ptr<Download> download, core::CancelToken stop) {
  // Refers into the Download, which the coroutine's own shared pointer keeps alive across the
  // awaits.
  const AssetBundleInfo& info = download->info;
  std::shared_ptr<AssetBundleWrapper> bundle = OpenCached(info);
  if (bundle) co_return bundle;  // it arrived just as all downloads were stopped
  AssetBundleDownload report;
  report.Name = info.Name;
  report.Url = download->url;
  report.IsEssential = info.IsEssential;
  const double start = core::Time::Real();
  // The intent is taken from the shared state when the attempt ends, unlike `info`, which is the
  // copy made at the request.
  const auto finish = [&] {
    report.Duration = core::Time::Real() - start;
    report.BundleLoadIntent = download->state->BundleLoadIntent();
  };
  try {
    http::Request request{.url = report.Url, .patience = kDownloadPatience};
    request.onProgress = [received = download->received](uint64_t bytes) { *received = bytes; };
    http::Response response = co_await http::Send(std::move(request), stop);
    report.StatusCode = response.status;
    report.DownloadedBytes = response.body.size();
    report.Progress =
        static_cast<float>(response.body.size()) / static_cast<float>(std::max<uint64_t>(info.Size, 1));
    if (!response.HasAnswer()) throw AssetBundleNetworkException(response.error);
    if (!response.IsSuccess()) throw AssetBundleNetworkException("HTTP " + std::to_string(response.status));
    // Opened before it is stored, so content that fails the checks in Open never gets into the
    // cache.
    bundle = Open(info, response.body);
    co_await _cache->Store(info.Cached(), std::move(response.body), bundle);
  } catch (const core::Cancelled&) {
    const auto& settings = _configuration->RemoteConfiguration().BundleDownloadQueueConfiguration;
    // A cancelled attempt is reported as an error only if the caller cancelled it while the queue
    // is disabled. With the queue enabled, or after StopAllDownloads, it ends without a report.
    if (settings.Enabled || !download->cancel.IsCancelled()) throw;
    report.DownloadedBytes = download->received->load();
    finish();
    core::Guarded("AssetBundleDownloadError",
                  [&] { BundleDownloadError(report, AssetBundleNetworkException("Request aborted")); });
    throw;
  } catch (const std::exception& error) {
    finish();
    core::Guarded("AssetBundleDownloadError", [&] { BundleDownloadError(report, error); });
    // Failures of the network, the checks and the cache all leave here as one type, with the
    // message kept.
    throw AssetBundleNetworkException(error.what());
  }
  finish();
  core::Guarded("AssetBundleDownloaded", [&] { BundleDownloaded(report); });
  co_return bundle;
}

std::shared_ptr<AssetBundleWrapper> AssetBundleDownloadQueue::Open(const AssetBundleInfo& info,
                                                                   const std::string& content) const {
  // The checksum is compared only if the configuration asks for it; content that isn't a JSON
  // object is refused in either case.
  if (_configuration->RemoteConfiguration().AssetBundleConfiguration.CRCCheckEnabled &&
      BundleCrc(content) != info.Crc)
    throw AssetBundleNetworkException("CRC mismatch");
  json::Value records = json::Parse(content, info.Name);
  if (!records.IsObject()) throw AssetBundleNetworkException("no bundle");
  return std::make_shared<AssetBundleWrapper>(info.Name, std::move(records));
}

// Returns null for a missing copy and for a damaged one, so callers simply go on to download. The
// damaged copy is deleted first, or it would be tried again on the next request.
std::shared_ptr<AssetBundleWrapper> AssetBundleDownloadQueue::OpenCached(const AssetBundleInfo& info) try {
  const auto content = _cache->Read(info.Cached());
  if (!content) return nullptr;
  auto bundle = Open(info, *content);
  _cache->KeepFor(info.Cached(), bundle);
  return bundle;
} catch (const core::Error& error) {
  logging::Warning("The copy of {bundle} is damaged and comes anew: {reason}", {info.Name, error.what()});
  _cache->Delete(info.Cached());
  return nullptr;
}

}  // namespace assets
