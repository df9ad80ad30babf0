#include "backend/characters.h"

namespace backend {

json::Value Characters::Of(const Player& player) {
  const json::Value& characters = player.data["inventory"]["characters"];
  return characters.IsObject() ? characters : json::Object();
}

json::Value Characters::FindOrMake(std::string_view id) const {
  const json::Value character = (*this)[id];
  return character.IsObject()
             ? character
             : json::Object({{"id", id}, {"trophies", 0}, {"maxTrophies", 0}, {"star", false}});
}

void Characters::Save(const json::Value& characters) {
  json::Value inventory = _player.data["inventory"];
  if (!inventory.IsObject()) inventory = json::Object();
  inventory.Set("characters", characters);
  _player.data.Set("inventory", std::move(inventory));
}

void Characters::Earn(const std::string& id, int64_t now) {
  json::Value characters = Of(_player);
  if (characters.Contains(id)) return;
  json::Value character = FindOrMake(id);
  character.Set("earnedAt", now);
  characters.Set(id, std::move(character));
  Save(characters);
}

void Characters::SetStar(std::string_view id) {
  const json::Value before = Of(_player);
  json::Value characters = json::Object();
  for (json::Member character : before.Members()) {
    character.value.Set("star", character.key == id);
    characters.Set(character.key, std::move(character.value));
  }
  Save(characters);
}

void Characters::SetPreferredForm(const std::string& id, const std::string& form) {
  json::Value characters = Of(_player), character = FindOrMake(id);
  character.Set("preferredFormId", form);
  characters.Set(id, std::move(character));
  Save(characters);
}

int64_t Characters::AddTrophies(const std::string& id, int64_t trophies) {
  json::Value characters = Of(_player), character = FindOrMake(id);
  const int64_t before = character.At("trophies").Int(), after = std::max<int64_t>(before + trophies, 0);
  character.Set("trophies", after);
  character.Set("maxTrophies", std::max(after, character.At("maxTrophies").Int()));
  characters.Set(id, std::move(character));
  Save(characters);
  return after - before;
}

int64_t Characters::CapTrophies(int64_t most) {
  const json::Value characters = Of(_player);
  int64_t lost = 0;
  for (const auto& [id, character] : characters.Members())
    if (const int64_t beyond = character.At("trophies").Int() - most; beyond > 0)
      lost -= AddTrophies(id, -beyond);
  return lost;
}

}  // namespace backend
