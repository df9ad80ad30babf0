#pragma once

#include "engine/core/event.h"
#include "engine/core/workers.h"
#include "platform/api/histogram_timer.h"
#include "platform/api/i_platform_logger.h"
#include "platform/playtest/recording.h"

namespace platform {

// Keeps recordings on the device until they are uploaded, each in <experiment>/<recording>:
//
//   experiment_state.json   its ExperimentMetadata
//   metadata.json           "data": an object for each picture
//   0001.zip, 0002.zip, …   the pictures
//   0003/0104_rgb@720p.jpg  pictures that aren't archived yet
//
// One recording is open at a time. Archives are written by the workers, who stop with the game.
class CacheManager final : public core::Object {
 public:
  CacheManager(std::filesystem::path folder, std::shared_ptr<core::Workers> workers,
               std::shared_ptr<IPlatformLogger> logger, IPlatformTelemetry& telemetry);

  core::Event<> OnCacheFailed;  // nothing more can be recorded; raised in the next frame

  void StartRecording(std::shared_ptr<Recording> recording);
  void CacheScreenRecording(int32_t frame, std::span<const std::byte> jpg);
  void CacheDataRecording(const json::Value& frame);
  void StopRecording(ExperimentResult result);  // after an abort, the last pictures aren't archived

  void SaveExperimentState(const ExperimentMetadata& metadata);
  bool HasExperimentState(const ExperimentMetadata& metadata) const;
  // Returns the recording's files that are to be uploaded.
  std::vector<std::filesystem::path> GetCachedFiles(const ExperimentMetadata& metadata) const;
  void DeleteCachedFile(const std::filesystem::path& file) const;
  core::Task<> DeleteCachedRecording(const ExperimentMetadata& metadata) const;

  // Finds the recordings that earlier runs have left. Nothing may be recorded meanwhile.
  core::Task<std::vector<std::shared_ptr<ExperimentMetadata>>> TryGetCachedRecordings() const;

 private:
  std::filesystem::path FolderOf(const ExperimentMetadata& metadata) const;
  std::filesystem::path ChunkPath() const;
  void IncrementChunk();
  void Fail(const std::exception& error, const char* what);

  const std::filesystem::path _folder;
  const std::shared_ptr<core::Workers> _workers;
  const std::shared_ptr<IPlatformLogger> _logger;
  const HistogramTimer _zipChunkTimer, _scanRecordingsTimer;

  std::shared_ptr<Recording> _recording;  // null: none is open
  std::ofstream _timeline;
  bool _hasData = false;
  int32_t _currentChunk = 1;
  size_t _currentChunkSize = 0;  // bytes
  double _lastFlushTime = 0;
};

}  // namespace platform
