#pragma once

namespace foundation {

// Notes whether the player sees another quality than his device was given.
class ISessionCache {
 public:
  virtual ~ISessionCache() = default;
  virtual void EvaluateQualityChanges() = 0;
};

}  // namespace foundation
