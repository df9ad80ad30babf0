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

class CharacterTrophyCache final : public ICharacterTrophyCache {
 public:
  CharacterTrophyCache(std::shared_ptr<PlayerInventoryCache> inventory,
                       std::shared_ptr<const ItemConfigCollection> items)
      : _inventory(std::move(inventory)), _items(std::move(items)) {}

  void UpdateCache(const json::Value& inventory);

  void AddTrophies(int32_t trophiesDelta) override;
  void CapTrophies(int32_t mostOfACharacter);  // nobody keeps more
  int32_t GetTrophies(std::string_view characterId) const override { return Find(characterId).Trophies; }
  int32_t GetMaxTrophies(std::string_view characterId) const override {
    return Find(characterId).MaxTrophies;
  }
  int32_t GetTotalTrophies() const { return GetTotalTrophiesAbove(0); }
  int32_t GetTotalTrophiesAbove(int32_t minCharacterTrophies) const;  // what each has beyond these
  bool IsAnyChampionAboveTrophies(int32_t trophies) const;            // or has just as many

  const std::string& GetStarCharacterId() const override { return _star; }
  bool IsStar(std::string_view characterId) const { return Find(characterId).IsStar; }
  void ChangeStarCharacter(const std::string& newStarChampion) override;

  // The star goes to whoever has won most, unless it is the player who chooses it. It stays where it is until it is
  // known whether he may.
  void SetupIsChangeStarChampionAllowed(std::function<bool()> isAllowed) {
    _isChangeStarChampionAllowed = std::move(isAllowed);
  }

 private:
  const PlayerCharacterInfo& Find(std::string_view characterId) const;
  PlayerCharacterInfo& Record(std::string_view characterId);  // a new one if need be
  void MoveStar(PlayerCharacterInfo& to);
  void MoveStarIfNecessary(PlayerCharacterInfo& character);

  const std::shared_ptr<PlayerInventoryCache> _inventory;
  const std::shared_ptr<const ItemConfigCollection> _items;
  core::OrderedMap<std::string, PlayerCharacterInfo> _characters;
  std::string _star;
  std::function<bool()> _isChangeStarChampionAllowed = [] { return true; };
};

}  // namespace metagame
