#pragma once

#include "engine/core/ref.h"
#include "server/host/gameplay_match_remote_handler.h"
#include "server/host/i_gameplay_match_remote.h"
#include "server/remote/server_matchmaking_data_factory.h"

namespace protos {
class CreateMatchArg;
}

namespace server {

// Stands in for the back end where a match server runs in the same process as its clients: every report is
// answered at once, and earns nobody anything.
class LocalGameplayMatchRemote final : public IGameplayMatchRemote {
 public:
  explicit LocalGameplayMatchRemote(ServerMatchmakingDataFactory::Configs configs)
      : _gameplayMatchFactory(std::move(configs)) {}

  core::Ref<IGameplayMatchRemoteHandler> Handler;

  // Returns nullopt without a handler. Unlike over the cluster, mistakes in the match are thrown.
  std::optional<protos::CreateMatchResponse> ForceCreateMatch(const protos::CreateMatchArg& arg) const;
  void UpdateMetagameConfig(ServerMatchmakingDataFactory::Configs configs) {
    _gameplayMatchFactory.UpdateMetagameConfig(std::move(configs));
  }

  void MatchEnded(const match::MatchData&, const match::MatchResult&,
                  const metagame::MetagameConfigCollection&, const std::string& replayUrl,
                  std::function<void(const protos::MatchEndedResponse&)> success, Failure) override;
  void MinigameMatchEnded(const std::string& playerId, const std::string& matchId, int32_t score,
                          std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                          Failure) override;
  void MatchCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                      std::function<void()> success, Failure failure) override;
  void CheckString(const std::string& playerId, const std::string& stringId,
                   std::function<void(bool isAllowed)> answered) override;

 private:
  ServerMatchmakingDataFactory _gameplayMatchFactory;
};

}  // namespace server
