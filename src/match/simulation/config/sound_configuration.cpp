/*
 * Chooses the umpire's voice by sorting the match type into tournament, friendly or tour matches
 * and returning the member set for that group. The tour matters only in the last group.
 */
#include "match/simulation/config/sound_configuration.h"

#include "match/model/match_type.h"

namespace match {

GenderState SoundConfiguration::GenderStateFromMatchType(std::string_view matchType,
                                                         std::string_view tourId) const {
  using namespace MatchType;
  const auto isOneOf = [&](std::initializer_list<std::string_view> types) {
    return std::ranges::find(types, matchType) != types.end();
  };
  if (isOneOf({MatchTypeTournament, MatchTypeBotTournament, MatchTypeTournamentDefeatPreventionBotMatch}))
    return TournamentMatchesUmpire;
  if (matchType == MatchTypeFriend) return FriendlyMatchesUmpire;
  if (isOneOf({MatchTypeNormal, MatchTypeBot, MatchTypeInitialBotMatch, MatchTypeDominatingBotMatch,
               MatchTypeDefeatPreventionBotMatch, MatchTypeReengagementBotMatch, MatchTypePartyMatch,
               MatchTypeBossMode}))
    return tourId == "GrandTour" ? GrandTourMatchesUmpire : TourMatchesUmpire;
  // Types in none of the lists get this voice whatever the configuration sets, so a new match type
  // must be added above.
  return GenderState::Male;
}

}  // namespace match
