#include "net/storage/s3_file_downloader.h"

#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "engine/http/http_client.h"

namespace net {

static void Check(const http::Response& response, const std::string& name) {
  if (!response.HasAnswer()) throw S3RequestConnectionException(name, response.error);
  if (!response.IsSuccess())
    throw S3RequestProtocolException(name, "HTTP " + std::to_string(response.status));
}

core::Task<bool> S3FileDownloader::IsFileDownloaded(std::filesystem::path file, std::string fileUrl,
                                                    std::string fileId, std::string fileVersionCacheKey,
                                                    core::CancelToken cancellationToken) {
  const std::string version = core::Preferences::GetText(fileVersionCacheKey);
  if (version.empty() || !std::filesystem::exists(file)) co_return false;
  http::Request request{fileUrl, "HEAD"};
  request.timeout = 5;
  const http::Response response = co_await http::Send(request, cancellationToken);
  Check(response, fileId);
  const std::string current = response.Header("etag");
  co_return current.empty() || current == version;  // a server that names no versions: any copy will do
}

core::Task<> S3FileDownloader::DownloadFile(std::filesystem::path cachedFilePath,
                                            std::string remoteFileAddress, std::string fileCacheKey,
                                            std::string fileId, core::CancelToken cancellationToken) {
  if (co_await IsFileDownloaded(cachedFilePath, remoteFileAddress, fileId, fileCacheKey, cancellationToken))
    co_return;
  const http::Request request{remoteFileAddress};
  const http::Response response = co_await http::Send(request, cancellationToken);
  Check(response, remoteFileAddress);
  std::filesystem::create_directories(cachedFilePath.parent_path());
  core::ReplaceFile(cachedFilePath, response.body);
  const std::string version = response.Header("etag");
  core::Preferences::SetText(fileCacheKey, version.empty() ? "unknown" : version);
  core::Preferences::Save();
}

}  // namespace net
