#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/caches/i_character_trophy_cache.h"
#include "metagame/inventory/player_inventory_cache.h"

namespace metagame {

struct PlayerCharacterInfo {
  std::string CharacterId;
  int32_t Trophies = 0, MaxTrophies = 0;
  bool IsStar = false;
};

// The trophies that the player has won with each champion.
class CharacterTrophyCache final : public ICharacterTrophyCache {
 public:
  CharacterTrophyCache(std::shared_ptr<PlayerInventoryCache> inventory,
                       std::shared_ptr<const ItemConfigCollection> items)
      : _inventory(std::move(inventory)), _items(std::move(items)) {}

  void UpdateCache(const json::Value& inventory);

  void AddTrophies(int32_t trophiesDelta) override;
  void CapTrophies(int32_t mostOfACharacter);  // lowers all characters to at most this number
  int32_t GetTrophies(std::string_view characterId) const override { return Find(characterId).Trophies; }
  int32_t GetMaxTrophies(std::string_view characterId) const override {
    return Find(characterId).MaxTrophies;
  }
  int32_t GetTotalTrophies() const { return GetTotalTrophiesAbove(0); }
  // Adds up how many trophies each character has above this number.
  int32_t GetTotalTrophiesAbove(int32_t minCharacterTrophies) const;
  bool IsAnyChampionAboveTrophies(int32_t trophies) const;  // or exactly at it

  const std::string& GetStarCharacterId() const override { return _star; }
  bool IsStar(std::string_view characterId) const { return Find(characterId).IsStar; }
  void ChangeStarCharacter(const std::string& newStarChampion) override;

  // The star moves to the character with the highest MaxTrophies, unless players choose the star character
  // themselves (`isAllowed`). Until this function is called, the star doesn't move by itself.
  void SetupIsChangeStarChampionAllowed(std::function<bool()> isAllowed) {
    _isChangeStarChampionAllowed = std::move(isAllowed);
  }

 private:
  const PlayerCharacterInfo& Find(std::string_view characterId) const;
  PlayerCharacterInfo& Record(std::string_view characterId);  // creates the record if necessary
  void MoveStar(PlayerCharacterInfo& to);
  void MoveStarIfNecessary(PlayerCharacterInfo& character);

  const std::shared_ptr<PlayerInventoryCache> _inventory;
  const std::shared_ptr<const ItemConfigCollection> _items;
  core::OrderedMap<std::string, PlayerCharacterInfo> _characters;
  std::string _star;
  std::function<bool()> _isChangeStarChampionAllowed = [] { return true; };
};

}  // namespace metagame
