#pragma once

namespace metagame {

// Sends a link into the game to friends.
class ISocialShare {
 public:
  virtual ~ISocialShare() = default;
  virtual void ShareReplay(const std::string& replayUrl) = 0;
  virtual void ShareFriendBattleInvite() = 0;
  virtual void ShareClubInvite(const std::string& clubId, const std::string& clubName) = 0;
};

}  // namespace metagame
