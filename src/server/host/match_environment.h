#pragma once

namespace server {

class GameplayServer;
class IGameplayMatchRemote;
class IReplayUploader;

// What lies around the matches of a server.
struct MatchEnvironment {
  std::shared_ptr<GameplayServer> Server;
  std::shared_ptr<IGameplayMatchRemote> Remote;
  std::shared_ptr<IReplayUploader> Replays;  // null: none are kept

  void ReportCancelled(const std::string& matchId) const;  // to the back end
};

}  // namespace server
