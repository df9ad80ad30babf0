#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace metagame {
struct MetagameConfigCollection;
}
namespace protos {
class BullseyeMatchEndedResult;
class MatchEndedResponse;
}  // namespace protos

namespace server {

// Tells the back end what became of the matches that it had created. Each report calls `success` or
// `failure`, on the main thread.
class IGameplayMatchRemote {
 public:
  using Failure = std::function<void(const std::exception&)>;

  virtual ~IGameplayMatchRemote() = default;

  // The match's type decides where the report goes. `configs` are the documents that the match was played
  // with: newer ones may lack its cards.
  virtual void MatchEnded(const match::MatchData& match, const match::MatchResult& result,
                          const metagame::MetagameConfigCollection& configs, const std::string& replayUrl,
                          std::function<void(const protos::MatchEndedResponse&)> success,
                          Failure failure) = 0;
  virtual void MinigameMatchEnded(const std::string& playerId, const std::string& matchId, int32_t score,
                                  std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                                  Failure failure) = 0;
  // `missing` are the players whose absence ended the match, if any.
  virtual void MatchCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                              std::function<void()> success, Failure failure) = 0;
  // Asks whether the player may play with another racket string than the one that the match was created with.
  // They may have bought it a moment ago, so only the back end knows.
  virtual void CheckString(const std::string& playerId, const std::string& stringId,
                           std::function<void(bool isAllowed)> answered) = 0;
};

}  // namespace server
