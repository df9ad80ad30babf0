#pragma once

#include "backend/events/event_calendar.h"

namespace backend {

// Free matches of some days in one tour, for those who have reached it. Cards count up to the cap of the player's
// league. Its rule in event_calendar.json says which tour, and how many times the league's usual points a win brings.
class Blitz {
 public:
  Blitz(Services& services, Player& player);

  json::Value Describe() const;  // as clients read it, also before it begins; without a league he can't play
  const std::string& SignUp();   // before each match; returns his league

  // Of the league for which he has signed up.
  std::string TourForMatch() const;  // a Refusal when he hasn't, or when it is over
  const std::string& League() const { return _league; }
  int32_t Reward() const;

 private:
  bool HasReachedIt() const;
  void CheckThatItRuns() const;

  Services& _services;
  Player& _player;
  const CalendarEvent _event;
  std::string _league;
  bool _hasSignedUp = false;  // for the one that runs
};

}  // namespace backend
