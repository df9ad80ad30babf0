#include "platform/playtest/playtest_manager.h"

#include "platform/playtest/screen_capture.h"

namespace platform {

PlaytestManager::PlaytestManager(Services services, IPlatformTelemetry& telemetry,
                                 const PlaytestOptions& options, std::filesystem::path folder)
    : _services(std::move(services)),
      _api(core::Make<PlaytestAPIRouter>(_services.Logger->Extend(), _services.NetworkClient)),
      _cache(core::Make<CacheManager>(std::move(folder), _workers, MakeLogger("[CacheManager]"), telemetry)),
      _files(core::Make<AWSS3Uploader>(_workers, MakeLogger("[AWSS3Uploader]"), _services.NetworkClient, _api,
                                       telemetry)),
      _uploadTimer("orvane.platform.sdk.playtest.upload.experiment_duration", &telemetry, {}),
      _dataRecorders(MakeDataRecorders(_services.DeviceInfo->System.TotalMemorySize,
                                       options.RecordAnalytics ? _services.Analytics : nullptr)) {
  _services.Logger->WithPrefix("[Playtest]");
  _trigger->OnTriggered.Add<&PlaytestManager::Start>(this);
  _trigger->OnStopped.Add<&PlaytestManager::OnStopped>(this);
  _trigger->OnAborted.Add<&PlaytestManager::OnAborted>(this);
  _services.Analytics->AddLogger(_trigger);
  _services.Application->LowMemoryWarningReceived.Add<&PlaytestManager::DisableDueToLowMemory>(this);
  _services.Application->ApplicationEnteredBackground.Add<&PlaytestManager::AppBackground>(this);
  _cache->OnCacheFailed.Add<&PlaytestManager::DisableDueToDiskWriteFailure>(this);
  if (GraphicsApi().empty()) {
    _services.Logger->LogWarning(
        "Screen capture is not supported on this device's graphics configuration; the recording will not "
        "include screen frames.");
    _services.Analytics->SendEvent(
        "Playtest:UnsupportedGraphicsDevice",
        {{"graphics_device_type", "Null"},
         {"graphics_device_name", _services.DeviceInfo->System.GPUName},
         {"platform", std::string(core::Name(_services.DeviceInfo->System.Platform))}});
  }
  Initialize().Forget();
}

std::shared_ptr<IPlatformLogger> PlaytestManager::MakeLogger(const char* prefix) const {
  const auto logger = _services.Logger->Extend();
  logger->WithPrefix(prefix);
  return logger;
}

std::shared_ptr<ExperimentUploader> PlaytestManager::MakeUploader(
    const std::shared_ptr<ExperimentMetadata>& metadata) const {
  return core::Make<ExperimentUploader>(
      metadata,
      ExperimentUploader::Services{_api, _files, _cache, MakeLogger("[ExperimentUploader]"), _uploadTimer});
}

core::Task<> PlaytestManager::Initialize() {
  const DeviceInformation device(*_services.DeviceInfo, *_services.Identification,
                                 *_services.TrackingTransparency);
  // The scan must end before anything is recorded, because it deletes empty folders.
  const auto scan = _cache->TryGetCachedRecordings();
  co_await scan.Ended();
  if (!scan.HasSucceeded()) {
    _services.Logger->LogWarning("Failed to initialize cached recordings");
  } else {
    for (const auto& metadata : scan.Get()) {
      metadata->DeviceInfo = device;
      _waiting.push_back(std::make_shared<Recording>(Recording{.metadata = metadata}));
    }
    UploadRecordings().Forget();
  }
  _trigger->AddExperiments(co_await _api->GetConfig(device));
}

void PlaytestManager::Start(const Experiment& experiment, const std::string& eventName) {
  if (_isDisabled) return;
  if (_current) _current->recorder->FinishRecording();
  _upload.Cancel();  // leaves the network to the player and the new recording

  const auto recording = std::make_shared<Recording>();
  recording->metadata = std::make_shared<ExperimentMetadata>(*experiment);
  recording->metadata->DeviceInfo =
      DeviceInformation(*_services.DeviceInfo, *_services.Identification, *_services.TrackingTransparency);
  recording->recorder = core::Make<ExperimentRecorder>(
      recording->metadata,
      ExperimentRecorder::Services{_workers, _dataRecorders, _cache, MakeLogger("[ExperimentRecorder]")});
  recording->uploader = MakeUploader(recording->metadata);
  _current = recording;
  _services.Logger->LogDebug("[Lifecycle] Start recording {0} for experiment {1}",
                             {recording->metadata->RecordingId, experiment->Id});
  Follow(recording, recording->recorder->StartRecording(recording), experiment).Forget();
  recording->uploader->StartProgressiveUpload(recording);
  SendExperimentStatusEvent(recording.get(), "Playtest:RecordingStarted", {{"event_name", eventName}});
  OnStart();
}

core::Task<> PlaytestManager::Follow(std::shared_ptr<Recording> recording, core::Task<ExperimentResult> end,
                                     Experiment experiment) {
  const ExperimentResult result = co_await end;
  if (_isDisabled) co_return;
  _services.Logger->LogDebug("[Lifecycle] Recording {0} completed with result {1}",
                             {recording->metadata->RecordingId, core::Name(result)});
  _trigger->ClearOngoingExperiment(experiment);
  if (_current == recording) _current = nullptr;
  if (result == ExperimentResult::Completed) {
    _cache->SaveExperimentState(*recording->metadata);
    _waiting.push_front(recording);
  } else {
    Discard(recording).Forget();
  }
  UploadRecordings().Forget();
}

core::Task<> PlaytestManager::Discard(std::shared_ptr<Recording> recording) {
  SendExperimentStatusEvent(recording.get(), "Playtest:RecordingAborted",
                            {{"interrupted", recording->metadata->Interrupted}});
  const core::Task<> sent = recording->uploader->CancelProgressiveUpload();
  for (const auto& archive : recording->archives) co_await archive.Ended();
  co_await _cache->DeleteCachedRecording(*recording->metadata);
  co_await sent;
  if (co_await recording->uploader->RegisterRecording()) recording->uploader->NotifyRecordingFinished();
}

// Uploads recordings one after the other, and only while none is being made. After a failed upload, a
// recording waits until the next one has been made.
core::Task<> PlaytestManager::UploadRecordings() {
  if (std::exchange(_isUploading, true)) co_return;
  for (size_t failed = 0; failed < _waiting.size() && !_current && !_isDisabled;) {
    const auto recording = _waiting.front();
    if (!recording->uploader) recording->uploader = MakeUploader(recording->metadata);
    _upload = core::CancelSource();
    const core::CancelToken token = _upload.Token();
    const bool isSent = co_await recording->uploader->UploadDataAsync(recording, token);
    std::erase(_waiting, recording);
    if (isSent) continue;
    _waiting.push_back(recording);
    if (!token.IsCancelled()) ++failed;
  }
  _isUploading = false;
}

void PlaytestManager::Stop(const std::string& eventName, const std::string& reason) {
  if (!IsRecording()) return;
  const auto recording = _current;
  recording->metadata->SetInterruptedReason(reason);
  recording->recorder->StopRecording();
  SendExperimentStatusEvent(recording.get(), "Playtest:RecordingStopped", {{"event_name", eventName}});
  OnStop();
}

void PlaytestManager::Abort(const std::string& reason) {
  if (!IsRecording()) return;
  _current->recorder->AbortRecording(reason);
  OnAbort();
}

void PlaytestManager::AppBackground() {
  if (!IsRecording()) return;
  const auto recording = _current;
  if (recording->metadata->DiscardOnBackground) return Abort("background");
  Stop("ApplicationEnteredBackground", "background");
  recording->metadata->Finished = true;
  recording->uploader->NotifyRecordingFinished();  // the game may never come back
}

void PlaytestManager::DisableDueToLowMemory(int32_t level) {
  constexpr int32_t lastSevereLevel = 15;
  if (level > lastSevereLevel) return;
  Disable("memory_warning", "Playtest:FinishedPlaytestByLowMemoryWarning",
          {{"level", std::to_string(level)}});
}

void PlaytestManager::DisableDueToDiskWriteFailure() {
  Disable("disk_write_failure", "Playtest:CacheFailed", {});
}

void PlaytestManager::Disable(const std::string& reason, const std::string& eventName,
                              const AnalyticsParameters& parameters) {
  if (_isDisabled) return;
  SendExperimentStatusEvent(_current.get(), eventName, parameters);
  if (_current) _current->metadata->SetInterruptedReason(reason);
  Dispose();
}

void PlaytestManager::Dispose() {
  if (std::exchange(_isDisabled, true)) return;
  _services.Analytics->RemoveLogger(_trigger);
  _upload.Cancel();
  if (const auto recording = std::exchange(_current, nullptr)) {
    recording->uploader->CancelProgressiveUpload().Forget();
    recording->recorder->CompleteNow();
    _cache->SaveExperimentState(*recording->metadata);
    recording->uploader->NotifyRecordingFinished();
  }
  _waiting.clear();
  _workers->Stop();  // finishes queued work first, such as the last archive
}

void PlaytestManager::SendExperimentStatusEvent(const Recording* recording, const std::string& eventName,
                                                const AnalyticsParameters& parameters) const {
  AnalyticsParameters all;
  if (recording) {
    all["experiment_id"] = recording->metadata->ExperimentId;
    all["recording_id"] = recording->metadata->RecordingId;
  }
  if (const std::string api = GraphicsApi(); !api.empty()) all["graphics_api"] = api;
  for (const auto& [name, value] : parameters) all[name] = value;
  _services.Analytics->SendEvent(eventName, all);
}

}  // namespace platform
