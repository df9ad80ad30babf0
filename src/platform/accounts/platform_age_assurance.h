#pragma once

#include "platform/api/platform_logger.h"

namespace platform {

struct AgeSignals {
  int32_t AgeLower = -1, AgeUpper = -1;
};

// What the device knows of the player's age. This one has no library that could tell.
class PlatformAgeAssurance {
 public:
  explicit PlatformAgeAssurance(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {
    _logger->WithPrefix("[AgeAssurance]");
  }

  bool IsAgeVerificationAvailable() const {
    _logger->LogDebug("Checking age verification availability");
    return false;
  }
  std::optional<AgeSignals> RequestAgeSignals() const {
    _logger->LogDebug("Requesting age signals");
    return std::nullopt;
  }

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
