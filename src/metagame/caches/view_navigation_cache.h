#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// Which screens the player has just been on.
class IMetagameViewNavigationCache : public MetagameCache<IMetagameViewNavigationCache> {
 public:
  virtual void RegisterVisitedView(const std::string& viewName) = 0;
};

}  // namespace metagame
