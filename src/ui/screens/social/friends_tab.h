#pragma once

#include "engine/core/task.h"
#include "ui/screens/social/friends_view.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// The social hub's tab for friends: who is online, how he stands among them, and how to get more of them.
class FriendsTabViewController final : public SocialHubTab<FriendsTabView> {
 public:
  explicit FriendsTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  using Friend = metagame::FriendInfo;
  void Show();
  void OnUpdate();
  core::Task<> FollowInvite();
  void OnInvite();
  void OnFacebook() { ConnectFacebook().Forget(); }
  core::Task<> ConnectFacebook();
  void OnRequests();
  void OnFriend(const Friend& who, const core::Transform& place);
  void OnPlay(const Friend& who, const core::Transform& place);
  core::Task<> Remove(std::string friendId);
  void SeeProfile(const std::string& playerId);

  const HubRef _hub;
  bool _isOutdated = false;  // one list makes the cache speak several times
  std::vector<core::Connection> _observing;
};

std::shared_ptr<FriendsTabViewController> CreateFriendsTabViewController(const HubRef& hub);

}  // namespace ui
