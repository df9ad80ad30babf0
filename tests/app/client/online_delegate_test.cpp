#include "app/client/online_delegate.h"

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "engine/ui/driver.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/simulation/config/rules.h"
#include "ui/screens/match/built_match.h"

namespace app {

using OnlineDelegateTest = ClientTest;

TEST_F(OnlineDelegateTest, PlaysABotWithoutABackEndAlsoAfterTheConnectionWasLost) {
  const json::Value fields = json::ParseFile(core::Folders::Content() / "scenes/OnlineScene.json");
  OnlineDelegate scene(OnlineScene::Read(fields));
  PlayedMatchOptions options{.TourId = scene.TourId(), .PlaysItself = true};
  options.FindMatch = [&](ui::MatchFrame& frame) { return scene.FindMatch(frame); };
  std::shared_ptr<match::GameplayClient> client;
  match::GameplayFeaturesCheatMessage cheat;
  const core::Connection built = ui::MatchBuilt.Add([&](const auto& gameplayClient, const auto& shown) {
    client = gameplayClient;
    cheat.MatchId = shown.Match().MatchId;
  });
  const auto match = core::Make<PlayedMatch>(options);
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(
        holds, [] { core::Frame::StepFixed(); }, std::chrono::microseconds(300));
  };
  ASSERT_TRUE(until([&] { return match->Contexts() && match->Score() != "0 : 0"; }));
  for (const auto lose :
       {&OnlineDelegate::ForceClientDisconnection, &OnlineDelegate::ForceServerDisconnection}) {
    const std::string before = match->Score();
    (scene.*lose)();
    EXPECT_TRUE(until([&] { return match->Score() != before; }));
    EXPECT_FALSE(match->HasEnded());
  }

  // The local match server is a development one, so it accepts cheats.
  cheat.AddSignatureToTarget = match::GameplayFeaturesCheatMessage::Me;
  cheat.WhichSignatureMoveToAdd = int32_t(match::SignatureMoveType::Adaptable);
  client->SendGameplayFeaturesCheatMessage(cheat);
  const auto movers = match->Contexts()->game.GetGroup(match::GameMatcher::Adaptable);
  EXPECT_TRUE(until([&] { return !movers.IsEmpty(); }));
}

TEST_F(OnlineDelegateTest, AGameAtTheTargetGoesOnAfterTheConnectionWasLost) {
  LocalServer server;
  const auto match = core::Make<PlayedMatch>(PlayedMatchOptions{.PlaysItself = true, .Bullseye = &server});
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(
        holds, [] { core::Frame::StepFixed(); }, std::chrono::microseconds(300));
  };
  for (const auto lose : {&LocalServer::ForceClientDisconnection, &LocalServer::ForceServerDisconnection}) {
    const std::string before = match->Score();
    ASSERT_TRUE(until([&] { return match->Score() != before; })) << before;
    (server.*lose)();
  }
  server.DisconnectClient();
  server.ReconnectClient();
  bool playsAgain = false;
  const core::Connection again = match->PlayAgain.Add([&] { playsAgain = true; });
  EXPECT_TRUE(until([&] { return match->HasEnded(); }));
  EXPECT_NE(match->Score(), "0");
  EXPECT_TRUE(until([&] { return playsAgain; }));
}

TEST_F(OnlineDelegateTest, APlayerCanStopSearching) {
  json::Value fields = json::ParseFile(core::Folders::Content() / "scenes/OnlineScene.json");
  fields.Set("emulateMatchmaking", true);
  OnlineDelegate scene(OnlineScene::Read(fields));
  PlayedMatchOptions options{.TourId = scene.TourId()};
  options.FindMatch = [&](ui::MatchFrame& frame) { return scene.FindMatch(frame); };
  const auto match = core::Make<PlayedMatch>(options);
  bool hasLeft = false;
  const core::Connection left = match->Left.Add([&] { hasLeft = true; });
  ui::Driver t;
  t.Step(1);
  t.Click("MatchmakingView/Sheet/Cancel");
  t.Step(5);
  EXPECT_TRUE(hasLeft);
  EXPECT_FALSE(match->Contexts());
}

TEST_F(OnlineDelegateTest, TheSceneSaysHowLongAMatchIsAndWhoServes) {
  json::Value fields = json::ParseFile(core::Folders::Content() / "scenes/OnlineScene.json");
  for (const auto& [name, value] : {std::pair<const char*, json::Value>{"emulateMatchmaking", true},
                                    {"matchmakingTime", 0.5},
                                    {"pointsToWinMatch", 2},
                                    {"alternateServe", false},
                                    {"fixedServingPlayer", 2},
                                    {"arena", "Tour2"}})
    fields.Set(name, value);
  OnlineDelegate scene(OnlineScene::Read(fields));
  PlayedMatchOptions options{.TourId = scene.TourId(), .PlaysItself = true};
  options.FindMatch = [&](ui::MatchFrame& frame) { return scene.FindMatch(frame); };
  const auto match = core::Make<PlayedMatch>(options);
  ASSERT_TRUE(core::testing::Until([&] { return match->Contexts() != nullptr; },
                                   [] { core::Frame::StepFixed(); }, std::chrono::microseconds(300)));
  const auto states = match->Contexts()->gameState.GetGroup(match::GameStateMatcher::Rules);
  const match::Rules& rules = *states.Single().rules().Rules;
  for (int32_t points = 0; points < 4; ++points) EXPECT_EQ(rules.GetServer(points, 0), 2);
  EXPECT_EQ(rules.PointsToWinGame(), 2);
}

}  // namespace app
