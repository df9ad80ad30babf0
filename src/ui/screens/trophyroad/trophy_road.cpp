#include "ui/screens/trophyroad/trophy_road.h"

#include "assets/factories/tour_assets.h"
#include "assets/factories/trophy_road_assets.h"
#include "configuration/client_config.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/premium.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/ranking/league_hub.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/trophyroad/back_scroller.h"
#include "ui/screens/trophyroad/friends_ranking.h"
#include "ui/screens/trophyroad/front_content.h"
#include "ui/screens/trophyroad/front_scroller.h"
#include "ui/screens/trophyroad/motion_presenter.h"
#include "ui/screens/trophyroad/tour_preview.h"

namespace ui {

// The view

TrophyRoadMainView& TrophyRoadMainView::Create() {
  auto& view = Canvas::Create("TrophyRoadMainView").GetObject().Add<TrophyRoadMainView>();
  view.GetObject().Add<TouchArea>();  // keeps touches that this screen ignores from the screen below
  view._viewContainer = &RectTransform::Create("ViewContainer", &view.GetTransform());
  view._viewContainer->Fill();
  theme::CreateBackground(*view._viewContainer);
  view._canvasGroup = &view._viewContainer->GetObject().Add<Group>();
  view._roads = {view.CreateRoad("RegularTours"), view.CreateRoad("GrandTour")};
  view._frontContent = &TrophyRoadFrontContent::Create(*view._viewContainer);

  view._preview = &RectTransform::Create("Preview", &view.GetTransform());
  view._preview->Fill();
  theme::Pin(theme::CreateText(*view._preview, "", theme::Title(110).Wrapped()), {0.5f, 0}, {0, 440},
             {1000, 260});
  AnimatedButton& skip = CreateTextButton(*view._preview, "Skip", "trophy_road_skip_preview");
  theme::Pin(skip, {1, 0}, {-220, 180}, {360, theme::ButtonHeight});
  view.Own(skip.Clicked.Add([&view] { view.SkipClicked(); }));
  view._preview->GetObject().SetActive(false);

  const auto player = [&](std::shared_ptr<const FxEffect> effect, double seconds) {
    auto& made = view._viewContainer->GetObject().Add<FxActionPlayer>();
    made.AddAction({std::move(effect), &view._viewContainer->GetObject(), seconds});
    return &made;
  };
  const auto slide = std::make_shared<FxSlideEffect>();
  slide->Mode = SlideMode::BottomToTop;
  slide->EaseCurve = core::Curve({{0, 0, 0, 3}, {1, 1, 0, 0}});
  view._transitionEnter = player(slide, 0.4);
  view._transitionChange = player(std::make_shared<FxAlphaEffect>(), 0.3);
  return view;
}

// Touches beside the markers reach the pages behind them.
TrophyRoadMainView::Road TrophyRoadMainView::CreateRoad(std::string name) {
  RectTransform& all = RectTransform::Create(std::move(name), _viewContainer.Get());
  all.Fill();
  Road road{.All = &all.GetObject().Add<Group>()};
  road.Back = &CreateList(all, 0);
  road.Back->GetObject().name = "Back";
  RectTransform& gate = RectTransform::Create("Gate", &all);
  gate.Fill();
  road.MarkerTouches = &gate.GetObject().Add<Group>();
  road.Front = &CreateList(gate, 0);
  road.Front->GetObject().name = "Front";
  road.Front->GetObject().Get<TouchArea>()->takesTouches = false;
  return road;
}

void TrophyRoadMainView::Setup(bool showGrandTour) {
  for (size_t i = 0; i < _roads.size(); ++i) _roads[i].All->GetObject().SetActive(showGrandTour == (i == 1));
}

void TrophyRoadMainView::BlockInteraction(bool state) {
  _canvasGroup->interactable = _canvasGroup->takesTouches = !state;
}

void TrophyRoadMainView::ShowPreview(const LocalizedString& name) {
  Localizer::ApplyLocalization(_preview->Children()[0].GetObject().Get<Text>(), ToUpper(name));
  _viewContainer->GetObject().SetActive(false);
  _preview->GetObject().SetActive(true);
}
void TrophyRoadMainView::HidePreview() {
  _viewContainer->GetObject().SetActive(true);
  _preview->GetObject().SetActive(false);
}

core::Task<> TrophyRoadMainView::TransitionEnterAsync(core::CancelToken cancel) {
  const bool isChange = std::exchange(_playTransitionChange, true);
  return (isChange ? _transitionChange : _transitionEnter)->Play(0, std::move(cancel));
}

core::Task<> TrophyRoadMainView::TransitionExitAsync() {
  core::CompletionSource<> source;
  const core::Task<> left = source.GetTask();
  _transitionEnter->PlayReverse(0, [source = std::move(source)] { source.Complete(); });
  return left;
}

// The roads

TrophyRoadMainViewController::TrophyRoadMainViewController(const Services& services,
                                                           std::shared_ptr<ITrophyRoadHome> home,
                                                           bool openExclusiveGrandTour)
    : ViewControllerImplementation(TrophyRoadMainView::Create()),
      _services(services),
      _home(std::move(home)),
      _rewardHandler(core::Make<RewardHandler>(services)),
      _preview(core::Make<TrophyRoadTourPreviewPresenter>(services, _home, *this, TView())),
      _openExclusiveGrandTour(openExclusiveGrandTour &&
                              services->Caches->TrophyRoadCache->IsGrandTourSeparate()) {
  TrophyRoadFrontContent& buttons = TView().FrontContent();
  buttons.CloseClicked.Add<&TrophyRoadMainViewController::OnClose>(this);
  buttons.RankingClicked.Add<&TrophyRoadMainViewController::OpenRanking>(this);
  buttons.LeaderboardClicked.Add<&TrophyRoadMainViewController::OpenGrandTourRanking>(this);
  buttons.ContractClicked.Add<&TrophyRoadMainViewController::OnContract>(this);
  buttons.SwitchClicked.Add<&TrophyRoadMainViewController::HandleSwitchGrandTour>(this);
  BuildRoad(false);
  if (services->Caches->TrophyRoadCache->IsGrandTourSeparate()) {
    BuildRoad(true);
    SetupTabs();
  }
  ShowFriends();
  services->Caches->TrophyRoadCache
      ->AddCacheObserverCallback<&TrophyRoadMainViewController::OnTrophyRoadCacheChanged>(this);
}

std::shared_ptr<TrophyRoadMainViewController> CreateTrophyRoadMainViewController(
    const Services& services, std::shared_ptr<ITrophyRoadHome> home, bool openExclusiveGrandTour) {
  return core::Make<TrophyRoadMainViewController>(services, std::move(home), openExclusiveGrandTour);
}

void TrophyRoadMainViewController::BuildRoad(bool ofGrandTour) {
  const auto cache = _services->Caches->TrophyRoadCache;
  const assets::TrophyRoadAssetsFactory art(_services->AssetBundleLibrary);
  Road& road = _roads[ofGrandTour];
  road.Tours = GetTrophyRoadTours(*cache, *_services->Configs, ofGrandTour);
  if (!ofGrandTour)
    std::erase_if(road.Tours, [](const TrophyRoadTour& tour) { return tour.OrderedMarkers.empty(); });
  for (TrophyRoadTour& tour : road.Tours)
    tour.Assets = art.GetTourAssetsByArena(_services->Configs->TourConfig->GetTourById(tour.TourId).Arena);

  const metagame::TrophyRoadProgress& progress =
      ofGrandTour ? cache->GrandTourProgress() : cache->RegularToursProgress();
  const RoadMeasures measures{.Height = Canvas::ScreenSize().y, .HasTabs = cache->IsGrandTourSeparate()};
  const TrophyRoadMainView::Road& lists = TView().GetRoad(ofGrandTour);
  if (measures.HasTabs) lists.Front->GetRect().Fill(0, TrophyRoadFrontContent::TabsHeight, 0, 0);
  road.Front = core::Make<TrophyRoadMainViewFrontScrollController>(_services, *lists.Front, road.Tours,
                                                                   progress, measures);
  road.Back = core::Make<TrophyRoadMainViewBackScrollController>(_services, *lists.Back, *lists.Front,
                                                                 *road.Front, road.Tours, progress, measures);
  road.Motion = core::Make<TrophyRoadMotionPresenter>(
      cache, progress, TrophyRoadAnimationSpeed(_services->ClientConfig->Config().TrophyRoad), road.Front,
      road.Back);
  const core::Ref<TrophyRoadMainViewController> self = this;
  road.Front->CelebrateUnlock = [self](const TrophyRoadTour& tour, core::CancelToken cancel) {
    return self ? self->CelebrateUnlock(tour, cancel) : core::Task<>::Completed();
  };
  road.Front->MarkerClicked.Add<&TrophyRoadMainViewController::OnMarker>(this);
  road.Front->GrandTourInfoClicked.Add<&TrophyRoadMainViewController::OpenGrandTourInfo>(this);
  road.Back->ExpandClicked.Add<&TrophyRoadMainViewController::OnExpand>(this);
}

// Friends appear later if they must be requested from the back end first.
void TrophyRoadMainViewController::ShowFriends() {
  const configuration::SocialBubbleConfigs settings =
      _services->Configuration->RemoteConfiguration().TrophyRoadConfiguration.SocialBubbleConfig;
  if (!settings.SocialBubbleEnabled) return;
  if (settings.OpenRankingOnClick)
    _roads[0].Front->FriendsPressed.Add<&TrophyRoadMainViewController::OpenRanking>(this);
  LoadFriendsAndClubMembers(_services, settings.ShowClubMembers).Then(this, [this, settings](const auto&) {
    _roads[0].Front->ShowFriends(PlaceFriends(
        _roads[0].Tours, GetFriendsAndClubMembers(_services, settings.ShowClubMembers), settings));
  });
}

void TrophyRoadMainViewController::SetupTabs() {
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  const metagame::TourConfig& current =
      tours.GetHighestTourFromTrophies(_services->Caches->PlayerCache->Trophies(), false);
  const auto its = std::ranges::find(_roads[0].Tours, current.TourId, &TrophyRoadTour::TourId);
  const std::string& place = _services->TourAssets->GetTourAssetsById(current.TourId)->LocalizationKey;
  const TrophyRoadTour& grandTour = _roads[1].Tours.front();
  TView().FrontContent().SetupTabs(
      {Localizer::Localize("trophy_road_tour_tab_name", {current.TourNumber, Localizer::Localize(place)}),
       its == _roads[0].Tours.end() ? theme::Tone::Blue : TourTone(*its, false)},
      {Localizer::Localize("grand_tour"), TourTone(grandTour, grandTour.IsGrandTourSeparateAndLocked),
       grandTour.IsGrandTourSeparateAndLocked});
  if (!grandTour.IsGrandTourSeparateAndLocked)
    _seasonLook = FollowSeasonLook(
        _services, [this](const TourLook& look) { TView().FrontContent().SetGrandTourTone(ToneOf(look)); });
}

void TrophyRoadMainViewController::OnTrophyRoadCacheChanged(const metagame::ITrophyRoadCache&) {
  const metagame::TrophyRoadCache& cache = *_services->Caches->TrophyRoadCache;
  const bool hasPass = _services->Caches->PremiumCache->IsActive();
  TView().FrontContent().UpdateAchievedMarkers(cache.GetRegularToursMarkersAchieved(hasPass),
                                               cache.GetExclusiveGrandTourMarkersAchieved(hasPass));
  ShownRoad().Front->RefreshMarkers();
}

void TrophyRoadMainViewController::SetUnlockedTrophies(int32_t trophyCount) {
  ShownRoad().Back->SetUnlockedTrophies(trophyCount);
}

// Opening

void TrophyRoadMainViewController::Present() {
  TView().Setup(_openExclusiveGrandTour);
  const auto& settings =
      _services->Configuration->RemoteConfiguration().TrophyRoadConfiguration.TrophyRoadRankingConfigs;
  TView().FrontContent().Setup({.ShowsGrandTour = _openExclusiveGrandTour,
                                .HasRanking = settings.RankingEnabled,
                                .HasLeaderboard = settings.GrandTourLeaderboardEnabled},
                               _services->Caches->TrophyRoadCache->CurrentGrandTourSeason());
  PresentAsync().Forget();
}

core::Task<> TrophyRoadMainViewController::PresentAsync() {
  const core::CancelSource cancel{_presentation.Token(), _destroying.Token()};
  BlockInteraction(true);
  const core::Ref<TrophyRoadMainViewController> self = this;
  const auto enter = [self](core::CancelToken token) -> core::Task<> { return self->EnterAsync(token); };
  const core::Task<> presenting = ShownRoad().Motion->PresentAsync(enter, cancel.Token());
  co_await presenting.Ended();
  presenting.Forget();
  if (_destroying.IsCancelled()) co_return;
  if (presenting.IsCancelled() && _home) _home->ToggleVisibility(true);
  BlockInteraction(false);
}

core::Task<> TrophyRoadMainViewController::EnterAsync(core::CancelToken cancel) {
  co_await TView().TransitionEnterAsync(cancel);
  if (_home) _home->ToggleVisibility(false);
}

core::Task<> TrophyRoadMainViewController::CelebrateUnlock(const TrophyRoadTour& tour,
                                                           core::CancelToken cancel) {
  if (std::exchange(_isCelebrating, true)) co_return;
  const LocalizedString number = TourNumberLabel(_services->Configs->TourConfig->GetTourById(tour.TourId));
  const LocalizedString name =
      Localizer::Localize(_services->TourAssets->GetTourAssetsById(tour.TourId)->LocalizationKey);
  const std::string tourId = tour.TourId;
  const core::Ref<TrophyRoadTourUnlockView> view = &TrophyRoadTourUnlockView::Create(tour, number, name);
  view->AddAsSubview(&TView(), RelativeViewPlacement::Above, 0);
  _audio.PlayTourUnlock();
  const core::Task<> motion = view->PlayMotionAsync(cancel);
  co_await motion.Ended();
  if (view) view->Destroy();
  if (!motion.IsCancelled()) co_await _preview->PresentTourPreview(tourId, cancel);
  _isCelebrating = false;
  cancel.ThrowIfCancelled();
}

// Prizes

void TrophyRoadMainViewController::OnMarker(const std::shared_ptr<metagame::TrophyRoadMarker>& marker) {
  if (marker->IsClaimableToPremium && !_services->Caches->PremiumCache->IsActive()) return;
  if (_openExclusiveGrandTour && HasSeasonEnded(*marker)) return ShowToast(_services, "season_ended");
  ClaimMarkerAsync(marker).Forget();
}

// The season may end while its road is open. The cache soon holds the next season, but the road still shows the
// markers of the last one.
bool TrophyRoadMainViewController::HasSeasonEnded(const metagame::TrophyRoadMarker& marker) const {
  const metagame::TrophyRoadCache& cache = *_services->Caches->TrophyRoadCache;
  const auto markers = cache.GetTourMarkers(marker.TourId);
  return cache.RemainingTime() <= 0 ||
         std::ranges::none_of(markers, [&](const auto& known) { return known.get() == &marker; });
}

// Gives the button time to show its tick before the prize is presented.
static core::Task<metagame::RewardList> ClaimPrize(Services services,
                                                   std::shared_ptr<metagame::TrophyRoadMarker> marker) {
  constexpr float kClaimRewardDelay = 0.5f;
  const core::Task<metagame::RewardList> claiming =
      services->Caches->TrophyRoadCache->ClaimMarkerAsync(std::move(marker));
  co_await core::Delay(kClaimRewardDelay);
  co_return co_await claiming;
}

core::Task<> TrophyRoadMainViewController::ClaimMarkerAsync(
    std::shared_ptr<metagame::TrophyRoadMarker> marker) {
  BlockInteraction(true);
  const core::Task<metagame::RewardList> claiming = ClaimPrize(_services, std::move(marker));
  co_await claiming.Ended();
  if (claiming.HasSucceeded() && !claiming.Get().empty()) {
    const core::Task<> presenting = PresentRewardsAsync(claiming.Get());
    co_await presenting.Ended();
    presenting.Forget();
    TView().SetActiveStateTo(true);
  }
  claiming.Forget();
  BlockInteraction(false);
}

core::Task<> TrophyRoadMainViewController::PresentRewardsAsync(metagame::RewardList rewards) {
  TView().SetActiveStateTo(false);
  _rewardHandler->Bind(*this);
  const auto shown =
      _rewardHandler->ShowRewardsAsync(rewards, metagame::RewardOrigin::TrophyRoad, _destroying.Token());
  co_await shown.WithoutValue();
}

void TrophyRoadMainViewController::BlockInteraction(bool state) {
  _interactionsBlocked = state;
  TView().BlockInteraction(state);
}

// Buttons

void TrophyRoadMainViewController::OnClose() {
  if (_interactionsBlocked || std::exchange(_dismissed, true)) return;
  _presentation.Cancel();
  if (_home) _home->ToggleVisibility(true);
  DismissAsync().Forget();
}

core::Task<> TrophyRoadMainViewController::DismissAsync() {
  BlockInteraction(true);
  co_await TView().TransitionExitAsync();
  SelfDismiss();
}

void TrophyRoadMainViewController::Destroy() {
  _destroying.Cancel();
  ViewControllerImplementation::Destroy();
  if (!std::exchange(_hasClosed, true)) Closed();
}

void TrophyRoadMainViewController::OpenRanking() {
  if (!_interactionsBlocked && !_dismissed)
    PresentViewController(CreateTrophyRoadRankingViewController(_services));
}
void TrophyRoadMainViewController::OpenGrandTourRanking() {
  if (!_interactionsBlocked && !_dismissed)
    PresentViewController(CreateGrandTourRankingViewController(_services));
}

void TrophyRoadMainViewController::OpenGrandTourInfo() {
  if (const auto season = _services->Caches->TrophyRoadCache->CurrentGrandTourSeason())
    PresentViewController(
        CreateBasicInfoPopupViewController("GrandTourInfoPopup", {season->MinTrophiesToReset}));
}

void TrophyRoadMainViewController::HandleTourBarExpand(bool expand, int32_t tourIndex) {
  ShownRoad().Back->SetExpandedTourView(expand);
  ShownRoad().Front->SetExpandedTourView(expand, tourIndex);
  Group& markers = *TView().GetRoad(_openExclusiveGrandTour).MarkerTouches;
  markers.takesTouches = markers.interactable = !expand;
  TView().FrontContent().ExpandContractTourButton(expand);
}

void TrophyRoadMainViewController::HandleSwitchGrandTour() {
  HandleTourBarExpand(false, 0);
  _openExclusiveGrandTour = !_openExclusiveGrandTour;
  Present();
}

}  // namespace ui
