#pragma once

#include "engine/core/workers.h"
#include "platform/api/histogram_timer.h"
#include "platform/playtest/circuit_breaker.h"
#include "platform/playtest/playtest_api.h"

namespace platform {

struct UploadFilesResult {
  std::vector<std::filesystem::path> Succeeded;
  std::vector<std::filesystem::path> Failed;    // not sent before the upload was cancelled
  std::vector<std::filesystem::path> Rejected;  // the service refused them for good
  bool AllSucceeded() const { return Failed.empty() && Rejected.empty(); }
};

// Uploads files one after the other, to addresses from the playtest service. Uploads that fail for reasons
// that may pass are repeated until they succeed or the token is cancelled.
class AWSS3Uploader final : public core::Object {
 public:
  AWSS3Uploader(std::shared_ptr<core::Workers> workers, std::shared_ptr<IPlatformLogger> logger,
                std::shared_ptr<IPlatformNetworking> networking, std::shared_ptr<PlaytestAPIRouter> api,
                IPlatformTelemetry& telemetry);

  core::Task<UploadFilesResult> UploadFilesAsync(std::vector<std::filesystem::path> files,
                                                 std::shared_ptr<const ExperimentMetadata> metadata,
                                                 core::CancelToken token);

 private:
  enum class UploadResult : uint8_t { Success, TransientFailure, PermanentFailure };

  core::Task<UploadResult> UploadSingleFileAsync(std::filesystem::path file,
                                                 std::shared_ptr<const ExperimentMetadata> metadata);
  core::Task<std::string> FetchAddress(std::string fileName,
                                       std::shared_ptr<const ExperimentMetadata> metadata);
  void OnCircuitBreakerOpened(const std::string& origin, const std::string& reason);

  const std::shared_ptr<core::Workers> _workers;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<PlaytestAPIRouter> _api;
  CircuitBreaker _circuitBreaker;
  const HistogramTimer _urlFetchTimer, _s3PutTimer;
  std::shared_ptr<IHistogram> _fileSize;            // null without telemetry
  std::shared_ptr<ICounter> _circuitBreakerOpened;  // likewise
};

}  // namespace platform
