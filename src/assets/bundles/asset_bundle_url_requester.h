#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

namespace assets {

class AssetBundleRequestUrlException : public core::Error {
 public:
  AssetBundleRequestUrlException(std::string fileUrl, std::string httpError, std::string flowTriggeredError)
      : Error("Error getting assetbundle redirect file"),
        _fileUrl(std::move(fileUrl)),
        _httpError(std::move(httpError)),
        _flowTriggeredError(std::move(flowTriggeredError)) {}

  // For crash reports, whose values must be short: long ones are split.
  core::OrderedMap<std::string, std::string> LogErrorProperties() const;

 private:
  std::string _fileUrl, _httpError, _flowTriggeredError;
};

// Finds out where this build's bundles are: their address is in a header of the storage's answer to a request
// for a small file. The addresses of the file and of the bundles may have placeholders for the platform, {0},
// and the build's number, {1}.
class AssetBundleUrlRequester : public core::Object {
 public:
  // Sends the first request at once.
  AssetBundleUrlRequester(std::string_view fileUrl, std::string platform, std::string buildNumber);

  // Requests another file at once. Earlier answers no longer count.
  core::Task<std::string> ChangeFileUrlAsync(std::string_view fileUrl);
  core::Task<std::string> GetBundlesStorageUrlAsync();               // answers are cached for a minute
  const std::string& BundleNumber() const { return _bundleNumber; }  // last part of the bundles' address

 private:
  std::string Fill(std::string_view url) const;
  void Ask(std::string flow);
  core::Task<std::string> Request(std::string fileUrl, std::string flow);

  const std::string _platform, _buildNumber;
  std::string _fileUrl;
  core::Task<std::string> _bundlesUrlTask;
  double _cacheExpiration = 0;
  std::string _bundleNumber;
};

}  // namespace assets
