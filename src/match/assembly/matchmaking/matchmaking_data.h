#pragma once

#include "match/assembly/data/match_data.h"
#include "match/rules/bot/bot_config.h"

namespace metagame {
class MetagameMatchesConfig;
}

namespace match {

struct PrepareMatchMessage;

// What matchmaking arranged, before the match is prepared: its players have no game ids yet, it has no seed,
// and nobody may forfeit.
struct MatchmakingData {
  MatchData Match;
  int32_t MatchQuality = 0;             // sent by the back end, for analytics only
  int32_t RoomIndex = 0;                // the server's room in which the match is played
  std::vector<BotProfile> BotProfiles;  // how the bots among the players play

  const PlayerGameplayProfile& GetPlayerProfile(std::string_view myId) const {
    return Match.P1.PlayerId == myId ? Match.P1 : Match.P2;
  }
  const PlayerGameplayProfile& GetOpponentProfile(std::string_view myId) const {
    return Match.P1.PlayerId == myId ? Match.P2 : Match.P1;
  }
};

namespace MatchDataFactory {

// The server prepares the match first. Clients create their data from its message.
MatchData CreateServerMatchData(const MatchmakingData& matchmaking,
                                const metagame::MetagameMatchesConfig& matchesConfig, std::string region);
MatchData CreateMatchData(const MatchmakingData& matchmaking, const PrepareMatchMessage& message,
                          const metagame::MetagameMatchesConfig& matchesConfig);

}  // namespace MatchDataFactory
}  // namespace match
