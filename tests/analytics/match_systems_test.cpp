#include "analytics/match_systems.h"

#include "analytics/analytics_adapters.h"
#include "analytics/reported_events.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/match_world.h"

namespace analytics {
namespace {

struct Drinks final : match::IMetagameBoostersConfig {
  const match::BoosterConfig Drink{.Effects = {{"staminaIncrement", 20}},
                                   .Type = match::BoosterType::ENERGY_DRINK};
  const match::BoosterConfig* GetBoosterConfig(std::string_view id) const override {
    return id == "drink" ? &Drink : nullptr;
  }
};

struct MatchSystemsTest : ReportedEvents {
  match::testing::MatchWorld world{
      {"AnalyticsSystems"}, 7, [this](match::SystemRegistry& registry, core::Services& services) {
        RegisterAnalyticsSystems(registry);
        services.Provide(analytics);
        services.Provide(std::make_shared<MatchReports>(analytics));
      }};
  match::GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  match::GameEntity& ball = world.AddBall(2, {0, 1, 10}, {0, 5, -20});

  MatchSystemsTest() {
    player.isLocalPlayer(true);
    player.AddStrokeContact(10, 20, {0, 1, -11}, match::StrokeType::Forehand, {}, false);
    world.AddPlayer(2, {0, 0, 10});
    ball.AddBallScore(0, 0, 0, 0, 0, 0);
    ball.AddStrokeContact(10, 20, {0, 1, -11}, match::StrokeType::Volley, {}, false);
    world.config->BoostersConfig = std::make_shared<Drinks>();
  }
};

TEST_F(MatchSystemsTest, LessonsAreReportedApartFromMatches) {
  const auto play = [&] {
    world.Strike(1);
    world.Strike(2);  // the opponent's strokes aren't reported
    world.gameState.AddPoint(match::Team::A, false);
    world.Step();
    world.gameState.RemovePoint();
    return TakeNames();
  };
  using Names = std::vector<std::string>;
  EXPECT_EQ(play(), (Names{"HitBall", "WonPoint"}));
  world.gameState.isOnboardShortMatch(true);
  EXPECT_EQ(play(), (Names{"TutorialHitBall", "TutorialWonPoint"}));
  world.gameState.isOnboardShortMatch(false);
  world.gameState.RemoveScore();  // as in lessons against a ball machine
  EXPECT_EQ(play(), Names());
  world.gameState.AddOnboardHandler(nullptr);
  EXPECT_EQ(play(), Names{"TutorialHitBall"});
}

TEST_F(MatchSystemsTest, BallsThatThePlayerLetPassAreReported) {
  world.Input().AddNoStrokeInput(world.NextTick(), 2);
  world.Input().AddNoStrokeInput(world.NextTick(), 1);
  world.Step();
  EXPECT_EQ(ParametersOf("MissedStroke")["IsVolley"].Text(), "True");
  EXPECT_EQ(TakeNames().size(), 1u);
}

TEST_F(MatchSystemsTest, DrinksAreReportedWithWhatTheyAdd) {
  std::vector<EventInfo> drunk;
  const core::Connection listener =
      RudaraAnalytics::OnEventSubmit.Add([&](const EventInfo& event) { drunk.push_back(event); });
  player.AddBoosters(1, {{"double", 5, 0}, {"drink", 3, 1}});
  player.ReplaceStaminaBuff(1.25f);  // stamina is then full at 100 / 1.25 = 80
  for (const float stamina : {75.f, 90.f}) {
    player.ReplaceStamina(100, stamina, stamina, 0, 999, 0);
    world.Input().AddBoosterInput(world.NextTick(), "drink", 1);
    world.Step();
  }
  ASSERT_EQ(drunk.size(), 2u);
  const json::Value& first = drunk[0].Parameters;
  EXPECT_EQ(first["powerup_balance_before"], json::Value(2));
  EXPECT_EQ(first["powerup_balance_after"], json::Value(1));
  EXPECT_EQ(first["stat_before"], json::Value(75.f));
  EXPECT_EQ(first["stat_delta"], json::Value(5.f));
  EXPECT_EQ(drunk[1].Parameters["stat_delta"], json::Value(0.f));  // stamina was above 80 already
}

}  // namespace
}  // namespace analytics
