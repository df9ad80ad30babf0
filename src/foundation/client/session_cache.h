#pragma once

#include "engine/core/ordered_map.h"

namespace foundation {

// Metadata of the running session for analytics. "QualityTempered" says whether quality, resolution or frame
// rate differ from the device's defaults.
class ISessionCache {
 public:
  virtual ~ISessionCache() = default;
  virtual void EvaluateQualityChanges() = 0;

  core::OrderedMap<std::string, std::string> SessionMetadata{{"QualityTempered", "False"}};
};

class SessionCache final : public ISessionCache {
 public:
  void EvaluateQualityChanges() override;
};

}  // namespace foundation
