#include "ui/screens/freekick/football_rules.h"

#include "configuration/runtime_configuration.h"
#include "metagame/model/leagues/tournament.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/tournament/rules.h"

namespace ui {

namespace {

class FootballTournamentRulesViewController final : public GuidePopupViewController {
 public:
  explicit FootballTournamentRulesViewController(GuidePopupView& view) : GuidePopupViewController(view) {
    view.SetupCloseButton(false);
    view.CloseClicked.Add<&FootballTournamentRulesViewController::OnUnderstood>(this);
  }

 private:
  void OnUnderstood() { Close(); }
  void Back() override {}
};

}  // namespace

std::shared_ptr<GuidePopupViewController> CreateFootballTournamentRulesViewController(
    const Services& services, const metagame::Tournament& tournament) {
  static constexpr GuidePopupView::Page pages[] = {
      {"football", ""}, {"trophy", ""}, {"medal", ""}, {"energy_drink", ""}};
  const metagame::TournamentRound* const first = tournament.FirstRound();
  const int32_t points = tournament.FootballGameplay ? tournament.FootballGameplay->GoalScoreMultiplier : 0;
  const std::array words{Localizer::Localize("football_rules_goal", {points}),
                         Localizer::Localize("football_rules_phases", {tournament.Rounds.size()}),
                         Localizer::Localize("football_rules_qualify", {first ? first->MinMatches : 0}),
                         DescribeEnergyDrinks(tournament)};
  GuidePopupView& view = GuidePopupView::Create("FootballTournamentRulesView", "football_rules_title", pages);
  for (size_t page = 0; page < words.size(); ++page) view.SetText(int(page), words[page]);
  if (services->Configuration->RemoteConfiguration().FootballConfiguration.EnableFootballTutorialVideo)
    view.PlayVideos("football");
  return core::Make<FootballTournamentRulesViewController>(view);
}

}  // namespace ui
