#pragma once

#include "engine/core/task.h"

namespace net {

class S3RequestProtocolException final : public core::Error {
 public:
  S3RequestProtocolException(const std::string& videoName, const std::string& errorMessage)
      : Error("Server returned error while retrieving video version for \"" + videoName +
              "\" - error: " + errorMessage) {}
};

class S3RequestConnectionException final : public core::Error {
 public:
  S3RequestConnectionException(const std::string& videoName, const std::string& errorMessage)
      : Error("Connection error while retrieving video version for \"" + videoName +
              "\" - error: " + errorMessage) {}
};

// Keeps copies of files from the object storage. Each copy's version is stored in a preference, whose key the
// caller chooses.
struct S3FileDownloader {
  // Ends once the copy is the storage's current version; `fileId` names it in errors.
  static core::Task<> DownloadFile(std::filesystem::path cachedFilePath, std::string remoteFileAddress,
                                   std::string fileCacheKey, std::string fileId,
                                   core::CancelToken cancellationToken);
  static core::Task<bool> IsFileDownloaded(std::filesystem::path file, std::string fileUrl,
                                           std::string fileId, std::string fileVersionCacheKey,
                                           core::CancelToken cancellationToken);
};

}  // namespace net
