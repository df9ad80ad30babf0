#pragma once

#include "backend/events/event_calendar.h"

namespace backend {

// Some days of free matches in one tour, for those who have reached it. Cards count up to the cap of the
// player's league. The event's rule in event_calendar.json names the tour, and says how many times the usual
// league points a win brings.
class Blitz {
 public:
  Blitz(Services& services, Player& player);

  // Returns the event as clients read it, even before it begins. "BlitzLeague" is missing if the player
  // hasn't reached the tour.
  json::Value Describe() const;
  const std::string& SignUp();  // call before each match; returns the player's league

  std::string TourForMatch() const;  // throws a Refusal unless signed up for the running event
  const std::string& League() const { return _league; }  // in which the player has signed up
  int32_t Reward() const;  // how many times the usual league points a win brings in that league

 private:
  bool HasReachedTour() const;
  void CheckIsRunning() const;

  Services& _services;
  Player& _player;
  const CalendarEvent _event;
  std::string _league;
  bool _hasSignedUp = false;  // for the running event
};

}  // namespace backend
