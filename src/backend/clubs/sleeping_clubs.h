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

  void Forget(const std::string& clubId) { _since.erase(clubId); }  // call when a member comes or comes back

  // Returns a test for one call of Clubs::Search. It looks into a limited number of clubs: others count as
  // asleep until a later search gets to them. For that, clubs that were found asleep are skipped for a week.
  std::function<bool(const metagame::ClubSummary&)> ForSearch();

 private:
  Services& _services;
  std::map<std::string, int64_t> _since;  // when each club was found asleep
};

}  // namespace backend
