#pragma once

#include "engine/core/object.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// The pictures of notifications. The device shows them from files, maybe days later and without a network: so they are
// downloaded ahead, and kept for 30 days. Main thread.
class NotificationImages final : public core::Object {
 public:
  NotificationImages(std::filesystem::path folder, std::shared_ptr<IPlatformNetworking> networking,
                     std::shared_ptr<IPlatformLogger> logger);

  // The picture's file. Whoever asks for one that is just coming waits for the same download.
  core::Task<Result<std::string>> DownloadAndCacheImage(const std::string& url);
  std::string FindImage(const std::string& url) const;  // its file, or the file that `url` is; empty: neither
  void ClearCachedImages() const;

 private:
  std::filesystem::path FileOf(const std::string& url) const;  // empty for what has no file type
  core::Task<Result<std::string>> Download(std::string url);
  void Expire() const;

  const std::filesystem::path _folder;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::map<std::string, core::Task<Result<std::string>>> _downloads;
};

}  // namespace platform
