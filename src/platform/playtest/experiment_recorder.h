#pragma once

#include "engine/core/event.h"
#include "platform/playtest/cache_manager.h"
#include "platform/playtest/data_recorders.h"

namespace platform {

struct ScreenCaptureData;

// Makes one recording: takes pictures of the screen at its frame rate, and notes what happened at each
// moment. The recording ends when it is stopped and all its pictures are stored, at its longest duration, or
// when it is aborted.
class ExperimentRecorder final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<core::Workers> Workers;  // they encode the pictures
    std::vector<std::shared_ptr<IDataRecorder>> DataRecorders;
    std::shared_ptr<CacheManager> Cache;
    std::shared_ptr<IPlatformLogger> Logger;
  };

  ExperimentRecorder(std::shared_ptr<ExperimentMetadata> metadata, Services services)
      : _metadata(std::move(metadata)), _services(std::move(services)) {}

  // The task ends with the recording.
  core::Task<ExperimentResult> StartRecording(std::shared_ptr<Recording> recording);
  void StopRecording();
  void AbortRecording(const std::string& reason);
  // These end the recording at once, without the pictures that aren't stored yet.
  void FinishRecording();
  void CompleteNow();  // call when the game ends: keeps the recording even if it is too short
  bool IsRecording() const { return _state == RecordState::Recording; }

 private:
  enum class RecordState : uint8_t { Idle, Recording, Processing, Done };  // processing: stores the rest

  void OnFrameEnd();
  core::Task<> StorePicture(int32_t frame, std::shared_ptr<const ScreenCaptureData> picture);
  void End(ExperimentResult result);

  const std::shared_ptr<ExperimentMetadata> _metadata;
  const Services _services;
  core::Connection _capture;
  core::CompletionSource<ExperimentResult> _ended;
  RecordState _state = RecordState::Idle;
  double _startTime = 0, _stopTime = 0;  // seconds since the program's start
  double _sinceLastFrame = 0;
  std::pair<int32_t, int32_t> _pictureSize;  // the same for all pictures, even if the window turns
  int32_t _frame = 0;                        // the latest one
  int32_t _busyFrames = 0;                   // captured and not stored yet
};

}  // namespace platform
