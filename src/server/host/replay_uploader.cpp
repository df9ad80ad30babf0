#include "server/host/replay_uploader.h"

#include "engine/core/date_time.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"

namespace server {

using foundation::RequestSigner;

namespace {

const std::string kFolder = "/courtfall/replay/";

http::Request SignedPut(const RequestSigner& signer, const std::string& scheme, const std::string& host,
                        const std::string& fileName, std::string content) {
  const std::string time = core::DateTime::Now().Format("yyyyMMddTHHmmssZ");
  RequestSigner::Request signedPart{.method = "PUT", .path = kFolder + fileName};
  signedPart.contentHash = RequestSigner::HashOf(content);
  signedPart.headers = {{"content-type", "text/plain"},
                        {"host", host},
                        {"x-amz-acl", "public-read"},
                        {"x-amz-content-sha256", signedPart.contentHash},
                        {"x-amz-date", time}};
  http::Request request{.url = scheme + host + http::PercentEncoded(signedPart.path, "/"), .method = "PUT"};
  for (const auto& [name, value] : signedPart.headers)
    if (name != "host") request.headers.emplace_back(name, value);
  request.headers.emplace_back("authorization", signer.Authorization(signedPart, time));
  request.body = std::move(content);
  request.timeout = 60;
  return request;
}

}  // namespace

ReplayUploader::ReplayUploader(const std::string& bucket, std::string accessKey, std::string secretKey)
    : _signer(std::move(accessKey), std::move(secretKey)) {
  const core::Environment::Address storage = core::Environment::At("objectStorage");
  const bool isSecure = storage.port == 443;
  _scheme = isSecure ? "https://" : "http://";
  _host = bucket + "." + (storage.host == "127.0.0.1" ? "localhost" : storage.host);
  if (!isSecure) _host += ":" + std::to_string(storage.port);
}

std::string ReplayUploader::BuildReplayUrl(const std::string& fileName) const {
  return _scheme + _host + kFolder + fileName;
}

void ReplayUploader::Upload(const std::string& fileName, std::function<std::vector<uint8_t>()> write) {
  ++*_pending;
  _workers.Run([this, fileName, write = std::move(write), pending = _pending] {
    try {
      const std::vector<uint8_t> bytes = write();
      http::Request request =
          SignedPut(_signer, _scheme, _host, fileName, std::string(bytes.begin(), bytes.end()));
      http::Send(std::move(request)).Then([pending, fileName](const core::Task<http::Response>& task) {
        --*pending;
        const http::Response& response = task.Get();
        if (!response.IsSuccess())
          logging::Error("The replay {file} could not be stored: {status} {reason}",
                         {fileName, response.status, response.error});
      });
    } catch (const std::exception& error) {
      --*pending;
      logging::Error(error, "The replay {file} could not be stored", {fileName});
    }
  });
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
