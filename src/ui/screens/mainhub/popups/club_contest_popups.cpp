/*
 * Tells players how their club's last contest ended, be it a league or a slam, and announces new
 * contests, cycles and events. The tests read the caches and the marks of what was seen, and guard
 * the show functions, which dereference the previous cycle or current event unchecked. Results of
 * a contest appear on a transition screen, the ground, and may lead on to a bag. Coroutines that
 * need the hub after a wait copy its cancel token beforehand and check it before they go on.
 */
#include "ui/screens/mainhub/popups/club_contest_popups.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/club_slam_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/clubcontest/announcements.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/clubcontest/cycle_ended_popup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/league_popups.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/ranking/league_transition.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::ClubCompetitionType;
using metagame::MetagameClubLeagueClient;

namespace {

// Only one kind of contest can have ended last, so news of a league and of a slam are never due
// together.
ClubCompetitionType LastContest(const HubContext& hub) {
  return hub.Services->Caches->ClubCache->CompetitionStatus().PreviousCompetitionType;
}

// Empty for a player without a club, as the summary is null then.
std::string BadgeOf(const Services& services) {
  const metagame::ClubSummary* const club = services->Caches->ClubCache->ClubSummary();
  return club ? club->Badge : "";
}

// The league

void ReportStanding(const Services& services, const metagame::ClubLeague& old,
                    const MetagameClubLeagueClient::CycleStatus& change, bool opensBag) {
  const metagame::ClubLeagueCycleStatus::LeagueChangeStatus& way = change.Status.ChangeStatus;
  const std::string clubId = services->Caches->ClubCache->ClubId();
  // Rank and earnings come from the league before the change, the divisions from the server's
  // answer. The cache can't supply the old values any more, since it has been updated when this is
  // called.
  const analytics::ClubLeagueStanding standing{.ClubId = clubId,
                                               .Division = way.NewDivision,
                                               .PreviousDivision = way.LastDivision,
                                               .Rank = old.Rank,
                                               .Earnings = old.Earnings,
                                               .IsInLeague = !change.Status.NotInLeagues,
                                               .Promoted = way.Promoted,
                                               .Demoted = way.Demoted};
  // `opensBag` implies at least one pending bag, so front() is valid.
  if (opensBag)
    services->Analytics->ShowClubLeagueStandingWithPrize(standing, change.PendingBags.front().Type);
  else
    services->Analytics->ShowClubLeagueStandingWithoutPrize(standing);
}

// Holds `ground` by value, which keeps the transition screen alive across the waits.
core::Task<> PresentLeagueChange(HubRef hub, std::shared_ptr<LeagueTransitionViewController> ground) {
  const Services services = hub->Services;
  const core::CancelToken left = hub->Token;
  const auto league = services->Caches->ClubLeagueCache;
  // Copied before ClubCycleUpdated below changes the cache. Without a current league, an empty one
  // stands in.
  const metagame::ClubLeague old =
      league->CurrentLeague() ? *league->CurrentLeague() : metagame::ClubLeague{};
  // Asks the server although the cache already reports a change, as the cache can't know what
  // another device has shown.
  const core::Task<MetagameClubLeagueClient::CycleStatus> asked =
      services->Clients->ClubLeague->GetCycleStatus();
  MetagameClubLeagueClient::CycleStatus change = co_await asked;
  left.ThrowIfCancelled();
  // Reads the flag and clears it in one step, so that the status stored on the next line no longer
  // announces a change.
  if (!std::exchange(change.Status.CycleChanged, false)) co_return;  // another device has shown the change
  league->ClubCycleUpdated(change.Status);                           // from now on, it counts as seen here
  // Opening a bag needs the champions' downloads. Without them the bag stays pending, and the
  // standing is reported as one without a prize.
  const bool opensBag = !change.PendingBags.empty() && hub->Hub->AreRemoteCharactersReady();
  ReportStanding(services, old, change, opensBag);
  // Only now is it certain that there is something to show; until here the screen keeps its
  // loading state.
  ground->TView().SetLoading(false);
  const metagame::ClubLeagueCycleStatus::LeagueChangeStatus& way = change.Status.ChangeStatus;
  const auto ladder =
      LadderOfClub(services, {.Division = way.NewDivision, .Badge = BadgeOf(services), .Rank = 1},
                   [league] { return league->LeagueSecondsLeft(); });
  // The ladder carries the new division and the last argument the old one, so the popup knows both
  // ends of the move.
  const auto results = core::Make<LeagueDivisionsPopupViewController>(
      services, "club_league_division_results", ladder, way.LastDivision);
  co_await PresentUntilClosed(core::Ref<ViewController>(ground.get()), results);
  left.ThrowIfCancelled();
  // The token has been checked once more, as the bag is opened on the same ground after the popup.
  if (!opensBag) co_return;
  const auto rewards = core::Make<RewardHandler>(services);
  rewards->Bind(*ground);
  const core::Task<bool> opening = rewards->ShowNextPendingBag(metagame::RewardOrigin::ClubLeague);
  co_await opening.Ended();  // if this fails, the bag stays among the pending ones
}

// The slam

bool HasNewsOfSlam(const HubContext& hub) {
  // Callers may dereference PreviousCycle once this returns true. The art must be downloaded too,
  // otherwise the news waits.
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  return caches.ClubCache->IsInAClub() &&
         IsBundleReady(hub, assets::ClubSlamAssetsFactory::kClubSlamAssetBundleName) &&
         LastContest(hub) == ClubCompetitionType::ClubSlam && caches.ClubSlamCache->PreviousCycle();
}

// Not a coroutine: the references into the cache are read only while the popup is made, so they
// needn't survive a wait.
core::Task<> PresentDivisionChange(HubRef hub, std::shared_ptr<LeagueTransitionViewController> ground) {
  const Services& services = hub->Services;
  const metagame::MetagameClubSlamCache& slam = *services->Caches->ClubSlamCache;
  const metagame::ClubSlamPreviousCycle& cycle = *slam.PreviousCycle();
  ground->TView().SetLoading(false);
  // The slam cache already holds the division after the change, while the previous cycle holds the
  // one in which it was played.
  return PresentUntilClosed(core::Ref<ViewController>(ground.get()),
                            core::Make<LeagueDivisionsPopupViewController>(
                                services, "clubslam_division_results_title",
                                LadderOfClub(services, {.Division = slam.CurrentDivision().internalName,
                                                        .Badge = BadgeOf(services),
                                                        .Rank = cycle.RankPosition,
                                                        .GroupSize = cycle.PodiumSize}),
                                cycle.Division));
}

}  // namespace

// Tests only the cache. PresentLeagueChange asks the server and may still find that there is
// nothing to show.
bool IsClubLeagueChangeDue(const HubContext& hub) {
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  return caches.ClubCache->IsInAClub() && LastContest(hub) == ClubCompetitionType::ClubLeagues &&
         caches.ClubLeagueCache->ChangedCycle();
}

core::Task<> ShowClubLeagueChange(const HubContext& hub) {
  return ShowOnLeagueGround(hub, PresentLeagueChange);
}

bool IsClubSlamChangeDue(const HubContext& hub) {
  // The order matters: PreviousCycle is dereferenced only after HasNewsOfSlam has found it. This
  // mark is for the whole cycle and differs from the one for its division.
  return HasNewsOfSlam(hub) && !hub.LifetimeEvents->HasSeen(
                                   hub.Services->Caches->ClubSlamCache->PreviousCycle()->EventIdentifier());
}

// If the bag can't be claimed, the popup returns next time, without the change of division.
core::Task<> ShowClubSlamChange(const HubContext& context) {
  const HubRef hub = &context;
  const Services services = hub->Services;
  const core::CancelToken left = hub->Token;
  // A copy, since the cache may move on to another cycle while the popups are open.
  const metagame::ClubSlamPreviousCycle cycle = *services->Caches->ClubSlamCache->PreviousCycle();
  // A mark of its own for the first half. For a cycle "slam7" the key is "slam7:division", so the
  // change of division can count as seen while the bag is still due.
  const std::string divisionSeen = cycle.EventIdentifier() + ":division";
  if (!hub->LifetimeEvents->HasSeen(divisionSeen)) {
    // Set before the screen opens; if the player leaves midway, the next visit goes straight to
    // the bag.
    hub->LifetimeEvents->MarkSeen(divisionSeen);
    const core::Task<> moving = ShowOnLeagueGround(context, PresentDivisionChange);
    co_await moving;
    left.ThrowIfCancelled();
  }
  const auto popup = core::Make<ClubSlamCycleEndedPopupViewController>(services, cycle);
  const core::Task<> telling = PresentUntilClosed(core::Ref<ViewController>(hub->Hub), popup);
  co_await telling;
  left.ThrowIfCancelled();
  // Nothing was won or claimed in the popup, so there is no bag to open.
  if (!popup->Won()) co_return;
  // References into the popup, which the local `popup` keeps alive until the bag has been opened.
  const auto& [bag, prize] = *popup->Won();
  services->Analytics->CollectedClubSlamRewards(bag.Type, bag.TourId, prize);
  // The prize is already known, so the opening gets a completed task instead of a request. The
  // lambda holds its own copy of the prize.
  const core::Task<> opening = hub->Hub->ShowBagOpening(
      {bag.Type, bag.Type, bag.Rerolls},
      [prize = prize] { return core::Task<metagame::MetagameBagPrize>::Completed(prize); },
      OriginOfGains(*hub));
  co_await opening;
}

bool IsSlamsTopClubDue(const HubContext& hub) {
  // Must come first, as the lines below dereference PreviousCycle.
  if (!HasNewsOfSlam(hub)) return false;
  const metagame::MetagameClubSlamCache& slam = *hub.Services->Caches->ClubSlamCache;
  // Waits until no cycle is running, and needs a top club in the previous one. Its mark is
  // separate from that of the player's own result.
  return slam.Status() == metagame::ClubSlamStatus::NoCycle && slam.PreviousCycle()->TopClub &&
         !hub.LifetimeEvents->HasSeen(slam.PreviousCycle()->TopClubEventIdentifier());
}

core::Task<> ShowSlamsTopClub(const HubContext& hub) {
  const metagame::ClubSlamPreviousCycle& cycle = *hub.Services->Caches->ClubSlamCache->PreviousCycle();
  // Marked when the function is called, even before the returned task is awaited.
  hub.LifetimeEvents->MarkSeen(cycle.TopClubEventIdentifier());
  return PresentUntilClosed(core::Ref<ViewController>(hub.Hub),
                            core::Make<ClubSlamTopClubPopupViewController>(*cycle.TopClub));
}

// Announcements

static int32_t HighestTour(const HubContext& hub) {
  return hub.Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber;
}

// Returns true only if the player accepted. The local `popup` keeps the answer readable after it
// has closed.
static core::Task<bool> Announce(const HubContext& hub, ClubAnnouncement texts) {
  const auto popup = core::Make<ClubSlamAnnouncementPopupViewController>(hub.Services, texts);
  const core::Task<> showing = PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
  co_await showing;
  co_return popup->HasAccepted();
}

// Players must have been told about clubs before they hear of contests.
static bool KnowsClubs(const HubContext& hub) {
  return hub.Services->Configs->ClubsConfig->Enabled &&
         hub.Services->Caches->ClubCache->HasSeenClubOutPopup();
}

bool IsClubContestNew(const HubContext& hub) {
  const metagame::MetagameClubCache& clubs = *hub.Services->Caches->ClubCache;
  return KnowsClubs(hub) && clubs.ShouldShowAnnouncementPopup(HighestTour(hub));
}

// Marks whichever announcement the cache holds at the moment, so it must be called before that one
// can change.
void MarkClubContestSeen(const HubContext& hub) {
  hub.LifetimeEvents->MarkSeen(
      hub.Services->Caches->ClubCache->ClubCompetitionAnnouncementPopup().EventIdentifier());
}

core::Task<> AnnounceClubContest(const HubContext& context) {
  const HubRef hub = &context;
  const auto analytics = hub->Services->Analytics;
  const core::CancelToken left = hub->Token;
  // Copied before it is marked as seen, because the texts and the destination are needed
  // afterwards, when the cache may offer another announcement.
  const metagame::ClubCompetitionAnnouncementPopup contest =
      hub->Services->Caches->ClubCache->ClubCompetitionAnnouncementPopup();
  const bool isSlam = contest.Type == ClubCompetitionType::ClubSlam;
  MarkClubContestSeen(context);
  analytics->ClubCompetitionAnnouncementPopupShown();
  if (isSlam) analytics->ClubSlamPopupSeen();
  const core::Task<bool> announcing =
      Announce(context, {contest.TitleKey(), contest.ContentTextKey(), contest.ButtonTextKey()});
  const bool hasAccepted = co_await announcing;
  // Comes before the reports, so neither answer is counted if the hub was left while the popup was
  // open.
  left.ThrowIfCancelled();
  if (isSlam) hasAccepted ? analytics->ClubSlamPopupLetsGo() : analytics->ClubSlamPopupClosed();
  // "Social" leads to the Social tab, any other key to the main menu. A player who declines stays
  // where they are.
  if (hasAccepted)
    hub->Hub->Show(contest.TabRedirectionKey() == "Social" ? MainHubTab::Social : MainHubTab::MainMenu);
}

static core::Task<> InviteToClubs(HubRef hub, ClubAnnouncement texts) {
  const core::CancelToken left = hub->Token;
  const core::Task<bool> announcing = Announce(*hub, texts);
  // Declining ends the task normally; the token matters only if a tab is to be opened.
  if (!co_await announcing) co_return;
  left.ThrowIfCancelled();
  hub->Hub->Show(MainHubTab::Social);
}

// Marks nothing as seen itself. The texts are literals, so the task can be returned without
// keeping anything alive.
core::Task<> AnnounceNewSlam(const HubContext& hub) {
  return InviteToClubs(&hub, {"club_slam_new_cycle_popup_title", "club_slam_new_cycle_popup_text",
                              "club_slam_new_cycle_popup_button"});
}

bool IsClubEventNew(const HubContext& hub) {
  const metagame::MetagameClubCache& clubs = *hub.Services->Caches->ClubCache;
  // Tour 2 isn't enough, tour 3 is.
  return KnowsClubs(hub) && HighestTour(hub) > 2 && clubs.ShouldShowEventAnnouncementPopup();
}

// Needs a current event, which is dereferenced unchecked.
void MarkClubEventSeen(const HubContext& hub) {
  hub.LifetimeEvents->MarkSeen(
      hub.Services->Caches->ClubCache->CompetitionStatus().CurrentEvent->EventIdentifier());
}

core::Task<> AnnounceClubEvent(const HubContext& context) {
  // Copied, as the texts of the popup come from it and the cache may change meanwhile.
  const metagame::ClubSlamCurrentEvent event =
      *context.Services->Caches->ClubCache->CompetitionStatus().CurrentEvent;
  MarkClubEventSeen(context);
  context.Services->Analytics->ClubCompetitionEventPopupShown();
  const core::Task<> inviting =
      InviteToClubs(&context, {event.TitleKey, event.ContentKey, "club_slam_new_cycle_popup_button"});
  // Waits here instead of returning the task, so that `event` lives until the invitation is over.
  co_await inviting;
}

}  // namespace ui
