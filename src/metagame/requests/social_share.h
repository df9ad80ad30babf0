#pragma once

namespace metagame {

// Opens the device's own dialog for sending a link to friends.
class ISocialShare {
 public:
  virtual ~ISocialShare() = default;
  virtual bool CanShare() const { return true; }  // false: screens offer it nowhere
  virtual void ShareReplay(const std::string& replayUrl) = 0;
  virtual void ShareFriendBattleInvite() = 0;
  virtual void ShareClubInvite(const std::string& clubId, const std::string& clubName) = 0;
};

class NullSocialShare final : public ISocialShare {
 public:
  bool CanShare() const override { return false; }
  void ShareReplay(const std::string&) override {}
  void ShareFriendBattleInvite() override {}
  void ShareClubInvite(const std::string&, const std::string&) override {}
};

}  // namespace metagame
