#include <gtest/gtest.h>

#include "app/client/client_matches.h"
#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/ui/driver.h"
#include "match/assembly/local/local_match.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/player/player_highscore.h"

namespace app {
namespace {

struct PracticeTest : ClientTest {
  static PlayedMatchOptions Options() {
    const char* const character = "53172691-7421-4652-81ea-b91be4bd8fe5";
    return {.PlaysItself = true,
            .Practice = std::vector{match::PlayerItem{
                .Id = character, .Type = MatchContent().Items->GetItemConfig(character).MetagameInfo.Type}}};
  }
};

TEST_F(PracticeTest, AMinuteBringsAScoreThatIsKept) {
  ui::Driver t;
  core::Preferences::Delete("highscore");
  PlayedMatch practice(Options());
  bool hasLeft = false;
  const core::Connection left = practice.Left.Add([&] { hasLeft = true; });
  core::Frame::Step(1.0 / 60, 60 * 40);
  EXPECT_FALSE(practice.HasEnded());
  const std::string score = practice.Score();
  EXPECT_GT(std::stoi(score), 0);
  t.Until([&] { return practice.HasEnded(); }, 30);
  const int32_t reached = std::stoi(t.Read("PracticeEndView/score"));
  EXPECT_GE(reached, std::stoi(score));
  EXPECT_EQ(metagame::PlayerHighscore::GetHighscore(), reached);
  t.Click("PracticeEndView/home");
  EXPECT_TRUE(hasLeft);
}

}  // namespace
}  // namespace app
