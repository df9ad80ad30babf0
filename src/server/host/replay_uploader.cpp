#include "server/host/replay_uploader.h"

#include "engine/core/date_time.h"
#include "engine/core/delay.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "foundation/security/request_signer.h"

namespace server {

using foundation::RequestSigner;
using foundation::StorageKey;

namespace {

http::Request SignedPut(const StorageKey& key, const ReplayFolder& storage, const std::string& fileName,
                        const std::string& content, const std::string& hash) {
  const std::string time = core::DateTime::Now().Format("yyyyMMddTHHmmssZ");
  RequestSigner::Request signedPart{.method = "PUT", .path = storage.path + fileName, .contentHash = hash};
  signedPart.headers = {{"content-type", "text/plain"},
                        {"host", storage.host},
                        {"x-amz-acl", "public-read"},
                        {"x-amz-content-sha256", hash},
                        {"x-amz-date", time}};
  http::Request request{.url = storage.Url(http::PercentEncoded(fileName)), .method = "PUT"};
  for (const auto& [name, value] : signedPart.headers)
    if (name != "host") request.headers.emplace_back(name, value);
  const RequestSigner signer(key.access, key.secret);
  request.headers.emplace_back("authorization", signer.Authorization(signedPart, time));
  request.body = content;
  request.timeout = 60;
  return request;
}

}  // namespace

ReplayUploader::ReplayUploader(const std::string& bucket, std::optional<StorageKey> key,
                               std::filesystem::path folder)
    : _bucket(
          new Bucket{.key = std::move(key), .folder = std::move(folder), .storage = ReplayFolder(bucket)}) {
  std::error_code missing;
  for (const auto& file : std::filesystem::directory_iterator(_bucket->folder, missing))
    if (file.path().extension() == ".qvr")
      Upload(file.path().filename(), [path = file.path()] {
        const std::string bytes = core::ReadFile(path).value_or("");
        return std::vector<uint8_t>(bytes.begin(), bytes.end());
      });
}

std::string ReplayUploader::BuildReplayUrl(const std::string& fileName) const {
  return _bucket->storage.Url(fileName);
}

void ReplayUploader::Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) {
  ++_bucket->pending;
  _workers.Run([bucket = _bucket, fileName, write = std::move(write)] {
    try {
      const std::vector<uint8_t> bytes = write();
      if (bytes.empty()) {  // another server that uses this folder has stored the file meanwhile
        --bucket->pending;
        return;
      }
      std::string content(bytes.begin(), bytes.end());
      core::Guarded("Keeping a replay until it is stored", [&] {
        std::filesystem::create_directories(bucket->folder);
        core::ReplaceFile(bucket->folder / fileName, content);
      });
      Store(bucket, fileName, std::move(content)).Forget();
    } catch (const std::exception& error) {
      --bucket->pending;
      logging::Error(error, "The replay {file} could not be stored", {fileName});
    }
  });
}

core::Task<> ReplayUploader::Store(std::shared_ptr<Bucket> bucket, std::string fileName,
                                   std::string content) {
  constexpr double firstPause = 1, longestPause = 60;
  constexpr int32_t mostWaiting = 500;
  const std::string hash = RequestSigner::HashOf(content);
  co_await core::Task<>::Completed();  // resumes on the main thread, where RealDelay must be called
  for (double pause = firstPause;; pause = std::min(pause * 2, longestPause)) {
    http::Response response;
    try {
      const StorageKey key = bucket->key ? *bucket->key : StorageKey::Read(core::Folders::Data() / "backend");
      response = co_await http::Send(SignedPut(key, bucket->storage, fileName, content, hash));
    } catch (const core::InvalidOperation& error) {
      response.error = error.what();
    }
    if (response.IsSuccess()) break;
    const bool isLockedOut = response.status == 401 || response.status == 403;
    if (!(response.IsWorthRepeating() || isLockedOut) || bucket->pending > mostWaiting) {
      logging::Error("The replay {file} could not be stored: {status} {reason}",
                     {fileName, response.status, response.error});
      break;
    }
    if (pause == firstPause)
      logging::Warning("The replay {file} waits for the object storage: {status} {reason}",
                       {fileName, response.status,
                        isLockedOut ? "check AWS_S3_ACCESS_KEY, AWS_S3_SECRET_KEY and this machine's clock"
                                    : response.error});
    co_await core::RealDelay(pause);
  }
  std::error_code none;
  std::filesystem::remove(bucket->folder / fileName, none);
  --bucket->pending;
}

void LocalReplayUploader::Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) {
  ++_pending;
  _workers.Run([this, file = _folder / fileName, write = std::move(write)] {
    try {
      const std::vector<uint8_t> bytes = write();
      std::filesystem::create_directories(file.parent_path());
      core::ReplaceFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    } catch (const std::exception& error) {
      logging::Error(error, "The replay {file} could not be stored", {file.string()});
    }
    --_pending;
  });
}

}  // namespace server
