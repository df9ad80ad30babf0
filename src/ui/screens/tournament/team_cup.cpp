/*
 * Lets the player pick the blue or the red team for a team cup, and builds that cup's rules popup.
 * AskForTeam drives the choice: it makes sure that the outfits' bundles are there, presents the
 * popup, waits until it closes and turns the team into metadata for the registration. Inside the
 * popup, a touch on a card goes from the view to the controller, which remembers the team and
 * calls Select to light up that card. Only the confirm button makes the choice count.
 */
#include "ui/screens/tournament/team_cup.h"

#include "assets/characters/look.h"
#include "assets/factories/downloader.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "engine/animation/animator.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_menu_visual.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/tournament/ranking_list.h"
#include "ui/screens/tournament/rules.h"

namespace ui {

using Team = TollwinCupSelectTeamView::Team;
using theme::Tone;

static const Tone& ToneOf(Team team) { return team == Team::Blue ? Tone::Blue : Tone::Red; }

TollwinCupSelectTeamView& TollwinCupSelectTeamView::Create() {
  auto& view =
      PopupView::Create<TollwinCupSelectTeamView>("TollwinCupSelectTeamView", "team_cup_choose_title");
  view.AddText("team_cup_choose_description");
  RectTransform& row = RectTransform::Create("Teams", &view.Panel());
  row.SetSize({900, 840});
  row.GetObject().Add<Row>(StackStyle{.spacing = 20, .stretch = true});
  for (const Team team : {Team::Blue, Team::Red}) view.BuildTeam(row, team);
  view._confirmButton =
      &view.AddButton("Confirm", "team_cup_confirm", view.ConfirmClicked, theme::ButtonStyle::Green);
  // Nothing is chosen at first; Select unlocks the button with the first touch on a team.
  view._confirmButton->SetInteractable(false);
  return view;
}

void TollwinCupSelectTeamView::BuildTeam(RectTransform& row, Team team) {
  const Tone& tone = ToneOf(team);
  // The team's number is its index: Blue is 0 and Red is 1, which fits the two entries of
  // `_teams`.
  TeamUIGroup& group = _teams[size_t(team)];
  group.skinBg = &theme::CreatePanel(row, {440, 840}, theme::CardSurface(tone));
  group.skinBg->GetObject().name = team == Team::Blue ? "Blue" : "Red";
  group.skinBg->GetRect().SetHints({.preferred = {440, 840}, .flexible = {1, -1}});
  RectTransform& stage = RectTransform::Create("Stage", &group.skinBg->GetTransform());
  stage.Fill(8, 130, 8, 20);
  group.champion = &CharacterPicture::Create(stage, {});
  theme::RectOf(*group.champion).Fill();
  Text& name = CreateLocalizedText(*group.skinBg, team == Team::Blue ? "team_cup_blue" : "team_cup_red",
                                   theme::Caption(tone, 60).Capitals());
  theme::Pin(name, {0.5f, 0}, {0, 70}, {390, 90});
  group.teamButton = &group.skinBg->GetObject().Add<AnimatedButton>();
  // The lambda captures `this`, so the view owns the subscription.
  Own(group.teamButton->Clicked.Add([this, team] { TeamClicked(team); }));
  Show(group, tone, false);
}

void TollwinCupSelectTeamView::Show(const TeamUIGroup& group, const Tone& tone, bool isActive) {
  // Starts from a fresh surface each time, since the glow is added to it and would otherwise stay
  // on a card that is no longer chosen.
  group.skinBg->surface = theme::CardSurface(tone);
  if (isActive) group.skinBg->surface.Glow(30, theme::PaleGold);
  group.skinBg->color = isActive ? core::Color::White : theme::Rgb(0x8C8C8C);
  group.champion->SetColor(isActive ? core::Color::White : theme::Rgb(0x6A6A6A));
  // Speed 0 freezes the champion on a card that isn't chosen. BuildTeam calls this method before
  // there is a visual, hence the check.
  if (group.visual) group.visual->Customization().Animator->speed = isActive ? 1 : 0;
}

// Shows the card again because the call in BuildTeam had no animator to stop yet. The card is
// shown as not chosen, so this has to run before Select, as it does in the controller's
// constructor.
void TollwinCupSelectTeamView::SetupChampion(Team team, const assets::Look& look) {
  TeamUIGroup& group = _teams[size_t(team)];
  group.visual = &group.champion->Setup(look);
  Show(group, ToneOf(team), false);
}

// Redraws both cards, so the former choice needn't be remembered: Select(Team::Red) dims Blue and
// lights up Red.
void TollwinCupSelectTeamView::Select(Team team) {
  for (const Team each : {Team::Blue, Team::Red}) Show(_teams[size_t(each)], ToneOf(each), each == team);
  _confirmButton->SetInteractable(true);
}

TollwinCupSelectTeamViewController::TollwinCupSelectTeamViewController(const Services& services,
                                                                       std::string_view tourId)
    : PopupViewController(TollwinCupSelectTeamView::Create()) {
  // Both cards show the active deck's champion with the same items. Just the skin override
  // differs, picked by the tour and the team's number, 0 or 1.
  const std::vector<std::string> items = services->Caches->PlayerInventoryCache->ActiveDeck().ItemIds();
  const std::string_view champion = services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId();
  for (const Team team : {Team::Blue, Team::Red})
    TView().SetupChampion(team, services->ItemAssets->GetLook(items, services->TourAssets->GetSkinOverride(
                                                                         tourId, champion, int32_t(team))));
  TView().TeamClicked.Add<&TollwinCupSelectTeamViewController::OnTeam>(this);
  TView().ConfirmClicked.Add<&TollwinCupSelectTeamViewController::OnConfirmSelected>(this);
}

void TollwinCupSelectTeamViewController::OnTeam(Team team) {
  _selectedTeam = team;
  TView().Select(team);
}

void TollwinCupSelectTeamViewController::OnConfirmSelected() {
  // A touch does nothing without a chosen team or while the popup is already leaving.
  if (IsLeaving() || !_selectedTeam) return;
  _isConfirmed = true;
  Close();
}

// Returns no registration if there is no next tournament, the download doesn't succeed, the
// services are gone or the popup closes without a confirmed team.
core::Task<TournamentRegistration> AskForTeam(core::Ref<ViewController> over, Services services) {
  const std::shared_ptr<metagame::Tournament> tournament =
      services->Caches->EventsCache->TournamentCache()->NextTournament();
  if (!tournament) co_return std::nullopt;
  const auto outfits = core::Make<assets::Downloader>(
      std::array<std::string, 2>{"tollwincupassetbundle", "arenatollwincupassetbundle"},
      services->AssetBundleLibrary);
  RemoteDownloadTexts texts{.Title = "download_tollwincup_skin_title",
                            .Description = "download_tollwincup_skin_description"};
  texts.Headline = {"download_tollwincup_skin_headline", {}};
  const core::Task<bool> loading = DownloadBehindPopup(over, outfits, texts);
  const bool areThere = co_await loading;
  // The services are tested again because they may have gone during the download, and the popup's
  // constructor needs them.
  if (!areThere || !services) co_return std::nullopt;
  const auto popup = core::Make<TollwinCupSelectTeamViewController>(services, tournament->TourId);
  const core::Task<> closed = PresentUntilClosed(over, popup);
  co_await closed;
  const std::optional<Team> team = popup->Chosen();
  if (!team) co_return std::nullopt;
  metagame::PlayerTournamentMetadata choice;
  // Stores 0 for Blue and 1 for Red, the same numbers that chose the skins in the popup.
  choice.Values.Set("teamId", int32_t(*team));
  co_return choice;
}

ViewController::Pointer CreateTeamCupRulesViewController(const Services& services,
                                                         const metagame::Tournament& tournament) {
  const auto popup = core::Make<TournamentRulesViewController>(services, tournament);
  // The qualification zone gets the least number of matches of that round, such as 5 if MinMatches
  // is 5. Without such a round, the zone stays as the controller made it.
  for (const metagame::TournamentRound& round : tournament.Rounds)
    if (round.RoundType == metagame::TournamentRoundType::Qualification)
      popup->TView().QualificationZone().Setup(round.MinMatches);
  return popup;
}

}  // namespace ui
