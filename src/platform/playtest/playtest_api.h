#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/playtest/experiment_metadata.h"

namespace platform {

// The exception of PlaytestAPIRouter's tasks.
class PlaytestServiceError : public core::Error {
 public:
  PlaytestServiceError(int32_t statusCode, const std::string& message)
      : Error(message), StatusCode(statusCode) {}
  int32_t StatusCode;  // of HTTP; below 1: there was no answer
};

// The service that says what to record, and takes the recordings.
class PlaytestAPIRouter final : public core::Object {
 public:
  PlaytestAPIRouter(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IPlatformNetworking> networking);

  // Experiments that make no sense are logged and left out.
  core::Task<std::vector<RawActiveExperiment>> GetConfig(DeviceInformation device) const;
  core::Task<RawRecording> GetRecording(std::shared_ptr<const ExperimentMetadata> metadata) const;
  // Throws with status code 409 if the service already knows the recording.
  core::Task<> CreateRecording(std::shared_ptr<const ExperimentMetadata> metadata) const;
  core::Task<> UpdateRecording(std::shared_ptr<const ExperimentMetadata> metadata) const;
  // Returns an address for uploading this file of the recording. It works only once, and not for long.
  core::Task<std::string> GetUploadLink(std::shared_ptr<const ExperimentMetadata> metadata,
                                        std::string fileName) const;

 private:
  core::Task<json::Value> Ask(HTTPMethod method, std::string path, NameValues query = {},
                              std::optional<std::string> body = {}) const;

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::string _service;
};

}  // namespace platform
