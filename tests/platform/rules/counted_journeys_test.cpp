/*
 * Plays a counted journey through a back end with simulated devices: wins sent as analytics events
 * raise counters, the tenth win asks for a popup, and a second player sees the common count. Each
 * device joins a PlayerJourney to recording analytics and a popup screen, and copies the counters
 * out of the states it syncs. A push from the back end goes straight to the winner's device, while
 * frames are stepped until the awaited state arrives.
 */
#include "backend/backend.h"
#include "backend/services.h"
#include "engine/core/engine_test.h"
#include "engine/core/fields.h"
#include "engine/core/until.h"
#include "platform/api/recording_analytics.h"
#include "platform/rules/player_journey.h"
#include "platform/rules/popup_screen.h"

namespace platform {
namespace {

// A player's device, with only the parts that journeys need.
struct Traveller {
  // Makes a new player within a change of the services. The constructor below also takes a player
  // who already exists.
  Traveller(backend::Backend& backend, const std::string& name)
      : Traveller(backend, name, backend.GetServices().Change([&] {
          const auto [player, token] = backend.GetServices().players.Create();
          return std::pair(player.id, token);
        })) {}
  Traveller(backend::Backend& backend, const std::string& name, std::pair<std::string, std::string> player)
      : id(std::move(player.first)), accessToken(std::move(player.second)) {
    JourneyProfile profile;
    profile.settings.PollingCooldown = 5;
    profile.playerId = id;
    profile.accessToken = accessToken;
    profile.address = "http://127.0.0.1:" + std::to_string(backend.PlatformPort());
    profile.folder = core::Folders::Data() / name;
    std::filesystem::create_directories(profile.folder);
    profile.analytics = analytics;
    profile.popupTool = popups.get();
    // Keeps the route and the receiver, so the test can play the part of the push service. The
    // lambda holds this device's address, so the device must stay where it is.
    profile.subscribe = [this](const std::string& pushRoute, auto take) {
      route = pushRoute;
      push = std::move(take);
      return core::Connection();
    };
    journey = core::Make<PlayerJourney>(std::move(profile));
    news = journey->OnSyncComplete.Add([this](const PlayerJourneyState& state) {
      const auto& cup = state.instanceStates.at(0);
      own = cup.individualCounters.at(0).counter;
      all = cup.globalCounters.at(0).counter;
    });
  }

  const std::shared_ptr<RecordingAnalytics> analytics = std::make_shared<RecordingAnalytics>();
  const std::shared_ptr<PopupScreen> popups = core::Make<PopupScreen>();
  std::string id, accessToken, route, own, all;
  JourneyProfile::Take push;
  std::shared_ptr<PlayerJourney> journey;
  core::Connection news;
};

struct CountedJourneysTest : core::EngineTest {
  // A step is a hundredth of a second of game time, so the polling cooldown of 5 takes about 500
  // steps.
  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, [] { core::Frame::Step(0.01f); });
  }
};

// Uses the journeys that come with the game.
TEST_F(CountedJourneysTest, TheTenthWinShowsAPopupAndCountsForAll) {
  backend::Backend backend(
      {.data = core::Folders::Data() / "backend", .content = core::Folders::Content() / "metagame"});
  Traveller winner(backend, "winner"), other(backend, "other");
  int pushes = 0;
  backend.GetServices().push = [&](const std::string& id, const std::string& route,
                                   const json::Value& state) {
    EXPECT_EQ(id, winner.id);
    EXPECT_EQ(route, winner.route);
    ++pushes;
    winner.push(json::Read<PlayerJourneyState>(state));
  };
  backend.GetServices().players.Find(winner.id)->data.Set("numberOfWins", 10);
  ASSERT_TRUE(Until([&] { return winner.own == "0"; }));
  EXPECT_EQ(winner.popups->Known, std::vector<std::string>{"cup-half"});
  for (int win = 1; win <= 10; ++win) {
    // Checked before each win, so nine wins must not bring the popup yet. The lost match must
    // leave the counter alone: after win 3 it has to read 3.
    EXPECT_TRUE(winner.popups->Asked.empty());
    winner.analytics->SendEvent("LostMatch");
    winner.analytics->SendEvent("WonMatch", {{"Tour", "Tour4"}});
    ASSERT_TRUE(Until([&] { return winner.own == std::to_string(win); }));
  }
  EXPECT_EQ(pushes, 1);
  ASSERT_TRUE(Until([&] { return !winner.popups->Asked.empty(); }));
  EXPECT_EQ(winner.popups->Asked.at(0), "cup-half");
  winner.popups->Show("cup-half");

  // Pushes go to the winner alone, so this device learns the common count by polling: ten wins,
  // none of them its own.
  ASSERT_TRUE(Until([&] { return other.all == "10"; }));
  EXPECT_EQ(other.own, "0");
  EXPECT_TRUE(other.popups->Asked.empty());

  // A device without memory learns from the back end that the player has seen the popup.
  ASSERT_TRUE(Until([&] {
    const json::Value& data = backend.GetServices().players.Find(winner.id)->data;
    return data["journeys"]["cup"]["confirmed"].Contains("cup-10");
  }));
  Traveller again(backend, "again", {winner.id, winner.accessToken});
  ASSERT_TRUE(Until([&] { return again.own == "10"; }));
  // A due popup may be asked for a frame after its state arrives, so one more frame passes before
  // the check.
  core::Frame::Step(0.01f);
  EXPECT_TRUE(again.popups->Asked.empty());
}

}  // namespace
}  // namespace platform
