#include "backend/clubs/sleeping_clubs.h"

#include "backend/clubs/clubs.h"

namespace backend {

std::function<bool(const metagame::ClubSummary&)> SleepingClubs::ForSearch() {
  constexpr int32_t most = 100;
  const int64_t now = _services.clock.Now();
  std::erase_if(_since, [&](const auto& club) { return club.second < now - 7 * 86'400; });
  return [this, now, left = most](const metagame::ClubSummary& club) mutable {
    // Search tests each club twice, at first with a MemberCount of 0: only the second answer counts.
    if (club.MemberCount == 0 || Population::FindClub(club.Id)) return false;
    if (_since.contains(club.Id) || left == 0) return true;
    --left;
    const auto isActive = [&](const auto& member) { return IsActive(member, _services.clock); };
    const bool isAsleep = std::ranges::none_of(Clubs(_services).At(club.Id).Members, isActive);
    if (isAsleep) _since.emplace(club.Id, now);
    return isAsleep;
  };
}

}  // namespace backend
