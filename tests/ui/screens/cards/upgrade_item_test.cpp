#include "ui/screens/cards/upgrade_item.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/art/icons.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct UpgradeItemTest : core::EngineTest {
  UpgradeItemTest() {
    art::ProvideIcons();
    const auto& configs = *services->Configs;
    const metagame::ItemConfig& racket =
        *configs.ItemsConfig->GetAllItemsOfType(metagame::ItemType::RACKET)[2];
    const ItemAttributeFactory attributes(configs.ItemsConfig, configs.AttributesConfig);
    before = attributes.GetItemRelevantAttributes(racket, 3);
    after = attributes.GetItemRelevantAttributes(racket, 5);
    services->Wireframe->PresentViewController(ground);
  }
  ~UpgradeItemTest() override { services->Wireframe->Destroy(); }

  void Present(const ItemAttributes& upgraded) {
    const auto screen = CreateUpgradeItemViewController(
        services.get(), std::make_shared<NullWalletViewController>(),
        {.Attributes = before, .CopiesOwned = 9, .CopiesForUpgrade = 4}, upgraded);
    closing = screen->Closed.Add([this] { ++closed; });
    ground->PresentViewController(screen);
    core::Frame::Step(1 / 60.0, 6);
  }
  void Touch() {
    t.Click("UpgradeItemView/Background");
    core::Frame::Step(1 / 60.0, 2);
  }
  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
  const std::shared_ptr<PopupViewController<PopupView>> ground =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Ground", ""));
  ItemAttributes before, after;
  core::Connection closing;
  int closed = 0;
};

TEST_F(UpgradeItemTest, TouchesSpeedItUpThenCloseIt) {
  Present(after);
  EXPECT_FALSE(t.Shown("UpgradeAttribute"));
  Touch();
  EXPECT_EQ(closed, 0);
  Touch();
  EXPECT_EQ(closed, 0);
  ASSERT_TRUE(t.Shown("UpgradeAttribute"));
  bool isCounted = false;
  for (const Text* text : core::Scene::FindAll<Text>())
    isCounted |= text->GetText() == after[0].GetDisplayValue();
  EXPECT_TRUE(isCounted);
  Touch();
  EXPECT_EQ(closed, 1);
}

TEST_F(UpgradeItemTest, WithoutBetterAttributesItClosesAllTheSame) {
  Present(before);
  core::Frame::Step(1 / 60.0, 60 * 6);
  EXPECT_FALSE(t.Shown("UpgradeAttribute"));
  Touch();
  EXPECT_EQ(closed, 1);
}

}  // namespace
}  // namespace ui
