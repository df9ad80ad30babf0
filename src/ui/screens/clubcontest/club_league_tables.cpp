/*
 * Fills three tabs of the league's hub: the ranking of a club's group, the best clubs of the
 * world, and the members by what they contributed. They load alike: Present() starts a request on
 * the first visit, the view shows a loading state, and the answer becomes rows for the view's
 * Setup. A failure shows a message, leaves the table empty and clears _hasLoaded. The ranking tab
 * also works out from the division's configuration who moves up or down and which bag a place
 * earns.
 */
#include "ui/screens/clubcontest/club_league_tables.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/club_parser.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_cache.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/list_area.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/pinned_list.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/common/list_teaser.h"
#include "ui/screens/common/player_row.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/ranking/league_head.h"
#include "ui/screens/rewards/bag_content_view.h"

namespace ui {

using metagame::ClubLeagueDivisionSpec;
using metagame::ClubMemberRole;
using metagame::LeagueRewardInfo;

namespace {

// Height of the strip with the prize warning. The ranking's head is made taller by this amount
// from the start, so the table doesn't move when the strip is shown or hidden.
constexpr float kWarning = 76;

// Tells the player why a table couldn't be loaded.
void ShowTableError(const Services& services, std::string_view messageKey, const std::string& code) {
  // The error code becomes a readable reason, which is then inserted into the message of
  // `messageKey`. Conflicts and unknown codes share one general text.
  const LocalizedString reason = Localizer::Localize(
      metagame::ClubsErrorCodeParser::CodeToLocalizationKey(code, {.InvalidText = "club_info_invalid_text",
                                                                   .NameTaken = "club_name_taken",
                                                                   .ClubNotFound = "club_not_found",
                                                                   .Conflict = "generic_request_error",
                                                                   .Default = "generic_request_error"}));
  ShowToast(services, messageKey, {reason});
}

// Rounds up, but forgives tiny floating point errors: 7.0 / 25 * 25 comes out slightly above 7,
// and a plain ceil would make it 8. Taking off 1e-9 first keeps it at 7, while 2.6 still becomes
// 3.
int32_t CeilOf(double value) { return int32_t(std::ceil(value - 1e-9)); }

}  // namespace

// The league

ClubLeagueRankTabViewController::ClubLeagueRankTabViewController(const Services& services, ClubInfo info)
    : ClubTableViewController(
          services, std::move(info),
          ClubRankingView::Create("ClubLeagueRankTabView", LeagueHeadView::Height + 20 + kWarning),
          "ClubLeagueRank") {
  ClubRankingView& view = TView();
  auto& head = LeagueHeadView::Create(view.Head());
  head.Setup(_info.League.Division, DivisionNameKey(services, _info.League.Division));
  _time = &DateCountdown::Create(head.Free(), 40);
  theme::Pin(*_time, {0, 0.5f}, {130, 0}, {260, 70});
  auto& divisions = theme::CreateIconButton<AnimatedButton>(head.Free(), "podium");
  divisions.GetObject().name = "Divisions";
  theme::Pin(divisions, {1, 0.5f}, {-52, 5}, {104, 96});
  divisions.Clicked.Add<&ClubLeagueRankTabViewController::DisplayDivisionsView>(this);
  _warning = &theme::CreatePanel(view.Head(), {}, theme::Chip);
  _warning->GetObject().name = "PrizeWarning";
  _warning->GetRect().SetAnchors({0, 0}, {1, 0});
  _warning->GetRect().SetOffsets({0, 0}, {0, kWarning});
  theme::CreateText(*_warning, "", theme::Strong(theme::PaleGold, 34)).GetRect().Fill(24, 0, 24, 0);
  // The countdown is worked out anew from the clock at each of the view's updates, so it can't
  // drift.
  view.Updated.Add<&ClubLeagueRankTabViewController::UpdateTime>(this);
  view.BagClicked.Add<&ClubLeagueRankTabViewController::RankingBagClicked>(this);
}

LocalizedString ClubLeagueRankTabViewController::GetName() const {
  return Localizer::Localize("club_league");
}

// Points into the configured list, so don't keep the result beyond a change of that list. Null if
// the club's division isn't there, as for a club without a league.
const ClubLeagueDivisionSpec* ClubLeagueRankTabViewController::Division() const {
  const auto& divisions = _services->Configs->ClubLeagueConfig->OrderedLeagues;
  const auto found = std::ranges::find(divisions, _info.League.Division, &ClubLeagueDivisionSpec::Division);
  return found == divisions.end() ? nullptr : &*found;
}

void ClubLeagueRankTabViewController::UpdateTime() {
  // Stops at zero once the league is over: an end of 1000 at time 1005 gives 0, not -5.
  _time->SetRemainingTime(std::max<int64_t>(0, _info.League.ValidUntilUnixTime - _services->Clock->Now()));
}

// The warning is checked at every visit, as the player's own league may have changed, but the
// table is loaded once. The flag is set before the request starts, so a second visit during the
// loading doesn't send another.
void ClubLeagueRankTabViewController::Present() {
  SetupPrizeWarning();
  if (!std::exchange(_hasLoaded, true)) LoadRank().Forget();
}

// Compares the difficulty of the player's personal league with the order of the division their
// club is in. With difficulty 3 and order 5 the prize is capped; with 5 and 5 it isn't. The club's
// division comes from the cache, not from _info. Another club's table, a missing club league or an
// unknown division means no cap.
bool ClubLeagueRankTabViewController::IsPrizeCapped() const {
  const metagame::ClubLeague* const own = _services->Caches->ClubLeagueCache->CurrentLeague();
  if (!IsOwnClub(_info.Club.Id) || !own) return false;
  const auto& divisions = _services->Configs->ClubLeagueConfig->OrderedLeagues;
  const auto division = std::ranges::find(divisions, own->Division, &ClubLeagueDivisionSpec::Division);
  const std::string& type = _services->Caches->LeagueCache->GetCurrentLeague().Type;
  return division != divisions.end() &&
         _services->Configs->LeaguesConfig->GetLeagueInfo(type).Difficulty < division->Order;
}

void ClubLeagueRankTabViewController::SetupPrizeWarning() {
  // Both conditions can hold at once. Being ineligible for rewards is then the one that is told,
  // since a cap on the prize no longer matters.
  const bool isTooLate =
      IsOwnClub(_info.Club.Id) && _services->Caches->ClubLeagueCache->IsPlayerIneligibleForRewards();
  const bool isWarned = isTooLate || IsPrizeCapped();
  _warning->GetObject().SetActive(isWarned);
  if (isWarned)
    Localizer::ApplyLocalization(&theme::CaptionOf(*_warning), isTooLate ? "club_league_ineligible_for_prize"
                                                                         : "club_league_individual_capping");
}

core::Task<> ClubLeagueRankTabViewController::LoadRank() {
  // The tab or its view can be destroyed while the request is under way. This reference is tested
  // after the wait, before any member is touched.
  const core::Ref<ClubLeagueRankTabViewController> self = this;
  TView().ShowLoading();
  const auto loading = _services->Clients->ClubLeague->GetLeagueLeaderboard(
      _info.Club.Id, _services->Caches->ClubCache->ClubId());
  co_await loading.Ended();
  if (!self || !self->View() || loading.IsCancelled()) co_return;
  // Stays empty after a failure, so that Setup below still follows ShowLoading, with no rows.
  std::vector<metagame::ClubLeagueRank> ranking;
  if (loading.HasFailed()) {
    _hasLoaded = false;  // tries again at the next visit
    ShowTableError(_services, "club_rank_error_message", net::CodeOf(loading));
  } else {
    ranking = loading.Get();
  }
  TView().Setup(_services, RowsOf(std::move(ranking)),
                IsOwnClub(_info.Club.Id) ? OwnClubRow::Shown : OwnClubRow::Colored);
}

// Sorts the clubs by rank and puts dividing lines between those that move up, stay and move down.
// The regions are configured for a full group and are scaled to the actual one. For example, with
// BucketSize 50, both regions 10 and 13 clubs, each share is 10 / 50 * 13 = 2.6, rounded up to 3.
// The lines then go before the indices 3 and 10, and the last three clubs get no bag.
std::vector<ClubRankingRow> ClubLeagueRankTabViewController::RowsOf(
    std::vector<metagame::ClubLeagueRank> ranking) const {
  std::ranges::stable_sort(ranking, {}, &metagame::ClubLeagueRank::Rank);
  const ClubLeagueDivisionSpec* const division = Division();
  const auto count = int32_t(ranking.size());
  // Without a division, or with a bucket size of zero, nobody moves and no line is drawn. The test
  // also prevents a division by zero.
  const auto share = [&](int32_t region) {
    return division && division->BucketSize > 0 ? CeilOf(double(region) / division->BucketSize * count) : 0;
  };
  const int32_t promoted = std::min(share(division ? division->PromoteRegion : 0), count);
  // Promotion goes first where a small group can't fill both regions. In the example above a
  // single club has a share of 1 in each, so promoted is 1 and demoted is min(1, 0) = 0.
  const int32_t demoted = std::min(share(division ? division->DemoteRegion : 0), count - promoted);
  std::vector<ClubRankingRow> rows;
  for (int32_t i = 0; i < count; ++i) {
    const metagame::ClubLeagueRank& club = ranking[size_t(i)];
    // Both lines can fall before the same row: with two clubs, one up and one down, both come
    // before index 1. The line of the promotion must then be added first.
    if (promoted > 0 && i == promoted) rows.push_back(ClubRankingRow::Line(true));
    if (demoted > 0 && i == count - demoted) rows.push_back(ClubRankingRow::Line(false));
    // The reward goes by the club's rank, but the cut for demotion by its index in the sorted
    // list.
    const LeagueRewardInfo* const reward =
        division && i < count - demoted ? division->Rewards.GetPositionsReward(club.Rank) : nullptr;
    // A row names just one bag, the first chest type of the reward. It is empty if there is no
    // reward or the reward has no chests.
    rows.push_back(
        {.ClubId = club.ClubId,
         .Name = club.Name,
         .Badge = club.Badge,
         .Place = club.Rank,
         .Score = "<sprite name=\"PointsClubIcon\"> " + MetagameUtil::FormatBigNumber(club.Earnings, 2),
         .BagType = reward && !reward->Chests.empty() ? reward->Chests.begin()->first : "",
         .IsOwn = IsOwnClub(club.ClubId)});
  }
  // If every club moves up, the loop ends before it reaches index `promoted`, so the line is added
  // after the last row.
  if (promoted > 0 && promoted == count) rows.push_back(ClubRankingRow::Line(true));
  return rows;
}

// If the player's own league is too low for the full prize, shows the bag that their league allows.
void ClubLeagueRankTabViewController::RankingBagClicked(const ClubRankingRow& row) {
  const bool isCapped = IsPrizeCapped();
  const std::string& type = _services->Caches->LeagueCache->GetCurrentLeague().Type;
  const LeagueRewardInfo* reward = Division()->Rewards.GetPositionsReward(row.Place);
  // If the player's league has no reward for this place, the division's reward stays.
  if (isCapped)
    if (const LeagueRewardInfo* const own =
            _services->Configs->LeaguesConfig->GetLeagueInfo(type).RewardInfos.GetPositionsReward(row.Place))
      reward = own;
  // The type of the bag remains that of the touched row; a capped prize changes only the
  // ChestTourId, and with it the content that is described.
  const auto bag = reward ? DescribeBag(_services, row.BagType, reward->ChestTourId) : std::nullopt;
  if (!bag) return;
  const auto popup = CreateRankingBagPopupController(_services, *bag, nullptr);
  popup->TView().SetupPrizeCapped(isCapped);
  PresentOverHub(popup);
}

void ClubLeagueRankTabViewController::DisplayDivisionsView() {
  const metagame::ClubLeague& league = _info.League;
  // No GroupSize is given here, so LadderOfClub falls back on the division's BucketSize. The
  // function for the time captures the clock and the end by value and doesn't depend on this tab.
  PresentOverHub(core::Make<LeagueDivisionsViewController>(
      "club_leagues_all",
      LadderOfClub(
          _services, {.Division = league.Division, .Badge = _info.Club.Badge, .Rank = league.Rank},
          [clock = _services->Clock, end = league.ValidUntilUnixTime] { return end - clock->Now(); })));
}

// The world

ClubLeagueGlobalTabViewController::ClubLeagueGlobalTabViewController(const Services& services, ClubInfo info)
    : ClubTableViewController(services, std::move(info), ClubRankingView::Create("ClubLeagueGlobalTabView"),
                              "ClubLeagueGlobal") {}

LocalizedString ClubLeagueGlobalTabViewController::GetName() const {
  return Localizer::Localize("league_tab_global");
}

void ClubLeagueGlobalTabViewController::Present() {
  // As in the ranking tab, the flag is set before the request, so visits during the loading don't
  // repeat it.
  if (!std::exchange(_hasLoaded, true)) Load().Forget();
}

// Keeps the clubs in the order of the answer, from which Load() derives their places. The friends'
// cache is captured by value, because the answer is read after this function has returned.
static core::Task<std::vector<metagame::ClubSearchResult>> GetBestClubs(const Services& services) {
  return net::ReadAnswer(services->ClientQueue->RequestAsync("metagame.clubHandler.getBestClubs"),
                         [friends = services->Caches->FriendsCache](const json::Value& answer) {
                           std::vector<metagame::ClubSearchResult> clubs;
                           for (const json::Value& club : answer.At("clubs").Items())
                             clubs.push_back(metagame::ClubParser(friends).ParseSearchResult(club));
                           return clubs;
                         });
}

core::Task<> ClubLeagueGlobalTabViewController::Load() {
  const core::Ref<ClubLeagueGlobalTabViewController> self = this;
  TView().ShowLoading();
  const auto loading = GetBestClubs(_services);
  co_await loading.Ended();
  if (!self || !self->View() || loading.IsCancelled()) co_return;
  std::vector<ClubRankingRow> rows;
  if (loading.HasFailed()) {
    _hasLoaded = false;  // tries again at the next visit
    ShowTableError(_services, "club_rank_error_message", net::CodeOf(loading));
  } else {
    // The answer is taken to be sorted already. The size is read before the row is added, so the
    // first club gets place 0 + 1 = 1, the second 2.
    for (const metagame::ClubSearchResult& club : loading.Get())
      rows.push_back({.ClubId = club.Id,
                      .Name = club.Name,
                      .Badge = club.Badge,
                      .Place = int32_t(rows.size()) + 1,
                      .Score = "<sprite name=\"trophy\"> " + core::FormatNumber(club.Trophies, "N0"),
                      .IsOwn = IsOwnClub(club.Id)});
  }
  TView().Setup(_services, std::move(rows));
}

// The members

ClubLeagueContributionsTabView& ClubLeagueContributionsTabView::Create() {
  RectTransform& whole = RectTransform::Create("ClubLeagueContributionsTabView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ClubLeagueContributionsTabView>();
  RectTransform& room = RectTransform::Create("Room", &whole);
  room.Fill(theme::Margin, 0, theme::Margin, 0);
  view._list = &PinnedList::Create(room, PlayerRowView::Height);
  // This pinned row always stands for the player and is filled in Setup(); the rows in the list
  // are separate widgets made from _cell.
  view._ownRow = &PlayerRowView::Create(view._list->Pinned());
  theme::RectOf(*view._ownRow).Fill();
  view._ownRow->Clicked.Add<&ClubLeagueContributionsTabView::JumpToPlayer>(&view);
  view._teaser = &ListTeaserView::Create(room);
  view._notice = &LoadingNotice::Create(room);
  view._cell = &CreateListCell(view._list->GetScroll(), "Member");
  // From here on the list asks this view for the sizes and content of its cells, through
  // GetCellViewSize() and GetCellView().
  view._list->GetScroll().SetDelegate(&view);
  return view;
}

void ClubLeagueContributionsTabView::ShowLoading() {
  // Setup() undoes this: it hides the notice and shows the list again.
  _list->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void ClubLeagueContributionsTabView::Setup(const Services& services, std::vector<ClubContribution> members,
                                           std::string_view playerId, bool isSlam) {
  _services = services;
  // The fields must be set before Reload(), since the cells that the list asks for are filled from
  // them.
  _members = std::move(members);
  _playerId = playerId;
  _isSlam = isSlam;
  _notice->Hide();
  _list->GetObject().SetActive(true);
  _list->GetScroll().Reload();
  const auto own =
      std::ranges::find(_members, _playerId, [](const ClubContribution& one) { return one.Member.Id; });
  if (own != _members.end()) Show(*_ownRow, *own);
  // The index refers to _members, which has one cell per member in the same order. A player who
  // isn't in this club has no index, and thus no own row.
  _list->SetOwnRow(own == _members.end() ? std::nullopt : std::optional(int(own - _members.begin())));
  _list->JumpToOwnRow(false);
  _teaser->Follow(services, _list->GetScroll(), "club_members_teaser");
}

void ClubLeagueContributionsTabView::JumpToPlayer() { _list->JumpToOwnRow(); }

float ClubLeagueContributionsTabView::GetCellViewSize(RecyclingList&, int) { return PlayerRowView::Height; }

// Cells are reused for different members as the list scrolls, so the content is set on each call,
// but the layout and the click handler just once, when the row has no handler yet.
ListCell* ClubLeagueContributionsTabView::GetCellView(RecyclingList& list, int index, int) {
  ListCell& cell = list.Take(*_cell);
  auto& row = WidgetOn<PlayerRowView>(cell);
  if (!row.Clicked.HasHandlers()) {
    theme::RectOf(row).Fill();
    // Looks up the member by the cell's index at the time of the click. Capturing `index` instead
    // would keep opening the member for whom the cell was first used.
    row.Own(row.Clicked.Add([this, &cell] { MemberClicked(_members.at(size_t(cell.DataIndex())).Member); }));
  }
  Show(row, _members.at(size_t(index)));
  return &cell;
}

void ClubLeagueContributionsTabView::Show(PlayerRowView& view, const ClubContribution& member) const {
  // A slam counts its own points; the league shows the earnings. Both numbers are shortened in the
  // same way.
  const std::string score =
      _isSlam ? Localizer::Localize("club_slam_points_short",
                                    {MetagameUtil::FormatBigNumber(member.Rank.SlamPoints, 2)})
                    .Text
              : "<sprite name=\"PointsClubIcon\"> " + MetagameUtil::FormatBigNumber(member.Rank.Earnings, 2);
  // Any role other than Owner is labelled as a plain member.
  const bool isLeader = member.Member.Role == ClubMemberRole::Owner;
  view.Setup(
      _services,
      {.Place = member.Rank.Rank,
       .Name = member.Member.Name,
       .PictureUrl = member.Member.ProfileImageUrl,
       .Details = ToUpper(Localizer::Localize(isLeader ? "club_leader_position" : "club_member_position")),
       .Score = score,
       .IsPlayer = member.Member.Id == _playerId});
}

ClubLeagueContributionsTabViewController::ClubLeagueContributionsTabViewController(
    const Services& services, metagame::MetagameClubClient::ClubInfo info)
    : LeagueHubTab(ClubLeagueContributionsTabView::Create()),
      _services(services),
      _club(std::move(info.Club)) {
  TView().MemberClicked.Add<&ClubLeagueContributionsTabViewController::OnMember>(this);
}

LocalizedString ClubLeagueContributionsTabViewController::GetName() const {
  return Localizer::Localize("club_members",
                             {_club.Members.size(), _services->Configs->ClubsConfig->Capacity});
}

void ClubLeagueContributionsTabViewController::Present() {
  if (!std::exchange(_hasLoaded, true)) Load().Forget();
  // Reported at every visit, unlike the loading, which happens once.
  if (_services->Caches->ClubCache->IsClubSlamVisible())
    _services->Analytics->ClubSlamStatsTabSelected("Members");
}

core::Task<> ClubLeagueContributionsTabViewController::Load() {
  const core::Ref<ClubLeagueContributionsTabViewController> self = this;
  // Read once before the wait and passed on to Setup(), so the scores shown match the kind of
  // request even if the slam ends during the loading.
  const bool isSlam = _services->Caches->ClubCache->IsClubSlamVisible();
  TView().ShowLoading();
  const auto loading = isSlam ? _services->Clients->ClubSlam->GetContributions(_club.Id)
                              : _services->Clients->ClubLeague->GetLeagueContributions(_club.Id);
  co_await loading.Ended();
  if (!self || !self->View() || loading.IsCancelled()) co_return;
  std::vector<ClubContribution> members;
  if (loading.HasFailed()) {
    _hasLoaded = false;  // tries again at the next visit
    ShowTableError(_services, "club_recommendation_error_message", net::CodeOf(loading));
  } else {
    // The answer has ranks, while names, pictures and roles come from the club's member list.
    // Members whom the answer leaves out don't appear.
    for (const metagame::ClubMemberRank& rank : loading.Get())
      if (const metagame::ClubMember* member = _club.FindMember(rank.PublicID))  // skips former members
        members.push_back({*member, rank});
  }
  // Members with equal ranks keep the order of the answer.
  std::ranges::stable_sort(members, {}, [](const ClubContribution& one) { return one.Rank.Rank; });
  TView().Setup(_services, std::move(members), _services->Caches->PlayerCache->PublicId(), isSlam);
}

void ClubLeagueContributionsTabViewController::OnMember(const metagame::ClubMember& member) {
  PresentOverHub(CreateProfilePopupHubViewController(
      _services, {.PlayerId = member.Id, .ClubInfoButtonEnabled = false}));
}

}  // namespace ui
