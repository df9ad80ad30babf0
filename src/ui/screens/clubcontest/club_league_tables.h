#pragma once

#include "metagame/clubs/club_league.h"
#include "ui/screens/clubcontest/club_league_hub.h"

namespace metagame {
struct ClubLeagueDivisionSpec;
}

namespace ui {

class DateCountdown;
class LeagueHeadView;
class ListTeaserView;
class PlayerRowView;

// The clubs of a league division, with lines between those that will rise, stay and fall.
class ClubLeagueRankTabViewController final : public ClubTableViewController {
 public:
  ClubLeagueRankTabViewController(const Services& services, ClubInfo info);
  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  core::Task<> LoadRank();
  std::vector<ClubRankingRow> RowsOf(std::vector<metagame::ClubLeagueRank> ranking) const;
  const metagame::ClubLeagueDivisionSpec* Division() const;  // null if unknown
  bool IsPrizeCapped() const;  // true if the player's own league is too low for the full prize
  void SetupPrizeWarning();
  void UpdateTime();
  void DisplayDivisionsView();
  void RankingBagClicked(const ClubRankingRow& row);

  core::Ref<DateCountdown> _time;
  core::Ref<Image> _warning;
  bool _hasLoaded = false;
};

// The best clubs of the world, by the trophies of all their members.
class ClubLeagueGlobalTabViewController final : public ClubTableViewController {
 public:
  ClubLeagueGlobalTabViewController(const Services& services, ClubInfo info);
  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  core::Task<> Load();

  bool _hasLoaded = false;
};

// What a member has contributed to the club this week.
struct ClubContribution {
  metagame::ClubMember Member;
  metagame::ClubMemberRank Rank;
};

class ClubLeagueContributionsTabView : public RegularView, public ListDelegate {
 public:
  static ClubLeagueContributionsTabView& Create();

  core::Event<const metagame::ClubMember&> MemberClicked;

  void Setup(const Services& services, std::vector<ClubContribution> members, std::string_view playerId,
             bool isSlam);
  void ShowLoading();

  int GetNumberOfCells(RecyclingList&) override { return int(_members.size()); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  void Show(PlayerRowView& view, const ClubContribution& member) const;
  void JumpToPlayer();

  Services _services;
  std::vector<ClubContribution> _members;
  std::string _playerId;
  bool _isSlam = false;
  core::Ref<PinnedList> _list;
  core::Ref<PlayerRowView> _ownRow;
  core::Ref<ListCell> _cell;  // copied for each row
  core::Ref<ListTeaserView> _teaser;
  core::Ref<LoadingNotice> _notice;
};

class ClubLeagueContributionsTabViewController final : public LeagueHubTab<ClubLeagueContributionsTabView> {
 public:
  ClubLeagueContributionsTabViewController(const Services& services,
                                           metagame::MetagameClubClient::ClubInfo info);
  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  core::Task<> Load();
  void OnMember(const metagame::ClubMember& member);

  const Services _services;
  const metagame::Club _club;
  bool _hasLoaded = false;
};

}  // namespace ui
