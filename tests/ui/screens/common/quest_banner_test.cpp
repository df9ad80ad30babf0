/*
 * Runs the quest progress banner on a stepped clock, with sample services and English text, and
 * checks that its score counts up to the quest's and takes in progress made meanwhile.
 */
#include "ui/screens/common/quest_banner.h"

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct QuestBannerTest : core::EngineTest {
  QuestBannerTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    quest->TemplateId = "WinMatches";
    quest->TargetScore = 5;
  }
  ~QuestBannerTest() override { Localization::Reset(); }
  std::string Read(const char* part) const {
    return t.Read("QuestProgressNotificationView/" + std::string(part));
  }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
  const std::shared_ptr<metagame::Quest> quest = std::make_shared<metagame::Quest>();
};

TEST_F(QuestBannerTest, CountsToTheNewScoreAndGoes) {
  auto& banner = QuestProgressNotificationView::Create(services);
  quest->Score = 3;
  // The second value is the score that the count starts from: with the quest at 3 the gain is 3 -
  // 1 = 2.
  banner.Setup({quest, 1});
  banner.Show(false);
  t.Step(1);
  EXPECT_EQ(Read("Score"), "1/5");
  t.Step(1);
  EXPECT_EQ(Read("Score") + " " + Read("Gain"), "3/5 +2");

  quest->Score = 5;  // more progress while the banner is visible
  // The start is still 1, so the gain grows to 5 - 1 = 4, but the score shown goes on from 3.
  banner.Setup({quest, 1});
  EXPECT_EQ(Read("Score") + " " + Read("Gain"), "3/5 +4");
  t.Step(2);
  EXPECT_EQ(Read("Score"), "5/5");
  t.Until([&] { return !t.Shown("QuestProgressNotificationView"); }, 2.5);
}

}  // namespace
}  // namespace ui
