#include "platform/playtest/aws_s3_uploader.h"

#include "engine/core/delay.h"
#include "engine/core/files.h"
#include "engine/core/worker_task.h"
#include "engine/device/network.h"
#include "platform/playtest/screen_capture.h"

namespace platform {

namespace fs = std::filesystem;

// Returns the reason of a failure that may pass, or null if trying again won't help.
static const char* ReasonForStatusCode(int32_t status) {
  if (status < 1) return "transport_error";
  if (status >= 500) return "service_unavailable";
  return status == 408 || status == 429 ? "rate_limited" : nullptr;
}

AWSS3Uploader::AWSS3Uploader(std::shared_ptr<core::Workers> workers, std::shared_ptr<IPlatformLogger> logger,
                             std::shared_ptr<IPlatformNetworking> networking,
                             std::shared_ptr<PlaytestAPIRouter> api, IPlatformTelemetry& telemetry)
    : _workers(std::move(workers)),
      _logger(std::move(logger)),
      _networking(std::move(networking)),
      _api(std::move(api)),
      _circuitBreaker(_logger),
      _urlFetchTimer("orvane.platform.sdk.playtest.upload.url_fetch_duration", &telemetry, {}),
      _s3PutTimer("orvane.platform.sdk.playtest.upload.s3_put_duration", &telemetry, {}) {
  _logger->WithPrefix("[AWSS3Uploader]");
  if (IPlatformMetrics* const metrics = telemetry.Metrics()) {
    _fileSize = metrics->CreateHistogram("orvane.platform.sdk.playtest.upload.file_size", "", "bytes");
    _circuitBreakerOpened =
        metrics->CreateCounter("orvane.platform.sdk.playtest.upload.circuit_breaker_opened");
  }
  _circuitBreaker.OnOpened.Add<&AWSS3Uploader::OnCircuitBreakerOpened>(this);
}

void AWSS3Uploader::OnCircuitBreakerOpened(const std::string& origin, const std::string& reason) {
  if (_circuitBreakerOpened) _circuitBreakerOpened->Add(1, {{"origin", origin}, {"reason", reason}});
}

core::Task<UploadFilesResult> AWSS3Uploader::UploadFilesAsync(
    std::vector<fs::path> files, std::shared_ptr<const ExperimentMetadata> metadata,
    core::CancelToken token) {
  UploadFilesResult result;
  std::deque<fs::path> waiting(files.begin(), files.end());
  try {
    while (!waiting.empty()) {
      token.ThrowIfCancelled();
      while (!metadata->UploadWithoutWiFi && device::NetworkTo("platform") != device::Network::WiFi)
        co_await core::Delay(5, token);
      co_await _circuitBreaker.WaitIfOpen(token);
      const fs::path file = waiting.front();
      const UploadResult outcome = co_await UploadSingleFileAsync(file, metadata);
      waiting.pop_front();
      switch (outcome) {
        case UploadResult::Success: result.Succeeded.push_back(file); break;
        case UploadResult::TransientFailure: waiting.push_back(file); break;  // tried again after the others
        case UploadResult::PermanentFailure: result.Rejected.push_back(file); break;
      }
    }
  } catch (const core::Cancelled&) {
    result.Failed = {waiting.begin(), waiting.end()};
  }
  if (!result.Rejected.empty())
    _logger->LogError("Upload completed with failures. Successful: {0}/{1}",
                      {result.Succeeded.size(), files.size()});
  co_return result;
}

// Returns the address for uploading the file, or an empty string if there is none.
core::Task<std::string> AWSS3Uploader::FetchAddress(std::string fileName,
                                                    std::shared_ptr<const ExperimentMetadata> metadata) {
  auto timer = _urlFetchTimer.Begin();
  std::string address;
  const char* reason = "empty_response";
  try {
    address = co_await _api->GetUploadLink(metadata, fileName);
  } catch (const core::Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    _logger->LogError(error, "Failed to get upload link for {0}", {fileName});
    reason = "transport_error";
  }
  if (address.empty())
    _circuitBreaker.RecordFailure("url_fetch", reason);
  else
    timer.Stop(HistogramTags("success"));
  co_return address;
}

core::Task<AWSS3Uploader::UploadResult> AWSS3Uploader::UploadSingleFileAsync(
    fs::path file, std::shared_ptr<const ExperimentMetadata> metadata) {
  const std::string fileName = file.filename();
  NetworkRequest request{.Method = HTTPMethod::Put};
  request.Url = co_await FetchAddress(fileName, metadata);
  if (request.Url.empty()) co_return UploadResult::TransientFailure;

  const auto read = [file] { return core::ReadFile(file); };
  request.Body = co_await core::RunOn(*_workers, read);
  if (!request.Body) {
    // The game's last run, or an earlier request, has just sent and deleted it.
    _logger->LogWarning("File no longer exists, skipping upload: {0}", {fileName});
    co_return UploadResult::Success;
  }
  request.Headers = {{"Content-Type", "application/" + file.extension().string().substr(1)}};
  request.Options = {.NormalizeDefaultPort = true};
  const size_t size = request.Body->size();

  auto timer = _s3PutTimer.Begin();
  const auto response = co_await _networking->SendRequestAsync<std::string>(std::move(request));
  if (response.Error) {
    _logger->LogError("Upload failed for {0}: status {1}, {2}",
                      {fileName, response.StatusCode, response.Error->Message});
    if (const char* const reason = ReasonForStatusCode(response.StatusCode)) {
      _circuitBreaker.RecordFailure("s3_put", reason);
      co_return UploadResult::TransientFailure;
    }
  } else {
    _circuitBreaker.RecordSuccess();
  }
  const Tags tags = HistogramTags(response.Error ? "failed" : "success");
  timer.Stop(tags);
  if (_fileSize) _fileSize->Observe(double(size), tags);
  co_return response.Error ? UploadResult::PermanentFailure : UploadResult::Success;
}

}  // namespace platform
