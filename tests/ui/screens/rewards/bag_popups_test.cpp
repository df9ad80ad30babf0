#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/bag_slots_full.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct BagPopupsTest : core::EngineTest {
  BagPopupsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    services = SampleServices();
    bags = services->Caches->BagCache;  // the first bag is being unlocked, the third one waits
  }
  ~BagPopupsTest() override { Localization::Reset(); }

  std::shared_ptr<BagContentViewController> Open(int32_t place) {
    const auto popup =
        CreateBagContentViewController(services, std::make_shared<NullWalletViewController>(), place);
    services->Wireframe->PresentViewController(popup);
    t.Until([&] { return t.Shown("BagContentView/OpenNow"); });
    return popup;
  }

  std::shared_ptr<ClientServices> services;
  std::shared_ptr<metagame::MetagameBagCache> bags;
  Driver t;
};

TEST_F(BagPopupsTest, ThePlayersChoiceIsToldOnceThePopupHasGone) {
  int forced = 0, played = 0;
  const auto full = CreateBagSlotsFullViewController(services);
  const core::Connection forcing = full->ForceOpen.Add([&] { ++forced; }),
                         playing = full->Confirmed.Add([&] { ++played; });
  services->Wireframe->PresentViewController(full);
  t.Until([&] { return t.Shown("BagSlotsFullView/OpenNow"); });
  t.Click("BagSlotsFullView/Play");
  t.Until([&] { return played > 0; });
  EXPECT_EQ(played, 1);
  EXPECT_EQ(forced, 0);
  EXPECT_FALSE(t.Shown("BagSlotsFullView"));
}

TEST_F(BagPopupsTest, OffersWhatSuitsTheBag) {
  const auto waiting = Open(2);
  EXPECT_FALSE(t.Shown("StartUnlocking")) << "another one unlocks";
  int opened = 0;
  const core::Connection opening = waiting->OpenNow.Add([&] { ++opened; });
  t.Click("BagContentView/OpenNow");
  t.Until([&] { return opened == 1; });

  const auto unlocking = Open(0);
  bags->SpeedUpBag(0, 1'000'000);
  t.Until([&] { return !t.Shown("BagContentView"); }, 4);  // closes, as the bag is ready

  bags->CollectedPrize(0);
  const auto free = Open(2);
  t.Click("BagContentView/StartUnlocking");
  t.Until([&] { return bags->HasAnyBagOpening(); });
  EXPECT_EQ(bags->GetCurrentMatchBagIndexByState(metagame::MetagameBagState::BAG_OPENING), 2);
}

TEST_F(BagPopupsTest, ABagCanBeUnlockedAsSoonAsTheOneBeforeItIsReady) {
  Open(2);
  t.Step(2);
  EXPECT_FALSE(t.Shown("StartUnlocking"));
  bags->SpeedUpBag(0, 1'000'000);
  t.Until([&] { return t.Shown("BagContentView/StartUnlocking"); });
}

// Some players have a first bag that doesn't name its tutorial.
TEST_F(BagPopupsTest, TheFirstBagShowsWhatItHolds) {
  bags->AddBagAtIndex(3, "tutorial", "Tour1");
  Open(3);
  EXPECT_EQ(t.Read("BagContentPanel"), "x4");
}

TEST_F(BagPopupsTest, ABagOfWildcardsTellsHowManyOfEachKindItHolds) {
  auto& panel = BagContentPanel::Create(Canvas::Create("Bags"), 870);
  metagame::MatchBagConfig bag;
  metagame::MetagameBagPrizeDistribution& prizes = bag.PrizePerTour["Tour1"];
  prizes.WildcardRareCount = 2;
  panel.Setup(BagContentData::FromBag(bag, "Tour1"));
  EXPECT_EQ(t.Read("BagContentPanel"), "x2");
  prizes.NumberOfRandomItems = 10;
  panel.Setup(BagContentData::FromBag(bag, "Tour1"));
  EXPECT_EQ(t.Read("BagContentPanel"), "x10");
}

}  // namespace
}  // namespace ui
