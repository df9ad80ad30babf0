#include "ui/screens/social/friends_view.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/pinned_list.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/account/provider_mark.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"

namespace ui {

using metagame::FriendInfo;
using metagame::PlayerOnlineStatus;

namespace {

constexpr float kTop = 132, kHeadingHeight = 84, kFacebook = 211;
constexpr float kSpacing = 16;

LocalizedString StatusOf(const FriendInfo& who) {
  switch (who.Status) {
    case PlayerOnlineStatus::Online: return Localizer::Localize("social_friends_online");
    case PlayerOnlineStatus::Offline: return Localizer::Localize("social_friends_offline");
    default: return Localizer::Localize("social_friends_match");
  }
}

core::Color ColorOf(PlayerOnlineStatus status) {
  switch (status) {
    case PlayerOnlineStatus::Online: return theme::Tone::Green.foot;
    case PlayerOnlineStatus::Offline: return theme::SoftInk;
    default: return theme::Tone::Blue.foot;
  }
}

Image& CreateFriendsHeading(theme::Parent parent) {
  Image& heading = theme::CreateHeading(parent, "");
  heading.GetObject().name = "LeaderboardHeading";
  return heading;
}

void SetCount(const core::Behaviour& heading, size_t friends) {
  Localizer::ApplyLocalization(&theme::CaptionOf(heading), "social_friends_leaderboard", {friends});
}

}  // namespace

template <class Cell>
Cell& CreateFriendsTabCell(FriendsTabView& view, RectTransform& parent, std::string name) {
  RectTransform& rect = RectTransform::Create(std::move(name), &parent);
  rect.GetObject().SetActive(false);
  auto& cell = rect.GetObject().Add<Cell>();
  cell.View = &view;
  return cell;
}

// A friend in either part of the list.
class FriendViewCell : public ListCell {
 public:
  CLONEABLE(FriendViewCell)

  core::Ref<FriendsTabView> View;

  static FriendViewCell& Create(FriendsTabView& view, RectTransform& parent) {
    auto& cell = CreateFriendsTabCell<FriendViewCell>(view, parent, "FriendCell");
    PlayerRowView& row = PlayerRowView::Create(cell);
    theme::RectOf(row).Fill();
    auto& play = theme::CreateIconButton<AnimatedButton>(row.Buttons(), "racket");
    play.GetObject().name = "Play";
    theme::RectOf(play).SetSize({124, 80});
    CreateProviderMark(row, metagame::MetagameSyncProviderType::MetagameSyncProviderFacebook, 44)
        .GetObject()
        .name = "FacebookMark";
    return cell;
  }

  void Setup(const Services& services, const FriendInfo& who, bool hasPlace, bool isPlayer,
             bool isFacebookFriend) {
    Row().Setup(services, {.Place = hasPlace ? who.LeaderboardPosition : 0,
                           .Name = who.Name,
                           .PictureUrl = who.ProfilePicture,
                           .Details = StatusOf(who),
                           .DetailsColor = isPlayer ? std::nullopt : std::optional(ColorOf(who.Status)),
                           .Score = core::FormatNumber(who.Trophies, "N0"),
                           .Room = 140,
                           .IsPlayer = isPlayer});
    const bool canPlay = who.Status == PlayerOnlineStatus::Online && !isPlayer && !who.Mute;
    theme::Dress(Play(), canPlay ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
    Image& mark = *Row().GetTransform().Find("FacebookMark")->GetObject().Get<Image>();
    mark.GetObject().SetActive(isFacebookFriend);
    theme::Pin(mark, {0, 0.5f}, {hasPlace ? 194.f : 88.f, -26}, {44, 44});
  }

 protected:
  void Awake() override {
    Row().Clicked.Add<&FriendViewCell::OnFriend>(this);
    Play().Clicked.Add<&FriendViewCell::OnPlay>(this);
  }

 private:
  PlayerRowView& Row() const { return *GetTransform().Children()[0].GetObject().Get<PlayerRowView>(); }
  AnimatedButton& Play() const { return *Row().Buttons().Children()[0].GetObject().Get<AnimatedButton>(); }
  void OnFriend() {
    const FriendInfo who = *View->FriendAt(DataIndex());
    View->FriendClicked(who, GetTransform());
  }
  void OnPlay() {
    const FriendInfo who = *View->FriendAt(DataIndex());
    View->PlayClicked(who, Play().GetTransform());
  }
};

// Offers to find friends on Facebook. The first link brings a reward.
class FacebookViewCell : public ListCell {
 public:
  CLONEABLE(FacebookViewCell)

  core::Ref<FriendsTabView> View;

  static FacebookViewCell& Create(FriendsTabView& view, RectTransform& parent) {
    auto& cell = CreateFriendsTabCell<FacebookViewCell>(view, parent, "FacebookCell");
    Image& panel = theme::CreatePanel(cell, {}, theme::DarkPanel);
    panel.GetRect().Fill();
    panel.GetObject().Add<Column>(
        StackStyle{.spacing = 20, .padding = Padding::Sides(40, 20), .align = 0.5f});
    Text& present = theme::CreateText(panel, "", theme::Strong(core::Color::White, 42));
    present.GetRect().SetHints({.preferred = {880, 56}});
    Localizer::ApplyLocalization(&present, "facebook_connect_header",
                                 {"A0FF00", Localizer::Localize("bag_sponsor_name")});
    AnimatedButton& connect = CreateTextButton(panel, "Facebook", "social_facebook_connect");
    theme::RectOf(connect).SetHints({.least = {560, 104}, .preferred = {560, 104}});
    return cell;
  }

  void Refresh() override {
    const core::Transform& panel = GetTransform().Children()[0];
    panel.Find("Facebook")->GetObject().SetActive(!View->_isConnectingFacebook);
  }

 protected:
  void Awake() override {
    GetObject().GetInChildren<AnimatedButton>()->Clicked.Add<&FacebookViewCell::OnConnect>(this);
  }

 private:
  void OnConnect() { View->FacebookClicked(); }
};

FriendsTabView& FriendsTabView::Create() {
  RectTransform& whole = RectTransform::Create("FriendsTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<FriendsTabView>();

  Image& top = theme::CreatePanel(whole, {}, theme::DarkPanel);
  top.GetRect().SetAnchors({0, 1}, {1, 1});
  top.GetRect().SetOffsets({theme::Margin, -kTop}, {-theme::Margin, 0});
  top.GetObject().Add<Row>(StackStyle{.spacing = 20, .padding = {.left = 32, .right = 20}});
  view._online = &theme::CreateText(top, "", theme::Strong(core::Color::White, 44).At(Align::Left));
  view._online->GetRect().SetHints({.preferred = {10, 60}, .flexible = {1, -1}});
  const auto button = [&](const char* name, const char* key, float width, core::Event<>& clicked,
                          const theme::ButtonStyle& style) -> AnimatedButton& {
    AnimatedButton& made = CreateTextButton(top, name, key, style);
    theme::RectOf(made).SetSize({width, 96});
    theme::Dress(theme::CaptionOf(made), theme::Caption(style, 42));
    made.Own(made.Clicked.Add([&clicked] { clicked(); }));
    return made;
  };
  AnimatedButton& requests =
      button("Requests", "social_friends_requests", 330, view.RequestsClicked, theme::ButtonStyle::Blue);
  view._requestsBadge = &theme::CreateBadge(requests, "");
  button("Invite", "social_friends_invite", 270, view.InviteClicked, theme::ButtonStyle::Green);

  RectTransform& room = RectTransform::Create("Room", &whole);
  room.Fill(theme::Margin, 0, theme::Margin, kTop + kSpacing);
  view._list = &PinnedList::Create(room, PlayerRowView::Height);
  view._list->pinsAbove = false;  // the heading is at the upper edge
  view._ownRow = &PlayerRowView::Create(view._list->Pinned());
  view._ownRow->GetObject().name = "OwnRow";
  theme::RectOf(*view._ownRow).Fill();
  view._ownRow->Clicked.Add<&FriendsTabView::JumpToPlayer>(&view);
  view._heading = &CreateFriendsHeading(room);
  view._heading->GetRect().SetAnchors({0, 1}, {1, 1});
  view._heading->GetRect().SetOffsets({0, -kHeadingHeight}, {0, 0});
  view._heading->GetObject().SetActive(false);
  view._teaser = &ListTeaserView::Create(room);
  view._notice = &LoadingNotice::Create(room);
  view._notice->RetryClicked.Add<&FriendsTabView::RetryClicked>(&view);

  view._friendCell = &FriendViewCell::Create(view, whole);
  RectTransform& heading = RectTransform::Create("HeadingCell", &whole);
  heading.GetObject().SetActive(false);
  CreateFriendsHeading(heading).GetRect().Fill();
  view._headingCell = &heading.GetObject().Add<ListCell>();
  view._facebookCell = &FacebookViewCell::Create(view, whole);
  view._list->GetScroll().SetDelegate(&view);
  return view;
}

void FriendsTabView::Setup(const Services& services, Content content) {
  _services = services;
  _content = std::move(content);
  const bool isKnown = _content.Friends == Loading::Done;
  _list->GetObject().SetActive(isKnown);
  _teaser->GetObject().SetActive(isKnown);
  if (isKnown)
    _notice->Hide();
  else if (_content.Friends == Loading::Running)
    _notice->ShowLoading();
  else
    _notice->ShowConnectionError();
  Localizer::ApplyLocalization(_online.Get(),
                               isKnown ? Localizer::Localize("social_friends_online_count",
                                                             {_content.Online.size(), _content.FriendsCount})
                                       : LocalizedString());
  _requestsBadge->GetObject().SetActive(_content.RequestsCount > 0);
  theme::CaptionOf(*_requestsBadge).SetText(std::to_string(_content.RequestsCount));
  SetCount(*_heading, _content.Leaderboard.size());

  const auto player = std::ranges::find(_content.Leaderboard, _content.PlayerId, &FriendInfo::PublicID);
  const bool hasOwnRow = player != _content.Leaderboard.end();
  if (hasOwnRow)
    _ownRow->Setup(services, {.Place = player->LeaderboardPosition,
                              .Name = player->Name,
                              .PictureUrl = player->ProfilePicture,
                              .Score = core::FormatNumber(player->Trophies, "N0"),
                              .IsPlayer = true});
  const bool hasNone = _content.Online.empty() && _content.Leaderboard.empty();
  _teaser->Follow(services, _list->GetScroll(),
                  _content.OffersFacebook ? "social_facebook_description"
                  : hasNone               ? "social_friends_none"
                                          : "social_friend_requests_teaser");
  _list->GetScroll().ReloadInPlace();
  _list->SetOwnRow(hasOwnRow ? std::optional(HeadingIndex() + 1 + int(player - _content.Leaderboard.begin()))
                             : std::nullopt);
}

void FriendsTabView::SetConnectingFacebook(bool isConnecting) {
  _isConnectingFacebook = isConnecting;
  _list->GetScroll().Refresh();
}

void FriendsTabView::JumpToPlayer() { _list->JumpToOwnRow(); }

void FriendsTabView::Update() {
  Updated();
  const RecyclingList& list = _list->GetScroll();
  _heading->GetObject().SetActive(!_content.Leaderboard.empty() && HeadingIndex() < list.Count() &&
                                  list.PositionAlong() >= list.StartOf(HeadingIndex()));
}

// The rows

const FriendInfo* FriendsTabView::FriendAt(int index) const {
  const int heading = HeadingIndex();
  if (index < heading) return &_content.Online[size_t(index)];
  const auto place = size_t(index - heading - 1);
  return index > heading && place < _content.Leaderboard.size() ? &_content.Leaderboard[place] : nullptr;
}

int FriendsTabView::GetNumberOfCells(RecyclingList&) {
  return HeadingIndex() + 1 + int(_content.Leaderboard.size()) + int(_content.OffersFacebook);
}

float FriendsTabView::GetCellViewSize(RecyclingList&, int index) {
  if (FriendAt(index)) return PlayerRowView::Height;
  if (index == HeadingIndex()) return _content.Leaderboard.empty() ? 0 : kHeadingHeight;
  return kFacebook;
}

ListCell* FriendsTabView::GetCellView(RecyclingList& list, int index, int) {
  if (const FriendInfo* who = FriendAt(index)) {
    FriendViewCell& cell = list.Take(*_friendCell);
    cell.Setup(_services, *who, /*hasPlace=*/index > HeadingIndex(), who->PublicID == _content.PlayerId,
               _content.FacebookFriends.contains(who->PublicID));
    return &cell;
  }
  if (index == HeadingIndex()) {
    if (_content.Leaderboard.empty()) return nullptr;
    ListCell& cell = list.Take(*_headingCell);
    SetCount(cell, _content.Leaderboard.size());
    return &cell;
  }
  FacebookViewCell& cell = list.Take(*_facebookCell);
  cell.Refresh();
  return &cell;
}

// Tooltips

void FriendsTabView::Explain(const core::Transform& place, const LocalizedString& text) {
  TooltipView& tooltip = TooltipView::CreateOutside(*this, place);
  tooltip.Setup(text);
  tooltip.Show();
}

void FriendsTabView::Offer(const core::Transform& place, const std::string& about,
                           std::span<const TooltipView::Choice> choices) {
  _tooltip.Offer(*this, place, about, choices);
}

}  // namespace ui
