#include "assets/bundles/bundle_manifest_loader.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_url_requester.h"
#include "engine/core/delay.h"
#include "engine/core/format.h"
#include "engine/http/http_client.h"
#include "foundation/network/network_utils.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace assets {

// Asks up to three times, because a storage that is busy with many players loses some requests. Doesn't
// repeat a request that timed out, because the player has waited long enough.
static core::Task<http::Response> Ask(std::string uri, core::CancelToken token) {
  constexpr int32_t mostTries = 3;
  for (int32_t tries = 1;; ++tries) {
    http::Request request{.url = uri, .patience = kDownloadPatience};
    http::Response response = co_await http::Send(std::move(request), token);
    if (!response.IsWorthRepeating() || response.isTimeout || tries == mostTries) co_return response;
    co_await core::RealDelay(foundation::NetworkUtils::CalculateRetryBackoff(tries, 1, 2), token);
  }
}

core::Task<AssetBundleCollection> RemoteBundleManifestLoader::LoadManifestAsync(
    core::CancelToken cancellationToken) {
  std::string url;
  try {
    url = co_await _assetBundleLibrary->GetBundlesStorageUrlAsync(cancellationToken);
  } catch (const AssetBundleRequestUrlException& error) {
    platform::ObservabilityToolsWrapper::RecordException(error, error.LogErrorProperties());
    platform::ObservabilityToolsWrapper::LogEvent(std::string("Failed to get remote asset bundle URL: ") +
                                                  error.what());
    throw;
  }
  const std::string uri = url + "/" + std::string(kRemoteManifestName);
  const http::Response response = co_await Ask(uri, cancellationToken);
  if (!response.IsSuccess())
    throw ManifestLoaderException(core::FormatPositional(
        "Failed to get remote manifest. URI: {0}, Error {1}: {2}", {uri, response.status, response.error}));
  AssetBundleCollection collection = AssetBundleCollection::Parse(response.body, uri);
  collection.StorageUrl = url;
  co_return collection;
}

}  // namespace assets
