#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/caches/friends_cache.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/row_tooltip.h"

namespace ui {

class FacebookViewCell;
class FriendViewCell;
class ListTeaserView;
class LoadingNotice;
class PinnedList;
class PlayerRowView;

// Friends who are online, then all of them by trophies, with the player among them.
class FriendsTabView : public RegularView, public ListDelegate {
 public:
  static FriendsTabView& Create();

  core::Event<> Updated;  // each frame
  core::Event<> InviteClicked, RequestsClicked, FacebookClicked, RetryClicked;
  // Passes the friend, and the place for a tooltip about them.
  core::Event<const metagame::FriendInfo&, const core::Transform&> FriendClicked, PlayClicked;

  enum class Loading { Done, Running, Failed };
  struct Content {
    Loading Friends = Loading::Done;  // otherwise a notice stands in for them
    std::vector<metagame::FriendInfo> Online, Leaderboard;
    std::set<std::string> FacebookFriends;  // public ids
    std::string PlayerId;
    int32_t FriendsCount = 0, RequestsCount = 0;
    bool OffersFacebook = false;
  };
  void Setup(const Services& services, Content content);
  void SetConnectingFacebook(bool isConnecting);  // hides its button meanwhile
  void Explain(const core::Transform& place, const LocalizedString& text);
  void Offer(const core::Transform& place, const std::string& about,
             std::span<const TooltipView::Choice> choices);  // a second call for a friend closes the tooltip

  int GetNumberOfCells(RecyclingList&) override;
  float GetCellViewSize(RecyclingList&, int index) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 protected:
  void Update() override;

 private:
  friend class FriendViewCell;
  friend class FacebookViewCell;
  int HeadingIndex() const { return int(_content.Online.size()); }
  const metagame::FriendInfo* FriendAt(int index) const;  // null if the row shows no friend
  void JumpToPlayer();

  Services _services;
  Content _content;
  bool _isConnectingFacebook = false;
  core::Ref<Text> _online;
  core::Ref<ListTeaserView> _teaser;
  core::Ref<LoadingNotice> _notice;
  core::Ref<Image> _requestsBadge, _heading;  // `_heading` stays at the top while its part of the list shows
  core::Ref<PinnedList> _list;
  core::Ref<PlayerRowView> _ownRow;
  core::Ref<FriendViewCell> _friendCell;  // template for rows, like _headingCell and _facebookCell
  core::Ref<ListCell> _headingCell;
  core::Ref<FacebookViewCell> _facebookCell;
  RowTooltip _tooltip;
};

}  // namespace ui
