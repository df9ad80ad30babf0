#pragma once

#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/matchmaking/matchmaking_data.h"

namespace protos {
class CreateMatchResponse;
}

namespace server {

// Creates the matches that the back end asks for. The answer's code is "DOZ-200", "DOZ-409" when the match
// runs already, or "DOZ-500". Main thread only.
class IGameplayMatchRemoteHandler {
 public:
  virtual ~IGameplayMatchRemoteHandler() = default;

  // For every type of match between two players. The players get the game ids 1 and 2. Profiles of bots must
  // contain theirs already.
  virtual protos::CreateMatchResponse ReceivedCreateMatch(const match::MatchmakingData& matchmaking) = 0;
  virtual protos::CreateMatchResponse ReceivedCreateMinigameMatch(
      const match::MinigameCreateMatchArg& minigame) = 0;

  virtual bool HasMatch(const std::string& matchId) const = 0;
  virtual int32_t GetMatchesCount() const = 0;
  virtual bool HasHadPlayers() const = 0;  // whether any player has joined a match since this server started
  virtual void CancelMatchServer(const std::string& matchId) = 0;  // the back end is told
};

}  // namespace server
