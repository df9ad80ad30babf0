#pragma once

#include "backend/controls.h"
#include "engine/core/json.h"

namespace backend {

struct Player;

// What operators have written of popups: content/popups/<id>/popup.json.
class PopupFiles {
 public:
  PopupFiles(const std::filesystem::path& content, const Clock& clock)
      : Folder(content / "popups"), _clock(clock) {}

  const std::filesystem::path Folder;

  // Without its page. What it sells are packs of the game's store, by their ids. Null: there is none.
  json::Value Read(const std::string& id) const;
  std::vector<json::Value> ReadAll() const;  // those that can be read

  // What it sells, with what is left for this player.
  static json::Value OffersFor(Player& player, const json::Value& popup);

 private:
  const Clock& _clock;
};

}  // namespace backend
