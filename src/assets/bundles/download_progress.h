#pragma once

#include "engine/core/error.h"

namespace assets {

struct DownloadProgress {
  uint64_t DownloadedBytes = 0, TotalBytes = 0;
};

struct AssetBundleDownloadState {
  std::string BundleName;
  bool IsDownloading = false;
  uint64_t BytesDownloaded = 0, SizeInBytes = 0;

  bool IsFullyDownloaded() const { return BytesDownloaded == SizeInBytes; }
};

// Is told each frame how far a download is, and once how it ended.
class IDownloadProgressListener {
 public:
  virtual ~IDownloadProgressListener() = default;
  virtual void OnDownloadProgressChanged(const DownloadProgress& downloadProgress) = 0;
  virtual void OnDownloadCompleted() = 0;
  virtual void OnDownloadNotFound() = 0;
};

// A bundle couldn't be fetched, whatever the reason. Another try may succeed.
class AssetBundleNetworkException : public core::Error {
 public:
  using Error::Error;
};

class BundleNotFoundException : public core::Error {
 public:
  explicit BundleNotFoundException(std::string_view bundleName)
      : Error("Asset bundle not found: " + std::string(bundleName)) {}
};

}  // namespace assets
