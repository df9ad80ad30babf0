#pragma once

#include "backend/events/event_calendar.h"

namespace backend {

class Wallet;

// One season of the grand tour. In it counts what a player's characters have won beyond the trophies that open that
// tour; when it ends, these are gone. content/metagame/grand_tour.json has its prizes, names and looks.
class GrandTourSeason {
 public:
  explicit GrandTourSeason(Services& services, int64_t cyclesAhead = 0);

  static bool IsOn(const Services& services);  // for everybody
  // Otherwise whoever has won most is the star champion.
  static bool LetsPlayersChooseStar(const Services& services);

  const CalendarEvent& Event() const { return _event; }
  int64_t TrophiesToOpen() const { return _trophiesToOpen; }
  int64_t TrophiesOf(const Player& player) const;
  int64_t TrophiesOf(int32_t inhabitant) const;  // of the population, the best first
  int32_t CountAbove(int64_t trophies) const;    // how many of them have more
  int32_t RankOf(const Player& player) const;
  json::Value Markers() const;  // as clients read them, without what depends on the player

 private:
  Services& _services;
  const CalendarEvent _event;
  const int64_t _trophiesToOpen;
  double _elapsed = 0;  // from 0 to 1
};

// A player in the season that runs. Whoever is still in an earlier one leaves it first: he gets the prizes that he has
// reached and not claimed.
class GrandTour {
 public:
  GrandTour(Player& player, Services& services);

  json::Value Current() const;                                  // as clients read it
  json::Value Previous() const { return _record["previous"]; }  // null: he had no part in it
  // What the last season left him, except bags, which wait among the others. Once; null: nothing.
  json::Value TakePrizes();

  void FollowTrophies();  // they have changed
  json::Value Claim(const json::Value& markerId, const json::Value& seasonId);
  void CountStarChampionChange();  // a Refusal when he has had all of them, or may not choose at all

 private:
  void EndSeason();
  json::Value Describe(const GrandTourSeason& season) const;
  void Save() { _player.data.Set("grandTour", _record); }

  Player& _player;
  Services& _services;
  const GrandTourSeason _season;
  json::Value _record;  // {"season", "maxTrophies", "starChampionChanges", "previous", "prizes"}
};

// Of a marker of either road: why who has reached so many trophies can't claim it; null: he can.
const char* WhyNotClaim(const json::Value& marker, int64_t trophies, const Wallet& wallet,
                        const Clock& clock);
// Its prizes, as entries for a Wallet.
json::Value PrizesOf(const json::Value& marker);

}  // namespace backend
