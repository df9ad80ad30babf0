#pragma once

#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"

namespace platform {

// Compares the current way to identify the installation with its possible replacement, and counts in
// telemetry which fields differ. There is no replacement yet, so `alternate` is an empty record by default.
class IdentificationAlternateInstrumentation {
 public:
  IdentificationAlternateInstrumentation(
      IPlatformTelemetry& telemetry, std::shared_ptr<const Identification> original,
      std::shared_ptr<const Identification> alternate = std::make_shared<Identification>());

  void CheckFieldMismatch() const;

 private:
  const std::shared_ptr<const Identification> _original, _alternate;
  std::shared_ptr<ICounter> _comparisons, _mismatchingFields;
};

}  // namespace platform
