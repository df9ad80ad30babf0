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

  // For crash reports, whose values are short: long ones come in several pieces.
  core::OrderedMap<std::string, std::string> LogErrorProperties() const;

 private:
  std::string _fileUrl, _httpError, _flowTriggeredError;
};

// Where this build's bundles are: a small file of the storage says so in a header. Both addresses may have holes
// for the platform, {0}, and the build's number, {1}.
class AssetBundleUrlRequester : public core::Object {
 public:
  // Asks at once.
  AssetBundleUrlRequester(std::string_view fileUrl, std::string platform, std::string buildNumber);

  // Asks another file at once. What was known before no longer counts.
  core::Task<std::string> ChangeFileUrlAsync(std::string_view fileUrl);
  core::Task<std::string> GetBundlesStorageUrlAsync();               // an answer holds for a minute
  const std::string& BundleNumber() const { return _bundleNumber; }  // which set of bundles that is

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
