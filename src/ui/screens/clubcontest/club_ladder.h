#pragma once

#include "ui/screens/ranking/league_divisions.h"

namespace ui {

// A club's place in the clubs' contests. The ladder that LadderOfClub returns shows all divisions, with
// `Badge` beside the club's own one.
struct ClubPlace {
  std::string Division, Badge;
  int32_t Rank = 0;
  std::optional<int32_t> GroupSize = {};  // none: the division's usual size
};
LeagueLadder LadderOfClub(const Services& services, const ClubPlace& club,
                          std::function<int64_t()> secondsLeft = nullptr);

// Returns the text key of a division's name, or the one for clubs without a division.
std::string DivisionNameKey(const Services& services, std::string_view division);

}  // namespace ui
