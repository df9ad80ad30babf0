/*
 * Decides whether a match offers energy drinks. The setting and the match type settle some cases
 * outright; the others compare tour numbers with the drink's minimum tour.
 */
#include "match/assembly/matchmaking/booster_util.h"

#include "match/assembly/data/match_data.h"
#include "match/model/match_type.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace match::BoosterUtil {

bool ShouldDisplayEnergyDrink(const MatchData& match, const metagame::MetagameBoostersConfig& boosters,
                              const metagame::MetagameTourConfigs& tours, bool enabled) {
  using namespace MatchType;
  constexpr std::string_view always[] = {MatchTypeTournamentDefeatPreventionBotMatch, MatchTypeTournament,
                                         MatchTypeBotTournament, MatchTypeBossMode};
  if (!enabled || IsFriendMatch(match.MatchType)) return false;
  // These types are accepted before the drink's configuration is read, so they need neither that
  // nor a minimum tour.
  if (std::ranges::find(always, match.MatchType) != std::end(always)) return true;

  const metagame::BoosterConfig* drink =
      boosters.GetBoosterConfig(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId);
  if (!drink) return false;
  // Tours are compared by number, not by id: with a minimum of 3, a match on tour 3 qualifies and
  // one on tour 2 doesn't.
  const int32_t minTour = tours.GetTourById(drink->MinTour).TourNumber;
  // A club slam ignores the match's own tour. All its players must qualify by their highest
  // trophies: with a minimum of 3, tours 5 and 2 are refused.
  if (match.MatchType != MatchTypeClubSlam) return tours.GetTourById(match.TourId).TourNumber >= minTour;
  return std::ranges::all_of(match.Profiles(), [&](const PlayerGameplayProfile* profile) {
    return tours.GetHighestTourFromTrophies(profile->MaxTrophies, false).TourNumber >= minTour;
  });
}

}  // namespace match::BoosterUtil
