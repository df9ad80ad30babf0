#pragma once

namespace server {

class GameplayServer;
class IGameplayMatchRemote;
class IReplayUploader;

// What the matches of a server share.
struct MatchEnvironment {
  std::shared_ptr<GameplayServer> Server;
  std::shared_ptr<IGameplayMatchRemote> Remote;
  std::shared_ptr<IReplayUploader> Replays;  // null: none are kept

  // Tells the back end that a match was cancelled. `missing` are the players whose absence ended the match,
  // if any.
  void ReportCancelled(const std::string& matchId, const std::vector<std::string>& missing = {}) const;
};

}  // namespace server
