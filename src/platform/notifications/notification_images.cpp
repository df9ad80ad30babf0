/*
 * Stores pictures in one folder under names computed from their URLs, so a URL leads to its file
 * without an index. DownloadAndCacheImage answers from the disk if it can, then from a download
 * under way, and otherwise starts a new one. Download writes to the path from FileOf, the same one
 * that FindImage looks up later. Old files are dropped once, on construction.
 */
#include "platform/notifications/notification_images.h"

#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/http/url.h"
#include "foundation/security/crypto.h"

namespace platform {

using Image = Result<std::string>;

NotificationImages::NotificationImages(std::filesystem::path folder,
                                       std::shared_ptr<IPlatformNetworking> networking,
                                       std::shared_ptr<IPlatformLogger> logger)
    : _folder(std::move(folder)), _networking(std::move(networking)), _logger(std::move(logger)) {
  Expire();
}

void NotificationImages::Expire() const try {
  std::filesystem::create_directories(_folder);
  int32_t expired = 0;
  // The inner try logs a file that can't be examined or removed and goes on with the next. The
  // outer one is for a folder that can't be created or read.
  for (const auto& file : std::filesystem::directory_iterator(_folder)) try {
      // Age counts from the last write, so using a picture doesn't prolong its stay.
      const auto age = std::filesystem::file_time_type::clock::now() - file.last_write_time();
      if (age > std::chrono::days(30)) expired += std::filesystem::remove(file);
    } catch (const std::filesystem::filesystem_error& error) {
      _logger->LogError(error, "Failed to expire cached image '" + file.path().string() + "'.");
    }
  if (expired) _logger->LogDebug("Expired {0} cached image(s).", {expired});
} catch (const std::filesystem::filesystem_error& error) {
  _logger->LogError(error, "Notifications have no place for their images.");
}

// The hash turns a URL of any length into a valid file name, and the extension keeps the picture's
// type. The whole URL is hashed, so two that differ only in their query get separate files.
std::filesystem::path NotificationImages::FileOf(const std::string& url) const {
  const auto address = http::Url::Parse(url);
  if (!address) return {};
  const std::string type = std::filesystem::path(address->Path()).extension();
  if (!core::IsPlainFileName(type)) return {};
  return _folder / (foundation::ToHex(foundation::Sha256(url)) + type);
}

std::string NotificationImages::FindImage(const std::string& url) const {
  std::error_code none;
  // The text is tried as a local path first, then as a URL. An empty path from FileOf is no
  // regular file and falls through, and the error code keeps a failed check from throwing.
  for (const std::filesystem::path& file : {std::filesystem::path(url), FileOf(url)})
    if (std::filesystem::is_regular_file(file, none)) return file.string();
  return {};
}

core::Task<Image> NotificationImages::DownloadAndCacheImage(const std::string& url) {
  if (core::IsBlank(url)) return core::Task<Image>::Completed(Image::Error(core::Argument("Empty URL")));
  if (std::string file = FindImage(url); !file.empty()) return core::Task<Image>::Completed(std::move(file));
  if (const auto pending = _downloads.find(url); pending != _downloads.end()) return pending->second;
  // The entry is in the map before Then is attached, so the callback finds it even if the task has
  // already ended. It is erased after a failed download too, which lets the next call try again.
  const auto download = _downloads[url] = Download(url);
  download.Then(this, [this, url] { _downloads.erase(url); });
  return download;
}

// Takes the URL by value because the coroutine goes on after the caller's string may be gone.
core::Task<Image> NotificationImages::Download(std::string url) {
  const std::filesystem::path file = FileOf(url);
  if (file.empty()) co_return Image::Error(core::Argument("Invalid URL " + url));
  _logger->LogInfo("Fetching image: {0}", {url});
  NetworkRequest request{.Method = HTTPMethod::Get, .Url = url};
  request.Options = {.ExponentialBackoffMaxAttempts = 3, .MaxRetryIntervalInSeconds = 3};
  const auto response = co_await _networking->SendRequestAsync<std::string>(std::move(request));
  if (response.Error) {
    _logger->LogError("Download failed: {0}, {1}", {url, response.Error->Message});
    co_return Image::Error(core::Error(response.Error->Message));
  }
  try {
    core::ReplaceFile(file, response.RawData);
  } catch (const core::Error& error) {
    _logger->LogError(error, "Failed to store image cache for URL '" + url + "'.");
    co_return Image::Error(error);
  }
  _logger->LogDebug("Stored cache for URL '{0}' on path '{1}'.", {url, file.string()});
  co_return file.string();
}

void NotificationImages::ClearCachedImages() const {
  _logger->LogInfo("Clearing image cache");
  // With an error code, a missing folder gives an empty walk instead of an exception. Downloads
  // under way aren't stopped and still store their files afterwards.
  std::error_code fault;
  for (const auto& file : std::filesystem::directory_iterator(_folder, fault))
    if (!std::filesystem::remove(file, fault))
      _logger->LogError("Error deleting cached image file '{0}': {1}",
                        {file.path().string(), fault.message()});
  _logger->LogInfo("Image cache cleared");
}

}  // namespace platform
