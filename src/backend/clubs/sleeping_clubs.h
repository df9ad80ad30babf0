#pragma once

namespace metagame {
struct ClubSummary;
}

namespace backend {

struct Services;

// Knows clubs that players have founded and whose members have all stopped playing. Nobody who looks for a
// club to join is offered one of them. Finding out takes reading all members, and there may be thousands of
// such clubs.
class SleepingClubs {
 public:
  explicit SleepingClubs(Services& services) : _services(services) {}

  void Forget(const std::string& clubId) { _since.erase(clubId); }  // call when a member joins or returns

  // Returns a test for one call of Clubs::Search: true if the club is asleep. It reads the members of a
  // limited number of clubs, and the others count as asleep for now. Clubs found asleep aren't read again for
  // a week, so that later searches get to the others.
  std::function<bool(const metagame::ClubSummary&)> ForSearch();

 private:
  Services& _services;
  std::map<std::string, int64_t> _since;  // when each club was found asleep
};

}  // namespace backend
