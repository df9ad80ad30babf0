#pragma once

#include "engine/core/object.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// The pictures of notifications. They are downloaded ahead and kept for 30 days, because the device shows
// them from files, perhaps days later and without a network. Main thread.
class NotificationImages final : public core::Object {
 public:
  NotificationImages(std::filesystem::path folder, std::shared_ptr<IPlatformNetworking> networking,
                     std::shared_ptr<IPlatformLogger> logger);

  // Ends with the picture's file. Calls for the same picture share one download.
  core::Task<Result<std::string>> DownloadAndCacheImage(const std::string& url);
  // Returns the picture's file, which is `url` itself if that is a local path. Empty if there is no file.
  std::string FindImage(const std::string& url) const;
  void ClearCachedImages() const;

 private:
  std::filesystem::path FileOf(const std::string& url) const;  // empty if the URL has no file type
  core::Task<Result<std::string>> Download(std::string url);
  void Expire() const;

  const std::filesystem::path _folder;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::map<std::string, core::Task<Result<std::string>>> _downloads;
};

}  // namespace platform
