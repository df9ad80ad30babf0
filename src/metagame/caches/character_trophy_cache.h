#pragma once

namespace metagame {

// Trophies of the player's characters; new ones go to the character that he plays.
class ICharacterTrophyCache {
 public:
  virtual ~ICharacterTrophyCache() = default;
  virtual void AddTrophies(int32_t trophiesDelta) = 0;
};

}  // namespace metagame
