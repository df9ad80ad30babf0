/*
 * Chooses the umpire's voice for a match from settings that hold the voices as text. The match
 * type selects the group, the tour separates the Grand Tour from other tours, and only the chosen
 * text is parsed.
 */
#include "match/simulation/config/umpire.h"

#include "configuration/parse_member.h"
#include "match/model/match_type.h"

namespace match {

configuration::GenderState UmpireOf(const configuration::SoundConfiguration& sound,
                                    std::string_view matchType, std::string_view tourId) {
  using namespace MatchType;
  const auto isOneOf = [&](std::initializer_list<std::string_view> types) {
    return std::ranges::find(types, matchType) != types.end();
  };
  const auto parse = [](const std::string& voice) {
    using configuration::GenderState;
    // A text that names no known voice falls back to Male instead of failing the match.
    return configuration::ParseKnownMember<GenderState>(voice).value_or(GenderState::Male);
  };
  if (isOneOf({MatchTypeTournament, MatchTypeBotTournament, MatchTypeTournamentDefeatPreventionBotMatch}))
    return parse(sound.TournamentMatchesUmpireGender);
  if (matchType == MatchTypeFriend) return parse(sound.FriendlyMatchesUmpireGender);
  if (isOneOf({MatchTypeNormal, MatchTypeBot, MatchTypeInitialBotMatch, MatchTypeDominatingBotMatch,
               MatchTypeDefeatPreventionBotMatch, MatchTypeReengagementBotMatch, MatchTypePartyMatch,
               MatchTypeBossMode}))
    return parse(tourId == "GrandTour" ? sound.GrandTourMatchesUmpireGender : sound.TourMatchesUmpireGender);
  // Reached by match types outside the lists above, for which no setting is consulted.
  return configuration::GenderState::Male;
}

}  // namespace match
