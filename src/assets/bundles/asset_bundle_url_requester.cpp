#include "assets/bundles/asset_bundle_url_requester.h"

#include "engine/core/format.h"
#include "engine/core/time.h"
#include "engine/http/http_client.h"

namespace assets {

core::OrderedMap<std::string, std::string> AssetBundleRequestUrlException::LogErrorProperties() const {
  constexpr size_t longest = 256;
  core::OrderedMap<std::string, std::string> properties;
  const auto add = [&](const std::string& key, const std::string& value) {
    if (value.size() <= longest)
      properties.Add(key, value);
    else
      for (size_t i = 0; i * longest < value.size(); ++i)
        properties.Add(key + "_" + std::to_string(i + 1), value.substr(i * longest, longest));
  };
  add("FileUrl", _fileUrl);
  add("HttpError", _httpError);
  add("FlowTriggeredError", _flowTriggeredError);
  return properties;
}

AssetBundleUrlRequester::AssetBundleUrlRequester(std::string_view fileUrl, std::string platform,
                                                 std::string buildNumber)
    : _platform(std::move(platform)), _buildNumber(std::move(buildNumber)), _fileUrl(Fill(fileUrl)) {
  Ask("ChangeFileUrlAsync");
}

core::Task<std::string> AssetBundleUrlRequester::ChangeFileUrlAsync(std::string_view fileUrl) {
  _fileUrl = Fill(fileUrl);
  _bundleNumber.clear();
  Ask("ChangeFileUrlAsync");
  return _bundlesUrlTask;
}

void AssetBundleUrlRequester::Ask(std::string flow) {
  constexpr double cacheUrlDurationSeconds = 60;
  _cacheExpiration = core::Time::Now() + cacheUrlDurationSeconds;
  _bundlesUrlTask = Request(_fileUrl, std::move(flow));
}

std::string AssetBundleUrlRequester::Fill(std::string_view url) const {
  return core::FormatPositional(url, {_platform, _buildNumber});
}

core::Task<std::string> AssetBundleUrlRequester::GetBundlesStorageUrlAsync() {
  const bool isKnown = !_bundlesUrlTask.IsEnded() || _bundlesUrlTask.HasSucceeded();
  if (!isKnown || core::Time::Now() > _cacheExpiration) Ask("GetBundlesStorageUrlAsync");
  return _bundlesUrlTask;
}

core::Task<std::string> AssetBundleUrlRequester::Request(std::string fileUrl, std::string flow) {
  const auto fail = [&](std::string reason) { return AssetBundleRequestUrlException(fileUrl, reason, flow); };
  // Some machines need 5 seconds to look up a name.
  http::Request request{.url = fileUrl, .method = "HEAD", .timeout = 15};
  const http::Response response = co_await http::Send(std::move(request));
  if (!response.HasAnswer()) throw fail(response.error);
  if (!response.IsSuccess()) throw fail("HTTP " + std::to_string(response.status));
  std::string url = Fill(response.Header("x-amz-meta-assetbundle-url"));
  if (url.empty()) throw fail("the answer names no address");
  while (url.ends_with('/')) url.pop_back();
  if (fileUrl == _fileUrl) _bundleNumber = url.substr(url.rfind('/') + 1);
  co_return url;
}

}  // namespace assets
