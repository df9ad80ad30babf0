#pragma once

#include "metagame/model/tutorials.h"

namespace metagame {

// How far the player is in each tutorial.
class IPlayerTutorialCache {
 public:
  virtual ~IPlayerTutorialCache() = default;
  virtual Tutorials GetCurrentOnboardingTutorial() const = 0;
  virtual int32_t GetTutorialStep(Tutorials tutorial) const = 0;
  virtual void SetTutorialStep(const std::string& id, int32_t step) = 0;
};

}  // namespace metagame
