#include "metagame/clubs/metagame_club_slam_lineup_cache.h"

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "metagame/model/items/item_config_collection.h"

namespace metagame {

MetagameClubSlamLineupCache::MetagameClubSlamLineupCache(
    std::shared_ptr<const foundation::IClock> clock, std::shared_ptr<MetagameClubSlamCache> clubSlamCache,
    std::shared_ptr<PlayerInventoryCache> playerInventoryCache,
    std::shared_ptr<const ItemConfigCollection> itemsConfig)
    : _clock(std::move(clock)),
      _clubSlamCache(std::move(clubSlamCache)),
      _playerInventoryCache(std::move(playerInventoryCache)),
      _itemsConfig(std::move(itemsConfig)),
      _statesUpdated(
          _clubSlamCache->DecksStateUpdated.Add([this](const auto& states) { OnDecksStateUpdated(states); })),
      _inventoryChanged(_playerInventoryCache->AddCacheObserverCallback(
          [this](const auto&) { NotifyObservers(); }, true)) {}

std::vector<ClubSlamLineup> MetagameClubSlamLineupCache::UnlockedLineups() const {
  std::vector<ClubSlamLineup> unlocked;
  for (const auto& lineup : _lineups)
    if (lineup) unlocked.push_back(*lineup);
  return unlocked;
}

PlayerInventoryCache::Decks MetagameClubSlamLineupCache::DecksOf(int32_t position) const {
  const auto& lineup = _lineups.at(position);
  return lineup ? _playerInventoryCache->GetDecksByCharacter(lineup->CharacterItemId)
                : PlayerInventoryCache::Decks();
}

std::shared_ptr<Deck> MetagameClubSlamLineupCache::ActiveDeckOf(int32_t position) const {
  const auto& lineup = _lineups.at(position);
  return lineup ? _playerInventoryCache->GetSelectedDeckAndTabIndex(lineup->CharacterItemId).first : nullptr;
}

bool MetagameClubSlamLineupCache::IsCharacterInUse(const ItemConfig& character) const {
  const std::string_view primary = _itemsConfig->ResolvePrimary(character.Id);
  return character.IsCharacter() && std::ranges::any_of(_lineups, [&](const auto& lineup) {
           return lineup && _itemsConfig->ResolvePrimary(lineup->CharacterItemId) == primary;
         });
}

bool MetagameClubSlamLineupCache::HasAvailableCharacter() const {
  return std::ranges::any_of(_playerInventoryCache->GetAllCharacters(),
                             [&](const ItemConfig* character) { return !IsCharacterInUse(*character); });
}

void MetagameClubSlamLineupCache::EquipLineup(int32_t position) {
  if (position == _activePosition) return;
  _lineups.at(position);  // throws if there is no such place
  _activePosition = position;
  ActiveLineupChanged.Raise(position);
}

void MetagameClubSlamLineupCache::EquipCharacter(const std::string& characterId, int32_t position) {
  auto& lineup = _lineups.at(position);
  if (!lineup) return;
  lineup->CharacterItemId = characterId;
  NotifyObservers();
}

bool MetagameClubSlamLineupCache::Place(const json::Value& deck) {
  try {
    ClubSlamLineup lineup = ClubSlamLineup::Read(deck, _clubSlamCache->CooldownUntil());
    _lineups.at(lineup.Position) = std::move(lineup);
    return true;
  } catch (const std::exception& error) {
    logging::Error(error, "A lineup of the club slam can't be read");
    return false;
  }
}

void MetagameClubSlamLineupCache::UpdateCache(const json::Value& answer) {
  const json::Value& decks = answer["playerDecks"];
  if (decks.IsArray())
    for (const json::Value& deck : decks.Items()) Place(deck);
  const auto chosen =
      std::ranges::find_if(_lineups, [](const auto& lineup) { return lineup && lineup->Equipped; });
  if (chosen != _lineups.end()) EquipLineup(static_cast<int32_t>(chosen - _lineups.begin()));
  EquipReadyLineup();
  NotifyObservers();
}

void MetagameClubSlamLineupCache::UpdateNewLineup(const json::Value& answer) {
  const json::Value& deck = answer["playerDeck"];
  if (!deck.IsObject() || !Place(deck)) return;
  EquipLineup(static_cast<int32_t>(deck.At("position").Int()));
  NotifyObservers();
}

void MetagameClubSlamLineupCache::OnDecksStateUpdated(const MetagameClubSlamCache::LineupStates& states) {
  for (auto& lineup : _lineups) {
    if (!lineup) continue;
    if (!lineup->IsOnCooldown(_clock->Now())) lineup->State = ClubSlamLineupState::Available;
    lineup->CooldownUntil = _clubSlamCache->CooldownUntil();
    if (const auto state = states.find(lineup->Position); state != states.end())
      lineup->State = state->second;
  }
  EquipReadyLineup();
}

// If the active character must rest, this chooses the first one that can play.
void MetagameClubSlamLineupCache::EquipReadyLineup() {
  const int64_t now = _clock->Now();
  if (!ActiveLineup() || !ActiveLineup()->IsOnCooldown(now)) return;
  const auto ready = std::ranges::find_if(
      _lineups, [&](const auto& lineup) { return lineup && !lineup->IsOnCooldown(now); });
  EquipLineup(ready == _lineups.end() ? 0 : static_cast<int32_t>(ready - _lineups.begin()));
}

}  // namespace metagame
