#include "platform/playtest/experiment_recorder.h"

#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "engine/core/worker_task.h"
#include "platform/playtest/screen_capture.h"

namespace platform {

core::Task<ExperimentResult> ExperimentRecorder::StartRecording(std::shared_ptr<Recording> recording) {
  _state = RecordState::Recording;
  _startTime = core::Time::Real();
  _sinceLastFrame = 1. / _metadata->FrameRate;  // takes the first picture at once
  _metadata->SetStartTime();
  _pictureSize =
      RecordingSize(_metadata->OriginalWidth, _metadata->OriginalHeight, _metadata->TargetResolution);
  for (const auto& recorder : _services.DataRecorders) recorder->StartRecording();
  _services.Cache->StartRecording(std::move(recording));
  _capture = core::Frame::Add(core::Phase::EndOfFrame, "film a test session", [this] { OnFrameEnd(); });
  return _ended.GetTask();
}

void ExperimentRecorder::OnFrameEnd() {
  const double duration = core::Time::Real() - _startTime;
  if (_metadata->MaxDuration > 0 && duration >= _metadata->MaxDuration) {
    if (_metadata->DiscardOnMaxDuration) return AbortRecording("max_duration");
    _metadata->SetInterruptedReason("max_duration");
    return StopRecording();
  }
  _sinceLastFrame += core::Time::UnscaledDelta();
  if (_sinceLastFrame < 1. / _metadata->FrameRate) return;
  _sinceLastFrame = 0;

  ++_frame;
  json::Value data = json::Object();
  for (const auto& recorder : _services.DataRecorders) recorder->RecordData(data);
  _services.Cache->CacheDataRecording(data);
  StorePicture(_frame, std::make_shared<ScreenCaptureData>(RecordScreen(_pictureSize))).Forget();
}

core::Task<> ExperimentRecorder::StorePicture(int32_t frame,
                                              std::shared_ptr<const ScreenCaptureData> picture) {
  ++_busyFrames;
  try {
    const auto encode = [picture = std::move(picture)] { return EncodeJpg(*picture); };
    const std::vector<std::byte> jpg = co_await core::RunOn(*_services.Workers, encode);
    if (_state != RecordState::Done) _services.Cache->CacheScreenRecording(frame, jpg);
  } catch (const std::exception& error) {
    _services.Logger->LogError(error, "Picture {0} is missing", {frame});
  }
  if (--_busyFrames == 0 && _state == RecordState::Processing) FinishRecording();
}

void ExperimentRecorder::StopRecording() {
  if (!IsRecording()) return;
  _capture.Disconnect();
  _state = RecordState::Processing;
  _stopTime = core::Time::Real();
  _metadata->SetFinishTime();
  if (_busyFrames == 0) FinishRecording();
}

void ExperimentRecorder::FinishRecording() {
  StopRecording();
  if (_state != RecordState::Processing) return;
  const double duration = _stopTime - _startTime;
  if (duration >= _metadata->MinDuration) return End(ExperimentResult::Completed);
  _services.Logger->LogInfo("Recording below minimum duration ({0}s < {1}s); marking as aborted.",
                            {duration, _metadata->MinDuration});
  _metadata->SetInterruptedReason("below_min_duration");
  End(ExperimentResult::Aborted);
}

void ExperimentRecorder::AbortRecording(const std::string& reason) {
  if (!IsRecording()) return;
  _metadata->SetFinishTime();
  _metadata->SetInterruptedReason(reason);
  End(ExperimentResult::Aborted);
}

void ExperimentRecorder::CompleteNow() {
  if (IsRecording()) _metadata->SetFinishTime();
  if (IsRecording() || _state == RecordState::Processing) End(ExperimentResult::Completed);
}

void ExperimentRecorder::End(ExperimentResult result) {
  _capture.Disconnect();
  _state = RecordState::Done;
  for (const auto& recorder : _services.DataRecorders) recorder->StopRecording();
  _services.Cache->StopRecording(result);
  _metadata->Finished = true;
  if (result == ExperimentResult::Aborted) _metadata->Rejected = true;
  _ended.Complete(result);
}

}  // namespace platform
