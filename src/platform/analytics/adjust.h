#pragma once

#include "platform/api/i_platform_logger.h"

namespace platform {

// Stands in for the attribution service that PlatformSingular has replaced. Only logs that games should move
// to the new one.
class Adjust final {
 public:
  enum class OwnLogLevel : int32_t { Verbose = 1, Debug, Info, Warn, Error, Assert, Suppress };

  explicit Adjust(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {
    _logger->WithPrefix("[Adjust]");
  }

  PlatformLogLevel LogLevel{};  // changes nothing
  bool IsInitialized() const { return true; }
  OwnLogLevel AdjustOwnLogLevel() const { return {}; }  // 0: none was ever set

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
