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

  // To the back end; with the players for want of whom it was given up, if that is why.
  void ReportCancelled(const std::string& matchId, const std::vector<std::string>& missing = {}) const;
};

}  // namespace server
