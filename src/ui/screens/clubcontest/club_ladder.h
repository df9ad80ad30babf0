#pragma once

#include "ui/screens/ranking/league_divisions.h"

namespace ui {

// The divisions of the clubs' contests, with a club's badge beside its own.
struct ClubPlace {
  std::string Division, Badge;
  int32_t Rank = 0;
  std::optional<int32_t> GroupSize = {};  // none: as many as the league has there
};
LeagueLadder LadderOfClub(const Services& services, const ClubPlace& club,
                          std::function<int64_t()> secondsLeft = nullptr);

// The text that names a division; clubs may be in none.
std::string DivisionNameKey(const Services& services, std::string_view division);

}  // namespace ui
