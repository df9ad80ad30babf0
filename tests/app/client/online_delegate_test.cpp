#include "app/client/online_delegate.h"

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"

namespace app {

using OnlineDelegateTest = ClientTest;

TEST_F(OnlineDelegateTest, PlaysABotWithoutABackEndAlsoAfterTheConnectionWasLost) {
  const json::Value fields = json::ParseFile(core::Folders::Content() / "scenes/OnlineScene.json");
  OnlineDelegate scene(OnlineScene::Read(fields));
  PlayedMatchOptions options{.TourId = scene.TourId(), .PlaysItself = true};
  options.FindMatch = [&] { return scene.FindMatch(); };
  const auto match = core::Make<PlayedMatch>(options);
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(
        holds, [] { core::Frame::StepFixed(); }, std::chrono::microseconds(300));
  };
  ASSERT_TRUE(until([&] { return match->Contexts() && match->Score() != "0 : 0"; }));
  const std::string before = match->Score();
  scene.ForceClientDisconnection();
  EXPECT_TRUE(until([&] { return match->Score() != before; }));
  EXPECT_FALSE(match->HasEnded());
}

}  // namespace app
