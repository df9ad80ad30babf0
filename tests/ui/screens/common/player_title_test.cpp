#include "ui/screens/common/player_title.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct VipVisualsTest : core::EngineTest {};

TEST_F(VipVisualsTest, OnlyTiersWithARecordHaveABadge) {
  const auto services = SampleServices();
  EXPECT_EQ(core::RunUntilEnded(GetVipTiers(services)), (std::vector<int32_t>{1, 2, 3, 4}));
  auto& name = PlayerNameWithBadgeView::Create(Canvas::Create("Row"), theme::Plain());
  Driver t;
  for (const int32_t tier : {0, 1, 4, 5}) {
    name.Setup("Maya", LoadVipVisuals(services, tier));
    t.Step(0.1);
    EXPECT_EQ(t.Shown("PlayerNameWithBadge/icon"), tier == 1 || tier == 4) << tier;
  }

  // A list's row may show another player by the time the picture arrives.
  const core::CompletionSource<std::shared_ptr<const VipVisuals>> late;
  name.Setup("Maya", late.GetTask());
  name.Setup("Tarek");
  late.Complete(std::make_shared<VipVisuals>());
  t.Step(0.1);
  EXPECT_FALSE(t.Shown("PlayerNameWithBadge/icon"));
}

}  // namespace
}  // namespace ui
