#include "platform/playtest/cache_manager.h"

#include <zip.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/ref.h"
#include "engine/core/time.h"
#include "engine/core/worker_task.h"
#include "platform/playtest/screen_capture.h"

namespace platform {

namespace fs = std::filesystem;

namespace {

constexpr const char *kState = "experiment_state.json", *kTimeline = "metadata.json";

// Replaces the folder with an archive.
fs::path Archive(const fs::path& folder) {
  const fs::path file = folder.string() + ".zip";
  std::unique_ptr<zip_t, void (*)(zip_t*)> archive(zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr),
                                                   zip_discard);
  const auto check = [&](bool isDone) {
    if (isDone) return;
    const std::string reason = archive ? zip_strerror(archive.get()) : "it can't be opened";
    throw core::InvalidOperation("could not write " + file.string() + ": " + reason);
  };
  check(archive != nullptr);
  for (const auto& entry : fs::directory_iterator(folder)) {
    zip_source_t* const source = zip_source_file(archive.get(), entry.path().c_str(), 0, 0);
    check(source != nullptr);
    const int64_t index = zip_file_add(archive.get(), entry.path().filename().c_str(), source, 0);
    if (index < 0) zip_source_free(source);
    check(index >= 0);
    zip_set_file_compression(archive.get(), uint64_t(index), ZIP_CM_STORE, 0);  // pictures get no smaller
  }
  check(zip_close(archive.get()) == 0);
  (void)archive.release();
  fs::remove_all(folder);
  return file;
}

bool HoldsFiles(const fs::path& folder) {
  return std::ranges::any_of(fs::directory_iterator(folder),
                             [](const auto& entry) { return entry.is_regular_file(); });
}

std::shared_ptr<ExperimentMetadata> Load(const fs::path& folder, IPlatformLogger& logger) {
  const ExperimentMetadata unknown(folder.parent_path().filename(), folder.filename());
  auto metadata = std::make_shared<ExperimentMetadata>(unknown);
  if (const fs::path file = folder / kState; fs::exists(file)) try {
      *metadata = json::Read<ExperimentMetadata>(json::ParseFile(file));
      metadata->ExperimentId = unknown.ExperimentId;
      metadata->RecordingId = unknown.RecordingId;
    } catch (const core::Error& error) {
      logger.LogWarning(error, "Failed to load experiment state for {0}/{1}. Using default metadata.",
                        {unknown.ExperimentId, unknown.RecordingId});
      *metadata = unknown;
    }
  return metadata;
}

std::vector<std::shared_ptr<ExperimentMetadata>> Scan(const fs::path& base, IPlatformLogger& logger) {
  std::vector<std::shared_ptr<ExperimentMetadata>> found;
  if (!fs::exists(base)) return found;
  for (const auto& experiment : std::vector(fs::directory_iterator(base), {})) {
    if (!experiment.is_directory()) continue;
    for (const auto& recording : std::vector(fs::directory_iterator(experiment), {})) try {
        if (!recording.is_directory()) continue;
        if (HoldsFiles(recording))
          found.push_back(Load(recording, logger));
        else
          fs::remove_all(recording);
      } catch (const std::exception& error) {
        logger.LogWarning(error, "A recording left by an earlier run can't be read");
      }
    std::error_code isUsed;
    fs::remove(experiment, isUsed);
  }
  return found;
}

}  // namespace

CacheManager::CacheManager(fs::path folder, std::shared_ptr<core::Workers> workers,
                           std::shared_ptr<IPlatformLogger> logger, IPlatformTelemetry& telemetry)
    : _folder(std::move(folder)),
      _workers(std::move(workers)),
      _logger(std::move(logger)),
      _zipChunkTimer("orvane.platform.sdk.playtest.cache.zip_chunk_duration", &telemetry, {}),
      _scanRecordingsTimer("orvane.platform.sdk.playtest.cache.scan_duration", &telemetry, {}) {
  _logger->WithPrefix("[CacheManager]");
}

fs::path CacheManager::FolderOf(const ExperimentMetadata& metadata) const {
  return _folder / metadata.ExperimentId / metadata.RecordingId;
}

fs::path CacheManager::ChunkPath() const {
  return FolderOf(*_recording->metadata) / core::FormatNumber(_currentChunk, "D4");
}

void CacheManager::Fail(const std::exception& error, const char* what) {
  _logger->LogError(error, what);
  core::DispatchQueue::Post([self = core::Ref<CacheManager>(this)] {
    if (self) self->OnCacheFailed();
  });
}

void CacheManager::StartRecording(std::shared_ptr<Recording> recording) {
  try {
    const fs::path folder = FolderOf(*recording->metadata);
    fs::create_directories(folder);
    SaveExperimentState(*recording->metadata);
    _timeline = std::ofstream(folder / kTimeline, std::ios::binary);
    _timeline << R"({"data": [)";
    if (!_timeline.flush()) throw core::InvalidOperation("the timeline can't be written");
  } catch (const std::exception& error) {
    return Fail(error, "Failed to start recording cache");
  }
  _recording = std::move(recording);
  _hasData = false;
  _currentChunk = 1;
  _currentChunkSize = 0;
  _lastFlushTime = core::Time::Real();
}

void CacheManager::CacheScreenRecording(int32_t frame, std::span<const std::byte> jpg) {
  if (!_recording || jpg.empty()) return;
  const fs::path picture = ChunkPath() / (core::FormatNumber(frame, "D4") + "_rgb@720p.jpg");
  try {
    fs::create_directories(picture.parent_path());
    std::ofstream file(picture, std::ios::binary);
    file.write(reinterpret_cast<const char*>(jpg.data()), std::streamsize(jpg.size()));
    file.close();
    if (!file) throw core::InvalidOperation("the picture can't be written");
  } catch (const std::exception& error) {
    std::error_code isMissing;
    fs::remove(picture, isMissing);  // the archive would contain the part that was written
    return Fail(error, "Failed to cache screen recording");
  }
  _currentChunkSize += jpg.size();
  const ExperimentMetadata& metadata = *_recording->metadata;
  if (_currentChunkSize >= size_t(metadata.ChunkSize) ||
      core::Time::Real() - _lastFlushTime >= metadata.FlushIntervalMs / 1000.)
    IncrementChunk();
}

void CacheManager::IncrementChunk() {
  const auto archive = core::RunOn(*_workers, [folder = ChunkPath()] { return Archive(folder); });
  archive.Then(this, [this, timer = _zipChunkTimer.Begin()](const core::Task<fs::path>& written) mutable {
    timer.Stop(HistogramTags(written.HasSucceeded() ? "success" : "failed"));
    try {
      written.Get();
    } catch (const std::exception& error) {
      Fail(error, "Failed to compress chunk");
    }
  });
  _recording->archives.push_back(archive);
  ++_currentChunk;
  _currentChunkSize = 0;
  _lastFlushTime = core::Time::Real();
}

void CacheManager::CacheDataRecording(const json::Value& frame) {
  if (!_recording || frame.Size() == 0) return;
  // Flushed at once, so that the recording can be read whatever happens to the game.
  _timeline << (std::exchange(_hasData, true) ? ",\n" : "\n") << json::Write(frame, 2) << std::flush;
  if (!_timeline) _logger->LogError("Failed to cache data recording");
}

void CacheManager::StopRecording(ExperimentResult result) {
  if (!_recording) return;
  _timeline << "\n]}\n";
  _timeline.close();
  if (!_timeline) _logger->LogError("Failed to finalize metadata JSON");
  if (result == ExperimentResult::Completed && _currentChunkSize > 0) IncrementChunk();
  _recording = nullptr;
}

void CacheManager::SaveExperimentState(const ExperimentMetadata& metadata) {
  try {
    core::ReplaceFile(FolderOf(metadata) / kState, json::Write(json::From(metadata), 2));
  } catch (const core::Error& error) {
    _logger->LogError(error, "Failed to save experiment state");
  }
}

bool CacheManager::HasExperimentState(const ExperimentMetadata& metadata) const {
  return fs::exists(FolderOf(metadata) / kState);
}

std::vector<fs::path> CacheManager::GetCachedFiles(const ExperimentMetadata& metadata) const {
  const fs::path folder = FolderOf(metadata);
  std::vector<fs::path> files;
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::directory_iterator(folder))
    if (entry.path().extension() == ".zip") files.push_back(entry.path());
  std::ranges::sort(files);
  if (fs::exists(folder / kTimeline)) files.push_back(folder / kTimeline);
  return files;
}

void CacheManager::DeleteCachedFile(const fs::path& file) const {
  std::error_code error;
  fs::remove(file, error);
  if (error)
    _logger->LogWarning("Failed to delete cached file {0}: {1}", {file.filename().string(), error.message()});
}

core::Task<> CacheManager::DeleteCachedRecording(const ExperimentMetadata& metadata) const {
  const auto deleted = core::RunOn(*_workers, [folder = FolderOf(metadata), logger = _logger] {
    std::error_code error, isUsed;
    // Files that have just been uploaded are deleted at the same time. If one disappears first, remove_all
    // ends with an error.
    do fs::remove_all(folder, error);
    while (error == std::errc::no_such_file_or_directory);
    if (error) logger->LogError("Failed to delete recording directory: {0}", {error.message()});
    fs::remove(folder.parent_path(), isUsed);
    return !error;
  });
  return deleted.Ended();
}

core::Task<std::vector<std::shared_ptr<ExperimentMetadata>>> CacheManager::TryGetCachedRecordings() const {
  const auto scan =
      core::RunOn(*_workers, [folder = _folder, logger = _logger] { return Scan(folder, *logger); });
  scan.Then([timer = _scanRecordingsTimer.Begin()](const auto& scanned) mutable {
    timer.Stop(HistogramTags(scanned.HasSucceeded() ? "success" : "failed"));
  });
  return scan;
}

}  // namespace platform
