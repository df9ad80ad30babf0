#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// Trophies of the player's characters; new ones go to the character that he plays.
class ICharacterTrophyCache : public MetagameCache<ICharacterTrophyCache> {
 public:
  virtual void AddTrophies(int32_t trophiesDelta) = 0;
};

}  // namespace metagame
