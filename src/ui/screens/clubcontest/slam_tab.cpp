#include "ui/screens/clubcontest/slam_tab.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/session_clients.h"
#include "presentation/assembly/match_art.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/clubcontest/club_league_hub.h"
#include "ui/screens/clubcontest/court_popup.h"
#include "ui/screens/clubcontest/slam_lineup_screen.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/popups/club_contest_popups.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

using metagame::ClubSlamStatus;

ClubSlamTabViewController::ClubSlamTabViewController(const HubRef& hub)
    : SocialHubTab(ClubSlamTabView::Create()),
      _hub(hub),
      _art(hub->Services->AssetBundleLibrary),
      _lineup(core::Make<SlamLineup>(hub->Services, *this, "ClubSlamTab")),
      _guide(core::Make<ClubSlamGuide>(hub, TView())) {
  using Self = ClubSlamTabViewController;
  ClubSlamTabView& view = TView();
  view.Backdrop().GetObject().SetActive(false);
  view.CourtClicked.Add<&Self::OnCourt>(this);
  view.RulesClicked.Add<&Self::OnRules>(this);
  view.GroundClicked.Add<&ClubSlamGuide::GoOn>(_guide.get());
  view.Bar().CharacterClicked.Add<&Self::OnCharacter>(this);
  view.Ticker().PodiumClicked.Add<&Self::OnPodium>(this);
  view.Ticked.Add<&Self::UpdateTimes>(this);
}

std::shared_ptr<ClubSlamTabViewController> CreateClubSlamTabViewController(const HubRef& hub) {
  return core::Make<ClubSlamTabViewController>(hub);
}

LocalizedString ClubSlamTabViewController::GetName() const { return Localizer::Localize("club_slam_name"); }

void ClubSlamTabViewController::SetupTabItemView(TabBarItemView& item) {
  _newMatches = &theme::CreateBadge(item, "!");
  _newMatches->GetObject().SetActive(_hub->Services->Caches->ClubSlamCache->AnyCourtAvailableForMatches());
}

void ClubSlamTabViewController::Present() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  ShowBackdrop(&TView().Backdrop());
  if (!_lineup->Cache().HasLineup() && !AreLineupsLoading()) {
    _loadingLineups = services->Clients->ClubSlam->GetLineups();
    _loadingLineups.Then(this, [this] { RefreshLineup(); });
    _loadingLineups.Forget();
  }
  _observing.clear();
  _observing.push_back(caches.ClubSlamCache->AddCacheObserverCallback([this](const auto&) { Refresh(); }));
  _observing.push_back(
      _lineup->Cache().AddCacheObserverCallback([this](const auto&) { RefreshLineup(); }, /*addOnly=*/true));
  _observing.push_back(_lineup->Cache().ActiveLineupChanged.Add([this](int32_t) { RefreshLineup(); }));
  if (caches.ClubSlamCache->Cycle().IsFootballEvent) DownloadCourts();
  // Not at once, as links to other tabs open this one for a moment.
  core::DispatchQueue::Post([self = core::Ref<ClubSlamTabViewController>(this)] {
    if (self && self->View() && self->View()->GetObject().IsActive()) self->OnSeen();
  });
}

void ClubSlamTabViewController::OnSeen() const {
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  _hub->Services->Analytics->EnteredClubSlamTab();
  if (caches.ClubSlamCache->ShouldShowNewClubSlamCycleBadge())
    caches.ClubSlamCache->MarkCurrentCycleBadgeAsSeen();
  if (caches.ClubSlamCache->ShouldShowDailyClubSlamHubBadge())
    caches.ClubSlamCache->MarkDailyClubSlamHubBadgeAsSeen();
  // The home screen needn't announce a slam that the player has opened already.
  if (caches.ClubCache->ClubCompetitionAnnouncementPopup().Type == metagame::ClubCompetitionType::ClubSlam)
    MarkClubContestSeen(*_hub);
  if (caches.ClubCache->ShouldShowEventAnnouncementPopup()) MarkClubEventSeen(*_hub);
}

// Downloads the courts of a football slam. Those of other slams come with the tours.
void ClubSlamTabViewController::DownloadCourts() const {
  for (const auto& [court, data] : _hub->Services->Caches->ClubSlamCache->CourtData())
    LoadTour(nullptr, _hub->Services, *_hub->Art->Tours, metagame::ClubSlamCourtExtensions::GetTourId(court),
             TourDownloadReason::Match)
        .Forget();
}

void ClubSlamTabViewController::Dismiss() {
  _observing.clear();
  _guide->Stop();
  ShowBackdrop(nullptr);
  if (View()) TView().Backdrop().GetObject().SetActive(false);
}

void ClubSlamTabViewController::ShowBackdrop(RectTransform* backdrop) const {
  if (auto* const social = dynamic_cast<SocialHubViewController*>(&TabBarViewController->Controller());
      social && social->View())
    social->TView().ShowBackdrop(backdrop);
}

void ClubSlamTabViewController::Refresh() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const metagame::MetagameClubSlamCache& slam = *caches.ClubSlamCache;
  if (!caches.ClubCache->ClubSummary()) return;  // the player has left the club, and this tab will be removed
  const metagame::MetagameClubSlamConfig& rules = *services->Configs->ClubSlamConfig;
  const metagame::ClubSlamDivisionInfo& division = slam.CurrentDivision();
  const auto nameOf = [](const metagame::ClubSlamDivisionInfo* other) {
    return other ? std::string_view(other->localizationKey) : std::string_view();
  };
  _status = slam.Status();
  ClubSlamTabView& view = TView();
  const metagame::ClubSummary& club = *caches.ClubCache->ClubSummary();
  view.Ticker().SetupClub(club, division.localizationKey, _art.GetClubColors(club.Badge));
  view.Ticker().SetupLevelling(nameOf(rules.GetNextDivision(division)),
                               nameOf(rules.GetPreviousDivision(division)));
  view.Ticker().SetupCycle(slam.Cycle(), *_status);
  view.Ticker().SetRemainingTime(slam.Cycle().RemainingTime(services->Clock->Now()));
  view.SetFootball(slam.Cycle().IsFootballEvent);
  view.SetupCourts(_art, slam.CourtData(), services->Clock->Now());
  view.ShowStatus(services, *_status);
  if (_newMatches) _newMatches->GetObject().SetActive(slam.AnyCourtAvailableForMatches());
  RefreshLineup();
  PlayGuideOnce();
}

// Until the champions are known, their places stay hidden: empty ones would ask the player to add somebody.
void ClubSlamTabViewController::RefreshLineup() {
  if (View() && !AreLineupsLoading()) _lineup->Show(TView().Bar());
}

// Called each second: the slam may have ended, courts may have opened again, champions may have rested.
void ClubSlamTabViewController::UpdateTimes() {
  const metagame::MetagameClubSlamCache& slam = *_hub->Services->Caches->ClubSlamCache;
  if (slam.Status() != _status) Refresh();
  const int64_t now = _hub->Services->Clock->Now();
  TView().Ticker().SetRemainingTime(slam.Cycle().RemainingTime(now));
  TView().SetupCourts(_art, slam.CourtData(), now);
  RefreshLineup();
  PlayGuideOnce();  // again, if a link that leads here has closed it
}

void ClubSlamTabViewController::PlayGuideOnce() {
  if (_status != ClubSlamStatus::Running)
    _guide->Stop();  // the courts that it explains have gone
  else if (!_hub->Services->Caches->TutorialCache->HasFinishedClubSlamTutorial())
    _guide->Play();
}

void ClubSlamTabViewController::OnCourt(metagame::ClubSlamCourt court) {
  if (_guide->GoOn() || _isSettingOut || AreLineupsLoading()) return;
  const auto popup = core::Make<ClubSlamCourtSelectPopupViewController>(_hub->Services, _hub->Wallet, court);
  popup->Played.Add<&ClubSlamTabViewController::OnPlayed>(this);
  _hub->Hub->PresentViewController(popup);
}

core::Task<> ClubSlamTabViewController::Play(metagame::ClubSlamCourt court, bool hasDoublePoints) {
  const core::Ref<ClubSlamTabViewController> self = this;
  const HubRef hub = _hub;
  const Services services = hub->Services;
  if (std::exchange(_isSettingOut, true)) co_return;
  core::Task<> equipping = services->Clients->ClubSlam->EquipLineup(_lineup->Cache().ActiveLineupId());
  co_await equipping.Ended();
  if (!self) co_return;
  _isSettingOut = false;
  if (!hub || !hub->Hub) co_return;
  if (!equipping.HasSucceeded() || !_lineup->ActiveDeck()) {
    logging::Error("A match of the club slam could not begin: nobody is ready to play.");
    co_return PopupUtil::PresentPopup(*hub->Hub,
                                      ErrorPopupStyle(Localizer::Localize("popup_title_error"),
                                                      Localizer::Localize("club_slam_fail_equip_deck_error")),
                                      Localizer::Localize("popup_button_ok"));
  }
  EnterMatchmaking(*hub, MatchSearch::OfClubSlam(services, court, hasDoublePoints)).Forget();
}

void ClubSlamTabViewController::OnCharacter(int32_t position) {
  if (_guide->GoOn()) return;
  if (_lineup->Cache().All().at(size_t(position))) {
    _lineup->Cache().EquipLineup(position);
    _hub->Services->Analytics->SelectedClubSlamCharacter(position);
  }
  _hub->Hub->PresentViewController(core::Make<ClubSlamLineupViewController>(_hub, position));
}

void ClubSlamTabViewController::OnPodium() {
  if (_guide->GoOn()) return;
  const metagame::MetagameCacheCollection& caches = *_hub->Services->Caches;
  const metagame::Club* const club = caches.ClubCache->Club();
  if (!club) return;  // the club is still being loaded
  const metagame::ClubLeague* const league = caches.ClubLeagueCache->CurrentLeague();
  _openingStandings.Start([&] {
    return ShowClubLeagueHub(
        _hub->Hub, _hub->Services,
        {*club, league ? *league : metagame::ClubLeague{}, caches.ClubSlamCache->Cycle()});
  });
}

}  // namespace ui
