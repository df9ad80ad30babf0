/*
 * Holds a trophy record for each character and keeps track of which one is the star. UpdateCache
 * loads the records from the inventory; later changes go through Record, which creates what is
 * missing, while the getters go through Find, which doesn't. The star is stored twice, as IsStar
 * in the record and as the id in _star, so both must change together, as they do in MoveStar.
 */
#include "metagame/progress/character_trophy_cache.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/model/items/item_config_collection.h"

FIELDS(metagame::PlayerCharacterInfo, {"id", &R::CharacterId}, {"trophies", &R::Trophies},
       {"maxTrophies", &R::MaxTrophies}, {"star", &R::IsStar})

namespace metagame {

void CharacterTrophyCache::UpdateCache(const json::Value& inventory) {
  _characters = json::Read<decltype(_characters)>(inventory["characters"], json::Complete, "characters");
  _star.clear();
  if (_characters.empty()) {
    logging::Error("No player characters found in cache");
    return;
  }
  for (auto& [id, character] : _characters) {
    if (!character.IsStar) continue;
    if (!_star.empty()) {
      logging::Error("More than one star character found in cache. Current star character: " + _star +
                     ", new star character: " + id);
      // The last star in the list wins. The flag of the earlier one is cleared so that a single
      // record agrees with _star.
      _characters.at(_star).IsStar = false;
    }
    _star = id;
  }
  if (_star.empty()) logging::Error("No star character found in cache");
  NotifyObservers();
}

void CharacterTrophyCache::AddTrophies(int32_t trophiesDelta) {
  PlayerCharacterInfo& character = Record(_inventory->ActiveDeck().CharacterItemId());
  // Trophies stop at zero: 5 with a delta of -8 gives 0, not -3.
  character.Trophies = std::max(character.Trophies + trophiesDelta, 0);
  character.MaxTrophies = std::max(character.MaxTrophies, character.Trophies);
  // Must come after MaxTrophies is raised, as the star is decided by that number.
  MoveStarIfNecessary(character);
  NotifyObservers();
}

void CharacterTrophyCache::CapTrophies(int32_t mostOfACharacter) {
  // MaxTrophies keeps its value, so a cap doesn't affect who deserves the star.
  for (auto& [id, character] : _characters)
    character.Trophies = std::min(character.Trophies, mostOfACharacter);
  NotifyObservers();
}

int32_t CharacterTrophyCache::GetTotalTrophiesAbove(int32_t minCharacterTrophies) const {
  int32_t sum = 0;
  // Characters below the minimum count as 0 instead of lowering the sum: above 500, characters
  // with 700 and 300 trophies give 200.
  for (const auto& [id, character] : _characters)
    sum += std::max(character.Trophies - minCharacterTrophies, 0);
  return sum;
}

bool CharacterTrophyCache::IsAnyChampionAboveTrophies(int32_t trophies) const {
  return std::ranges::any_of(_characters,
                             [&](const auto& character) { return character.second.Trophies >= trophies; });
}

void CharacterTrophyCache::ChangeStarCharacter(const std::string& newStarChampion) {
  MoveStar(Record(newStarChampion));
  NotifyObservers();
}

const PlayerCharacterInfo& CharacterTrophyCache::Find(std::string_view characterId) const {
  // Shared by lookups of unknown characters, which thus read 0 trophies and no star. It lives on
  // after the call because a reference is returned.
  static const PlayerCharacterInfo kNone;
  const auto character = _characters.find(_items->ResolvePrimary(characterId));
  return character == _characters.end() ? kNone : character->second;
}

PlayerCharacterInfo& CharacterTrophyCache::Record(std::string_view characterId) {
  const std::string id(_items->ResolvePrimary(characterId));
  // An existing record is left as it is. A new one starts with 0 trophies.
  return _characters.try_emplace(id, PlayerCharacterInfo{.CharacterId = id}).first->second;
}

void CharacterTrophyCache::MoveStar(PlayerCharacterInfo& to) {
  if (const auto star = _characters.find(_star); star != _characters.end()) star->second.IsStar = false;
  to.IsStar = true;
  _star = to.CharacterId;
  _inventory->UpdateDeckCappedByCharacter(_star);
}

void CharacterTrophyCache::MoveStarIfNecessary(PlayerCharacterInfo& character) {
  if (_isChangeStarChampionAllowed()) return;
  if (_star.empty()) {
    logging::Error("Current star character id is empty");
    return;
  }
  // A tie leaves the star where it is. This also covers the case that the character is the star
  // already.
  if (Find(_star).MaxTrophies >= character.MaxTrophies) return;
  MoveStar(character);
}

}  // namespace metagame
