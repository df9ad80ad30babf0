/*
 * Completes the matchmaking's match for play, working on a copy. The server makes up the seed and
 * the game ids; clients take both from its message, so that the two sides agree.
 */
#include "match/assembly/matchmaking/matchmaking_data.h"

#include "engine/core/date_time.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/model/matches/metagame_matches_config.h"

namespace match::MatchDataFactory {

namespace {

// Both sides derive the permissions from the match type, so they need the same matches
// configuration to agree.
MatchData WithPermissions(MatchData match, const metagame::MetagameMatchesConfig& matchesConfig) {
  match.ForfeitAllowed = matchesConfig.IsForfeitAllowed(match.MatchType);
  match.DisconnectionForfeitAllowed = matchesConfig.IsDisconnectionForfeitAllowed(match.MatchType);
  return match;
}

}  // namespace

MatchData CreateServerMatchData(const MatchmakingData& matchmaking,
                                const metagame::MetagameMatchesConfig& matchesConfig, std::string region) {
  MatchData match = WithPermissions(matchmaking.Match, matchesConfig);
  match.Region = std::move(region);
  // The cast keeps the low 32 bits of the tick count, so the seed may be negative.
  match.Seed = static_cast<int32_t>(core::DateTime::Now().ticks);
  match.P1.Id = 1;
  match.P2.Id = 2;
  return match;
}

MatchData CreateMatchData(const MatchmakingData& matchmaking, const PrepareMatchMessage& message,
                          const metagame::MetagameMatchesConfig& matchesConfig) {
  MatchData match = WithPermissions(matchmaking.Match, matchesConfig);
  match.Seed = message.Seed;
  match.Delay = message.StartDelay;
  // Looked up by PlayerId rather than by position, so the ids fit even if the client lists the
  // players in another order. The message must name both.
  match.P1.Id = message.GameIds.at(match.P1.PlayerId);
  match.P2.Id = message.GameIds.at(match.P2.PlayerId);
  return match;
}

}  // namespace match::MatchDataFactory
