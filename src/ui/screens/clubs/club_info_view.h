#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/clubs/club.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/kit/popup/popup.h"
#include "ui/kit/row_tooltip.h"

namespace ui {

class ClubInfoBarView;
class ListTeaserView;
class LoadingNotice;

// How a club does in the clubs' league, or in their slam.
struct ClubStanding {
  std::string Division, DivisionNameKey;
  LocalizedString Ranking;  // empty: there is none now
  std::string Earnings = "-";
  bool EarningsAreLeaguePoints = false;  // shows the points' icon beside Earnings
  bool HasMore = false;                  // a touch opens the standings
  bool ShowsLeaguePointsButton = false;  // shows the button that explains league points
};

// What the popup says of a club, and of what the player may do there.
struct ClubInfoContent {
  metagame::Club Club;
  metagame::ClubMember Player;  // people outside the club have roles, too, such as Applicant
  metagame::ClubRolePermissions Permissions;
  int32_t OpensInTour = 0;  // the player can join clubs from this tour on; 0: already now
  int32_t Capacity = 0;
  std::set<std::string> MutedPlayers;
  bool CanShareInvite = false;

  ClubStanding Standing;
};

// All about one club: what it is like, how it does in the clubs' competition, and who is in it.
class ClubInfoPopupView : public PopupView, public ListDelegate {
 public:
  static ClubInfoPopupView& Create();

  core::Event<> Updated;  // each frame
  core::Event<> EditClicked, JoinClicked, AcceptClicked, DeclineClicked, InviteClicked, LeaveClicked,
      ApplicationsClicked, CopyCodeClicked, ReportClicked, LeagueClicked, LeaguePointsClicked;
  core::Event<const metagame::ClubMember&, const core::Transform&> MemberClicked;  // with the row's place

  void Setup(const Services& services, ClubInfoContent content);
  void ShowLoading();  // until the next Setup
  void SetClock(const LocalizedString& text, bool hasIcon);
  void Offer(const core::Transform& place, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    _tooltip.Offer(*this, place, about, choices);
  }

  int GetNumberOfCells(RecyclingList&) override { return int(_content.Club.Members.size()); }
  float GetCellViewSize(RecyclingList&, int) override;
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 protected:
  void Update() override;

 private:
  void BuildFacts();
  void BuildStanding();
  void BuildActions();
  void ShowStanding();
  void ShowActions();
  void OnMember(int index, const core::Transform& place);

  Services _services;
  ClubInfoContent _content;
  core::Ref<RectTransform> _body;
  std::optional<double> _shownSince;  // when the club first showed
  core::Ref<LoadingNotice> _notice;
  core::Ref<ClubInfoBarView> _bar;
  core::Ref<Text> _description, _type, _code, _language, _leastTrophies, _membersTitle;
  core::Ref<Image> _standing, _leagueIcon;
  core::Ref<Text> _league, _ranking, _seeMore, _earnings, _clock;
  core::Ref<AnimatedButton> _leaguePoints;
  struct Action {
    core::Ref<core::SceneObject> Button;
    bool (*IsShown)(const ClubInfoContent& content);
  };
  std::vector<Action> _actions;
  core::Ref<Text> _applications, _state;
  core::Ref<RecyclingList> _list;
  core::Ref<ListTeaserView> _teaser;
  core::Ref<ListCell> _memberCell;  // copied for each row
  RowTooltip _tooltip;
};

}  // namespace ui
