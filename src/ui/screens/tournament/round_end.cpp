/*
 * Builds the two layers shown when a tournament round ends: a ground with the cup's colours and
 * header, and a screen with a banner, the standings and a continue button. The ground's controller
 * only waits for the tournament's look. The standings controller shows the players that the
 * bracket holds and asks the events cache for newer ones; changes come back through the bracket's
 * Updated event, which it hears between Present and Dismiss. Both layers measure with
 * TournamentTransitionView::Room, which keeps header and standings apart.
 */
#include "ui/screens/tournament/round_end.h"

#include "configuration/runtime_configuration.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "foundation/client/safe_area.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/fx/fx_action_player.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/ranking_list.h"
#include "ui/screens/tournament/tournament_profile.h"
#include "ui/support/customer_support.h"

namespace ui {

using metagame::RoundEndState;
using metagame::TournamentBracket;
using theme::Tone;

// The ground

TournamentTransitionView& TournamentTransitionView::Create() {
  auto& view = ui::Canvas::Create("TournamentTransitionView").GetObject().Add<TournamentTransitionView>();
  view._background = &theme::CreateBackground(view);
  view._gradient = &theme::CreatePanel(view, {}, {});
  view._gradient->takesTouches = false;
  view._gradient->GetRect().SetAnchors({0, 0}, {1, 0.6f});
  view._gradient->GetRect().SetOffsets({}, {});
  RectTransform& free = RectTransform::Create("Free", &view.GetTransform());
  free.Fill();
  free.GetObject().Add<foundation::SafeArea>().top.enabled = true;
  RectTransform& head = RectTransform::Create("Head", &free);
  head.SetAnchors({0, 1}, {1, 1});
  // The header strip is 30 units shorter than the Room that CreateRoom leaves free at the top, so
  // a gap remains between the two.
  head.SetOffsets({0, -Room + 30}, {0, 0});
  view._headerView = &TournamentHeaderView::Create(head, TournamentPlace::TournamentReward);
  view._headerView->Timeline().GetObject().SetActive(false);
  return view;
}

void TournamentTransitionView::SetCustomization(const Services& services, const TournamentAssets& assets) {
  const core::Color dark = assets.BackgroundGradient.Evaluate(1);
  _background->surface = Surface(Fill(assets.BackgroundGradient.Evaluate(0), dark));
  const core::Color glow = assets.RewardGradientColor;
  _gradient->GetObject().SetActive(glow.a > 0);
  // Fades in from the same colour at zero alpha, so no other tint appears on the way. A look whose
  // glow has zero alpha hides the panel altogether.
  _gradient->surface = Surface(Fill(glow.WithAlpha(0), glow));
  _headerView->SetCustomization(services, assets);
}

TournamentTransitionViewController::TournamentTransitionViewController(const Services& services,
                                                                       const metagame::Tournament& tournament)
    : ViewControllerImplementation(TournamentTransitionView::Create()) {
  // The view owns the subscription. services is captured by copy, because the look may arrive
  // after this constructor has returned; until then the view stays as Create left it.
  TView().Own(LoadTournamentAssets(services, tournament.CustomizationAsset)
                  ->ApplyToCallback([this, services](const auto& look) {
                    if (look) TView().SetCustomization(services, *look);
                  }));
}

// The room below the transition's header. Screens in it have no background of their own.
static RectTransform& CreateRoom(CanvasView& view) {
  RectTransform& free = RectTransform::Create("Free", &view.GetTransform());
  free.Fill();
  auto& safe = free.GetObject().Add<foundation::SafeArea>();
  safe.top.enabled = safe.bottom.enabled = true;
  RectTransform& room = RectTransform::Create("Room", &theme::CreatePageRoom(free));
  // The insets go left, bottom, right, top; the top one keeps the screen clear of the header.
  room.Fill(theme::Margin, 60, theme::Margin, TournamentTransitionView::Room);
  return room;
}

static AnimatedButton& AddMainButton(RectTransform& room, const char* name, const char* textKey) {
  AnimatedButton& button = CreateTextButton(room, name, textKey, theme::ButtonStyle::Green);
  return theme::Pin(button, {0.5f, 0}, {0, 90}, {640, 160});
}

// The standings

TournamentRoundEndView& TournamentRoundEndView::Create() {
  // Heights of the strips around the list. The title band takes the panel's top 130 units, the
  // banner lies from 146 to 256 below the top, and the list starts at 272. foot keeps 210 units
  // under the panel free for the main button. Hiding the banner doesn't move the list up.
  constexpr float banner = 110, head = 130, foot = 210;
  auto& view = ui::Canvas::Create("TournamentRoundEndView").GetObject().Add<TournamentRoundEndView>();
  RectTransform& room = CreateRoom(view);
  Image& panel = theme::CreatePanel(room, {}, Surface(theme::Rgb(0x0E337F), 44).Shadow(10, 8));
  panel.GetRect().Fill(0, foot, 0, 0);
  Image& band = theme::CreatePanel(panel, {}, theme::PanelHeader);
  band.GetRect().SetAnchors({0, 1}, {1, 1});
  band.GetRect().SetOffsets({0, -head}, {0, 0});
  view._leagueIcon = &theme::Pin(theme::CreateIcon(band, ""), {0, 0.5f}, {74, 0}, {104, 104});
  view._leagueName = &theme::CreateText(band, "", theme::Caption(Tone::Player, 50).At(Align::Left));
  view._leagueName->GetRect().Fill(146, 0, 30, 0);
  view._banner = &theme::CreatePanel(panel, {}, {});
  view._banner->GetObject().name = "Banner";
  view._banner->takesTouches = false;
  view._banner->GetRect().SetAnchors({0, 1}, {1, 1});
  view._banner->GetRect().SetOffsets({theme::Gap, -head - 16 - banner}, {-theme::Gap, -head - 16});
  theme::CreateText(*view._banner, "").GetRect().Fill(24, 0, 24, 0);
  RectTransform& list = RectTransform::Create("Ranking", &panel.GetTransform());
  list.Fill(theme::Gap, 16, theme::Gap, head + banner + 32);
  view._rankingScroll = &TournamentRankingScrollView::Create(list);
  // Shares the list's area with the ranking; SetLoading shows one of the two.
  view._loadingView = &LoadingNotice::Create(list);
  view._loadingView->RetryClicked.Add<&TournamentRoundEndView::RetryClicked>(&view);
  AddMainButton(room, "Continue", "end_match_continue")
      .Clicked.Add<&TournamentRoundEndView::ContinueClicked>(&view);
  view._transitionEnter = &view.GetObject().Add<FxActionPlayer>();
  view._transitionEnter->AddAction({std::make_shared<FxAlphaEffect>(), &room.GetObject(), 0.25});
  return view;
}

void TournamentRoundEndView::Setup(const TournamentBracket& bracket, const metagame::TournamentLeague& league,
                                   RoundEndState state) {
  struct Banner {
    const char* key;
    const Tone* tone;
  };
  // Indexed by the value of RoundEndState, so the rows must keep the order of the enum; the
  // assertion below checks only their number. The first row has no tone, which hides the banner
  // for value 0.
  static constexpr Banner banners[] = {{"", nullptr},
                                       {"tournaments_end_qualified", &Tone::Green},
                                       {"tournaments_end_disqualified", &Tone::Red},
                                       {"tournaments_end_final", &Tone::Gold}};
  static_assert(std::size(banners) == core::MemberCount<RoundEndState>());
  const Banner& banner = banners[size_t(state)];
  _banner->GetObject().SetActive(banner.tone != nullptr);
  if (banner.tone) {
    _banner->surface = Surface(banner.tone->Fill(), 26).Gloss(0.2f);
    theme::Dress(theme::CaptionOf(*_banner), theme::Caption(*banner.tone, 48));
    Localizer::ApplyLocalization(&theme::CaptionOf(*_banner), banner.key);
  }
  _leagueIcon->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(league.Type).SpriteName);
  // The league's name is localized first and then inserted into the bracket's name, so that the
  // finished text can be put in capitals as a whole.
  Localizer::ApplyLocalization(
      _leagueName.Get(), ToUpper(Localizer::Localize(
                             metagame::TournamentRoundExtensions::GetBracketName(bracket.Round.RoundType),
                             {Localizer::Localize(league.NameKey)})));
}

void TournamentRoundEndView::SetLoading(bool loading) {
  _rankingScroll->GetObject().SetActive(!loading);
  loading ? _loadingView->ShowLoading() : _loadingView->Hide();
}
// Changes only the notice and leaves the ranking alone, so SetLoading(true) must have hidden the
// ranking before, as RequestStandings does when there are no players.
void TournamentRoundEndView::ShowConnectionError() { _loadingView->ShowConnectionError(); }

TournamentRoundEndViewController::TournamentRoundEndViewController(
    const Services& services, std::shared_ptr<metagame::PlayerTournament> tournament,
    std::shared_ptr<TournamentBracket> bracket, RoundEndState state)
    : ViewControllerImplementation(TournamentRoundEndView::Create()),
      _services(services),
      _tournament(std::move(tournament)),
      _bracket(std::move(bracket)) {
  TView().ContinueClicked.Add<&TournamentRoundEndViewController::Continue>(this);
  TView().RetryClicked.Add<&TournamentRoundEndViewController::RequestStandings>(this);
  TView().Ranking().CellClicked.Add<&TournamentRoundEndViewController::ShowProfile>(this);
  TView().Ranking().TiedClicked.Add<&TournamentRoundEndViewController::OpenFaqTournamentRules>(this);
  // League can return null. The standings don't depend on it, since they use LeagueType instead.
  if (const metagame::TournamentLeague* league = _tournament->League())
    TView().Setup(*_bracket, *league, state);
}

void TournamentRoundEndView::TransitionEnter() { _transitionEnter->Play(); }

void TournamentRoundEndViewController::Present() {
  // The fade plays on the first Present alone. Standings already known are shown before newer ones
  // are requested, and the Remove ahead of Add keeps a repeated Present from subscribing twice.
  if (!std::exchange(_hasEntered, true)) TView().TransitionEnter();
  UpdateView();
  _bracket->Updated.Remove<&TournamentRoundEndViewController::UpdateView>(this);
  _bracket->Updated.Add<&TournamentRoundEndViewController::UpdateView>(this);
  RequestStandings();
}

// Serves both Present and the retry button. Players already known stay visible during the refresh;
// with none, the loading notice takes their place.
void TournamentRoundEndViewController::RequestStandings() {
  TView().SetLoading(_bracket->Players.empty());
  const auto refreshing = _services->Caches->EventsCache->RefreshTournamentAsync(_bracket->BracketId);
  refreshing.Then(this, [this] {
    // The view may be gone when the answer comes. The error depends on the empty list, not on the
    // outcome of the request: a failed refresh behind visible standings stays silent, and an
    // answer without players shows the error too.
    if (View() && _bracket->Players.empty()) TView().ShowConnectionError();
  });
  refreshing.Forget();
}

void TournamentRoundEndViewController::Dismiss() {
  _bracket->Updated.Remove<&TournamentRoundEndViewController::UpdateView>(this);
}

void TournamentRoundEndViewController::UpdateView() {
  const bool hasPlayers = !_bracket->Players.empty();
  TView().SetLoading(!hasPlayers);
  if (!hasPlayers) return;
  TView().Ranking().SetRanking(_services, TournamentRanking(*_bracket, _tournament->LeagueType));
  // Only the first standings jump to the player; later updates would otherwise pull the list away
  // while it is being read.
  if (!std::exchange(_hasStandings, true)) TView().Ranking().JumpToPlayer(true);
}

void TournamentRoundEndViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  // Raised after the base class is done, and once even if Destroy runs again.
  if (!std::exchange(_hasClosed, true)) Closed.Raise();
}

void TournamentRoundEndViewController::ShowProfile(const metagame::TournamentPlayerEntry& entry) {
  PresentViewController(CreateTournamentProfileViewController(
      _services, _tournament, entry, _services->Configs->EventsConfig->GetCapLevel(_tournament->LeagueType)));
}

void TournamentRoundEndViewController::OpenFaqTournamentRules() {
  // The section is read from the remote configuration at the moment of the tap.
  support::DefaultCustomerSupport::ShowHelpCenterSection(
      _services->Configuration->RemoteConfiguration().TournamentFaqSectionId);
}

}  // namespace ui
