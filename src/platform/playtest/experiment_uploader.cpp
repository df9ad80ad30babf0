#include "platform/playtest/experiment_uploader.h"

#include "engine/core/delay.h"
#include "platform/playtest/screen_capture.h"

namespace platform {

core::Task<> ExperimentUploader::CreateRecording() {
  try {
    co_await _services.Api->CreateRecording(_metadata);
    co_return;
  } catch (const PlaytestServiceError& error) {
    if (error.StatusCode != 409) throw;
  }
  // An earlier run created this recording. If that run saved no state before it ended, the service knows more
  // about the recording than this device.
  if (!_metadata->Finished && !_services.Cache->HasExperimentState(*_metadata))
    _metadata->UpdateFromRecording(co_await _services.Api->GetRecording(_metadata));
}

core::Task<bool> ExperimentUploader::RegisterRecording() {
  if (_isRegistered) co_return true;
  if (_creation.IsEnded()) _creation = CreateRecording();  // not yet begun, or it failed
  try {
    co_await _creation;
    _isRegistered = true;
  } catch (const core::Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    _services.Logger->LogError(error, "Failed to create recording for experiment {0}",
                               {_metadata->ExperimentId});
  }
  co_return _isRegistered;
}

void ExperimentUploader::StartProgressiveUpload(std::shared_ptr<const Recording> recording) {
  _progressive = core::CancelSource();
  _progressiveUpload = UploadArchives(std::move(recording), _progressive.Token());
  _progressiveUpload.Forget();
}

core::Task<> ExperimentUploader::CancelProgressiveUpload() {
  _progressive.Cancel();
  return _progressiveUpload.Ended();
}

core::Task<> ExperimentUploader::UploadArchives(std::shared_ptr<const Recording> recording,
                                                core::CancelToken token) {
  if (!co_await RegisterRecording()) co_return;
  for (size_t next = 0;;) {
    token.ThrowIfCancelled();
    if (next == recording->archives.size()) {
      co_await core::Delay(_metadata->FlushIntervalMs / 1000., token);
      continue;
    }
    const auto archive = recording->archives[next++];
    co_await archive.Ended();
    if (!archive.HasSucceeded()) continue;
    std::vector<std::filesystem::path> files{archive.Get()};
    co_await UploadFiles(std::move(files), token);
  }
}

core::Task<bool> ExperimentUploader::UploadFiles(std::vector<std::filesystem::path> files,
                                                 core::CancelToken token) {
  const UploadFilesResult result =
      co_await _services.Files->UploadFilesAsync(std::move(files), _metadata, token);
  for (const auto& file : result.Succeeded) _services.Cache->DeleteCachedFile(file);
  co_return result.AllSucceeded();
}

core::Task<bool> ExperimentUploader::UploadDataAsync(std::shared_ptr<const Recording> recording,
                                                     core::CancelToken token) {
  auto timer = _services.UploadTimer.Begin();
  std::string outcome = "failed";
  try {
    outcome = co_await UploadRest(std::move(recording), token);
  } catch (const core::Cancelled&) {
    _services.Logger->LogDebug("Upload cancelled");
    co_return false;
  } catch (const std::exception& error) {
    _services.Logger->LogError(error, "Upload failed");
  }
  timer.Stop(HistogramTags(outcome));
  co_return outcome == "success";
}

// Returns the outcome: "success", or what went wrong.
core::Task<const char*> ExperimentUploader::UploadRest(std::shared_ptr<const Recording> recording,
                                                       core::CancelToken token) {
  co_await CancelProgressiveUpload();
  for (const auto& archive : std::vector(recording->archives)) co_await archive.Ended();
  token.ThrowIfCancelled();
  if (!co_await RegisterRecording()) co_return "no_recording";
  if (!co_await UploadFiles(_services.Cache->GetCachedFiles(*_metadata), token)) co_return "partial";
  co_await _services.Cache->DeleteCachedRecording(*_metadata);
  NotifyRecordingFinished();
  co_return "success";
}

void ExperimentUploader::NotifyRecordingFinished() const {
  if (!_isRegistered) return;
  _services.Api->UpdateRecording(_metadata).Then([logger = _services.Logger](const core::Task<>& update) {
    if (update.HasFailed()) logger->LogWarning("Failed to update recording");
  });
}

}  // namespace platform
