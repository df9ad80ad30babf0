#pragma once

#include "platform/api/i_platform_logger.h"

namespace platform {

// What is left of the attribution service before PlatformSingular. It only logs that games should move on.
class Adjust final {
 public:
  explicit Adjust(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {
    _logger->WithPrefix("[Adjust]");
  }

  void LogEvent(const std::string&) { LogServiceRemoval(); }
  void AppWillOpen(const std::string&) { LogServiceRemoval(); }

 private:
  void LogServiceRemoval() {
    _logger->LogWarning(
        "The Adjust service is being deprecated and will be completely removed in a future release. Please "
        "migrate to the Singular service.");
  }

  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
