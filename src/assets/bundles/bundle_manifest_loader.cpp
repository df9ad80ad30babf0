#include "assets/bundles/bundle_manifest_loader.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_url_requester.h"
#include "engine/core/format.h"
#include "engine/http/http_client.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace assets {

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
  http::Request request{.url = uri, .patience = kDownloadPatience};
  const http::Response response = co_await http::Send(std::move(request), cancellationToken);
  if (!response.IsSuccess())
    throw ManifestLoaderException(core::FormatPositional(
        "Failed to get remote manifest. URI: {0}, Error {1}: {2}", {uri, response.status, response.error}));
  AssetBundleCollection collection = AssetBundleCollection::Parse(response.body, uri);
  collection.StorageUrl = url;
  co_return collection;
}

}  // namespace assets
