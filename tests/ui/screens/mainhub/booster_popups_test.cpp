#include "ui/screens/mainhub/popups/booster_popups.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "ui/screens/mainhub/hub_test.h"

namespace ui {
namespace {

using Boosters = metagame::MetagameBoostersConfig;

TEST_F(HubTest, EachKindOfBoosterIsExplainedOnce) {
  Show();
  const HubContext& context = *hub->Context();
  ASSERT_TRUE(IsBoosterUnlocked(context));
  const core::Task<> shown = ShowBoosterUnlocked(context);
  t.Step(1.5);
  for (int page = 0; page < 3; ++page) {  // this booster's tutorial only needs taps
    t.Click("BoosterUnlockedPopupView/Next");
    t.Step(0.5);
  }
  t.Click("BoosterUnlockedPopupView/Finish");
  t.Until([&] { return shown.IsEnded(); });
  while (IsBoosterUnlocked(context)) {  // other boosters that the player's tours unlock
    const core::Task<> next = ShowBoosterUnlocked(context);
    t.Step(1.5);
    t.Click("BoosterUnlockedPopupView/Close");
    t.Until([&] { return next.IsEnded(); });
  }
}

TEST_F(HubTest, WhoHoldsTooManyWildcardsIsLedToHisCards) {
  Show();
  const HubContext& context = *hub->Context();
  const std::string common(Boosters::kWildcardCommonId);
  metagame::PlayerBoosterInventoryCache& boosters = *services->Caches->PlayerBoosterInventoryCache;
  const metagame::WildcardCapNudgeRequest request{
      .BoosterId = common, .Rarity = 0, .Cap = 100, .WalletAfter = 100};
  boosters.PendingWildcardCapNudges = {request};
  boosters.SetBoosterAmount(common, 99);
  EXPECT_FALSE(IsWildcardCapNudgeDue(context)) << "the player has spent some meanwhile";
  boosters.SetBoosterAmount(common, 100);
  EXPECT_FALSE(IsWildcardCapNudgeDue(context)) << "that was forgotten";
  boosters.PendingWildcardCapNudges = {request};
  ASSERT_TRUE(IsWildcardCapNudgeDue(context));
  const core::Task<> shown = ShowWildcardCapNudge(context);
  EXPECT_FALSE(IsWildcardCapNudgeDue(context));
  t.Step(1);
  t.Click("UseWildcardsPopupView/Use");
  t.Until([&] { return shown.IsEnded(); });
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Champions));
}

}  // namespace
}  // namespace ui
