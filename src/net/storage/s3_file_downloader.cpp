/*
 * Keeps a local copy of a remote file up to date. A download stores the file and, in the
 * preferences, the server's ETag and a hash of the content. The next call asks for the headers
 * only, and skips the download if the ETag still matches and the file still has that hash.
 */
#include "net/storage/s3_file_downloader.h"

#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "engine/http/http_client.h"
#include "foundation/security/crypto.h"

namespace net {

static void Check(const http::Response& response, const std::string& name) {
  if (!response.HasAnswer()) throw S3RequestConnectionException(name, response.error);
  if (!response.IsSuccess())
    throw S3RequestProtocolException(name, "HTTP " + std::to_string(response.status));
}

// The preference with the hash of the downloaded copy, which reveals damage, such as by a power failure.
static std::string HashKey(const std::string& versionKey) { return versionKey + ":hash"; }
static std::string HashOf(std::string_view content) { return foundation::ToHex(foundation::Md5(content)); }

// Takes its parameters by value, since a coroutine may go on after the caller's arguments are
// gone. Without a stored version or a file it returns false without a request; a failed request
// throws instead.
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
  // If the server names no versions, any undamaged copy will do.
  if (!current.empty() && current != version) co_return false;
  const std::optional<std::string> copy = core::ReadFile(file);
  const std::string whole = core::Preferences::GetText(HashKey(fileVersionCacheKey));
  co_return copy.has_value() && HashOf(*copy) == whole;
}

core::Task<> S3FileDownloader::DownloadFile(std::filesystem::path cachedFilePath,
                                            std::string remoteFileAddress, std::string fileCacheKey,
                                            std::string fileId, core::CancelToken cancellationToken) {
  if (co_await IsFileDownloaded(cachedFilePath, remoteFileAddress, fileId, fileCacheKey, cancellationToken))
    co_return;
  const http::Request request{.url = remoteFileAddress, .patience = 30};
  const http::Response response = co_await http::Send(request, cancellationToken);
  Check(response, remoteFileAddress);
  std::filesystem::create_directories(cachedFilePath.parent_path());
  // If the program stops after this but before the preferences are written, the old hash doesn't
  // fit the new content, and the next call downloads again.
  core::ReplaceFile(cachedFilePath, response.body);
  const std::string version = response.Header("etag");
  // An empty text would read as never downloaded. If the server later sends an ETag, it differs
  // from "unknown" and causes a new download.
  core::Preferences::SetText(fileCacheKey, version.empty() ? "unknown" : version);
  core::Preferences::SetText(HashKey(fileCacheKey), HashOf(response.body));
  core::Preferences::Save();
}

}  // namespace net
