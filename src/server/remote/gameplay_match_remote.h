#pragma once

#include "cluster/base_remote.h"
#include "cluster/tarrow_cluster_server.h"
#include "engine/core/ref.h"
#include "server/host/gameplay_match_remote_handler.h"
#include "server/host/i_gameplay_match_remote.h"
#include "server/remote/result_reports.h"
#include "server/remote/server_matchmaking_data_factory.h"

namespace protos {
class CreateMiniGameMatchArg;
}

namespace server {

// A match server's link to the back end: takes its calls as "gameRemote", and reports how matches ended.
// Everything is asynchronous; nothing here waits on the main thread.
class GameplayMatchRemote final : public cluster::BaseRemote, public IGameplayMatchRemote {
 public:
  using Configs = ServerMatchmakingDataFactory::Configs;
  using Cluster = std::shared_ptr<cluster::IClusterServerInterface>;

  // Results wait in `folder` until the back end has received them, also those of an earlier server.
  static std::shared_ptr<GameplayMatchRemote> Create(Cluster cluster, Configs configs,
                                                     std::filesystem::path folder) {
    return std::shared_ptr<GameplayMatchRemote>(
        new GameplayMatchRemote(std::move(cluster), std::move(configs), std::move(folder)));
  }

  // Lets the back end call the Create methods below, which `handler` serves. Returns false if that fails.
  // `handler` may be destroyed before this object.
  static bool StartListening(const std::shared_ptr<GameplayMatchRemote>& remote,
                             core::Ref<IGameplayMatchRemoteHandler> handler);
  void UpdateMetagameConfig(Configs configs) {
    _serverMatchmakingDataFactory.UpdateMetagameConfig(std::move(configs));
  }

  // Called when a match couldn't be created, at most once in ten seconds: a card or a bot's skill may be newer
  // than the configuration. May be null.
  std::function<void()> NeedsMetagameConfig;

  using Answer = core::Task<protos::CreateMatchResponse>;
  Answer CreateMatch(protos::CreateMatchArg arg);
  Answer CreateTournamentMatch(protos::CreateMatchArg arg);
  Answer CreateBlitzMatch(protos::CreateMatchArg arg);
  Answer CreateFriendMatch(protos::CreateMatchArg arg);
  Answer CreatePartyMatch(protos::CreateMatchArg arg);
  Answer CreateClubSlamMatch(protos::CreateMatchArg arg);
  Answer CreateMiniGameMatch(protos::CreateMiniGameMatchArg arg);

  void MatchEnded(const match::MatchData& match, const match::MatchResult& result,
                  const metagame::MetagameConfigCollection& configs, const std::string& replayUrl,
                  std::function<void(const protos::MatchEndedResponse&)> success, Failure failure) override;
  void MinigameMatchEnded(const std::string& playerId, const std::string& matchId, int32_t score,
                          std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                          Failure failure) override;
  void MatchCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                      std::function<void()> success, Failure failure) override;
  void CheckString(const std::string& playerId, const std::string& stringId,
                   std::function<void(bool isAllowed)> answered) override;

 private:
  GameplayMatchRemote(Cluster cluster, Configs configs, std::filesystem::path folder);
  Answer Create(const protos::CreateMatchArg& arg, std::string_view matchType);
  // Calls `create`, and turns its exceptions into error responses. After such an error the server also asks for
  // new documents, as the match may name a card that it doesn't know.
  Answer Guarded(const std::string& matchId, const std::function<protos::CreateMatchResponse()>& create);

  const Cluster _cluster;
  ServerMatchmakingDataFactory _serverMatchmakingDataFactory;
  ResultReports _results;
  core::Ref<IGameplayMatchRemoteHandler> _handler;
  double _nextNeed = 0;  // when NeedsMetagameConfig may be called again
};

}  // namespace server
