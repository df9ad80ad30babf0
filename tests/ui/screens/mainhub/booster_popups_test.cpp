#include "ui/screens/mainhub/popups/booster_popups.h"

#include "engine/core/scene.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "ui/screens/common/video_player_view.h"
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
  const auto goOn = [&](int pages) {
    for (; pages > 0; --pages) {
      t.Click("BoosterUnlockedPopupView/Next");
      t.Step(0.5);
    }
  };
  goOn(1);
  t.Drag("BoosterTutorialContainer", {600, 0});
  EXPECT_TRUE(t.Shown("BoosterUnlockedPopupView/Next")) << "no page comes before the first one";
  goOn(2);
  EXPECT_FALSE(t.Shown("BoosterUnlockedPopupView/Next"));
  core::Scene::FindAll<RemoteVideoView>().front()->Ended();  // the last video leads back to the first one
  goOn(2);
  t.Click("BoosterUnlockedPopupView/Finish");
  t.Until([&] { return shown.IsEnded(); });
  while (IsBoosterUnlocked(context)) {  // other boosters that the player's tours unlock
    const core::Task<> next = ShowBoosterUnlocked(context);
    t.Step(1.5);
    t.Click("BoosterUnlockedPopupView/Close");
    t.Until([&] { return next.IsEnded(); });
  }
}

TEST_F(HubTest, TooManyWildcardsLeadToTheCards) {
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
