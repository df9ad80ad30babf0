#pragma once

#include "backend/events/event_calendar.h"

namespace backend {

class Wallet;

// One season of the grand tour. Only a character's trophies above the number that opens the tour count; at
// the season's end characters lose this surplus. Prizes, names and looks are in
// content/metagame/grand_tour.json.
class GrandTourSeason {
 public:
  explicit GrandTourSeason(Services& services, int64_t cyclesAhead = 0);

  static bool IsOn(const Services& services);  // whether operators have switched it on
  // If false, the star champion is always the one with the highest trophy count ever.
  static bool LetsPlayersChooseStar(const Services& services);

  const CalendarEvent& Event() const { return _event; }
  int64_t TrophiesToOpen() const { return _trophiesToOpen; }
  int64_t TrophiesOf(const Player& player) const;
  int64_t TrophiesOf(int32_t inhabitant) const;   // of a computed player (Population), by number
  int64_t SurplusOf(const Player& player) const;  // now, even if it is left from an earlier season
  int32_t CountAbove(int64_t trophies) const;     // how many computed players have more
  int32_t RankOf(const Player& player) const;
  json::Value Markers() const;  // as clients read them, without what depends on the player

 private:
  Services& _services;
  const CalendarEvent _event;
  const int64_t _trophiesToOpen;
  double _elapsed = 0;  // the part of the season that is over, from 0 to 1
};

// A player in the running season. Whoever is still in an earlier one leaves it first, and gets the prizes
// that they have reached and not claimed.
class GrandTour {
 public:
  GrandTour(Player& player, Services& services);
  // For players whose game loads while operators have switched the tour off: gives all prizes that they have
  // reached and not claimed, and forgets their season. They keep their trophies.
  static void Leave(Player& player, Services& services);

  json::Value Current() const;                                  // as clients read it
  json::Value Previous() const { return _record["previous"]; }  // null: the tour wasn't open to the player
  // Gives the prizes left from earlier seasons, once. Bags aren't among them: they joined the player's other
  // bags when the season ended. Returns null if there are no prizes.
  json::Value TakePrizes();
  // Returns what TakePrizes gave last, or null after ForgetGivenPrizes. Nothing is given again: a game that lost
  // the connection before it heard of its prizes can still show them.
  json::Value GivenPrizes() const { return _record["given"]; }
  void ForgetGivenPrizes();  // call when the player's game has heard of them

  void UpdateTrophies();  // call when trophies have changed
  json::Value Claim(const json::Value& markerId, const json::Value& seasonId);
  void CountStarChampionChange();  // throws a Refusal if the player may not choose, or has no change left

 private:
  void EndSeason();
  json::Value Describe(const GrandTourSeason& season) const;
  void Save() { _player.data.Set("grandTour", _record); }

  Player& _player;
  Services& _services;
  const GrandTourSeason _season;
  json::Value _record;  // {"season", "maxTrophies", "starChampionChanges", "previous", "prizes", "given"}
};

// Returns why a player with `trophies` can't claim a marker of either trophy road, or null if they can.
const char* WhyNotClaim(const json::Value& marker, int64_t trophies, const Wallet& wallet,
                        const Clock& clock);
// Returns a marker's prizes, as entries for Wallet::Grant.
json::Value PrizesOf(const json::Value& marker);

}  // namespace backend
