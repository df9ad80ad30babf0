#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/player/tutorials.h"

namespace metagame {

// How far the player is in each tutorial.
class IPlayerTutorialCacheReadonly : public MetagameCache<IPlayerTutorialCacheReadonly> {
 public:
  virtual Tutorials GetCurrentOnboardingTutorial() const = 0;
  virtual int32_t GetTutorialStep(Tutorials tutorial) const = 0;  // 0 before the first step
  bool HasFinishedOnboarding() const {
    return GetCurrentOnboardingTutorial() == Tutorials::FinishedOnboarding;
  }
};

class IPlayerTutorialCache : public IPlayerTutorialCacheReadonly {
 public:
  virtual void SetTutorialStep(const std::string& id, int32_t step) = 0;
};

}  // namespace metagame
