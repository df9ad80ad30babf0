#include "metagame/player/achievements.h"

#include "analytics/reported_events.h"
#include "configuration/test_client_config.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "platform/identity/google_sdks.h"

namespace metagame {
namespace {

struct AchievementsTest : analytics::ReportedEvents {
  AchievementsTest() {
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                      R"({"GooglePlayGames": {"id": "g-1"}})");
    const json::Value shipped = json::ParseFile(core::Folders::Content() / "platform" / "client-config.json");
    config->config = configuration::ParseClientConfig(shipped).Config;
  }
  // The game is started, and the player signed in.
  void Start() {
    achievements = nullptr;
    playGames = platform::MakePlayGames();
    playGames->Authenticate().Forget();
    achievements = core::Make<AchievementsManager>(playGames, analytics, config);
    achievements->Initialize().Forget();
  }
  static void Win(int32_t wins, int32_t tour) {
    analytics::RudaraAnalytics::OnEventSubmit(
        {"WonMatch", json::Object({{"TotalWins", wins}, {"HighestUnlockedTour", tour}})});
  }
  double PercentOf(const std::string& id) const {
    const json::Value players = json::ParseFile(core::Folders::Data() / "play-games.json");
    const json::Value& percent = players["g-1"]["achievements"][id];
    return percent.IsNull() ? -1 : percent.Real();
  }

  const std::shared_ptr<configuration::TestClientConfig> config =
      std::make_shared<configuration::TestClientConfig>();
  std::shared_ptr<platform::IPlayGames> playGames;
  std::shared_ptr<AchievementsManager> achievements;
};

TEST_F(AchievementsTest, TheFirstWinIsReportedOnceAlsoAfterARestart) {
  Start();
  Win(1, 2);
  EXPECT_EQ(PercentOf("first_win"), 100);
  EXPECT_EQ(PercentOf("wins_100"), 1);
  EXPECT_EQ(PercentOf("tour_4"), 50);
  const auto unlocked = [&] {
    return std::ranges::count_if(
        module->Events, [](const auto& event) { return event.find("first_win") != std::string::npos; });
  };
  EXPECT_EQ(unlocked(), 1);
  Win(2, 1);
  Start();
  Win(3, 1);
  EXPECT_EQ(unlocked(), 1);
  EXPECT_EQ(PercentOf("wins_100"), 3);
  EXPECT_EQ(PercentOf("tour_4"), 50) << "nothing is taken back";
}

TEST_F(AchievementsTest, AnEventWithoutItsNumberCostsOnlyItsOwnAchievement) {
  const logging::Capture log;
  Start();
  analytics::RudaraAnalytics::OnEventSubmit({"WonMatch", json::Object({{"HighestUnlockedTour", 4}})});
  EXPECT_EQ(PercentOf("first_win"), -1);
  EXPECT_EQ(PercentOf("tour_4"), 100);
}

TEST_F(AchievementsTest, FiltersChooseEventsByTextsAndFlags) {
  auto& instances = config->config.AchievementsConfiguration.instances;
  instances["first_win"].filters = {{"Court", "Clay"}, {"Ranked", true}};
  Start();
  const auto win = [&](const char* court) {
    analytics::RudaraAnalytics::OnEventSubmit(
        {"WonMatch", json::Object({{"TotalWins", 1}, {"Court", court}, {"Ranked", true}})});
    return PercentOf("first_win");
  };
  const logging::Capture log;
  EXPECT_EQ(win("Grass"), -1);
  EXPECT_EQ(win("Clay"), 100);
}

}  // namespace
}  // namespace metagame
