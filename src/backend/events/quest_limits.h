#pragma once

#include "backend/inventory.h"
#include "backend/services.h"

namespace backend {

// What a player can do today, for quests that ask for it. Players only get quests that they can finish.
class QuestLimits {
 public:
  QuestLimits(Player& player, Services& services);

  // Returns how often the player can do what quests of this kind ask for.
  int32_t Of(std::string_view templateId) const;
  // True if the player can enter this event for the rest of the day. `event` is a type in
  // event_calendar.json, or "club_slam".
  bool CanEnter(const std::string& event) const;
  // Returns what the player has and can play with, of the kind that a quest's parameter asks for. Each match
  // uses up a copy of its string, so a quest for matches with a string takes `target` copies.
  std::vector<std::string> OwnedOf(std::string_view parameter, int32_t target = 1) const;

 private:
  struct Row;
  static const Row kRows[];

  const configuration::RemoteConfiguration& Settings() const;
  bool HasReached(std::string_view tourId) const;
  int32_t Upgrades() const;
  int32_t VideosForBags() const;
  int32_t EnergyDrinks() const;
  int32_t FriendlyMatches() const;
  int32_t SlamMatches() const;
  int32_t TournamentMatches() const;
  int32_t AcademyPulls() const;
  int32_t Climbs() const;
  int32_t BarrelRuns() const;
  int32_t FreeKicks() const;

  Player& _player;
  Services& _services;
  const Inventory _inventory;
};

}  // namespace backend
