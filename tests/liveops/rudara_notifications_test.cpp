#include "liveops/rudara_notifications.h"

#include "engine/core/application.h"
#include "engine/core/files.h"
#include "foundation/device/current_device.h"
#include "foundation/time/clock.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "platform/notifications/notification_center.h"
#include "platform/orvane_platform.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/tournament/sample_tournaments.h"

namespace liveops {
namespace {

struct RemindersTest : ui::HubTest {
  using HubTest::HubTest;
  ~RemindersTest() override { core::Application::SetPaused(false); }

  // Returns the reminders that the device will show, by id.
  static std::multimap<std::string, json::Value> Waiting() {
    std::multimap<std::string, json::Value> waiting;
    const json::Value kept = json::ParseFile(core::Folders::Data() / "notifications.json")["notifications"];
    for (const json::Value& notification : kept.Items())
      waiting.emplace(json::Parse(notification["intentData"].Text())["custom_id"].Text(), notification);
    return waiting;
  }
  static size_t CountRetention() {
    size_t count = 0;
    for (const int days : {1, 2, 3, 7, 10, 14, 21, 28})
      count += Waiting().count("retention" + std::to_string(days));
    return count;
  }
  static int64_t SecondsTo(const json::Value& notification) {
    return (notification["fireTime"].Int() - core::DateTime::Now().UnixMilliseconds() + 999) / 1000;
  }
  void Allow() const { services->OrvanePlatform->NotificationCenter->RequestAuthorization(); }
  metagame::MetagameBagCache& Bags() const { return *services->Caches->BagCache; }
};

TEST_F(RemindersTest, TellOfTheGameOnlyWhileItIsHidden) {
  core::Application::SetPaused(true);
  EXPECT_TRUE(Waiting().empty());  // the player hasn't allowed reminders
  core::Application::SetPaused(false);
  Allow();

  for (int32_t place = 0; place < std::ssize(Bags().MatchBags()); ++place) Bags().CollectedPrize(place);
  Bags().AddBagAtIndex(0, "gold", "Tour1");
  Bags().StartUnlockingBag(0);
  Bags().UnlockedBag(0, services->Clock->Now() + 600);
  core::Application::SetPaused(true);
  const auto waiting = Waiting();
  ASSERT_EQ(waiting.count("BAG_UNLOCKED"), 1u);
  const json::Value& bag = waiting.find("BAG_UNLOCKED")->second;
  EXPECT_NEAR(double(SecondsTo(bag)), 600, 2);
  EXPECT_NE(bag["title"].Text().find("Gold bag unlocked"), std::string::npos) << bag["title"].Text();
  for (const char* other : {"LEAGUE_ENDED", "QUESTS_RESET_NOTIFICATION", "SHOP_UPDATE"})
    EXPECT_GE(waiting.count(other), 1u) << other;
  EXPECT_EQ(CountRetention(), 8u);

  core::Application::SetPaused(false);
  EXPECT_EQ(Waiting().size(), 8u);
  EXPECT_EQ(CountRetention(), 8u);
}

TEST_F(RemindersTest, LoadPicturesOnlyForPlayersWhoAllowThem) {
  int loads = 0;
  const auto none = [] { return RudaraNotificationScheduler::Notifications(); };
  const auto load = [&] {
    ++loads;
    return std::vector<std::string>();
  };
  const auto scheduler = core::Make<RudaraNotificationScheduler>(
      services->OrvanePlatform->NotificationCenter,
      RudaraNotificationScheduler::Sources{none, none, load, [](const auto&) {}});
  EXPECT_EQ(loads, 0);
  Allow();  // in the device's settings, so the game is hidden
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  EXPECT_EQ(loads, 1);
}

TEST_F(RemindersTest, ScheduleNowReplacesAllOthers) {
  Allow();
  const auto scheduler = CreateNotifications(services.get());
  const core::DateTime now = core::DateTime::Now();
  scheduler->ScheduleNow({{"CUP", "Cup", "It begins", now + std::chrono::hours(1)}});
  EXPECT_EQ(Waiting().size(), 1u);
  EXPECT_EQ(Waiting().count("CUP"), 1u);
  for (const bool isHidden : {true, false, true}) {
    core::Application::SetPaused(isHidden);
    EXPECT_EQ(Waiting().size(), isHidden ? 9u : 8u);
    EXPECT_EQ(Waiting().count("CUP"), isHidden ? 1u : 0u);
  }
}

TEST_F(RemindersTest, OldDevicesShowNoEmojis) {
  Allow();
  const auto leagueTitle = [](int32_t apiLevel) {
    const_cast<device::Information&>(foundation::CurrentDevice()).apiLevel = apiLevel;
    core::Application::SetPaused(true);
    const std::string title = Waiting().find("LEAGUE_ENDED")->second["title"].Text();
    core::Application::SetPaused(false);
    return title;
  };
  EXPECT_EQ(leagueTitle(23), "🥇 The league has ended");
  EXPECT_EQ(leagueTitle(22), "The league has ended");
}

TEST_F(RemindersTest, WorkForPlayersWithoutBags) {
  Allow();
  Bags().UpdateCache(json::Object(
      {{"matchChests", json::Array({json::Object({{"occupied", false},
                                                  {"todaySpeedUpCount", 0},
                                                  {"speedUpRefreshTime", "2030-01-01T00:00:00Z"}})})},
       {"victoryChests", json::Array()},
       {"freeChests", json::Array()}}));
  core::Application::SetPaused(true);
  EXPECT_EQ(Waiting().count("VICTORY_BAG_1"), 0u);
  EXPECT_EQ(Waiting().count("LEAGUE_ENDED"), 1u);
}

TEST_F(RemindersTest, AreLeftOutIfTheyAreOfNoUse) {
  Allow();
  const auto count = [](const char* id) {
    core::Application::SetPaused(true);
    const size_t waiting = Waiting().count(id);
    core::Application::SetPaused(false);
    return waiting;
  };
  struct Case {
    int first, last;  // in how many seconds the bags can be opened
    size_t firstReminders, lastReminders;
  };
  for (const Case& bags : {Case{3600, 3605, 1, 0}, {3600, 7200, 1, 1}, {-5, 60, 0, 1}}) {
    json::Value both = json::Array();
    for (const int seconds : {bags.first, bags.last}) {
      const auto time = core::DateTime::FromUnixSeconds(services->Clock->Now() + seconds);
      both.Add(json::Object({{"tour", "Tour1"},
                             {"isNew", false},
                             {"tours", json::Object()},
                             {"unavailableUntil", time.Format("yyyy-MM-ddTHH:mm:ssK")}}));
    }
    Bags().UpdateCache(json::Object(
        {{"matchChests", json::Array({json::Object({{"occupied", false}, {"todaySpeedUpCount", 0}})})},
         {"victoryChests", both},
         {"freeChests", both}}));
    for (const char* kind : {"SPONSOR_BAG", "VICTORY_BAG"}) {
      EXPECT_EQ(count((std::string(kind) + "_1").c_str()), bags.firstReminders) << kind << bags.last;
      EXPECT_EQ(count((std::string(kind) + "_2").c_str()), bags.lastReminders) << kind << bags.last;
    }
  }

  metagame::TournamentBracket& round = ui::EnterTournament(services, {.Hour = 5})->LastBracket();
  EXPECT_EQ(count("TOURNAMENT_ROUND_ENDING"), 1u);
  for (auto& player : round.Players) player.TotalMatches = round.Round.MaxMatches;
  EXPECT_EQ(count("TOURNAMENT_ROUND_ENDING"), 0u) << "there is nothing left to play";
}

TEST_F(RemindersTest, ACupsFinalHasAReminderBeforeItsEnd) {
  Allow();
  for (const auto& [hour, left, title] :
       {std::tuple(ui::SampleTournament::FinalStarts, 3600, "one hour left"), {5, 86'400, "one day left"}}) {
    const int64_t end = ui::EnterTournament(services, {.Hour = hour})->LastBracket().Round.EndTime();
    core::Application::SetPaused(true);
    const auto waiting = Waiting();
    core::Application::SetPaused(false);
    ASSERT_EQ(waiting.count("TOURNAMENT_ROUND_ENDING"), 1u) << title;
    const json::Value& reminder = waiting.find("TOURNAMENT_ROUND_ENDING")->second;
    EXPECT_NEAR(double(SecondsTo(reminder)), double(end - services->Clock->Now() - left), 2);
    EXPECT_NE(reminder["title"].Text().find(title), std::string::npos) << reminder["title"].Text();
  }
}

TEST_F(RemindersTest, AnArabicNameDoesntReorderAnEnglishSentence) {
  Allow();
  services->Caches->PlayerCache->ProcessPlayerNameChange("\u0628\u0637\u0644");
  core::Application::SetPaused(true);
  const std::string message = Waiting().find("LEAGUE_ENDED")->second["text"].Text();
  EXPECT_NE(message.find("\u200E\u0628\u0637\u0644\u200E"), std::string::npos) << message;
}

TEST_F(RemindersTest, ANearlyFinishedQuestIsToldOfOnceUnlessThePlayerCameBackBefore) {
  using metagame::MetagameQuestsCache;
  Allow();
  const auto quests = services->Caches->QuestsCache->ActiveQuests();
  ASSERT_FALSE(quests.empty());
  quests[0]->Score = quests[0]->TargetScore - 1;
  MetagameQuestsCache::SetScheduledAlmostCompletedQuestNotification(false);
  for (int i = 0; i < 2; ++i) {
    core::Application::SetPaused(true);
    EXPECT_EQ(Waiting().count("QUESTS_RESET_ALMOST_COMPLETED"), 1u);
    EXPECT_TRUE(MetagameQuestsCache::HasScheduledAlmostCompletedQuestNotification());
    core::Application::SetPaused(false);
  }
  MetagameQuestsCache::SetScheduledAlmostCompletedQuestNotification(true);  // the reminder has been shown
  core::Application::SetPaused(true);
  EXPECT_EQ(Waiting().count("QUESTS_RESET_ALMOST_COMPLETED"), 0u);
}

struct NewPlayersRemindersTest : RemindersTest {
  NewPlayersRemindersTest() : RemindersTest("new_player") {}
};

TEST_F(NewPlayersRemindersTest, CallBackToTheLessons) {
  Allow();
  core::Application::SetPaused(true);
  const auto waiting = Waiting();
  std::set<std::string> titles;
  for (const int minutes : {5, 60, 120, 3600}) {
    const auto lesson = waiting.find("TUTORIAL_UNFINISHED_" + std::to_string(minutes));
    ASSERT_NE(lesson, waiting.end()) << minutes;
    EXPECT_NEAR(double(SecondsTo(lesson->second)), minutes * 60, 2);
    titles.insert(lesson->second["title"].Text());
  }
  EXPECT_EQ(titles.size(), 4u);
  EXPECT_EQ(waiting.size(), 12u);
}

TEST(RudaraNotificationSchedulerTest, CutsWhatIsTooLongBetweenCharacters) {
  const std::string letters(60, 'x');
  EXPECT_EQ(RudaraNotificationScheduler::Fit(letters, 60), letters);
  EXPECT_EQ(RudaraNotificationScheduler::Fit(letters, 50), letters.substr(0, 49) + "…");
  // The 🏆 counts as 2 characters, so it would leave no room for the "…".
  const std::string before = letters.substr(0, 48);
  EXPECT_EQ(RudaraNotificationScheduler::Fit(before + "🏆!", 50), before + "…");
}

}  // namespace
}  // namespace liveops
