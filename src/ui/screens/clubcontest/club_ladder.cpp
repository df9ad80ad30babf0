/*
 * Turns a club's place into the ladder of all divisions that the league screens draw, and looks up
 * the text key of a division's name, both from the configured list of divisions.
 */
#include "ui/screens/clubcontest/club_ladder.h"

#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/club_badge_view.h"

namespace ui {

using metagame::ClubLeagueDivisionSpec;

LeagueLadder LadderOfClub(const Services& services, const ClubPlace& club,
                          std::function<int64_t()> secondsLeft) {
  LeagueLadder ladder{.Current = club.Division,
                      .Place = club.Rank,
                      .Size = 0,
                      .PlaceKey = "club_league_your_place",
                      .SecondsLeft = std::move(secondsLeft)};
  for (const ClubLeagueDivisionSpec& division : services->Configs->ClubLeagueConfig->OrderedLeagues) {
    ladder.Leagues.push_back({division.Division, division.NameKey});
    // A known group size wins over the configured one: GroupSize 37 with BucketSize 50 gives 37,
    // no GroupSize gives 50. Size stays 0 if the club's division isn't in the list.
    if (division.Division == club.Division) ladder.Size = club.GroupSize.value_or(division.BucketSize);
  }
  // Holds its own copy of the badge, since the ladder may call this after `club` is gone.
  ladder.CreateOwnerPicture = [badge = club.Badge](theme::Parent parent) -> core::Behaviour& {
    Image& shown = theme::CreateIcon(parent, "", 128);
    shown.GetObject().name = "ClubBadge";
    shown.sprite = ClubBadgeAndNameView::FindSprite(badge);
    return shown;
  };
  return ladder;
}

std::string DivisionNameKey(const Services& services, std::string_view division) {
  const auto& divisions = services->Configs->ClubLeagueConfig->OrderedLeagues;
  const auto found = std::ranges::find(divisions, division, &ClubLeagueDivisionSpec::Division);
  return found == divisions.end() ? std::string(ClubLeagueDivisionSpec::NoLeagueNameKey) : found->NameKey;
}

}  // namespace ui
