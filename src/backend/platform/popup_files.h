#pragma once

#include "backend/controls.h"
#include "engine/core/json.h"

namespace backend {

struct Player;

// What operators have written of popups: content/popups/<id>/popup.json.
class PopupFiles {
 public:
  PopupFiles(const std::filesystem::path& folder, const Clock& clock);  // an error names the first mistake

  // Without its page. What it sells are packs of the game's store, by their ids. Null: there is none.
  json::Value Find(const std::string& id) const;
  std::vector<json::Value> All() const;

  // What it sells, with what is left for this player.
  static json::Value OffersFor(Player& player, const json::Value& popup);

 private:
  const Clock& _clock;  // their dates may be "<next day>"
  std::map<std::string, json::Value> _written;
};

}  // namespace backend
