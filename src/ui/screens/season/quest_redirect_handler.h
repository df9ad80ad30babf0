#pragma once

#include "engine/core/object.h"
#include "metagame/requests/navigation_data.h"
#include "ui/framework/client_services.h"

namespace metagame {
class Deck;
struct MetagameVictoryBag;
struct Quest;
}  // namespace metagame

namespace ui {

// Leads players to where they can do a quest. If the quest is about a champion, a string or a shot, changes
// the lineup accordingly first.
class QuestRedirectHandler : public core::Object {
 public:
  explicit QuestRedirectHandler(const Services& services) : _services(services) {}

  bool CanRedirect(const metagame::Quest& quest) const;
  // Takes the player to where the quest can be done. Only calls `closeSeasonScreen` if the player can go
  // there; otherwise, a message says why not.
  void Redirect(const metagame::Quest& quest, const std::function<void()>& closeSeasonScreen);
  bool CanRedirectPointsBag(const metagame::MetagameVictoryBag& bag) const;
  void RedirectPointsBag(const metagame::MetagameVictoryBag& bag,
                         const std::function<void()>& closeSeasonScreen);

 private:
  using Destination = std::optional<metagame::NavigationData>;  // none: the player stays
  using Redirection = Destination (QuestRedirectHandler::*)(const metagame::Quest& quest);
  struct Row;
  static const Row kRedirects[];
  static const Row* FindRow(const metagame::Quest& quest);

  // Destinations that need preparation.
  Destination ToChests(const metagame::Quest& quest);
  Destination WithCharacter(const metagame::Quest& quest);
  Destination WithSkin(const metagame::Quest& quest);
  Destination WithStroke(const metagame::Quest& quest);
  Destination WithString(const metagame::Quest& quest);
  Destination WithStringSkill(const metagame::Quest& quest);
  Destination WithEnergyDrink(const metagame::Quest& quest);

  bool EquipCharacter(const std::string& characterId);  // false if the champion isn't available
  const metagame::Deck* TryEquipForm(const std::string& formId);
  std::string FormOf(const std::string& characterId) const;
  std::string GetBestCharacterFor(std::string_view stroke) const;
  bool HasString(const std::string& itemId) const;
  void EquipString(const std::string& itemId);

  const Services _services;
};

// Returns whether an event is open to the player.
class EventAvailabilityReader {
 public:
  explicit EventAvailabilityReader(const Services& services) : _services(services) {}
  bool IsAvailable(std::string_view navigationTarget) const;

 private:
  const Services& _services;
};

}  // namespace ui
