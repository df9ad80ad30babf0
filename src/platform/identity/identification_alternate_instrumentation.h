#pragma once

#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"

namespace platform {

// Counts in how far another way to identify the installation agrees with the one in use, before it replaces
// it. The alternate is an empty record until there is one.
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
