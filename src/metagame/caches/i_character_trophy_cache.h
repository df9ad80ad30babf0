#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// Trophies of the player's characters; new ones go to the character that he plays.
class ICharacterTrophyCache : public MetagameCache<ICharacterTrophyCache> {
 public:
  virtual void AddTrophies(int32_t trophiesDelta) = 0;

  // Of either form of a character; 0 for one that never won any.
  virtual int32_t GetTrophies(std::string_view characterId) const = 0;
  virtual int32_t GetMaxTrophies(std::string_view characterId) const = 0;

  // The one character whose level doesn't cap his other cards.
  virtual const std::string& GetStarCharacterId() const = 0;  // empty: none
  virtual void ChangeStarCharacter(const std::string& newStarChampion) = 0;
};

}  // namespace metagame
