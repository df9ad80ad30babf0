/*
 * Declares the friend request popup as a view and its controller. The view is the delegate of its
 * own list and answers it from _requests, so the two must change together, which Setup takes care
 * of. The controller connects the view's events to the friends client and fills the view from the
 * friends cache.
 */
#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/social/metagame_friends_cache.h"
#include "ui/framework/client_services.h"
#include "ui/kit/double_tap_guard.h"
#include "ui/kit/popup/popup.h"

namespace ui {

class FriendRequestCellView;
class ListTeaserView;
class LoadingNotice;

// Requests by players who want to be friends, to be answered one by one or all at once.
class FriendRequestsPopupView : public PopupView, public ListDelegate {
 public:
  static FriendRequestsPopupView& Create();

  core::Event<> AcceptAllClicked, RefuseAllClicked;
  // The request passed along is a temporary copy, so a handler that needs it later must copy it.
  core::Event<const metagame::FriendRequestInfo&> AcceptClicked, RefuseClicked;

  void Setup(const Services& services, std::vector<metagame::FriendRequestInfo> requests);
  void ShowLoading();

  int GetNumberOfCells(RecyclingList&) override { return int(_requests.size()); }
  float GetCellViewSize(RecyclingList&, int) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  // Lets the cells call Answer, so that their taps pass the guard instead of raising the events
  // directly.
  friend class FriendRequestCellView;
  void Answer(int index, const core::Event<const metagame::FriendRequestInfo&>& answer);

  // Setup provides this, so no cell may be filled before it has run.
  Services _services;
  std::vector<metagame::FriendRequestInfo> _requests;
  core::Ref<RecyclingList> _list;
  core::Ref<ListTeaserView> _teaser;
  core::Ref<LoadingNotice> _notice;
  core::Ref<FriendRequestCellView> _requestCell;  // copied for each row
  core::Ref<AnimatedButton> _accept, _refuse;
  // All rows share one guard, because the second tap of a double tap can land on a different
  // request.
  DoubleTapGuard _taps;
};

class FriendRequestsPopupViewController final : public PopupViewController<FriendRequestsPopupView> {
 public:
  explicit FriendRequestsPopupViewController(const Services& services);

 protected:
  void Present() override;

 private:
  using Request = metagame::FriendRequestInfo;
  void OnFriendsCacheChanged(const metagame::IMetagameFriendsCacheReadonly&);
  void AcceptRequest(const Request& request);
  void RefuseRequest(const Request& request);
  void AcceptAllRequests();
  void RefuseAllRequests();

  const Services _services;
};

std::shared_ptr<FriendRequestsPopupViewController> CreateFriendRequestsPopupViewController(
    const Services& services);

}  // namespace ui
