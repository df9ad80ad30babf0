#include "ui/screens/common/player_row.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct PlayerRowTest : core::EngineTest {};

TEST_F(PlayerRowTest, ANameStaysInItsPlaceWhateverItIs) {
  const auto services = SampleServices();
  Driver t;
  auto& row = PlayerRowView::Create(Canvas::Create("Row"));
  for (const char* name : {"<size=99>X", "<sprite=1>", "﷽﷽﷽﷽﷽﷽﷽﷽﷽﷽"}) {
    row.Setup(services, {.Name = name, .VipTier = 4, .Score = "12,480", .Room = 250});
    t.Step(0.1);
    EXPECT_EQ(t.Read("PlayerNameWithBadge"), name);
    const core::Rect area = theme::RectOf(row).WorldRect(),
                     badge = t.Find("PlayerNameWithBadge/icon").WorldRect();
    EXPECT_LT(badge.XMax(), area.XMax() - 250 - 230) << name;
    EXPECT_LT(t.Find("PlayerNameWithBadge/text").WorldRect().height, area.height) << name;
  }
}

}  // namespace
}  // namespace ui
