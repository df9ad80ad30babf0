#include "backend/titles.h"

#include "backend/services.h"

namespace backend {

static json::Value OwnedBy(const Player& player) {
  const json::Value& titles = player.data["inventory"]["titles"];
  return titles.IsArray() ? titles : json::Array();
}

static bool IsWorn(const json::Value& title) { return title["isEquipped"] == json::Value(true); }

void Titles::Save(const json::Value& titles) {
  json::Value inventory = _player.data["inventory"];
  if (!inventory.IsObject()) inventory = json::Object();
  inventory.Set("titles", titles);
  _player.data.Set("inventory", std::move(inventory));
}

bool Titles::Has(std::string_view id) const {
  const json::Value titles = OwnedBy(_player);
  return std::ranges::any_of(titles.Items(), [&](const json::Value& title) { return title["id"] == id; });
}

void Titles::Add(const std::string& id, json::Value title) {
  json::Value titles = OwnedBy(_player);
  const bool wearsOne = std::ranges::any_of(std::as_const(titles).Items(), IsWorn);
  title.Set("id", id);
  title.Set("isEquipped", !wearsOne);
  titles.Add(std::move(title));
  Save(titles);
}

bool Titles::Wear(std::string_view id) {
  if (!id.empty() && !Has(id)) return false;
  const json::Value before = OwnedBy(_player);
  json::Value titles = json::Array();
  for (json::Value title : before.Items()) {
    title.Set("isEquipped", title["id"] == id);
    titles.Add(std::move(title));
  }
  Save(titles);
  return true;
}

json::Value TitlesOf(const Player& player, const Services& services) {
  const json::Value offered = services.documents.Content("titles")["titlesConfig"], owned = OwnedBy(player);
  json::Value titles = json::Array();
  for (const json::Value& own : owned.Items()) {
    json::Value title = offered[json::ToText(own["id"])];
    if (!title.IsObject()) continue;
    title.Set("id", own["id"]);
    title.Set("isEquipped", IsWorn(own));
    titles.Add(std::move(title));
  }
  return titles;
}

json::Value WornTitle(const Player& player, const Services& services) {
  const json::Value titles = TitlesOf(player, services);
  const auto worn = std::ranges::find_if(titles.Items(), IsWorn);
  return worn == titles.Items().end() ? json::Value() : *worn;
}

}  // namespace backend
