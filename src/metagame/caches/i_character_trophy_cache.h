#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// Trophies of the player's characters. New trophies go to the character in use.
class ICharacterTrophyCache : public MetagameCache<ICharacterTrophyCache> {
 public:
  virtual void AddTrophies(int32_t trophiesDelta) = 0;

  // `characterId` may be either form of a character. 0 if the character never won any.
  virtual int32_t GetTrophies(std::string_view characterId) const = 0;
  virtual int32_t GetMaxTrophies(std::string_view characterId) const = 0;

  // The star champion: the only character whose level doesn't cap the other cards in its decks.
  virtual const std::string& GetStarCharacterId() const = 0;  // empty: none
  virtual void ChangeStarCharacter(const std::string& newStarChampion) = 0;
};

}  // namespace metagame
