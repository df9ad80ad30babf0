#include "server/remote/local_gameplay_match_remote.h"

#include "match/model/match_type.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/create_match_response.pb.h"
#include "protos/match_ended.pb.h"

namespace server {

std::optional<protos::CreateMatchResponse> LocalGameplayMatchRemote::ForceCreateMatch(
    const protos::CreateMatchArg& arg) const {
  if (!Handler) return std::nullopt;
  return Handler->ReceivedCreateMatch(
      _gameplayMatchFactory.CreateMatchmakingData(arg, match::MatchType::MatchTypeNormal));
}

void LocalGameplayMatchRemote::MatchEnded(const match::MatchData&, const match::MatchResult&,
                                          const metagame::MetagameConfigCollection&, const std::string&,
                                          std::function<void(const protos::MatchEndedResponse&)> success,
                                          Failure) {
  if (success) success({});
}

void LocalGameplayMatchRemote::MinigameMatchEnded(
    const std::string&, const std::string&, int32_t score,
    std::function<void(const protos::BullseyeMatchEndedResult&)> success, Failure) {
  protos::BullseyeMatchEndedResult result;
  result.set_score(score);
  result.set_rewardindex(-1);  // none
  if (success) success(result);
}

void LocalGameplayMatchRemote::MatchCancelled(const std::string&, const std::vector<std::string>&,
                                              std::function<void()> success, Failure) {
  if (success) success();
}

void LocalGameplayMatchRemote::CheckString(const std::string&, const std::string&,
                                           std::function<void(bool)> answered) {
  answered(true);  // there are no accounts
}

}  // namespace server
