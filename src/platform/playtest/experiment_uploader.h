#pragma once

#include "platform/playtest/aws_s3_uploader.h"
#include "platform/playtest/cache_manager.h"

namespace platform {

// Uploads one recording to the playtest service: archives while it is still being made, the rest afterwards.
// Files that have arrived are deleted from the device.
class ExperimentUploader final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlaytestAPIRouter> Api;
    std::shared_ptr<AWSS3Uploader> Files;
    std::shared_ptr<CacheManager> Cache;
    std::shared_ptr<IPlatformLogger> Logger;
    HistogramTimer UploadTimer;
  };

  ExperimentUploader(std::shared_ptr<ExperimentMetadata> metadata, Services services)
      : _metadata(std::move(metadata)), _services(std::move(services)) {}

  void StartProgressiveUpload(std::shared_ptr<const Recording> recording);  // until it is cancelled
  core::Task<> CancelProgressiveUpload();                                   // ends when nothing more is sent

  // For a recording that has ended. Returns false if some of it is still on the device.
  core::Task<bool> UploadDataAsync(std::shared_ptr<const Recording> recording, core::CancelToken token);

  // Tells the service how the recording has ended, if the service knows it by now.
  void NotifyRecordingFinished() const;
  core::Task<bool> RegisterRecording();  // false if the service can't or won't take it

 private:
  core::Task<> CreateRecording();
  core::Task<> UploadArchives(std::shared_ptr<const Recording> recording, core::CancelToken token);
  core::Task<bool> UploadFiles(std::vector<std::filesystem::path> files, core::CancelToken token);
  core::Task<const char*> UploadRest(std::shared_ptr<const Recording> recording, core::CancelToken token);

  const std::shared_ptr<ExperimentMetadata> _metadata;
  const Services _services;
  core::Task<> _creation = core::Task<>::Completed(), _progressiveUpload = core::Task<>::Completed();
  bool _isRegistered = false;
  core::CancelSource _progressive;
};

}  // namespace platform
