#pragma once

#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/inventory/player_inventory_cache.h"

namespace metagame {

// The characters that play the slam for the player, one in each of four places, and their decks.
class MetagameClubSlamLineupCache final : public MetagameCache<MetagameClubSlamLineupCache> {
 public:
  static constexpr int32_t kLineups = 4;
  using Lineups = std::array<std::optional<ClubSlamLineup>, kLineups>;

  MetagameClubSlamLineupCache(std::shared_ptr<const foundation::IClock> clock,
                              std::shared_ptr<MetagameClubSlamCache> clubSlamCache,
                              std::shared_ptr<PlayerInventoryCache> playerInventoryCache,
                              std::shared_ptr<const ItemConfigCollection> itemsConfig);

  const Lineups& All() const { return _lineups; }  // nullopt: the place is locked
  std::vector<ClubSlamLineup> UnlockedLineups() const;
  bool HasLineup() const { return !UnlockedLineups().empty(); }
  int32_t ActiveLineupId() const { return _activePosition; }
  const std::optional<ClubSlamLineup>& ActiveLineup() const { return _lineups[_activePosition]; }

  // The decks of a lineup's character, and the one in use; null if there is none.
  PlayerInventoryCache::Decks DecksOf(int32_t position) const;
  std::shared_ptr<Deck> ActiveDeckOf(int32_t position) const;

  bool HasAvailableCharacter() const;  // whether a character is in no lineup
  bool IsCharacterInUse(const ItemConfig& character) const;

  void EquipLineup(int32_t position);  // raises ActiveLineupChanged, but doesn't notify observers
  void EquipCharacter(const std::string& characterId, int32_t position);
  void UpdateCache(const json::Value& answer);
  void UpdateNewLineup(const json::Value& answer);
  core::Event<int32_t> ActiveLineupChanged;

 private:
  bool Place(const json::Value& deck);
  void OnDecksStateUpdated(const MetagameClubSlamCache::LineupStates& states);
  void EquipReadyLineup();

  const std::shared_ptr<const foundation::IClock> _clock;
  const std::shared_ptr<MetagameClubSlamCache> _clubSlamCache;
  const std::shared_ptr<PlayerInventoryCache> _playerInventoryCache;
  const std::shared_ptr<const ItemConfigCollection> _itemsConfig;
  Lineups _lineups;
  int32_t _activePosition = 0;
  core::Connection _statesUpdated, _inventoryChanged;
};

}  // namespace metagame
