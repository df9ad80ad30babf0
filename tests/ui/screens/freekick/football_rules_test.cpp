#include "ui/screens/freekick/football_rules.h"

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/leagues/tournament.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct FootballRulesTest : core::EngineTest {
  FootballRulesTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~FootballRulesTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  const std::shared_ptr<ClientServices> services = SampleServices();
  Driver t;
};

TEST_F(FootballRulesTest, CloseOnceTheyAreReadAndNameTheLeagueWithEnergyDrinks) {
  metagame::Tournament tournament;
  tournament.Leagues.resize(2);
  tournament.Leagues[0].NameKey = "tournament_league_rookie";
  tournament.Leagues[1].NameKey = "tournament_league_junior";
  tournament.Leagues[1].AllowedBoosters = {
      std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId)};
  const auto rules = CreateFootballTournamentRulesViewController(services, tournament);
  services->Wireframe->PresentViewController(rules);
  t.Step(0.5);
  for (int page = 0; page < 3; ++page) {
    rules->OnApplicationBackKeyPressed();
    t.Step(0.5);
    t.Click("FootballTournamentRulesView/Next");
  }
  EXPECT_EQ(t.Read("FootballTournamentRulesView/Page"), "Lowest league that allows energy drinks: Junior");
  t.Step(0.5);
  t.Click("FootballTournamentRulesView/Finish");
  t.Until([&] { return !t.Shown("FootballTournamentRulesView"); });
}

}  // namespace
}  // namespace ui
