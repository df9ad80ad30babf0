/*
 * Shows a popup for a tournament with its logo, the player's league and the top prizes of the
 * final round. The controller creates the view, starts loading the tournament's look, fills the
 * view with Setup and lays the look over it with SetCustomization once it has arrived. Clicks come
 * back from the view as events, which the controller reports to analytics before it acts on them.
 */
#include "ui/screens/tournament/event_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/ui/layout.h"
#include "metagame/model/leagues/league_utils.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/tournament/prize_list.h"
#include "ui/screens/tournament/prize_popup.h"
#include "ui/screens/tournament/tournament_header.h"

namespace ui {

TournamentEventPopupView& TournamentEventPopupView::Create() {
  auto& view =
      PopupView::Create<TournamentEventPopupView>("TournamentEventPopupView", "tournaments_event_title");
  Image& stage = theme::CreateStage(view.Panel(), {880, 300}, theme::CardSurface(theme::Tone::Blue));
  // The stage sits inside another image. That outer one is kept, because SetCustomization paints
  // the gradient on it.
  view._bgGradient = stage.GetTransform().Parent()->GetObject().Get<Image>();
  view._bgPicture = &theme::CreateIcon(stage, "");
  view._bgPicture->GetRect().Fill();
  // Stays hidden until a look brings a picture for this popup.
  view._bgPicture->GetObject().SetActive(false);
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1100, 1100}).color =
      core::Color::White.WithAlpha(0.14f);
  view._tournamentLogo = &theme::Place(TournamentLogoView::Create(stage, TournamentPlace::EventPopup), {0, 0},
                                       TournamentLogoView::Size);
  view._tournamentDescription = &view.AddText("");

  Image& league = theme::CreatePanel(view.Panel(), {880, 110}, theme::DarkPanel);
  league.takesTouches = false;
  view._league = &league;
  league.GetObject().Add<Row>(StackStyle{.spacing = 22, .padding = Padding::Sides(36, 8)});
  view._leagueImage = &theme::CreateIcon(league, "", 88);
  view._leagueName = &theme::CreateText(league, "", theme::Strong(core::Color::White, 50).Capitals());

  view._cellsHolder = &RectTransform::Create("Prizes", &view.Panel());
  view._cellsHolder->SetSize({880, 300});
  view._cellsHolder->GetObject().Add<Column>(StackStyle{.spacing = 14, .stretch = true});
  // Only the height follows the content, so the holder grows with the one to three cells that
  // Setup may add and keeps its width of 880.
  view._cellsHolder->FitContent(false, true);
  view.AddButton("LetsGo", "tournaments_event_go", view.LetsGoClicked, theme::ButtonStyle::Green);
  return view;
}

// Call this once for a view: it adds prize cells without removing earlier ones.
void TournamentEventPopupView::Setup(const Services& services, const LocalizedString& name,
                                     const metagame::TournamentLeague& league,
                                     const TournamentAssetsPromise& look) {
  constexpr int32_t most = 3;
  Localizer::ApplyLocalization(_tournamentDescription.Get(), "tournament_popup_description", {name});
  _leagueImage->sprite = Sprites::Find(metagame::LeagueUtils::GetLeague(league.Type).SpriteName);
  Localizer::ApplyLocalization(_leagueName.Get(), league.NameKey);
  constexpr auto final = metagame::TournamentRoundType::Final;
  // A league without rewards for the final shows no prizes, and its ranks aren't asked for.
  if (!league.RewardRangesByRound.contains(final)) return;
  // Both ends are inclusive. With ranks 1 to 50, `last` is min(50, 1 + 3 - 1) = 3, which gives
  // three cells; with ranks 1 to 2 it is 2, which gives two.
  const int32_t first = league.GetMinRank(final), last = std::min(league.GetMaxRank(final), first + most - 1);
  for (int32_t rank = first; rank <= last; ++rank) {
    auto& cell = TournamentPrizeViewCell::Create(*_cellsHolder);
    cell.Setup(services, league, league.GetReward(rank, final), look);
    cell.Clicked.Add<&TournamentEventPopupView::PrizeClicked>(this);
  }
}

// Has to run after Setup, since a custom description replaces the one set there. Optional colours
// that the look leaves out keep their present value.
void TournamentEventPopupView::SetCustomization(const TournamentAssets& assets) {
  const auto& ground = assets.LogoAt(TournamentPlace::EventPopup).BackgroundGradient;
  // A gradient meant for the logo in this popup takes precedence over the popup's general
  // background colour.
  _bgGradient->surface.fill = Fill::Of(ground ? *ground : assets.EventPopupBgColor);
  const std::string& picture = assets.BackgroundImageAt(TournamentPlace::EventPopup);
  _bgPicture->GetObject().SetActive(!picture.empty());
  _bgPicture->sprite = Sprites::Find(picture);
  _tournamentLogo->SetCustomization(assets);
  // Moves the logo out of the stage to the stage's parent, so that it is no longer laid out or
  // clipped as the stage's child.
  if (assets.DisableGradientMask)
    _tournamentLogo->GetTransform().SetParent(&_bgGradient->GetTransform(), false);
  auto& column = *Panel().GetObject().Get<Column>();
  StackStyle style = column.Style();
  // Computed from the constants and not from the old padding, so applying a look twice doesn't
  // push the content down twice. A margin of 20 gives HeaderHeight + 76.
  style.padding.top = HeaderHeight + 56 + float(assets.EventPopupTopMargin);
  column.SetStyle(style);
  if (assets.LeagueCellBgColor) _league->surface.fill = *assets.LeagueCellBgColor;
  if (!assets.CustomEventDescriptionKey.empty())
    Localizer::ApplyLocalization(_tournamentDescription.Get(), assets.CustomEventDescriptionKey);
  Title().GetObject().SetActive(!assets.HideEventTitleKey);
}

// The promise is made from the member `_tournament`, because the parameter has been moved from by
// then. Setup comes before the callback is added, so the look is applied to a filled view even if
// it is already loaded.
TournamentEventPopupViewController::TournamentEventPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    std::shared_ptr<const metagame::Tournament> tournament, const metagame::TournamentLeague& league)
    : PopupViewController(TournamentEventPopupView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _tournament(std::move(tournament)),
      _tournamentLeague(league),
      _tournamentPromise(LoadTournamentAssets(services, _tournament->CustomizationAsset)) {
  TView().LetsGoClicked.Add<&TournamentEventPopupViewController::OnLetsGo>(this);
  TView().PrizeClicked.Add<&TournamentEventPopupViewController::CellClicked>(this);
  TView().Setup(services, Localizer::Localize(_tournament->NameKey), _tournamentLeague, _tournamentPromise);
  TView().Own(_tournamentPromise->ApplyToCallback([this](const auto& look) {
    if (look) TView().SetCustomization(*look);
  }));
}

void TournamentEventPopupViewController::Present() {
  PopupViewController::Present();
  _services->Analytics->TournamentEventPopupSeen(*_tournament, _tournamentLeague);
}

void TournamentEventPopupViewController::Back() {
  // Once the popup is leaving, further touches are ignored, so closing is reported once and not
  // mixed with OnLetsGo.
  if (IsLeaving()) return;
  _services->Analytics->TournamentEventPopupClosed(*_tournament, _tournamentLeague);
  Close();
}

void TournamentEventPopupViewController::OnLetsGo() {
  if (IsLeaving()) return;
  _services->Analytics->TournamentEventPopupLetsGo(*_tournament, _tournamentLeague);
  // The request is raised from the closing callback. The weak `self` is checked because the
  // controller may be gone by then.
  Close([self = core::Ref<TournamentEventPopupViewController>(this)] {
    if (self) self->GoToEventRequested();
  });
}

void TournamentEventPopupViewController::CellClicked(const metagame::TournamentReward& reward) {
  _services->Analytics->ClickedTournamentReward(*_tournament, reward.Rank, "TournamentEventPopup");
  // Passes on the promise rather than the loaded look, so a prize can be opened before the assets
  // have arrived.
  ShowTournamentPrize(*this, _services, _wallet, {_tournamentLeague, reward, _tournamentPromise});
}

}  // namespace ui
