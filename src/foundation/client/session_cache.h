#pragma once

#include "engine/core/ordered_map.h"

namespace foundation {

// What analytics tell of the running session. It notes whether the player sees another quality than his device was
// given.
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
