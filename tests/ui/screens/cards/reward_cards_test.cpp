#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "ui/art/icons.h"
#include "ui/cards/widget_factory.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct RewardCardsTest : core::EngineTest {
  RewardCardsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~RewardCardsTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  Canvas& canvas = Canvas::Create("cards");
  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
};

TEST_F(RewardCardsTest, SayWhatAndHowMany) {
  const struct {
    const char* id;
    int32_t quantity;
    const char *label, *onWheel, *pattern;
  } cases[] = {
      {"softCurrency", 12'500, "12,500 <sprite=14>", "12,500", "PatternCurrency"},
      {"match::king::Tour1", 3, "x3 King's bag", "x3", "PatternBag"},
      {"free::Tour1", 1, "x1 Free bag", "x1", "PatternBag"},
      {"EPIC", 2, nullptr, nullptr, nullptr},
      {"epic", 2, "x2 Epic", "x2", "PatternCard"},
      {"unique", 1, "x1 Champion", "x1", "PatternCharacter"},
      {"gacha_academy", 3, "x3 Academy ticket", "x3", "PatternTicket"},
      {"surprise_reward", 1, "Surprise", "x1", "PatternSurprise"},
      {"bullseyeTicket", 1, "", "", nullptr},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.id);
    if (!expected.label) {
      EXPECT_THROW(services->WidgetFactory->GetRewardCardInfo(expected.id, 1),
                   metagame::RewardConfigNotFoundException);
      continue;
    }
    const RewardCardInfo card = services->WidgetFactory->GetRewardCardInfo(expected.id, expected.quantity);
    EXPECT_EQ(card.Label.Text, expected.label);
    EXPECT_EQ(card.Quantity, expected.onWheel);
    EXPECT_EQ(std::string_view(card.Pattern ? card.Pattern : ""), expected.pattern ? expected.pattern : "");
    EXPECT_EQ(card.Sprite != nullptr, expected.pattern != nullptr);
  }
}

TEST_F(RewardCardsTest, OnlyWhatHasContentsHasAnInfoButton) {
  SquareCardView& card = services->WidgetFactory->GetSquareRewardCard(canvas, "match::gold::Tour1", 1);
  EXPECT_FALSE(t.Shown("Info"));
  int clicks = 0;
  card.SetInfoButtonCallback([&] { ++clicks; });
  t.Click("Info");
  EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace ui
