#pragma once

#include "backend/controls.h"
#include "engine/core/json.h"

namespace backend {

struct Player;

// What operators have written of popups: content/popups/<id>/popup.json.
class PopupFiles {
 public:
  // A popup with a mistake is left out if `onMistake` returns. The store is the game's, or an empty object.
  PopupFiles(const std::filesystem::path& folder, json::Value store, const Clock& clock,
             const std::function<void(const core::Error&)>& onMistake);

  // Without its page. What it sells are packs of the game's store, by their ids, with what they bring. Null: there is none.
  json::Value Find(const std::string& id) const;
  std::vector<json::Value> All() const;
  bool IsLeftOut(const std::string& id) const { return _leftOut.contains(id); }

  // What it sells, with what is left for this player. Packs of the store that his game has loaded bring what they do there.
  static json::Value OffersFor(Player& player, const json::Value& popup, const json::Value& store);

 private:
  const json::Value _store;
  const Clock& _clock;  // their dates may be "<next day>"
  std::map<std::string, json::Value> _written;
  std::set<std::string> _leftOut;
};

}  // namespace backend
