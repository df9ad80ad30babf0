/*
 * Builds the popup that explains a tournament and leads from its button to the help centre. The
 * view's factory reads what it shows from the tournament passed in, just once: the number of
 * rounds, a row for each, the qualification zone, then sentences on points, prizes and energy
 * drinks. The controller creates the view first and then listens to its click event.
 */
#include "ui/screens/tournament/rules.h"

#include "configuration/runtime_configuration.h"
#include "engine/ui/layout.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/tournament/ranking_list.h"
#include "ui/support/customer_support.h"

namespace ui {

// A missing league and energy drinks in all leagues lead to the same general sentence, so the
// league is dereferenced only where its name is needed.
LocalizedString DescribeEnergyDrinks(const metagame::Tournament& tournament) {
  const metagame::TournamentLeague* const lowest = tournament.GetMinimumEnergyDrinkLeague();
  if (!lowest || tournament.IsEnergyDrinkAvailableOnAllLeagues())
    return Localizer::Localize("tournaments_rules_energy_drink");
  return Localizer::Localize("tournaments_rules_energy_drink_parameter",
                             {Localizer::Localize(lowest->NameKey)});
}

TournamentRulesView& TournamentRulesView::Create(const metagame::Tournament& tournament) {
  auto& view = PopupView::Create<TournamentRulesView>("TournamentRulesView", "tournaments_rules_title");
  const auto say = [&](const LocalizedString& text) {
    Localizer::ApplyLocalization(&view.AddText(""), text);
  };
  say(Localizer::Localize("tournaments_rules_round", {tournament.Rounds.size()}));

  // The height of 100 is only a start: it follows the rows, so three rounds of 84 with gaps of 10
  // make 272.
  RectTransform& table = RectTransform::Create("Rounds", &view.Panel());
  table.SetSize({880, 100});
  table.GetObject().Add<Column>(StackStyle{.spacing = 10, .stretch = true});
  table.FitContent(false, true);
  for (const metagame::TournamentRound& round : tournament.Rounds) {
    Image& row = theme::CreatePanel(table, {880, 84}, theme::Row);
    row.takesTouches = false;
    CreateLocalizedText(row, metagame::TournamentRoundExtensions::GetRoundName(round.RoundType),
                        theme::Strong(theme::Ink, 42).At(Align::Left))
        .GetRect()
        .Fill(32, 0, 340, 0);
    Text& matches = theme::CreateText(row, "", theme::Strong(theme::SoftInk, 38).At(Align::Right));
    matches.GetRect().Fill(500, 0, 32, 0);
    Localizer::ApplyLocalization(&matches, "tournaments_matches_played", {round.MaxMatches});
  }
  view._qualificationZoneCell = &TournamentQualificationZoneCellView::Create(view.Panel());
  theme::RectOf(*view._qualificationZoneCell).SetSize({880, 96});
  // Searches from the back, so with two qualifications the later one supplies the percentage and
  // the number of matches. The name means the first from the end.
  const auto first = std::find_if(
      tournament.Rounds.rbegin(), tournament.Rounds.rend(),
      [](const auto& round) { return round.RoundType == metagame::TournamentRoundType::Qualification; });
  const bool hasQualification = first != tournament.Rounds.rend();
  // Without a qualification the cell is hidden but still exists, which keeps QualificationZone()
  // valid. Setup must stay behind the check, since rend() can't be dereferenced.
  view._qualificationZoneCell->GetObject().SetActive(hasQualification);
  if (hasQualification)
    view._qualificationZoneCell->Setup(first->DefaultQualifiedPercentage, first->MinMatches);

  say(Localizer::Localize("tournaments_rules_points"));
  say(Localizer::Localize(tournament.HasMultipleRewards() ? "tournaments_stage_prizes_description_top"
                                                          : "tournaments_prizes_description_top"));
  say(DescribeEnergyDrinks(tournament));
  view.AddButton("Faq", "tournaments_rules_more", view.OpenFAQClicked);
  return view;
}

TournamentRulesViewController::TournamentRulesViewController(const Services& services,
                                                             const metagame::Tournament& tournament)
    : PopupViewController(TournamentRulesView::Create(tournament)), _services(services) {
  TView().OpenFAQClicked.Add<&TournamentRulesViewController::OpenFAQTournamentRules>(this);
}

void TournamentRulesViewController::OpenFAQTournamentRules() {
  // The section is read at the click and not when the popup opens.
  support::DefaultCustomerSupport::ShowHelpCenterSection(
      _services->Configuration->RemoteConfiguration().TournamentFaqSectionId);
}

}  // namespace ui
