#pragma once

#include "cluster/tarrow_cluster_server.h"

namespace protos {
class BullseyeMatchEndedArg;
class BullseyeMatchEndedResult;
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace server {

// Tells the back end how matches ended. If the back end can't be reached, a result is sent again until it is
// received: the players have left by then, but the winner still gets their prize. Each match's result has a
// file in `folder` until it is received, so if this server ends first, the next one sends it. The back end
// counts each match once, however often it is told.
class ResultReports {
 public:
  using Cluster = std::shared_ptr<cluster::IClusterServerInterface>;

  ResultReports(Cluster cluster, std::filesystem::path folder);
  // Calls `success` or `failure`. `failure` is only called after some seconds of retries, because a back end
  // that restarts is back sooner.
  void Send(const std::string& route, const protos::MatchEndedArg& report,
            std::function<void(const protos::MatchEndedResponse&)> success,
            std::function<void(const std::exception&)> failure) const;
  // Like Send, but without a file: if this server ends before the back end hears of it, the result is lost.
  void SendMinigame(const protos::BullseyeMatchEndedArg& report,
                    std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                    std::function<void(const std::exception&)> failure) const;
  // Also repeated until the back end receives it. Otherwise the players would still count as playing. No file
  // is needed, because the players are free anyway once this server ends.
  void SendCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                     std::function<void()> success, std::function<void(const std::exception&)> failure) const;

 private:
  const Cluster _cluster;
  const std::filesystem::path _folder;
};

}  // namespace server
