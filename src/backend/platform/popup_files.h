#pragma once

#include "backend/controls.h"
#include "engine/core/json.h"

namespace backend {

struct Player;

// Returns the type of a popup's picture, or null if popups can't have such files.
const char* PictureTypeOf(const std::filesystem::path& file);

// The popups that operators have written: content/popups/<id>/popup.json.
class PopupFiles {
 public:
  // Popups with mistakes are left out, and reported to `onMistake`, which may throw. `store` is the game's
  // store document. If it is empty, offers aren't checked against it.
  PopupFiles(const std::filesystem::path& folder, json::Value store, const Clock& clock,
             const std::function<void(const core::Error&)>& onMistake);

  // Returns a popup without its page, or null if there is none. Its offers are packs of the game's store,
  // listed with their rewards.
  json::Value Find(const std::string& id) const;
  std::vector<json::Value> All() const;
  bool IsLeftOut(const std::string& id) const { return _leftOut.contains(id); }

  // True if the store sells the offer's pack at the offer's price. Popups with any other offer are held back.
  static bool IsSold(const json::Value& offer, const json::Value& store);

  // Returns the popup's offers, with the supply that is left for this player. `store` is the store document
  // that the player's game has loaded; the packs' rewards come from it.
  static json::Value OffersFor(Player& player, const json::Value& popup, const json::Value& store);

 private:
  const json::Value _store;
  const Clock& _clock;  // for dates such as "<next day>"
  std::map<std::string, json::Value> _written;
  std::set<std::string> _leftOut;
};

}  // namespace backend
