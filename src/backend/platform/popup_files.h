#pragma once

#include "backend/controls.h"
#include "engine/core/json.h"

namespace backend {

struct Player;

// What operators have written of popups: content/popups/<id>/popup.json.
class PopupFiles {
 public:
  // An error names the first mistake. The store is the game's, or an empty object.
  PopupFiles(const std::filesystem::path& folder, json::Value store, const Clock& clock);

  // Without its page. What it sells are packs of the game's store, by their ids, with what they bring. Null: there is none.
  json::Value Find(const std::string& id) const;
  std::vector<json::Value> All() const;

  // What it sells, with what is left for this player.
  static json::Value OffersFor(Player& player, const json::Value& popup);

 private:
  const json::Value _store;
  const Clock& _clock;  // their dates may be "<next day>"
  std::map<std::string, json::Value> _written;
};

}  // namespace backend
