/*
 * Defines the match types as strings and sorts them into groups, so that callers can ask about a
 * family of matches instead of listing its variants. GetNormalizedMatchType maps a variant to the
 * type that heads its group. The tour, tournament, club slam and blitz predicates compare that
 * result, while the remaining predicates compare the type itself. Everything is constexpr and
 * keeps no state, and text that matches no known type makes every predicate false.
 */
#pragma once

// What kind of match is played, as matchmaking, configurations and statistics name it.
namespace match::MatchType {

// These values are compared letter for letter, including case, so changing one changes which
// incoming names are recognized.
inline constexpr std::string_view MatchTypeBot = "botMatch";
inline constexpr std::string_view MatchTypeNormal = "normalMatch";
inline constexpr std::string_view MatchTypeFriend = "friendMatch";
inline constexpr std::string_view MatchTypeTournamentLeague = "tournamentLeagueMatch";
inline constexpr std::string_view MatchTypeTournament = "tournamentMatch";
inline constexpr std::string_view MatchTypeBotTournament = "botTournamentMatch";
inline constexpr std::string_view MatchTypeTournamentDefeatPreventionBotMatch =
    "tournamentDefeatPreventionBotMatch";
inline constexpr std::string_view MatchTypeBlitzLeague = "blitzLeagueMatch";
inline constexpr std::string_view MatchTypeBlitz = "blitzMatch";
inline constexpr std::string_view MatchTypeBotBlitz = "botBlitzMatch";
inline constexpr std::string_view MatchTypeBullseye = "bullseyeMatch";
inline constexpr std::string_view MatchTypeMiniGame = "miniGameMatch";
inline constexpr std::string_view MatchTypeClubSlam = "clubSlamMatch";
inline constexpr std::string_view MatchTypeClubSlamRegular = "clubSlamMatchRegular";
inline constexpr std::string_view MatchTypeClubSlamExpanded = "clubSlamMatchExpanded";
// Written with underscores, unlike the other types. The pop-a-barrel reports use the same text as
// their gameType.
inline constexpr std::string_view MatchTypePopABarrel = "pop_a_barrel";
// The value contains "Level", which the constant's name lacks, so the text can't be derived from
// the name.
inline constexpr std::string_view MatchTypeDominatingBotMatch = "dominatingLevelBotMatch";
inline constexpr std::string_view MatchTypeDefeatPreventionBotMatch = "defeatPreventionBotMatch";
inline constexpr std::string_view MatchTypeInitialBotMatch = "initialBotMatch";
inline constexpr std::string_view MatchTypeReengagementBotMatch = "reengagementBotMatch";
inline constexpr std::string_view MatchTypePartyMatch = "partyMatch";
inline constexpr std::string_view MatchTypeFreeKick = "freeKickMatch";
inline constexpr std::string_view MatchTypeBossMode = "bossModeMatch";

// New types belong here, too: operators can only name these in matches.json.
inline constexpr std::string_view All[] = {MatchTypeBot,
                                           MatchTypeNormal,
                                           MatchTypeFriend,
                                           MatchTypeTournamentLeague,
                                           MatchTypeTournament,
                                           MatchTypeBotTournament,
                                           MatchTypeTournamentDefeatPreventionBotMatch,
                                           MatchTypeBlitzLeague,
                                           MatchTypeBlitz,
                                           MatchTypeBotBlitz,
                                           MatchTypeBullseye,
                                           MatchTypeMiniGame,
                                           MatchTypeClubSlam,
                                           MatchTypeClubSlamRegular,
                                           MatchTypeClubSlamExpanded,
                                           MatchTypePopABarrel,
                                           MatchTypeDominatingBotMatch,
                                           MatchTypeDefeatPreventionBotMatch,
                                           MatchTypeInitialBotMatch,
                                           MatchTypeReengagementBotMatch,
                                           MatchTypePartyMatch,
                                           MatchTypeFreeKick,
                                           MatchTypeBossMode};

// Returns the type that stands for the whole group of `type`, or `type` itself if it has no group.
constexpr std::string_view GetNormalizedMatchType(std::string_view type) {
  // Each pair is a member and the head of its group. Heads never appear on the left, so one lookup
  // is enough and normalizing twice changes nothing. A new variant must be added here, or the
  // group predicates will treat it as a type of its own.
  constexpr std::pair<std::string_view, std::string_view> groups[] = {
      {MatchTypeBot, MatchTypeNormal},
      {MatchTypeDominatingBotMatch, MatchTypeNormal},
      {MatchTypeDefeatPreventionBotMatch, MatchTypeNormal},
      {MatchTypeInitialBotMatch, MatchTypeNormal},
      {MatchTypeReengagementBotMatch, MatchTypeNormal},
      {MatchTypeTournamentLeague, MatchTypeTournament},
      {MatchTypeBotTournament, MatchTypeTournament},
      {MatchTypeTournamentDefeatPreventionBotMatch, MatchTypeTournament},
      {MatchTypeClubSlamRegular, MatchTypeClubSlam},
      {MatchTypeClubSlamExpanded, MatchTypeClubSlam},
      {MatchTypeBotBlitz, MatchTypeBlitz},
      {MatchTypeBlitzLeague, MatchTypeBlitz}};
  // For example, "botBlitzMatch" gives "blitzMatch", and "initialBotMatch" gives "normalMatch".
  for (const auto& [member, group] : groups)
    if (type == member) return group;
  // Heads of groups, types without a group and unknown text all end up here. The result is then
  // the caller's own view, which lives no longer than the text behind it, whereas a group's name
  // is a literal.
  return type;
}

// Also true for the bot matches grouped with normal ones, such as "reengagementBotMatch", but not
// for friend matches, which have no group.
constexpr bool IsTourMatch(std::string_view type) { return GetNormalizedMatchType(type) == MatchTypeNormal; }
// Includes "tournamentDefeatPreventionBotMatch", whereas the similarly named
// "defeatPreventionBotMatch" counts as a tour match.
constexpr bool IsTournamentMatch(std::string_view type) {
  return GetNormalizedMatchType(type) == MatchTypeTournament;
}
// Covers the regular and expanded variants as well as the plain club slam type.
constexpr bool IsClubSlamMatch(std::string_view type) {
  return GetNormalizedMatchType(type) == MatchTypeClubSlam;
}
constexpr bool IsBlitzMatch(std::string_view type) { return GetNormalizedMatchType(type) == MatchTypeBlitz; }
// This type and those below have no variants in the groups, so a direct comparison is enough. If
// one of them gains a variant, its predicate has to compare the normalized type instead.
constexpr bool IsBullseyeMatch(std::string_view type) { return type == MatchTypeBullseye; }
constexpr bool IsPopABarrel(std::string_view type) { return type == MatchTypePopABarrel; }
constexpr bool IsFriendMatch(std::string_view type) { return type == MatchTypeFriend; }
constexpr bool IsMiniGameMatch(std::string_view type) { return type == MatchTypeMiniGame; }
constexpr bool IsPartyMatch(std::string_view type) { return type == MatchTypePartyMatch; }

}  // namespace match::MatchType
