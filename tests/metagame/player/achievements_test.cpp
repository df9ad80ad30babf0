/*
 * Submits analytics events and checks which achievement percentages reach the play-games.json file
 * of a signed-in player. The achievements come from the shipped client config, so the expected
 * numbers depend on its goals for first_win, wins_100 and tour_4. A test calls Start, which signs
 * in and builds a new manager, then submits events and reads the file back. Calling Start again
 * acts as a restart of the game, with the file carried over.
 */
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
    // Gives the device a Play Games account, whose id is the key under which PercentOf looks up
    // the results.
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                      R"({"GooglePlayGames": {"id": "g-1"}})");
    const json::Value shipped = json::ParseFile(core::Folders::Content() / "platform" / "client-config.json");
    config->config = configuration::ParseClientConfig(shipped).Config;
  }
  // Starts the game with a player who is signed in.
  void Start() {
    // Lets go of the former manager before its successor exists, as a restart would.
    achievements = nullptr;
    playGames = platform::MakePlayGames();
    // Signing in comes before Initialize, since achievements can't be loaded without a player.
    // Neither task is waited for: the tests submit events straight afterwards and count on both
    // having ended.
    playGames->Authenticate().Forget();
    achievements = core::Make<AchievementsManager>(playGames, analytics, config);
    achievements->Initialize().Forget();
  }
  double PercentAfter(const analytics::EventInfo& event) {
    analytics::RudaraAnalytics::OnEventSubmit(event);
    return PercentOf("first_win");
  }
  static void Win(int32_t wins, int32_t tour) {
    analytics::RudaraAnalytics::OnEventSubmit(
        {"WonMatch", json::Object({{"TotalWins", wins}, {"HighestUnlockedTour", tour}})});
  }
  // Returns -1 for an achievement that was never reported, which keeps it apart from one reported
  // with 0 percent.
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
  // One win of 100 is 1 percent, and tour 2 of 4 is 50.
  EXPECT_EQ(PercentOf("wins_100"), 1);
  EXPECT_EQ(PercentOf("tour_4"), 50);
  const auto unlocked = [&] {
    return std::ranges::count_if(
        module->Events, [](const auto& event) { return event.find("first_win") != std::string::npos; });
  };
  EXPECT_EQ(unlocked(), 1);
  // The highest tour falls from 2 to 1 here, which must not lower the 50 percent already reported,
  // neither now nor after the restart.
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
  // The event has no TotalWins, so first_win stays unreported while tour 4 of 4 completes the
  // other achievement.
  EXPECT_EQ(PercentOf("first_win"), -1);
  EXPECT_EQ(PercentOf("tour_4"), 100);
}

TEST_F(AchievementsTest, FiltersChooseEventsByValueAndKind) {
  // `wanted` is the filter's value and `value` the event's. `isTyped` is passed on with the event
  // and decides whether whole numbers can match. Text, booleans and fractions match without it,
  // and null doesn't match even null.
  struct Case {
    json::Value wanted, value;
    bool isTyped, holds;
  };
  for (const Case& the :
       {Case{"Clay", "Clay", false, true}, Case{"Clay", "Grass", false, false}, Case{true, true, false, true},
        Case{2, 2, true, true}, Case{2, 3, true, false},
        Case{2, 2, false, false},  // without long numbers, an event never matches a filter's whole number
        Case{2, "2", true, false}, Case{0.5, 0.5, false, true}, Case{nullptr, nullptr, true, false}}) {
    // Reported progress isn't taken back, so a 100 left over from the previous case would hide a
    // filter that fails to match.
    std::filesystem::remove(core::Folders::Data() / "play-games.json");
    config->config.AchievementsConfiguration.instances["first_win"].filters = {{"Court", the.wanted}};
    Start();
    // No wins and no Court mean that nothing counts towards first_win yet, so a filter that
    // doesn't match leaves it at -1.
    Win(0, 1);  // writes the file
    EXPECT_EQ(
        PercentAfter({"WonMatch",
                      json::Object({{"TotalWins", 1}, {"HighestUnlockedTour", 1}, {"Court", the.value}}),
                      the.isTyped}),
        the.holds ? 100 : -1)
        << json::Write(the.wanted) << " " << json::Write(the.value);
  }
}

TEST_F(AchievementsTest, OperatorsHearWhatIsWrong) {
  const logging::Capture log;
  auto& instances = config->config.AchievementsConfiguration.instances;
  // Empties the configured achievements for the first part and keeps them to be put back below.
  const auto configured = std::exchange(instances, {});
  Start();
  Win(1, 1);
  Win(2, 1);
  const auto none = [](const std::string& line) {
    return line.find("has no instances") != std::string::npos;
  };
  // Two events came in, but the complaint is logged once and not for each event.
  EXPECT_EQ(std::ranges::count_if(log.Lines(), none), 1);
  instances = configured;

  playGames = platform::MakePlayGames();  // nobody is signed in
  achievements = core::Make<AchievementsManager>(playGames, analytics, config);
  achievements->Initialize().Forget();
  Win(1, 1);
  EXPECT_TRUE(log.Contains("Cannot load achievements before authentication"));
  EXPECT_TRUE(log.Contains("Cannot report achievements before authentication"));
  // Nothing may have been written so far: first there were no achievements, then no player.
  EXPECT_FALSE(std::filesystem::exists(core::Folders::Data() / "play-games.json"));

  // A text stands where the percentage belongs, so loading fails. Start must get through it with a
  // line in the log instead of an exception.
  core::ReplaceFile(core::Folders::Data() / "play-games.json",
                    R"({"g-1": {"achievements": {"first_win": "?"}}})");
  Start();
  EXPECT_TRUE(log.Contains("[Achievements] Failed to initialize Achievements: "));
}

}  // namespace
}  // namespace metagame
