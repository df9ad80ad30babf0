#pragma once

#include "engine/core/task.h"
#include "ui/screens/social/friends_view.h"
#include "ui/screens/social/social_tabs.h"

namespace ui {

// The social hub's tab for friends: who is online, the player's place among them, and ways to get more
// friends.
class FriendsTabViewController : public SocialHubTab<FriendsTabView> {
 public:
  explicit FriendsTabViewController(const HubRef& hub);

  LocalizedString GetName() const override;

 protected:
  void Present() override;
  void Dismiss() override;

  using Friend = metagame::FriendInfo;
  virtual void OnFriend(const Friend& who, const core::Transform& place);

  const HubRef _hub;

 private:
  void Show();
  void LoadFriends();
  void OnUpdate();
  void OnPlayerChanged();
  core::Task<> FollowInvite();
  void OnInvite();
  void OnFacebook() { ConnectFacebook().Forget(); }
  core::Task<> ConnectFacebook();
  void OnRequests();
  void OnPlay(const Friend& who, const core::Transform& place);
  core::Task<> Remove(Friend who);
  void SeeProfile(const std::string& playerId);

  bool _isOutdated = false;  // the next frame shows the list anew, once for all of the cache's events
  core::Task<> _loading = core::Task<>::Completed();  // of the list
  double _loadsAgainAt = std::numeric_limits<double>::infinity();
  std::vector<core::Connection> _observing;
  core::CancelSource _closed;
};

// For builds that are only for matches between friends: touching a friend does nothing.
class WhiteLabelFriendsTabViewController final : public FriendsTabViewController {
 public:
  using FriendsTabViewController::FriendsTabViewController;

 protected:
  void Present() override;
  void OnFriend(const Friend&, const core::Transform&) override {}
};

std::shared_ptr<FriendsTabViewController> CreateFriendsTabViewController(const HubRef& hub);

}  // namespace ui
