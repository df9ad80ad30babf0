#pragma once

#include "cluster/tarrow_cluster_server.h"

namespace protos {
class BullseyeMatchEndedArg;
class BullseyeMatchEndedResult;
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace server {

// Tells the back end how matches ended. A result that it can't take now is reported until it does: the players have
// gone by then, but who has won gets his prize. Each has a file in the folder until it is heard, so that a server
// that ends leaves the rest to the next one. The back end counts a match once, also when it has heard of it before.
class ResultReports {
 public:
  using Cluster = std::shared_ptr<cluster::IClusterServerInterface>;

  ResultReports(Cluster cluster, std::filesystem::path folder);
  // Calls back one of the two: failure only after some seconds, as a back end that restarts is back sooner.
  void Send(const std::string& route, const protos::MatchEndedArg& report,
            std::function<void(const protos::MatchEndedResponse&)> success,
            std::function<void(const std::exception&)> failure) const;
  // The same, but a result that can't be reported by then is lost.
  void SendMinigame(const protos::BullseyeMatchEndedArg& report,
                    std::function<void(const protos::BullseyeMatchEndedResult&)> success,
                    std::function<void(const std::exception&)> failure) const;
  // Until it is heard, too, or its players would count as playing. With this server they are free, so it has no file.
  void SendCancelled(const std::string& matchId, const std::vector<std::string>& missing,
                     std::function<void()> success, std::function<void(const std::exception&)> failure) const;

 private:
  const Cluster _cluster;
  const std::filesystem::path _folder;
};

}  // namespace server
