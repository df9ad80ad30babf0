#include "ui/screens/rewards/prism_bag.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using Trade = metagame::PlayerMaxedCardTradeOptionType;

struct PrismBagTest : core::EngineTest {
  PrismBagTest() {
    art::ProvideIcons();
    services->Wireframe->PresentViewController(screen);
    const auto& items = *services->Configs->ItemsConfig;
    bag = CreatePrismBagOpenViewController(
        services, {.ResourceId = items.GetAllItemsOfType(metagame::ItemType::RACKET)[1]->Id,
                   .ResourceQuantity = 40,
                   .Options = {{"coins", "", 900, Trade::TradeOptionSoftCurrency},
                               {"gems", "", 5, Trade::TradeOptionHardCurrency}}});
    selecting = bag->OptionSelected.Add([this](const std::string& id) { log += id + " "; });
    finishing = bag->Finished.Add([this] { log += "finished"; });
    screen->PresentViewController(bag);
  }
  ~PrismBagTest() override { services->Wireframe->Destroy(); }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
  std::shared_ptr<PrismBagOpenViewController> bag;
  core::Connection selecting, finishing;
  std::string log;
};

TEST_F(PrismBagTest, APlayerMayChooseAgainAfterAFailure) {
  const auto take = [this](const std::string& id) {
    bag->TView().SelectCard(id);
    t.Click("PrismBagOpenView/Confirm");
  };
  t.Step(2);
  for (int tap = 0; tap < 2; ++tap) bag->TView().OnTap();  // opens the bag, and doesn't wait for the cards
  t.Step(1);
  take("coins");
  EXPECT_EQ(log, "coins ");
  bag->OnConfirmationFail("DOZ-500");
  bag->TView().OnTap();
  EXPECT_FALSE(t.Shown("PrismBagOpenView/Confirm"));
  take("gems");
  bag->OnConfirmationSuccess();
  t.Step(1);
  bag->TView().OnTap();
  EXPECT_EQ(log, "coins gems finished");
  EXPECT_FALSE(screen->Presenting());
}

}  // namespace
}  // namespace ui
